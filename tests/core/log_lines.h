/*
 * Collects the engine's log lines through a listener so that a test can count or search them. The
 * constructor registers the listener and the destructor removes it; in between each line is stored
 * with its level in order of arrival.
 */
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "core/tools/loger.h"

/// Turns the client's log on and keeps its lines while it lives.
class LogLines {
  public:
    struct Line {
        engine::LogLevel level;
        std::string text;
        friend bool operator==(const Line&, const Line&) = default;
    };

    LogLines() {
        // The switch is static and is left on when this object dies.
        Loger::isDebug = true;
        // The listener captures this, so the object must stay where it is; that is why copying is
        // deleted below.
        listener_ = engine::addLogListener([this](engine::LogLevel level, const std::string& text) {
            lines.push_back({level, text});
        });
    }
    ~LogLines() { engine::removeLogListener(listener_); }
    LogLines(const LogLines&) = delete;
    LogLines& operator=(const LogLines&) = delete;

    // The whole text has to match; a line that merely contains it does not count.
    long count(const std::string& text) const {
        return std::ranges::count_if(lines, [&](const Line& line) { return line.text == text; });
    }
    bool has(engine::LogLevel level, const std::string& text) const {
        return std::ranges::find(lines, Line{level, text}) != lines.end();
    }

    std::vector<Line> lines;

  private:
    std::uint64_t listener_;
};
