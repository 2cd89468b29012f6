#pragma once

#include <fcntl.h>
#include <poll.h>
#include <signal.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <stdexcept>
#include <string>
#include <vector>

/// A client in a process of its own, whose frames run when the test says so. Two players are two of these.
class SteppedClient {
  public:
    /// Waits until the client is ready. It logs into a file, if one is given, and starts in `folder`.
    explicit SteppedClient(const std::string& program, std::vector<std::string> options = {},
                           const std::string& log = "", const std::string& folder = ".") {
        // Drawn by software, unless somebody asked otherwise: graphics drivers are reported for leaks of their own.
        setenv("SDL_VIDEODRIVER", "dummy", 0);
        int ends[2];
        if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0) throw std::runtime_error("no socket pair");
        socket_ = ends[0];
        options.insert(options.begin(), program);
        options.emplace_back("--steps-from-stdin");
        std::vector<char*> arguments;
        for (std::string& option : options) arguments.push_back(option.data());
        arguments.push_back(nullptr);
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        posix_spawn_file_actions_addchdir_np(&files, folder.c_str());
        posix_spawn_file_actions_adddup2(&files, ends[1], STDIN_FILENO);
        posix_spawn_file_actions_adddup2(&files, ends[1], STDOUT_FILENO);
        if (!log.empty())
            posix_spawn_file_actions_addopen(&files, STDERR_FILENO, log.c_str(), O_WRONLY | O_CREAT | O_APPEND, 0600);
        const int failed = posix_spawn(&process_, program.c_str(), &files, nullptr, arguments.data(), environ);
        posix_spawn_file_actions_destroy(&files);
        close(ends[1]);
        if (failed) {
            close(socket_);
            throw std::runtime_error("cannot start " + program);
        }
        // Libraries may print something of their own before.
        while (readLine() != "ready") continue;
    }
    ~SteppedClient() {
        end();
        close(socket_);
    }
    SteppedClient(const SteppedClient&) = delete;
    SteppedClient& operator=(const SteppedClient&) = delete;

    /// The client's answer to a line.
    std::string ask(const std::string& line) {
        tell(line);
        return hear();
    }
    /// The two halves of it, so that several clients can work at the same time.
    void tell(const std::string& line) {
        const std::string text = line + "\n";
        if (send(socket_, text.data(), text.size(), MSG_NOSIGNAL) != static_cast<ssize_t>(text.size()))
            throw std::runtime_error("the client is gone: " + line);
    }
    std::string hear() { return readLine(); }
    void step(float seconds = 1 / 60.f, int count = 1) {
        ask("step " + std::to_string(seconds) + " " + std::to_string(count));
    }
    /// Runs frames, a thousand at most, until the client answers a question as hoped.
    bool stepUntil(const std::string& question, const std::string& answer) {
        for (int i = 0; i < 1000; ++i) {
            if (ask(question) == answer) return true;
            step();
            usleep(5'000);
        }
        return false;
    }
    pid_t process() const { return process_; }
    /// Ends the client and returns its exit code; -1 when it was killed.
    int end() {
        // The end of its lines tells the client to end too; one that hangs is made to.
        if (process_ != 0) shutdown(socket_, SHUT_WR);
        for (int i = 0; process_ != 0; ++i) {
            int status = 0;
            if (i == 500) kill(process_, SIGKILL);
            if (waitpid(process_, &status, WNOHANG) == 0) {
                usleep(10'000);
                continue;
            }
            process_ = 0;
            exitCode_ = WIFEXITED(status) ? WEXITSTATUS(status) : -1;
        }
        return exitCode_;
    }

  private:
    std::string readLine() {
        constexpr int LongestMilliseconds = 60'000;
        while (true) {
            if (const std::size_t end = received_.find('\n'); end != std::string::npos) {
                const std::string line = received_.substr(0, end);
                received_.erase(0, end + 1);
                return line;
            }
            pollfd waiting{socket_, POLLIN, 0};
            char part[4096];
            const ssize_t count = poll(&waiting, 1, LongestMilliseconds) == 1 ? read(socket_, part, sizeof part) : 0;
            if (count <= 0) throw std::runtime_error("the client does not answer");
            received_.append(part, static_cast<std::size_t>(count));
        }
    }

    int socket_ = -1;
    pid_t process_ = 0;
    int exitCode_ = 0;
    std::string received_;
};
