#pragma once

/// Makes this room's panels known to the panel manager.
void registerSocialPanels();
