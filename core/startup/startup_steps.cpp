/*
 * Holds the fixed table of start-up steps and runs what modules have filled in for them. fill()
 * checks a name against the table and stores the part; run() starts the parts of a step in order
 * and counts their reports. Each part goes through attempt(), which repeats it if it throws, and
 * through a Once, which keeps repeated reports from upsetting the count.
 */
#include "core/startup/startup_steps.h"

#include <algorithm>
#include <array>
#include <memory>
#include <stdexcept>
#include <vector>

#include "core/hub/frame_hub.h"
#include "core/tools/guard.h"

namespace {

const std::array<std::vector<std::string_view>, StartupSteps::stageCount> stages{{
    {"GetConfig", "PartInit", "SDKInit", "ViolateInfo"},
    {"SysInit", "MgrInit"},
    {"SignIn", "InitRenamerCount"},
    {"initCoffer", "initZego", "UpdateServiceTime", "GetUserHead", "SDK::AppLovin::InitSdk"},
    {"InitGuide", "SiginInfo", "DailyTimeInfo", "PropInfo", "PropFragment", "SocialInfo", "ChatRoomInfo", "SeasonInfo",
     "GetAvatarInfo", "GetFirstOrder", "GetMapInfo", "GetStorBuyAmout", "AvatarFramePart::Init",
     "AvatarFramePart::LoadFramesInfo", "AvatarFramePart::LoadMedalsInfo", "GetAvatarStore",
     "AvatarStorePart::UpdateAvatarList", "XCoinPart::Init", "VoiceChatPart::UpdatePropTime"},
    {"SDK::Firebase::CreateLink", "XCoinPart::CheckAutoBand", "checkInGame", "checkInRoom", "checkPay", "UnLockInfo",
     "SegmentInfo"},
    {"GetVoiceChat", "CheckInviteRoom", "CheckMatch"},
}};

/// Passes on the first report only, and knows whether there was one.
struct Once {
    StartupSteps::Report report;
    bool done = false;

    void operator()(bool value) {
        // A second report would lower the count in run() twice and end the step while another part
        // is still busy.
        if (std::exchange(done, true)) return;
        // The report is moved out first, so what it captured is freed after the call even if the
        // step keeps its callback.
        std::exchange(report, nullptr)(value);
    }
};

// A part that reported and then threw is not repeated, since its step may already have moved on.
// The retry captures copies of the step and its name, and shares the same Once.
void attempt(const std::string& name, const StartupSteps::Step& step, const std::shared_ptr<Once>& once) {
    if (guarded("start-up step", name, [&] { step([once](bool value) { (*once)(value); }); }) || once->done) return;
    nyFramework::ny_update::doLater(
        "GameInit", [=] { attempt(name, step, once); }, 2);
}

}  // namespace

StartupSteps& StartupSteps::instance() {
    static StartupSteps steps;
    return steps;
}

std::span<const std::string_view> StartupSteps::stage(int number) {
    // Numbers run from 0 to 6; others throw, and -1 does too, because the cast makes it a huge
    // index.
    return stages.at(static_cast<std::size_t>(number));
}

void StartupSteps::fill(const std::string& name, Step step) {
    // A misspelt name fails here instead of leaving a part that no stage ever starts.
    const bool known = std::ranges::any_of(stages, [&](const auto& names) { return std::ranges::count(names, name); });
    if (!known) throw std::invalid_argument("start-up has no step " + name);
    steps_[name].push_back(std::move(step));
}

void StartupSteps::fill(const std::string& name, std::function<void()> action) {
    fill(name, [action = std::move(action)](const Report& report) {
        action();
        report(true);
    });
}

void StartupSteps::run(std::string_view name, Report report) const {
    const auto step = steps_.find(name);
    if (step == steps_.end()) return report(true);
    // Shared, because reports may arrive after run() has returned. With two parts it goes 2, 1, 0,
    // and the last report's value is the one passed on.
    const auto missing = std::make_shared<std::size_t>(step->second.size());
    for (const Step& part : step->second)
        attempt(step->first, part, std::make_shared<Once>([missing, report](bool value) {
                    if (--*missing == 0) report(value);
                }));
}
