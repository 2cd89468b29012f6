/*
 * Checks requests for texts and pictures against a small HTTP server that runs in a thread of its
 * own on this machine. The fixture sets up the paths, binds a port, starts listening and waits
 * until the server runs. Answers never come inside the asking call but while the World is stepped,
 * so the tests step frames until a callback has set its variable. The server must be stopped and
 * its thread joined before the fixture's members go, since the handlers use them.
 */
#include "engine/files/web_request.h"

#include <gtest/gtest.h>
#include <httplib.h>

#include <atomic>
#include <cstdlib>

#include "engine/host/device.h"
#include "tests/support/frames.h"
#include "tests/support/pictures.h"
#include "tests/support/temp_folder.h"

namespace engine {
namespace {

class WebRequests : public testing::Test {
  protected:
    WebRequests() {
        const auto say = [this](const char* path, std::string content) {
            server_.Get(path, [content](const auto&, auto& answer) { answer.set_content(content, "any/thing"); });
        };
        say("/text", "hello");
        say("/empty", "");
        say("/picture", makePng(30, 20));
        // Only the first 80 bytes of a real PNG: it starts like a picture but cannot be decoded.
        say("/cut", makePng(300, 200).substr(0, 80));
        say("/wide", makePng(5000, 2));
        say("/huge", std::string(9'000'000, 'x'));
        const auto redirect = [this](const char* path, const std::string& to) {
            server_.Get(path, [to](const auto&, auto& answer) { answer.set_redirect(to); });
        };
        redirect("/moved", "/text");
        redirect("/to-file", "file://" + folder_.write("secret", "secret"));
        redirect("/circle", "/circle");
        // Counts how many requests are being answered at the same moment and keeps the highest
        // number; the pause makes them overlap.
        server_.Get("/slow", [this](const auto&, auto& answer) {
            most_ = std::max(most_.load(), ++now_);
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
            --now_;
            answer.set_content("slow", "text/plain");
        });
        server_.set_keep_alive_max_count(1);  // else it stops only when old connections run out
        // Up to 16 slow answers can run at once, so the server is not what holds requests back.
        server_.new_task_queue = [] { return new httplib::ThreadPool(16); };
        // The system picks a free port, and binding before the thread starts makes the address
        // known at once.
        base_ = "http://127.0.0.1:" + std::to_string(server_.bind_to_any_port("127.0.0.1"));
        thread_ = std::thread([this] { server_.listen_after_bind(); });
        while (!server_.is_running()) std::this_thread::yield();
    }
    ~WebRequests() override {
        server_.stop();
        // A thread that is still joinable when it is destroyed ends the whole program.
        thread_.join();
        World::reset();
    }

    // Takes the asking function as a parameter, so that getText and getTextOrFile go through the
    // same steps. If no answer comes in time, an empty one is returned and the checks of the
    // caller still run.
    WebAnswer get(const std::string& url, void (*by)(const std::string&, std::function<void(const WebAnswer&)>)) {
        std::optional<WebAnswer> answer;
        by(url, [&](const WebAnswer& given) { answer = given; });
        EXPECT_FALSE(answer) << "answered inside the call";
        EXPECT_TRUE(stepUntil([&] { return answer.has_value(); })) << url;
        return answer.value_or(WebAnswer{});
    }

