/*
 * Drives the tutorial one step object at a time. Init starts from the lobby and opens the overlay;
 * Guide stores the number, has create make the step and starts it through begin. When the step
 * ends, onGuideFinish calls Guide with the next number, until create gives nothing and the overlay
 * closes. Lead puts a detour in front of the present step. GuideStep, guide and Ctrl are static,
 * so there is one tutorial at a time, and Leave drops the last two.
 */
#include "match/guide/guide_part.h"

#include <utility>

#include "account/events/apps_flyer.h"
#include "account/user_part.h"
#include "board/session/game_part.h"
#include "core/content/config_rows.h"
#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/hub/part_mgr.h"
#include "core/tools/loger.h"
#include "core/tools/number_parser.h"
#include "net/clients/activity.h"
#include "progress/season_part.h"
#include "ui/panels/ui_manager.h"

using HotFixProject::Controller::GuideCtrl;
using HotFixProject::Manager::UIManager;

void GuidePart::open(std::function<void()> opened) {
    const auto take = [opened = std::move(opened)](bool) {
        Ctrl = UIManager::Instance().GetCtrl<GuideCtrl>(false);
        opened();
    };
    const auto known = UIManager::Instance().GetCtrl<GuideCtrl>(false);
    // Of a panel that is open already nobody is told.
    if (known && known->isOpen && known->gameObject) return take(true);
    UIManager::Instance().Open<GuideCtrl>(take);
}

void GuidePart::Init() {
    if (!create || !UIManager::Instance().isRegistered(GuideCtrl::ClassName)) return;
    open([] {
        // A match of the tutorial that was lost on the way begins anew; who is still new is led to a real one each
        // time.
        const int step = stepAfter(GuideStep);
        Guide(step > LastStep && UserPart::isNovice() ? LastStep : step);
    });
}

// create must be set by now: calling an empty std::function throws.
void GuidePart::Guide(int step) {
    Loger::Debug("============ 引导： " + std::to_string(step));
    // Only a changed number is announced: going from 3 to 4 sends the event and the report, while
    // Lead's return with the same number just begins the step again.
    if (std::exchange(GuideStep, step) != step) {
        PartMgr::Event(PartEvent::CHANGE_GUIDE);
        report(step);
    }
    begin(create(step), onGuideFinish);
    if (guide) return;
    UIManager::Instance().Close(GuideCtrl::ClassName);
    if (Ctrl) Ctrl->Close();
}

void GuidePart::report(int step) {
    constexpr float AgainAfterSeconds = 2;
    Activity::NoviceRecordUpdateReq request;
    request.set_status(step);
    GClientActivity::NoviceRecordUpdate(request, [step](const std::shared_ptr<Activity::NoviceRecordUpdateRsp>& reply) {
        if (!reply) {
            unheard_ = true;
            // A later step tells of this one as well.
            const auto again = [step] {
                if (step == GuideStep) report(step);
            };
            return nyFramework::ny_update::doLater("GuidePart.report", again, AgainAfterSeconds);
        }
        // Only the first answer after a failure gets past here; when nothing was missed there is
        // nothing to fetch again.
        if (!std::exchange(unheard_, false)) return;
        // What the tutorial's match has brought may be booked only now, the new tier as well.
        UserPart::RefreshUserInfo();
        SeasonPart::ins().Init([](bool) {});
    });
}

void GuidePart::begin(Step next, std::function<void()> finish) {
    if (guide) guide->Clear();
    guide = std::move(next);
    if (!guide) return;
    guide->guide_finish = std::move(finish);
    guide->OnGuide();
}

void GuidePart::Lead(Step way) {
    open([way = std::move(way)] {
        begin(way, [] {
            keepForNow();
            Guide(GuideStep);
        });
    });
}

void GuidePart::Leave() {
    if (guide) guide->Clear();
    guide = nullptr;
    Ctrl = nullptr;
    game_init = false;
}

void GuidePart::keepForNow() {
    // The unused capture is a second owner of the step; it goes with the callback, after the
    // running call has returned.
    nyFramework::ny_update::doLater(
        "GuidePart", [ended = guide] {}, 0);
}

void GuidePart::onGuideFinish() {
    keepForNow();
    // Kept before Guide moves GuideStep on: with 3 done, 4 begins, and it is 3 that is compared
    // and reported below.
    const int done = GuideStep;
    Guide(done + 1);
    if (done < FirstStepAfterTheMatch) SDK::AppsFlyer::Guide(done);
}

bool GuidePart::CanPlay() {
    constexpr int HighestLevel = 11006_define;
    const auto limit = DataManager::GetConfig<Config::data_00_define>(HighestLevel, false);
    // Without the row there is no upper bound. The bound itself still passes: with a value of 10,
    // level 10 goes on and level 11 gets no hints.
    if (limit && nyFramework::ny_Parser::toInt(limit->Value) < UserPart::Level()) return false;
    if (game_init || !GamePart::own_turn() || Game::game_logic2::checking()) return false;
    const VexMatch3::PlayerInfo* own = GamePart::GetPlayerInfo(UserPart::Uid);
    if (own && own->remain_play_times() > 0) return true;
    Loger::Debug("玩家步数用完了");
    return false;
}
