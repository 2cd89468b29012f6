#pragma once

/// Gives new players their tutorial, as soon as the client has all the panels that it leads through.
void registerTutorial();
