#pragma once

/// Fills in this room's steps of the start-up, and what the rooms below ask of it.
void registerSocialSteps();
