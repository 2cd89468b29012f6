/*
 * Declares the one call that connects the economy to startup.
 */
#pragma once

void registerEconomySteps();
