#pragma once

/// The panels of this room: toast and loading ball.
void registerUiPanels();
/// What its templates' parts are made of.
void registerUiParts();
