/*
 * Checks nyNative, which passes JSON messages between the game and the phone. Messages to the game
 * are routed by their key to one listener; messages to the phone go to the installed host, which a
 * test can replace to see what was sent. Listeners and host are shared by the process, so each
 * test removes what it added.
 */
#include "core/hub/native_bridge.h"

#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "engine/scene/world.h"
#include "tests/support/log_lines.h"

using nyFramework::nyNative;
using Calls = std::vector<std::string>;

namespace {

TEST(NativeBridge, RoutesWhatThePhoneSays) {
    LogLines log;
    Calls calls;
    const auto note = [&](const nlohmann::json& message) { calls.push_back(message.at("method")); };
    nyNative::AddListener("Coffer", [](const nlohmann::json&) { FAIL() << "replaced"; });
    // Keys ignore letter case, so this replaces the listener above instead of joining it.
    nyNative::AddListener("COFFER", note);
    // Five of these fail: broken text, no key, a key that is a number, no method, which makes the
    // listener itself throw, and an array. Each logs two error lines, hence 2 * 5. An unknown key
    // is only a debug line, and the last message shows that routing goes on.
    for (const char* text : {R"({"key":"coffer","method":"a"})", R"({"key":"Coffer","method":"b"})", "{broken",
                             R"({"method":"no key"})", R"({"key":5})", R"({"key":"coffer"})", "[]",
                             R"({"key":"Unknown","method":"c"})", R"({"key":"coffer","method":"d"})"})
        nyNative::SendToGame(text);
    EXPECT_EQ(calls, (Calls{"a", "b", "d"}));
    EXPECT_TRUE(log.has(engine::LogLevel::Debug, "[Native] no found key: Unknown"));
    EXPECT_EQ(std::ranges::count(log.lines(), engine::LogLevel::Error, &LogLines::Line::level), 2 * 5);

    nyNative::AddListener("coffer", [&](const nlohmann::json& message) {
        // The listener removes itself and then still uses what it captured, so the bridge has to
        // keep it alive until the call returns.
        nyNative::RemoveListener("coffer");
        note(message);
    });
    nyNative::SendToGame(R"({"key":"coffer","method":"e"})");
    nyNative::SendToGame(R"({"key":"coffer","method":"f"})");
    EXPECT_EQ(calls.back(), "e");
}

TEST(NativeBridge, SendsAndHearsThroughWhateverHostIsThere) {
    auto owned = std::make_unique<engine::SilentHost>();
    // The bridge takes ownership below; this reference is good until the instance is replaced at
    // the end.
    engine::SilentHost& host = *owned;
    engine::HostBridge::setInstance(std::move(owned));
    std::string heard;
    nyNative::AddListener("sysinfo", [&](const nlohmann::json& message) { heard = message.at("local"); });
    nyNative::SendToNative("sysInfo", "sysInfo", {{"a", "b"}});
    ASSERT_EQ(host.sent.size(), 1u);
    EXPECT_EQ(host.sent[0].key + host.sent[0].method + host.sent[0].values.at("a"), "sysInfosysInfob");
    EXPECT_EQ(heard, "") << "phones answer later";
    // The silent host answers on the next step of the world, not inside SendToNative, so the game
    // cannot come to rely on an immediate reply.
    engine::World::instance().step(0);
    EXPECT_NE(heard, "");
    host.receive(R"({"key":"sysInfo","local":"th"})");
    EXPECT_EQ(heard, "th");
    // The listener refers to a local variable and must be gone before the test returns.
    nyNative::RemoveListener("sysinfo");

    engine::HostBridge::setInstance(nullptr);
}

TEST(NativeBridge, TheFirstBridgeStays) {
    engine::World::reset();
    engine::Node& scene = engine::World::instance().sceneRoot();
    engine::Ref<engine::Node> first = engine::Node::make("first"), second = engine::Node::make("second");
    for (const auto& node : {first, second}) {
        // The first bridge moves its node from the scene to the survivors. The second finds one
        // already there and its node is destroyed, which turns the reference to it false.
        node->add<nyNative>();
        node->setParent(&scene);
    }
    EXPECT_FALSE(second);
    EXPECT_EQ(first->parent(), &engine::World::instance().survivors());
    engine::World::reset();
}

}  // namespace
