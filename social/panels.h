#pragma once

/// Makes this module's panels known to the panel manager.
void registerSocialPanels();
