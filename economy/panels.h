/*
 * Makes the economy windows known to the UI manager.
 */
#pragma once

void registerEconomyPanels();
