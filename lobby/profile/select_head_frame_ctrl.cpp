/*
 * Fills two lists with the heads and frames that the player owns and turns his taps into choices.
 * A tap is sent back to the whole list, so that one item lifts and the others sink. A use goes to
 * the account first, and the mark moves when it is accepted. A frame whose time has run out leads
 * to a delayed question about it. Part events reload the lists or renew the marks.
 */
#include "lobby/profile/select_head_frame_ctrl.h"

#include <algorithm>

#include "account/user_part.h"
#include "economy/avatar/avatar_frame_part.h"
#include "economy/avatar/avatar_part.h"
#include "engine/elements/controls.h"
#include "ui/panels/followed_table.h"

using nyFramework::ny_update;

namespace HotFixProject::Controller {
namespace {

template <class Item>
std::unique_ptr<ScrollView_Multi<Item>> makeList(engine::Node& viewport) {
    auto list = std::make_unique<ScrollView_Multi<Item>>(viewport.at("Content"), &viewport.at("item"), true);
    list->setView = {.paddingleft = 15, .paddingtop = 130, .paddingbottom = 24, .spacing = {10, 12}, .ConstrainCout = 3};
    return list;
}

}  // namespace

void SelectHeadFrameCtrl::Init() {
    ScreenCtrl::Init();
    heads_ = makeList<HeadItem>(child("HeadView/Viewport"));
    frames_ = makeList<FrameItem>(child("FrameView/Viewport"));
    heads_->itemAction = [this](const std::string& event, const engine::Data& head) {
        // An event without a number counts as id 0, the own picture; for frames below, 0 is the
        // plain one.
        headEvent(event, static_cast<int>(head.integer().value_or(0)));
    };
    frames_->itemAction = [this](const std::string& event, const engine::Data& frame) {
        frameEvent(event, static_cast<int>(frame.integer().value_or(0)));
    };
    tabs_ = std::make_unique<ProfileTabs>(
        child("TgMenu"),
        std::vector<ProfileTabs::Tab>{{"tg_Head", child("HeadView")}, {"tg_Frame", child("FrameView")}}, "Text");
    // The time that is left of each is written only while they are seen.
    control<engine::Toggle>("TgMenu/tg_Frame").changed.add([this](bool on) {
        if (on) LoadFrames();
    });
    AddPartListner(PartEvent::CHANGE_FRAME, [this] { LoadFrames(); });
    AddPartListner(PartEvent::UPDATE_USERINFO, [this] { markUsed(); });
    AddPartListner(PartEvent::CHANGE_AVATARHEAD, [this] { LoadHeads(); });
    followTable<Config::data_07_Avatar>("selectavatar", &SelectHeadFrameCtrl::LoadHeads);
}

void SelectHeadFrameCtrl::Open() {
    ScreenCtrl::Open();
    LoadHeads();
    LoadFrames();
}

void SelectHeadFrameCtrl::Close() {
    // Lowers a lifted head before the screen closes. The list doesn't exist until Init has run,
    // hence the check.
    if (heads_) heads_->ToItemEvent(LookItem::Tapped, LookItem::Nobody);
    ScreenCtrl::Close();
}

void SelectHeadFrameCtrl::LoadHeads() {
    heads_->Clear();
    constexpr int OwnPicture = 0;
    // The own picture is offered only if there is one.
    if (!UserPart::userinfo->basic_info().avatar().empty()) heads_->Add()->show(OwnPicture);
    for (const int head : AvatarPart::ins().avatarlist) heads_->Add()->show(head);
}

void SelectHeadFrameCtrl::LoadFrames() {
    constexpr int Plain = 0;
    frames_->Clear();
    // The plain frame comes first and is shown without an end, so it gets no countdown.
    frames_->Add()->show(Plain);
    for (const Props::UserAvatarFrame& frame : AvatarFramePart::ins().FrameList)
        frames_->Add()->show(frame.avatar_frame_id(), frame.expire_unix());
}

// Moves the marks in both lists without rebuilding them, so a lifted item stays lifted.
void SelectHeadFrameCtrl::markUsed() {
    const Common::UserBasicInfo& card = UserPart::userinfo->basic_info();
    heads_->ToItemEvent(LookItem::InUse, card.game_doll());
    frames_->ToItemEvent(LookItem::InUse, card.avatar_frame());
}

void SelectHeadFrameCtrl::headEvent(const std::string& event, int head) {
    if (event == LookItem::Tap) return heads_->ToItemEvent(LookItem::Tapped, head);
    // What is left after Tap is Use, since heads have no countdown. The copied view tells whether
    // the screen still exists when the answer comes; without it the lists could be touched too
    // late.
    AvatarPart::ins().SetGameDoll(head, [this, head, view = gameObject](bool accepted) {
        if (accepted && view) heads_->ToItemEvent(LookItem::InUse, head);
    });
}

void SelectHeadFrameCtrl::frameEvent(const std::string& event, int frame) {
    if (event == LookItem::Tap) return frames_->ToItemEvent(LookItem::Tapped, frame);
    // Must be sorted out before the request below, or an ended frame would be put on.
    if (event == LookItem::TimeOut) return lookAgain(frame);
    UserPart::SetFragment(frame, [this, frame, view = gameObject](bool accepted) {
        if (accepted && view) frames_->ToItemEvent(LookItem::InUse, frame);
    });
}

void SelectHeadFrameCtrl::lookAgain(int frame) {
    constexpr float Pause = 5;
    // Spaces the questions at least 5 seconds apart. If three frames end at second 100 and none
    // was asked about before, the waits are 0, 5 and 10, and nextLook_ goes to 105, 110 and 115.
    // At second 120 the wait is 0 again.
    const auto wait = static_cast<float>(std::max(nextLook_ - ny_update::TotalTime, 0.));
    nextLook_ = ny_update::TotalTime + wait + Pause;
    ny_update::doLater(
        *this, [frame] { AvatarFramePart::ins().Updata(frame); }, wait);
}

}  // namespace HotFixProject::Controller
