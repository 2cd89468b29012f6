#pragma once

/// Fills in the start-up's steps that belong to no other room.
void registerAppSteps();
