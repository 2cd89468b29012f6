/*
 * Fills the steps of the start with a test's own function and checks how GameInit runs them: a
 * stage begins once each step of the one before has reported, and the end of the last stage counts
 * as a finished start. Two tests use the registered steps instead and run a single one by its
 * name. Step and stepUntil move the game's time, so waits and retries are measured in game
 * seconds.
 */
#include "app/steps.h"
#include "core/startup/game_manager.h"
#include "core/startup/payment_link.h"
#include "match/steps.h"
#include "protocol/economy/activity.pb.h"
#include "tests/app/startup_fixture.h"

namespace {

using HotFixProject::Game;
using Names = std::vector<std::string>;

class StartupRunner : public StartupTest {
  protected:
    // Each lambda owns copies of step and of the name, since it is called after this loop has
    // ended. What step captures by reference must outlive the run.
    template <class Step>
    void fillAll(Step step) {
        for (int stage = 0; stage < StartupSteps::stageCount; ++stage)
            for (const std::string_view name : StartupSteps::stage(stage))
                StartupSteps::instance().fill(
                    std::string(name), [=, name = std::string(name)](const auto& report) { step(name, report); });
    }
    static Names namesFrom(int stage) {
        Names names;
        for (; stage < StartupSteps::stageCount; ++stage)
            for (const std::string_view name : StartupSteps::stage(stage)) names.emplace_back(name);
        return names;
    }

