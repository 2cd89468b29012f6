#pragma once

#include <string>

#include "core/tools/loger.h"
#include "core/tools/message_dump.h"

/// A line about a message on its way, then its fields. A dump is costly, so it is made only for a log that is on.
inline void logMessage(const std::string& line, const google::protobuf::Message* message) {
    if (!Loger::isDebug) return;
    Loger::Debug(line);
    Loger::Debug(AUtils::PrintInfo(message));
}
