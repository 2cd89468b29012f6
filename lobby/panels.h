#pragma once

/// The lobby's own panels: its frame, its home screen and the settings.
void registerLobbyPanels();