    TempFolder folder_{"web"};
    httplib::Server server_;
    std::thread thread_;
    std::string base_;
    std::atomic<int> now_ = 0, most_ = 0;
};

TEST_F(WebRequests, TellsTextEmptyTextAndFailureApart) {
    EXPECT_EQ(get(base_ + "/text", getText).text, "hello");
    EXPECT_EQ(get(base_ + "/moved", getText).text, "hello");

    const WebAnswer empty = get(base_ + "/empty", getText);
    EXPECT_EQ(empty.error, "");
    // The text is optional: an empty file gives an empty text, while a failure gives none, and
    // none does not equal "".
    EXPECT_EQ(empty.text, "");

    const WebAnswer missing = get(base_ + "/missing", getText);
    EXPECT_NE(missing.error, "");
    EXPECT_EQ(missing.status, 404);

    // A port where nobody listens, a redirect that leads back to itself and something that is no
    // address at all.
    for (const std::string& url : {std::string("http://127.0.0.1:1/"), base_ + "/circle", std::string("no address")}) {
        const WebAnswer none = get(url, getText);
        EXPECT_NE(none.error, "") << url;
        EXPECT_FALSE(none.text) << url;
    }
}

TEST_F(WebRequests, ReadsFilesOnlyWhereItIsAskedFor) {
    // Percent, space and hash have a meaning in web addresses, but here the path after the scheme
    // must be taken as it stands.
    const std::string file = "file://" + folder_.write("100% sure #1", "local");
    EXPECT_EQ(get(file, getTextOrFile).text, "local");
    EXPECT_EQ(get("file://" + folder_.write("nothing", ""), getTextOrFile).text, "");
    EXPECT_EQ(get(base_ + "/text", getTextOrFile).text, "hello");
    EXPECT_NE(get("file:///missing", getTextOrFile).error, "");

    EXPECT_FALSE(get(file, getText).text);
    EXPECT_FALSE(get(base_ + "/to-file", getText).text);
    // Files may be read only if the caller named one himself; a server cannot lead there by a
    // redirect, not even with getTextOrFile.
    EXPECT_FALSE(get(base_ + "/to-file", getTextOrFile).text);
}

TEST_F(WebRequests, GivesOnlyPicturesThatCanBeShown) {
    const std::pair<const char*, bool> cases[] = {{"/picture", true}, {"/cut", false},  {"/wide", false},
                                                  {"/huge", false},   {"/text", false}, {"/empty", false},
                                                  {"/missing", false}};
    for (const auto& [path, good] : cases) {
        bool answered = false;
        SpritePtr sprite;
        std::string error;
        getSprite(base_ + path, [&](SpritePtr given, const std::string& reason) {
            answered = true;
            sprite = std::move(given);
            error = reason;
        });
        ASSERT_TRUE(stepUntil([&] { return answered; })) << path;
        EXPECT_EQ(sprite != nullptr, good) << path;
        // Sprite and reason exclude each other: a good picture comes with an empty reason, a bad
        // one with a reason and no sprite.
        EXPECT_EQ(error.empty(), good) << path << error;
        if (sprite) {
            EXPECT_EQ(sprite->size, Vec2(30, 20));
            EXPECT_EQ(sprite->name, base_ + path);
        }
    }
}

TEST_F(WebRequests, RunSideBySide) {
    int answers = 0;
    for (int i = 0; i < 40; ++i)
        getText(base_ + "/slow", [&](const WebAnswer& answer) { answers += answer.text == "slow"; });
    // One after the other, 40 answers of 100 ms each would take 4 seconds.
    EXPECT_TRUE(stepUntil([&] { return answers == 40; }));
    EXPECT_GT(most_, 4);
}

TEST_F(WebRequests, AskThisMachineWithoutTheSystemsProxy) {
    // Nothing answers at this proxy, so the request can only succeed by going straight to the
    // server. It is set before the device is set up, and removed at the end because the
    // environment belongs to the whole process.
    setenv("http_proxy", "http://127.0.0.1:1", 1);
    Device::setUp("", folder_.path, "");
    EXPECT_EQ(get(base_ + "/text", getText).text, "hello");
    unsetenv("http_proxy");
}

TEST_F(WebRequests, AnAnswerForAWorldThatIsGoneIsDropped) {
    bool answered = false;
    getText(base_ + "/slow", [&](const WebAnswer&) { answered = true; });
    // The first request is still waiting in its 100 ms pause. The second, asked later from the new
    // World, gives the first answer time to arrive, so its absence means that it was dropped.
    World::reset();
    bool later = false;
    getText(base_ + "/slow", [&](const WebAnswer&) { later = true; });
    EXPECT_TRUE(stepUntil([&] { return later; }));
    EXPECT_FALSE(answered);
}

}  // namespace
}  // namespace engine
