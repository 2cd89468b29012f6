#pragma once

/// Fills in this module's start-up steps and what lower modules ask of it.
void registerAccountSteps();
