#pragma once

/// The panels of this module: toast and loading ball.
void registerUiPanels();
/// What its templates' parts are made of.
void registerUiParts();
