#pragma once

/// Start-up steps that load what the player has reached.
void registerProgressSteps();
