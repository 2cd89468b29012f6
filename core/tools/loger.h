#pragma once

#include <atomic>
#include <string>
#include <string_view>

#include "engine/base/log.h"

namespace engine {
class Node;
}

/// The client's own log: everything passes one switch before it reaches the engine's log. From any thread.
class Loger {
  public:
    /// Turned on by the entrance; until then nothing is written.
    static inline std::atomic<bool> isDebug = false;
    static inline bool isInit = false;
    static void init() { isInit = true; }

    /// `context` is the scene object that the line is about; its name is written too.
    static void Debug(std::string_view message, const engine::Node* context = nullptr) {
        write(engine::LogLevel::Debug, message, context);
    }
    static void Warning(std::string_view message, const engine::Node* context = nullptr) {
        write(engine::LogLevel::Warning, message, context);
    }
    static void Error(std::string_view message, const engine::Node* context = nullptr) {
        write(engine::LogLevel::Error, message, context);
    }

  private:
    static void write(engine::LogLevel level, std::string_view message, const engine::Node* context);
};
