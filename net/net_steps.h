#pragma once

/// Takes the build's settings and fills in this module's start-up steps. The app calls it before the entrance opens.
void registerNetSteps();
