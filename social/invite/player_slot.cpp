/*
 * Fills one player's place in the room and empties it again. Init with a member sets the name,
 * marks, head, avatar and microphone and starts or stops the waiting dots; Init with null hides
 * the place and calls Clear. uid_ ties it together: it tells who is shown and is 0 when nobody is.
 */
#include "social/invite/player_slot.h"

#include <string>

#include "account/user_part.h"
#include "core/content/string_part.h"
#include "engine/elements/text.h"
#include "lobby/profile/user_info_ctrl.h"
#include "match/rooms/room_part.h"
#include "ui/look/player_name.h"
#include "ui/touch/util_button.h"

using nyFramework::ny_update;

PlayerSlot::PlayerSlot(engine::Node& root, int place)
    : gameObject(root), mHeadPanel(root.at("Head")), mtack(root.at("btn_talk"), place) {
    // The handler reads uid_ when pressed, so one registration serves whoever is shown at that
    // time.
    Util_Button::Register(root.at("btn").need<engine::Button>(),
                          [this] { HotFixProject::Controller::UserInfoCtrl::showPlayer(uid_); });
}

void PlayerSlot::Init(const Member* member) {
    gameObject->setActive(member != nullptr);
    if (!member) return Clear();
    const Common::UserBasicInfo& card = member->user_basic_info();
    uid_ = card.uid();
    showPlayerName(gameObject->at("name").need<engine::Text>(), uid_ == UserPart::Uid,
                   StringPart::ins().EditText(card.nick_name()));
    for (const char* mark : {"light", "mark"}) gameObject->at(mark).setActive(uid_ == RoomPart::ins().OwnerId());
    mHeadPanel.LoadInterface(&card);
    showAvatar(uid_);
    mtack.Init(card);
    showWaiting(!member->is_ready());
}

void PlayerSlot::Clear() {
    timers_.clear();
    mtack.Down();
    if (avatar) avatar->node().destroy();
    uid_ = 0;
}

void PlayerSlot::showAvatar(std::int64_t uid) {
    // Init comes again with each reload of the room. The same player keeps his avatar, and only
    // another one causes it to be destroyed and made anew.
    if (avatar && avatar->uid == uid) return;
    if (avatar) avatar->node().destroy();
    avatar = AvatarManage::CreateAvatar(uid);
    avatar->PutInto(gameObject->at("avatar"));
    avatar->SetRound(true);
}

void PlayerSlot::showWaiting(bool waits) {
    gameObject->at("load").setActive(waits);
    if (!waits) return timers_.clear();
    time = 0;
    ny_update::doUpdate(timers_, [this](float) {
        constexpr int Steps = 3, FramesOfStep = 10;
        // Each dot stays for ten frames: frames 0 to 9 give step 0 and light "load/1", frame 25
        // gives step 2 and "load/3", frame 30 starts over.
        const int step = time++ / FramesOfStep % Steps;
        for (int i = 0; i < Steps; ++i) gameObject->at("load/" + std::to_string(i + 1)).setActive(i == step);
    });
}
