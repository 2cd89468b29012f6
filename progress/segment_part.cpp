/*
 * Keeps the ladder of tiers, writes the server's answers onto it, and derives from it a single
 * flag: whether a tier that was reached still holds its reward. The ladder comes from two tables,
 * what was taken comes from the server, and the experience that decides which tiers are reached is
 * read from SeasonPart. Each answer goes through take() and ends in RefreshInfo(), which sets the
 * flag. InitSegmentInfo() has to run before the first LoadSegmentInfo(), since an answer is
 * written onto tiers that already exist.
 */
#include "progress/segment_part.h"

#include <algorithm>

#include "account/account_link.h"
#include "core/content/data_manager.h"
#include "core/content/number_cells.h"
#include "economy/rewards/goods_ctrl.h"
#include "economy/sdk/first_pay_part.h"
#include "net/clients/task.h"
#include "net/rpc/ask_until.h"
#include "net/rpc/reply_head.h"
#include "progress/gift_box.h"
#include "progress/season_part.h"
#include "ui/panels/pop_manager.h"

SegmentPart& SegmentPart::ins() {
    static SegmentPart part;
    return part;
}

// 0 when the experience fits no tier; UnLockPart compares this number with the tier that a gate
// asks for.
int SegmentPart::HeightSegment() const {
    const auto tier = DataManager::GetSegment(SeasonPart::ins().latestExp);
    return tier ? tier->ID : 0;
}

void SegmentPart::NotReceive(bool value) {
    // The new value is in place before the event goes out, so a listener that asks NotReceive()
    // gets it. Setting the same value again raises nothing.
    if (std::exchange(notReceive_, value) != value) PartMgr::Event(PartEvent::CHANGE_SEGMENTREWORD);
}

// --- the ladder ------------------------------------------------------------------------------------------------------

void SegmentPart::InitSegmentInfo() {
    AddPartListner(PartEvent::CHANGE_SEASON);
    AddPartListner(PartEvent::CHANGE_SEGMENT_HIGHEST);
    LoadSegmentData();
}

void SegmentPart::LoadSegmentData() {
    // Starts from an empty list, so a second call doesn't double the tiers.
    SegmentReworadList.clear();
    const auto rewards = DataManager::GetConfigs<Config::data_02_1_SegmentRewrad>();
    for (const auto& row : DataManager::GetConfigs<Config::data_02_Segment>()) {
        const auto tier = std::make_shared<SegmentReworadData>();
        tier->Segmentid = row->ID;
        tier->Exp = row->Exp;
        // The two tables are joined by equal experience, not by ID. If several rewards share it,
        // the last one counts; without a match Reworadid stays 0.
        for (const auto& reward : rewards)
            if (reward->Exp == tier->Exp) tier->Reworadid = reward->ID;
        SegmentReworadList.push_back(tier);
    }
    // Everybody has the first tier.
    if (!SegmentReworadList.empty()) SegmentReworadList.erase(SegmentReworadList.begin());
}

void SegmentPart::LoadSegmentInfo(std::function<void()> func) {
    askUntil(GClientTask::GetLevelRewardList, {}, {"LoadSegmentInfo", 1}, succeeded(NoHead::IsSuccess),
             [=, this](const std::shared_ptr<Task::GetLevelRewardListRsp>& reply) {
                 // The ladder and the flag are up to date before `func` runs.
                 take(reply);
                 if (func) func();
             });
}

void SegmentPart::take(const std::shared_ptr<Task::GetLevelRewardListRsp>& reply) {
    for (const Tier& tier : SegmentReworadList) {
        // Forgets the earlier mark first: a tier that this answer leaves out then counts as not
        // taken, as it must after a change of season.
        if (tier->levelReward) tier->levelReward->set_receive_status(Task::RsUnknown);
        bool received = false;
        for (Task::LevelReward& record : *reply->mutable_level_reward_list()) {
            if (record.integral() != tier->Segmentid) continue;
            // Points at the record inside the reply and shares ownership of the whole reply, which
            // therefore lives as long as a tier uses it.
            tier->levelReward = {reply, &record};
            received |= tier->received();
        }
        // Several records may name one tier. The last is kept, but one that says received is
        // enough: with received first and not received second, the second is kept and marked as
        // received.
        if (received) tier->levelReward->set_receive_status(Task::RaReceived);
    }
    RefreshInfo();
}

