#pragma once

/// Fills in this module's steps of the start-up, and what the modules below ask of it.
void registerSocialSteps();
