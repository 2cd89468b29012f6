/*
 * Checks the timing of frames at three levels: the pace alone with an invented clock, the real
 * loop with a window that is hidden for a while, and whole clients in other processes that advance
 * only on request. The clients are this same test program, which main() turns into a client.
 */
#include "engine/host/main_loop.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <thread>

#include "engine/base/clock.h"
#include "engine/scene/world.h"
#include "tests/support/stepped_client.h"
#include "tests/support/temp_folder.h"

namespace engine {
namespace {

// On Linux this path leads to the program that is running.
const std::string OwnProgram = "/proc/self/exe";

TEST(FramePace, GivesSixtyFramesASecondAndNoLongOnes) {
    double now = 100;
    FramePace pace(now);
    float total = 0;
    int frames = 0;
    for (; now < 101; ++frames) {
        total += pace.begin(now);
        now += .003;  // the frame's own work
        // No time really passes: the wait is added to the clock, so 3 ms of work and about 13.7 ms
        // of waiting make one frame of a sixtieth.
        now += std::max(0., pace.wait(now));
    }
    EXPECT_NEAR(frames, 60, 1);
    EXPECT_NEAR(total, 1, .02f);

    now += 10;
    // A gap of ten seconds is cut to a third of a second. An hour announced through skip() is left
    // out altogether, and just the .01 after it counts.
    EXPECT_FLOAT_EQ(pace.begin(now), 1 / 3.f);
    EXPECT_LE(pace.wait(now), 1 / 60.);
    now += 3600;  // in the background
    pace.skip(now);
    EXPECT_LT(pace.begin(now + .01), .02f);
}

/// Hides the window in the middle of its life, and closes it at the end.
class Visitor final : public Component {
  public:
    std::vector<float> frames;

  private:
    void update(float seconds) override {
        frames.push_back(seconds);
        if (frames.size() == 15) {
            tellWindow(SDL_WINDOWEVENT_MINIMIZED);
            // No update runs while the window is minimised, so another thread has to bring it
            // back.
            back_ = std::thread([] {
                SDL_Delay(400);
                tellWindow(SDL_WINDOWEVENT_RESTORED);
            });
        }
        if (frames.size() == 30) {
            // The thread must be joined before the component goes, since destroying a running
            // std::thread ends the program.
            back_.join();
            SDL_Event quit{.type = SDL_QUIT};
            SDL_PushEvent(&quit);
        }
    }
    static void tellWindow(Uint8 what) {
        SDL_Event event{.type = SDL_WINDOWEVENT};
        event.window.event = what;
        SDL_PushEvent(&event);
    }
    std::thread back_;
};

TEST(MainLoop, RunsNoFramesInTheBackgroundAndNoLongOneAfterwards) {
    setenv("SDL_VIDEODRIVER", "dummy", 0);
    {
        Window window({.title = "loop", .width = 75, .height = 150, .hidden = true});
        const Ref<Node> node = Node::make("visitor");
        node->setParent(&World::instance().survivors());
        Visitor& visitor = node->add<Visitor>();
        const double start = monotonicSeconds();
        runFrames(window);
        // Thirty frames take about .5 seconds and the hidden time .4, which leaves a little room
        // below .9.
        EXPECT_GT(monotonicSeconds() - start, .85);
        ASSERT_EQ(visitor.frames.size(), 30u);
        EXPECT_LT(visitor.frames[15], .2f) << "the first one afterwards";
    }
    World::reset();
}

TEST(SteppedClients, RunTheirFramesOnlyWhenAsked) {
    SteppedClient first(OwnProgram), second(OwnProgram);
    first.step(10);
    first.step(.5f, 4);
    // One frame of 10 seconds and four of .5 make 5 frames and 12 seconds. The second client was
    // not asked for any and stays at 0.
    EXPECT_EQ(first.ask("count"), "5 frames 0 presses");
    EXPECT_EQ(first.ask("seconds"), "12");
    EXPECT_EQ(second.ask("count"), "0 frames 0 presses");

    EXPECT_EQ(first.ask("pause"), "ok");
    first.step();
    EXPECT_EQ(first.ask("count"), "5 frames 0 presses");
    first.ask("resume");
    first.step();
    EXPECT_EQ(first.ask("count"), "6 frames 0 presses");
}

TEST(SteppedClients, AreTouchedAndLookedAt) {
    const TempFolder folder("stepped");
    SteppedClient client(OwnProgram);
    client.step();
    for (const char* line : {"press 150 300", "release 150 300", "press 5 5", "release 5 5"})
        EXPECT_EQ(client.ask(line), "ok");
    // The first press hits the target of 200 x 200 in the middle of the window and the second
    // misses it. Neither adds a frame.
    EXPECT_EQ(client.ask("count"), "1 frames 1 presses");
    for (const char* line : {"press 150 300", "release 150 300", "type wüll", "key Backspace", "type e!"})
        EXPECT_EQ(client.ask(line), "ok");
    client.step();
    // Backspace removes one l from wüll, and the rest is typed behind it.
    EXPECT_EQ(client.ask("written"), "wüle!");
    EXPECT_EQ(client.ask("shot " + (folder.path / "a picture.png").string()), "ok");
    EXPECT_GT(std::filesystem::file_size(folder.path / "a picture.png"), 100u);
}

TEST(SteppedClients, AnswerMistakesAndEnd) {
    SteppedClient client(OwnProgram);
    // The first space ends the command's name; further ones belong to the text and are kept.
    EXPECT_EQ(client.ask("say  what  I say"), " what  I say");
    // The two pictures fail differently: the first path has no folder to write to, while /dev/full
    // can be opened but refuses what is written.
    for (const char* line :
         {"", "fly", "key none", "step", "step x", "press 1", "shot /missing/folder/a.png", "shot /dev/full"})
        EXPECT_TRUE(client.ask(line).starts_with("error: ")) << line;
    EXPECT_EQ(client.ask("quit"), "ok");
    EXPECT_THROW(client.ask("count"), std::runtime_error);
}

}  // namespace
}  // namespace engine
