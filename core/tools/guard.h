#pragma once

#include "engine/base/guarded.h"

using engine::failureMessage;
using engine::guarded;
using engine::logFailure;
using engine::typeName;
