#pragma once

/// The lobby's own panels: its frame and its home screen.
void registerLobbyPanels();
