/*
 * Collects log lines as pairs of level and text through a listener that is registered for as long
 * as the object lives. The mutex stands between the threads that log and the test that reads, and
 * readers work on copies.
 */
#pragma once

#include <algorithm>
#include <mutex>
#include <string>
#include <vector>

#include "core/tools/loger.h"

/// Turns the client's log on and keeps its lines while it lives. Other threads may write some of them.
class LogLines {
  public:
    struct Line {
        engine::LogLevel level;
        std::string text;
        friend bool operator==(const Line&, const Line&) = default;
    };

    LogLines() {
        Loger::isDebug = true;
        listener_ = engine::addLogListener([this](engine::LogLevel level, const std::string& text) {
            const std::lock_guard guard(lock_);
            lines_.push_back({level, text});
        });
    }
    ~LogLines() { engine::removeLogListener(listener_); }
    // The listener holds this object's address, and a copy would remove the same listener a second
    // time.
    LogLines(const LogLines&) = delete;
    LogLines& operator=(const LogLines&) = delete;

    // Counts lines whose whole text is equal, at whatever level; a line that merely contains it
    // does not count.
    long count(const std::string& text) const { return std::ranges::count(lines(), text, &Line::text); }
    bool has(engine::LogLevel level, const std::string& text) const {
        return std::ranges::count(lines(), Line{level, text}) > 0;
    }
    // Returns a copy, so that callers can go through it unlocked while other threads add lines.
    std::vector<Line> lines() const {
        const std::lock_guard guard(lock_);
        return lines_;
    }
    void clear() {
        const std::lock_guard guard(lock_);
        lines_.clear();
    }

  private:
    mutable std::mutex lock_;
    std::vector<Line> lines_;
    std::uint64_t listener_;
};
