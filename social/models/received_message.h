#pragma once

#include "protocol/social/msg.pb.h"
#include "social/models/chat_records.h"

/// What the conversation keeps of a message from the server. None for one that says nothing or that nobody understands.
ChatMessage recordOf(const Proto::Msg::Msg& message);
