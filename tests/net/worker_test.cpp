/*
 * Tests the order of work on the gRPC worker thread and where its calls go. One test holds the
 * worker up, queues calls and jobs and compares the order in which they ran. The other changes the
 * server between calls. The worker writes `order` while the test reads it, hence Locked.
 */
#include <gtest/gtest.h>

#include <future>

#include "net/clients/config_manager.h"
#include "net/rpc/grpc_client_thread.h"
#include "tests/support/client.h"
#include "tests/support/log_lines.h"
#include "tests/support/recording_server.h"

namespace {

TEST(Worker, RunsOneCallThenAllJobsThatWait) {
    const Client client;
    GrpcClient::Init();
    LogLines log;
    Locked<std::string> order;
    const auto note = [&](const std::string& what) { order.change([&](std::string& all) { all += what + " "; }); };
    GrpcClientThread& worker = GrpcClientThread::instance();

    // Held up until everything is queued.
    std::promise<void> held, begin;
    // A std::function must be copyable and a plain future is not, so the lambda holds a shared
    // one.
    worker.doOnce([&held, ready = begin.get_future().share()] {
        held.set_value();
        ready.wait();
    });
    // Without this wait the worker might not be inside the blocking job yet when the queue is
    // filled.
    held.get_future().wait();
    std::string results;
    const auto call = [&](const std::string& name, std::function<void()> during) {
        GrpcClient::Add(
            [&, name, during]() -> GrpcClient::Message {
                note(name);
                during();
                // Both calls fail this way, and their callbacks must still come, with a null
                // reply.
                throw std::runtime_error("a call's own mistake");
            },
            [&, name](const GrpcClient::Message& reply) { results += name + (reply ? "? " : " "); });
    };
    call("A", [&] {
        worker.doOnce([&] {
            note("a1");
            worker.doOnce([&] { note("a2"); });
        });
    });
    call("B", [] {});
    worker.doOnce([&] {
        note("1");
        throw std::runtime_error("a job's own mistake");
    });
    worker.doOnce([&] { note("2"); });
    begin.set_value();

    ASSERT_TRUE(Client::until([&] { return order.get().size() == std::string("A 1 2 a1 B a2 ").size(); }));
    // A queues a1 behind 1 and 2, and all three run before B. a2 is queued while those jobs run,
    // so it has to wait until B is done.
    EXPECT_EQ(order.get(), "A 1 2 a1 B a2 ");
    ASSERT_TRUE(Client::until([&] { return results == "A B "; }));
    EXPECT_EQ(log.count("a job's own mistake"), 1);
    EXPECT_EQ(log.count("a call's own mistake"), 2);
}

TEST(Worker, ACallKeepsTheChannelThatItWasMadeFor) {
    const Client client;
    const auto answer = [](const RecordingServer::Call&) { return RecordingServer::Answer{"", {}}; };
    RecordingServer before(answer), after(answer);
    askServer(before.port());
    int answered = 0;
    const auto ask = [&] {
        GClientConfigManager::GetConfig({}, [&](const auto& reply) { answered += reply != nullptr; });
    };
    ask();
    ask();
    // The first two calls may still be queued here. They must reach the old server all the same,
    // which gives 2 and 1 below.
    askServer(after.port());
    ask();
    ASSERT_TRUE(Client::until([&] { return answered == 3; }));
    EXPECT_EQ(before.calls().size(), 2u);
    EXPECT_EQ(after.calls().size(), 1u);
}

}  // namespace
