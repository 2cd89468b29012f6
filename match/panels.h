#pragma once

/// The panels on the way into a match.
void registerMatchPanels();
