#pragma once

/// Fills in the start-up's steps that belong to no other module.
void registerAppSteps();
