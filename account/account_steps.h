#pragma once

/// Fills in this room's start-up steps and what lower rooms ask of it.
void registerAccountSteps();
