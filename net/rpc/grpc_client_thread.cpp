#include "net/rpc/grpc_client_thread.h"

#include <chrono>
#include <condition_variable>
#include <mutex>

#include "core/tools/guard.h"

GrpcClientThread& GrpcClientThread::instance() {
    static GrpcClientThread worker;
    return worker;
}

GrpcClientThread::GrpcClientThread() : thread_([this](const std::stop_token& stop) { ThreadClient(stop); }) {}

void GrpcClientThread::doThread(const engine::Key& key, Job job) {
    thread_update_.change([&](auto& jobs) { std::swap(jobs[key], job); });
}

void GrpcClientThread::removeThread(const engine::Key& key) {
    const auto removed = thread_update_.change([&](auto& jobs) { return jobs.take(key); });
}

void GrpcClientThread::doOnce(Job job) {
    thread_once_.change([&](auto& jobs) { jobs.push_back(std::move(job)); });
}

void GrpcClientThread::ThreadClient(const std::stop_token& stop) {
    std::mutex lock;
    std::condition_variable_any sleep;
    while (!stop.stop_requested()) {
        std::vector<std::pair<engine::Key, Job>> repeating;
        thread_update_.change([&](const auto& jobs) { repeating.assign(jobs.begin(), jobs.end()); });
        for (const auto& [key, job] : repeating) guarded("worker job", key, job);
        for (const Job& job : thread_once_.take()) guarded("worker job", "once", job);

        std::unique_lock guard(lock);
        sleep.wait_for(guard, stop, std::chrono::milliseconds(rest), [] { return false; });
    }
}
