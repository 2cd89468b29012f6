#include "social/steps.h"

void registerSocialSteps() {}
