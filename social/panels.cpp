#include "social/panels.h"

void registerSocialPanels() {}
