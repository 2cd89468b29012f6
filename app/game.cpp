/*
 * Leads the program from the login scene through the start-up steps into the lobby or a match, and
 * reacts to pausing and resuming. GameStart picks the gateway, prepares the login scene and checks
 * the version; GameInit then runs the stages one after another. Every step reports to one shared
 * Run, whose counters move the bar, open the next stage and finally call init_finish. The flags
 * starting and isInit in AppLink tell whether a run is under way and whether one has been
 * completed.
 */
#include "app/game.h"

#include "account/login_part.h"
#include "account/timer_part.h"
#include "account/user_part.h"
#include "app/game_version.h"
#include "app/scene_login.h"
#include "app/scene_main.h"
#include "app/user_room.h"
#include "board/session/game_part.h"
#include "core/content/text_manage.h"
#include "core/hub/application_manager.h"
#include "core/hub/frame_hub.h"
#include "core/hub/part_mgr.h"
#include "core/resources/resource_manager.h"
#include "core/resources/scene_mgr.h"
#include "core/settings/settings.h"
#include "core/startup/app_link.h"
#include "core/startup/payment_link.h"
#include "core/startup/startup_steps.h"
#include "core/tools/loger.h"
#include "match/search/match_part.h"
#include "net/rpc/grpc_client.h"
#include "net/server_choice.h"

namespace HotFixProject {

// Lives as long as a step's callback still holds the shared pointer, so late reports find their
// counters.
struct Game::Run {
    int stage = 0;
    // The first counter starts again with each stage, the second runs on to total, which covers
    // all stages of the run.
    int reportsOfStage = 0, reports = 0, total = 0;
    std::function<void()> callback;
};

void Game::GameStart() {
    // The gateway must be chosen before GrpcClient::Init, and scene_login::init must precede the
    // version check, whose progress bar and update dialog do nothing until the scene is set up.
    ServerChoice::Init();
    // Labels take their texts when their scene is made.
    TextManaage::InitSetLanguage();
    Manager::SceneMgr::LoadScene("scene_login", [](bool) {
        check_test_version([] {
            GrpcClient::Init();
            scene_login::init();
            GameVersion::CheckUpdate([](bool upToDate) {
                if (upToDate) return GameInit(0, {});
                Loger::Error("更新失败");
                scene_login::OpenLoadVersions();
            });
        });
    });
    ApplicationManager::PauseEvent = [](bool paused) { paused ? OnNactive() : OnActive(); };
}

/// A build that is under review talks to the test gateway: the file host names its number.
void Game::check_test_version(std::function<void()> done) {
    // Three outcomes: an empty file is asked for again after a pause, a failed download goes on
    // with the usual gateway, and a text goes to the test gateway only when it equals P_VERSION
    // character for character.
    const Settings& settings = Settings::current();
    ::Manager::ResourceManager::LoadWebText(
        settings.fileHostUrl() + "Hot/version.txt", [done, &settings](const std::optional<std::string>& text) {
            if (text && text->empty()) {
                nyFramework::ny_update::doLater(
                    "GameInit", [done] { check_test_version(done); }, 2);
                return;
            }
            const std::string own = std::to_string(GameVersion::P_VERSION);
            Loger::Debug("================ 提审版本:" + text.value_or(""));
            Loger::Debug("================ 当前版本:" + own);
            GrpcClient::def_IP = text == own ? settings.testGateway : settings.startGateway;
            done();
        });
}

// --- the steps -------------------------------------------------------------------------------------------------------

void Game::GameInit(int idx, std::function<void()> callback) {
    // A second call during a run is dropped together with its callback. The flag falls again with
    // the last report.
    if (std::exchange(AppLink::instance().starting, true)) return;
    AppLink::instance().loading(true);
    scene_main::fetch();
    const auto run = std::make_shared<Run>();
    run->callback = std::move(callback);
    // The total must be complete before the first stage starts, because a step may report before
    // its call returns.
    for (int stage = idx; stage < StartupSteps::stageCount; ++stage)
        run->total += static_cast<int>(StartupSteps::stage(stage).size());
    startStage(run, idx);
}

// Only reports move a run on, so every stage needs at least one step. The counter is reset before
// the loop for the same reason as above: the first report may come at once.
void Game::startStage(const std::shared_ptr<Run>& run, int stage) {
    run->stage = stage;
    run->reportsOfStage = 0;
    // The result that a step reports is ignored; a failed step counts like a successful one.
    for (const std::string_view step : StartupSteps::stage(stage))
        StartupSteps::instance().run(step, [run](bool) { reported(run); });
}

// With stages of 3 and 2 steps the total is 5: the third report starts the second stage and the
// fifth ends the run.
void Game::reported(const std::shared_ptr<Run>& run) {
    ++run->reports;
    ++run->reportsOfStage;
    const auto share = [&](int reports) { return static_cast<float>(reports) / static_cast<float>(run->total); };
    // The second share lies one report ahead, so the bar keeps gliding while the next step works.
    // After 1 of 42 reports it heads for 2/42, about 4 percent.
    scene_login::setProcess(share(run->reports), share(run->reports + 1));
    AppLink::instance().loading(true);
    // Asked before the end of a stage, since the last report fulfils both conditions and no stage
    // follows it.
    if (run->reports == run->total) {
        // The callback still runs under the starting flag, so a GameInit called from within it
        // would be dropped.
        if (run->callback) run->callback();
        AppLink::instance().loading(false);
        AppLink::instance().starting = false;
        init_finish();
    } else if (run->reportsOfStage == static_cast<int>(StartupSteps::stage(run->stage).size())) {
        startStage(run, run->stage + 1);
    }
}

void Game::init_finish() {
    Loger::Debug("======= 初始化完成 ======== ");
    AppLink::instance().isInit = true;
    MatchPart& match = MatchPart::ins();
    // A room session known by now leads straight into its match; the lobby is not loaded first.
    if (match.roomSes) {
        match.openMatch();
    } else {
        Manager::SceneMgr::LoadScene("scene_main", [](bool) { scene_main::init(); });
    }
}

// --- background ------------------------------------------------------------------------------------------------------

void Game::OnNactive() {
    if (!AppLink::instance().isInit) return;
    GamePart::ClearGame();
    PartMgr::Event(PartEvent::APP_NACTIVE);
}

void Game::OnActive() {
    // Who is signed out on this device stays so: nothing may wake up behind the notice.
    if (!AppLink::instance().isInit || LoginPart::ins().loggedOut) return;
    // Reading the flag also clears it, so one payment causes one refresh and the next return asks
    // for the room again.
    if (std::exchange(PaymentLink::instance().isPay, false))
        // The server may need a moment for what was bought.
        nyFramework::ny_update::doLater(
            "coffer", [] { UserPart::RefreshUserInfo(); }, .5f);
    else
        // After the socket's notices: he may be signed out, or a match found that would outdate the answer.
        nyFramework::ny_update::doLater(
            "OnActive",
            [] {
                if (LoginPart::ins().loggedOut) return;
                askForUserRoom("OnActive", [](const auto* session) { MatchPart::ins().UpdateRome(session); });
            },
            .05f);
    TimerPart::update_time();
    PartMgr::Event(PartEvent::APP_ACTIVE);
}

}  // namespace HotFixProject
