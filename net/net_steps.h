#pragma once

/// Takes the build's settings over and fills in this room's start-up steps. The app calls it before the entrance opens.
void registerNetSteps();
