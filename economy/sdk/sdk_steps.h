#pragma once

/// Start-up's part in the phone's services: they are listened to, asked what they sell and told who plays.
void registerSdkSteps();