    Names started;
};

TEST_F(StartupRunner, AStageWaitsForAllOfTheOneBefore) {
    std::map<std::string, StartupSteps::Report> waiting;
    fillAll([&](const std::string& name, const StartupSteps::Report& report) {
        started.push_back(name);
        waiting[name] = report;
    });
    Game::GameInit(0, {});
    std::size_t expected = 0;
    for (int stage = 0; stage < StartupSteps::stageCount; ++stage) {
        const auto names = StartupSteps::stage(stage);
        expected += names.size();
        Game::GameInit(0, [] { FAIL() << "one run at a time"; });
        // Reports from the last step to the first, to show that their order does not matter. The
        // first stage has 4 steps and the second 2, so started stays at 4 until the fourth step
        // reports and then grows to 6. Had a second report counted as another step, it would have
        // grown early.
        for (std::size_t i = names.size(); i-- > 0;) {
            ASSERT_EQ(started.size(), expected) << "before " << names[i];
            EXPECT_FALSE(AppLink::instance().isInit);
            const auto report = waiting.at(std::string(names[i]));
            report(false);  // the value says nothing
            report(true);   // nor does a second report
        }
    }
    EXPECT_EQ(started, namesFrom(0));
    EXPECT_EQ(started.size(), 42u);
    EXPECT_EQ(finished(), 1);
    EXPECT_EQ(scenes(), Names{"scene_main"});

    // The phone's answer of the first run may come once more during the next one.
    const auto late = waiting;
    started.clear();
    Game::GameInit(1, {});
    // Replays all 42 old reports into a run that has just started the 2 steps of the second stage.
    // If they counted, the third stage would begin and started would go beyond 2.
    for (const auto& [name, report] : late) report(true);
    EXPECT_EQ(started.size(), 2u);
    for (int stage = 1; stage < StartupSteps::stageCount; ++stage)
        for (const std::string_view name : StartupSteps::stage(stage)) waiting.at(std::string(name))(true);
    EXPECT_EQ(finished(), 2);
}

/// As when an account is replaced: everything but the configuration is read again behind the loading panel.
TEST_F(StartupRunner, AllMayHappenWithinOneCall) {
    fillAll([&](const std::string& name, const StartupSteps::Report& report) {
        started.push_back(name);
        report(true);
    });
    Names events;
    AppLink::instance().loading = [&](bool open) {
        if (events.empty() || events.back() != (open ? "open" : "close")) events.push_back(open ? "open" : "close");
    };
    Game::GameInit(1, [&] {
        events.push_back("callback");
        // The callback comes while the panel is open and before isInit is set. The run is still
        // going on then, so a GameInit from inside it is ignored.
        EXPECT_FALSE(AppLink::instance().isInit);
        Game::GameInit(0, [] { FAIL() << "this run has not ended yet"; });
    });
    EXPECT_EQ(started, namesFrom(1));
    EXPECT_EQ(started.size(), 38u);
    EXPECT_EQ(events, (Names{"open", "callback", "close"}));
    EXPECT_EQ(finished(), 1);
}

TEST_F(StartupRunner, AStepThatThrowsHoldsUpOnlyItsStage) {
    bool broken = true;
    fillAll([&](const std::string& name, const StartupSteps::Report& report) {
        started.push_back(name);
        if (name == "PartInit" && broken) throw std::runtime_error("no such part");
        report(true);
    });
    Game::GameInit(0, {});
    EXPECT_EQ(started, (Names{"GetConfig", "PartInit", "SDKInit", "ViolateInfo"}));
    broken = false;
    // The failed step is tried again after about two seconds: not yet at 1.9, but by 2.1. Its
    // three neighbours are not repeated, so 42 steps make 43 starts.
    nyFramework::ny_update::Step(1.9f);
    EXPECT_EQ(finished(), 0);
    nyFramework::ny_update::Step(.2f);
    EXPECT_EQ(finished(), 1);
    EXPECT_EQ(started.size(), 43u);
}

TEST_F(StartupRunner, GoodsAreWaitedForOnlyAMoment) {
    registerAppSteps();
    PaymentLink& payment = PaymentLink::instance();
    payment = {};
    const auto waitedFor = [] {
        int reports = 0;
        float seconds = 0;
        StartupSteps::instance().run("initCoffer", [&](bool) { ++reports; });
        // Measures the wait in quarter seconds, up to 10. The 5 seconds after it would bring out a
        // second report, such as one from a time limit that runs on after the goods have come.
        for (; reports == 0 && seconds < 10; seconds += .25f) nyFramework::ny_update::Step(.25f);
        for (int i = 0; i < 20; ++i) nyFramework::ny_update::Step(.25f);
        EXPECT_EQ(reports, 1);
        return seconds;
    };
    EXPECT_EQ(waitedFor(), 0) << "nothing can be bought here";

    double asked = -1;
    payment.InitCoffer = [&] { asked = nyFramework::ny_update::TotalTime; };
    EXPECT_EQ(waitedFor(), 3);
    payment.hasGoods = [&] { return nyFramework::ny_update::TotalTime - asked >= 1; };
    EXPECT_EQ(waitedFor(), 1);
    payment = {};
}

TEST_F(StartupRunner, TheTutorialBeginsAgainUntilItsMatchIsWon) {
    registerMatchSteps();
    const auto stepFor = [&](int status) {
        Activity::NoviceRecordGetRsp reply;
        reply.set_status(status);
        server.put("NoviceRecordGet", reply);
        bool done = false;
        StartupSteps::instance().run("InitGuide", [&](bool) { done = true; });
        EXPECT_TRUE(stepUntil([&] { return done; }));
        return GuidePart::GuideStep;
    };
    // Status 8 still goes back to step 1, 9 moves on to 10, and 12 stays as it is.
    for (const auto& [status, step] : {std::pair{0, 1}, {8, 1}, {9, 10}, {10, 10}, {12, 12}})
        EXPECT_EQ(stepFor(status), step) << status;

    Manager::GameManager::TEST = true;
    // The first reading uses this up: status 12 gives step 1 once and step 12 the next time.
    engine::Preferences::set("TestGuide", "true");
    EXPECT_EQ(stepFor(12), 1) << "a tester asked for it once";
    EXPECT_EQ(stepFor(12), 12);
    Manager::GameManager::TEST = false;

    server.take("NoviceRecordGet");
    const long before = server.asked("NoviceRecordGet");
    bool done = false;
    StartupSteps::instance().run("InitGuide", [&](bool) { done = true; });
    // Without an answer the step keeps asking and does not report, so its stage would wait. The
    // empty reply below, with status 0, is enough to end it.
    ASSERT_TRUE(stepUntil([&] { return server.asked("NoviceRecordGet") == before + 2; })) << "it asks again";
    EXPECT_FALSE(done);
    server.put("NoviceRecordGet", Activity::NoviceRecordGetRsp());
    EXPECT_TRUE(stepUntil([&] { return done; }));
}

}  // namespace
