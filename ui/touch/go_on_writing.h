#pragma once

#include "engine/elements/input_field.h"

/// For the fields of chats: on a desk, who has sent his text with Return writes the next one. A phone's keyboard goes
/// away, since it covers half of what was said.
void goOnWriting(engine::InputField& field);
