#pragma once

/// Fills in this room's start-up steps.
void registerVoiceSteps();
