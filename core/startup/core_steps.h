#pragma once

/// Fills in the start-up steps that are core's own: the word filter and the tables.
void fillCoreSteps();
