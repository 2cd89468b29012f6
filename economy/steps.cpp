/*
 * Gives named startup steps their bodies and sets the callbacks through which the account and
 * economy links reach the economy's parts. Most steps pass their Report on to a part, so that the
 * part decides when the step ends and with what result. Steps and links work on the same shared
 * parts, so what a step has loaded is what the links later add to, read again or search.
 */
#include "economy/steps.h"

#include <algorithm>

#include "account/account_link.h"
#include "core/startup/startup_steps.h"
#include "economy/avatar/avatar_frame_part.h"
#include "economy/avatar/avatar_part.h"
#include "economy/avatar/avatar_store_part.h"
#include "economy/invite/x_coin_part.h"
#include "economy/owned/economy_link.h"
#include "economy/owned/package_part.h"
#include "economy/owned/prop_part.h"
#include "economy/owned/read_again.h"
#include "economy/sdk/invitation_link.h"
#include "economy/sdk/sdk_steps.h"
#include "economy/shop/store_part.h"

using Report = StartupSteps::Report;

namespace {

/// Heads, clothes, frames and medals.
void fillLooksSteps(StartupSteps& steps) {
    steps.fill("GetAvatarInfo", [](const Report& report) {
        // InitAvatar belongs to startup alone: readLooks below calls GetAvatarInfo again without
        // it.
        AvatarPart::ins().InitAvatar();
        AvatarPart::ins().GetAvatarInfo(report);
    });
    steps.fill("AvatarFramePart::Init", [](const Report& report) { AvatarFramePart::ins().Init(report); });
    steps.fill("AvatarFramePart::LoadFramesInfo",
               [](const Report& report) { AvatarFramePart::ins().LoadFramesInfo(report); });
    steps.fill("AvatarFramePart::LoadMedalsInfo",
               [](const Report& report) { AvatarFramePart::ins().LoadMedalsInfo(report); });
    steps.fill("GetAvatarStore", [](const Report& report) {
        AvatarStorePart::ins().Init();
        AvatarStorePart::ins().InitUserAvatar(report);
    });
    steps.fill("AvatarStorePart::UpdateAvatarList",
               [](const Report& report) { AvatarStorePart::ins().UpdateAvatarList(report); });
}

}  // namespace

void registerEconomySteps() {
    StartupSteps& steps = StartupSteps::instance();
    steps.fill("PropInfo", [](const Report& report) {
        PropPart::ins().InitPropData();
        // The loader's callback carries no result, so the step reports true whenever it is called.
        // The lambda holds its own copy of the report, which stays valid after this body has
        // returned.
        PropPart::ins().LoadNetPropdData([report] { report(true); });
    });
    steps.fill("PropFragment", [](const Report& report) {
        PackagePart::ins().Init();
        PackagePart::ins().LoadFragmentData([report] { report(true); });
    });
    steps.fill("GetStorBuyAmout", [](const Report& report) { StorePart::GetStoreAmout(report); });
    fillLooksSteps(steps);
    steps.fill("XCoinPart::Init", [](const Report& report) { XCoinPart::ins().Init(report); });
    // The code is asked for when the step runs, not at registration. This body takes no Report, so
    // it has no result to tell.
    steps.fill("SDK::Firebase::CreateLink", [] { SDK::Firebase::CreateLink(XCoinPart::ins().InviteCode()); });
    steps.fill("XCoinPart::CheckAutoBand", [](const Report& report) { XCoinPart::ins().CheckAutoBand(report); });
    registerSdkSteps();

    AccountLink::instance().readOwned = readOwnedAgain;

    EconomyLink& link = EconomyLink::instance();
    link.addLooks = [](const RewardList& granted) {
        AvatarFramePart::ins().AddFrames(granted);
        AvatarFramePart::ins().AddMedals(granted);
        AvatarPart::ins().AddAvatar(granted);
        AvatarStorePart::ins().AddAvatar(granted);
    };
    // Called without a Report, unlike in the steps: whoever uses this link is not told when the
    // looks are read.
    link.readLooks = [] {
        AvatarFramePart::ins().Updata(0);
        AvatarFramePart::ins().readMedals();
        AvatarPart::ins().GetAvatarInfo();
        AvatarStorePart::ins().InitUserAvatar();
        AvatarStorePart::ins().readAgain();
    };
    // Searches the list as it is at each call, so dolls added later count too; an empty list gives
    // false.
    link.ownsDoll = [](int doll) { return std::ranges::count(AvatarPart::ins().avatarlist, doll) > 0; };
}
