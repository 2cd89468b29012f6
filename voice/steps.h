#pragma once

#include "voice/headset.h"

/// Fills in this module's start-up steps. The player speaks and hears by these devices.
void registerVoiceSteps(voice::Headset headset = {});
