#include "engine/base/log.h"

#include <fmt/chrono.h>

#include <cstdio>
#include <memory>
#include <mutex>
#include <utility>

#include "engine/base/signal.h"

namespace engine {
namespace {

struct Log {
    /// Recursive, because a listener may log too.
    std::recursive_mutex lock;
    Signal<LogLevel, const std::string&> listeners;
    bool telling = false;
    std::unique_ptr<std::FILE, int (*)(std::FILE*)> file{nullptr, std::fclose};
};

/// Never destroyed: threads may log until the process ends.
Log& shared() {
    static Log& log = *new Log;
    return log;
}

std::string timeNow() {
    using namespace std::chrono;
    const auto now = floor<milliseconds>(system_clock::now());
    return fmt::format("{:%F %T}.{:03}", fmt::gmtime(floor<seconds>(now)), now.time_since_epoch().count() % 1000);
}

/// A terminal's order that begins at `at`, such as "\x1b[1;31m": how many signs it has.
std::size_t terminalOrder(std::string_view text, std::size_t at) {
    if (text.substr(at, 2) != "\x1b[") return 0;
    const std::size_t end = text.find_first_not_of("0123456789;", at + 2);
    return (end == text.npos ? text.size() : end + 1) - at;
}

/// One entry stays one line without colours: breaks with their indentation become a space, other control signs vanish.
void appendOnOneLine(std::string& line, std::string_view text) {
    for (std::size_t i = 0; i < text.size(); ++i) {
        const char sign = text[i];
        if (const std::size_t order = terminalOrder(text, i)) {
            i += order - 1;
            continue;
        }
        const bool blank = sign == '\n' || sign == '\t';
        if (!blank && static_cast<unsigned char>(sign) >= ' ' && sign != '\x7f')
            line += sign;
        else if (blank && line.back() != ' ')
            line += ' ';
    }
}

}  // namespace

void log(LogLevel level, std::string_view text) {
    static constexpr const char* Names[] = {" debug   ", " warning ", " error   "};
    Log& log = shared();
    std::lock_guard lock(log.lock);
    std::string line = timeNow() + Names[static_cast<int>(level)];
    appendOnOneLine(line, text);
    line += '\n';
    std::FILE* const out = log.file ? log.file.get() : stderr;
    std::fwrite(line.data(), 1, line.size(), out);
    std::fflush(out);
    // What a listener logs itself is written, but told to nobody: it would never end.
    if (log.listeners.empty() || std::exchange(log.telling, true)) return;
    log.listeners.raise(level, std::string(text));
    log.telling = false;
}

std::uint64_t addLogListener(std::function<void(LogLevel, const std::string&)> listener) {
    std::lock_guard lock(shared().lock);
    return shared().listeners.add(std::move(listener));
}

void removeLogListener(std::uint64_t id) {
    std::lock_guard lock(shared().lock);
    shared().listeners.remove(id);
}

void setLogFile(const std::string& path) {
    std::lock_guard lock(shared().lock);
    shared().file.reset(path.empty() ? nullptr : std::fopen(path.c_str(), "a"));
    if (!path.empty() && !shared().file) log(LogLevel::Error, "cannot write the log file " + path);
}

}  // namespace engine
