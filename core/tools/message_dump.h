#pragma once

#include <string>

namespace google::protobuf {
class Message;
}

class AUtils {
  public:
    /// A message's fields line by line, for the log: "null" for none, `dep` tabs further in. Nested messages show their
    /// type only, a response head stands on one line, and secrets are masked.
    static std::string PrintInfo(const google::protobuf::Message* message, int dep = 0);
    static std::string PrintInfo(const google::protobuf::Message& message, int dep = 0) {
        return PrintInfo(&message, dep);
    }
};