void SegmentPart::RegainSementInfo(std::function<void()> finish) {
    LoadSegmentInfo([finish] {
        // OnPartEvent() answers this event with RefreshInfo() alone and asks the server nothing,
        // so no loop arises.
        PartMgr::Event(PartEvent::CHANGE_SEGMENT_HIGHEST);
        if (finish) finish();
    });
}

void SegmentPart::RefreshInfo() {
    const int reached = SeasonPart::ins().latestExp;
    // Reaching the exact number is enough: with 100 experience a tier of 100 counts and one of 101
    // doesn't. A tier without an answer counts as not taken.
    NotReceive(std::ranges::any_of(SegmentReworadList,
                                   [=](const Tier& tier) { return !tier->received() && tier->Exp <= reached; }));
}

void SegmentPart::OnPartEvent(PartEvent e, const engine::Data&) {
    // Whatever is not this event is handled as a new season, so listening to a third event needs a
    // branch of its own here.
    if (e == PartEvent::CHANGE_SEGMENT_HIGHEST) return RefreshInfo();
    // A new season: whatever the popup on screen offers has passed.
    NotReceive(false);
    PopManager::ins().ClosePop();
    RegainSementInfo();
}

// --- collecting a reward ---------------------------------------------------------------------------------------------

void SegmentPart::SegmentReworadData::setStatus(Task::ReceiveStatus status) {
    // Before the first answer the tier gets a record of its own; later the mark is written into
    // the server's reply that the tier points into.
    if (!levelReward) levelReward = std::make_shared<Task::LevelReward>();
    levelReward->set_receive_status(status);
}

namespace {

/// What was granted, with those entries of the table that the server doesn't count as things.
void showReward(const SegmentPart::SegmentReworadData& tier, RewardList granted) {
    constexpr int SpinTickets = 4_item;
    const auto row = DataManager::GetConfig<Config::data_02_1_SegmentRewrad>(tier.Reworadid);
    // Without a row in the table just the server's own items are shown.
    const Config::Lists listed = row ? row->reward : Config::Lists();
    for (const Config::Numbers& reward : listed) {
        const int id = Config::numberIn(reward, 0);
        const std::string type = itemType(id);
        const bool told = std::ranges::any_of(granted, [id](const auto& item) { return item.id() == id; });
        // An item that the server has named is skipped, so its count stands and the thing isn't
        // shown twice. Of the others only these two types and the tickets are added.
        if (told || (type != "system" && type != "skill" && id != SpinTickets)) continue;
        Common::RewardItem& item = *granted.Add();
        item.set_id(id);
        item.set_count(Config::numberIn(reward, 1));
    }
    HotFixProject::Controller::showRewards(std::move(granted), boxAmong(listed));
}

}  // namespace

void SegmentPart::GetSegmentReword(const Tier& tier) {
    // Marked before the answer, so the tier reads as received while the request is under way. The
    // flag behind NotReceive() is not recomputed until the answer is in.
    tier->setStatus(Task::RaReceived);
    Task::ReceiveLevelRewardReq request;
    request.set_integral(tier->Segmentid);
    GClientTask::ReceiveLevelReward(std::move(request),
                                    [this, tier](const std::shared_ptr<Task::ReceiveLevelRewardRsp>& reply) {
                                        if (succeeded(reply, NoHead::IsSuccess)) {
                                            // Set once more, because a take() between request and
                                            // answer may have reset the mark or put another record
                                            // in its place.
                                            tier->setStatus(Task::RaReceived);
                                            RefreshInfo();
                                            return showReward(*tier, reply->level_reward().reward_items());
                                        }
                                        toastFailureAndReadAgain(reply);
                                        // Withdraws the early mark at once; the reload that
                                        // follows then brings what the server has on record.
                                        tier->setStatus(Task::RaNotReceive);
                                        RegainSementInfo();
                                    });
}

// --- popups ----------------------------------------------------------------------------------------------------------

void SegmentPart::ManagePopPanelOpen() {
    // One that is up has nothing more to say when the player is through with it.
    const auto show = [](const char* popup, int message) {
        if (!HotFixProject::Manager::UIManager::Instance().CheckOpen(popup)) PopManager::ins().ShowPop(popup, message);
    };
    // The three checks don't exclude each other: one call can hand over several popups, in this
    // order.
    if (FirstPayPart::ins().OpenFirstPayPanel()) show("FirstPayCtrl", 1);
    if (NotReceive()) show("SegmentUpCtrl", 2);
    if (FirstPayPart::ins().OpenEvaluatePanel()) show("EvaluateCtrl", 5);
}
