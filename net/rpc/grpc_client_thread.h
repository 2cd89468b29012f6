#pragma once

#include <atomic>
#include <functional>
#include <thread>
#include <vector>

#include "core/tools/ordered_map.h"
#include "engine/base/key.h"
#include "net/rpc/locked.h"

/// The client's one background worker. Each turn it runs its repeating jobs, then the one-shot jobs that wait, then it
/// rests. Jobs read only what nobody changes meanwhile; what they throw is logged.
class GrpcClientThread {
  public:
    using Job = std::function<void()>;

    /// Starts with the first use and ends with the process.
    static GrpcClientThread& instance();

    /// Runs the job on every turn, in place of the key's job before.
    void doThread(const engine::Key& key, Job job);
    void removeThread(const engine::Key& key);
    /// One posted by a job runs on the next turn.
    void doOnce(Job job);

    /// Tells a job that blocks when the process ends.
    std::stop_token stopping() const { return thread_.get_stop_token(); }

    /// Milliseconds of rest between two turns.
    static inline std::atomic<int> rest = 100;

  private:
    GrpcClientThread();
    void ThreadClient(const std::stop_token& stop);

    Locked<OrderedMap<engine::Key, Job>> thread_update_;
    Locked<std::vector<Job>> thread_once_;
    /// Last, so that it has ended before the jobs die.
    std::jthread thread_;
};
