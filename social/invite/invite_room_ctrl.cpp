/*
 * Runs the room screen for two players: a side for each, the prop cards, the friend picker, and a
 * middle text that is either "VS" or a countdown. Opening and the RoomLoaded message both go
 * through InHouseOwner, which reads the room's data anew and fills both sides; smaller changes
 * arrive through OnMessage and OnPartEvent. The countdown is a frame update that holds this
 * controller, so whatever ends it must remove that update.
 */
#include "social/invite/invite_room_ctrl.h"

#include <algorithm>
#include <string>

#include "account/timer_part.h"
#include "account/user_part.h"
#include "core/content/content_ids.h"
#include "core/content/text_manage.h"
#include "core/tools/loger.h"
#include "economy/owned/prop_part.h"
#include "engine/elements/text.h"
#include "engine/host/window.h"
#include "match/rooms/room_part.h"
#include "match/search/match_part.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/util_button.h"
#include "voice/sdk_zego.h"

namespace HotFixProject::Controller {
namespace {

using engine::Button;
using engine::Text;
using Manager::UIManager;
using nyFramework::ny_update;

constexpr engine::Color Yellow = engine::Color::hex(0xFFFC52), White = engine::Color::hex(0xFFFFFF);

constexpr PartEvent heard[] = {PartEvent::UPDATE_USERINFO, PartEvent::CHANGE_COIN, PartEvent::CHANGE_DIAMOND,
                               PartEvent::CHANGE_PROP,     PartEvent::ADD_FRIENDS, PartEvent::UPDATA_FRIENDS,
                               PartEvent::UNFOLLOW_FRIENDS};

// Only a true answer closes the screen; after a false one the player stays in the room.
void closeWhen(bool left) {
    Loger::Debug(std::string("踢出或离开房间！") + (left ? "True" : "False"));
    if (left) UIManager::Instance().Close<InviteRoomCtrl>();
}

}  // namespace

void InviteRoomCtrl::Init() {
    constexpr PropPanel::Margins UnderTheRibbon{.top = 5, .cards = 55};
    mPropPanel =
        std::make_unique<PropPanel>(child("LowMenu/PropPanel"), UnderTheRibbon, [this](int prop) { choose(prop); });
    mFriendMuen = std::make_unique<FriendPicker>(child("FriendMenu"));
    own_ = std::make_unique<Side>(child("UserPanelMenu/player_l"), child("UserPanelMenu/prop_l"), 1);
    other_ = std::make_unique<Side>(child("UserPanelMenu/player_r"), child("UserPanelMenu/prop_r"), 2);
    bindButtons();
    for (const PartEvent e : heard) AddPartListner(e, {});
    mPropPanel->BuildView();
}

void InviteRoomCtrl::bindButtons() {
    const auto bind = [this](const char* path, std::function<void()> press) {
        Util_Button::Register(control<Button>(path), std::move(press));
    };
    bind("UserPanelMenu/btn_quit_l", [this] { ask(118_text, [] { InviteRoomPart::ins().LeaveRoom(closeWhen); }); });
    bind("UserPanelMenu/btn_quit_r", [this] {
        // The answer goes through UIManager and not through a captured pointer, as the screen may
        // be gone by then. OnMessage turns it into NoAcceptUser.
        ask(210_text, [] {
            InviteRoomPart::ins().KickPlayer([](bool gone) {
                if (gone) UIManager::Instance().OnMessage<InviteRoomCtrl>(InviteRoomPart::OtherLeft);
            });
        });
    });
    bind("UserPanelMenu/invite/btn_invite", [this] { mFriendMuen->Open(); });
    bind("LowMenu/PropPanel/BuySuccessful/btn_cancel",
         [this] { child("LowMenu/PropPanel/BuySuccessful").setActive(false); });
    bind("ConfirmMenu/btn_cancel", [this] { child("ConfirmMenu").setActive(false); });
}

// One dialog serves all questions: the text and the action of btn_yes are set anew each time. The
// dialog is hidden before yes() runs, so nothing here touches the screen after the action.
void InviteRoomCtrl::ask(int question, std::function<void()> yes) {
    child("ConfirmMenu").setActive(true);
    TextManaage::SetTextInfo(question, control<Text>("ConfirmMenu/tx_content"));
    Util_Button::Register(control<Button>("ConfirmMenu/btn_yes"), [this, yes = std::move(yes)] {
        child("ConfirmMenu").setActive(false);
        yes();
    });
}

void InviteRoomCtrl::choose(int prop) {
    // The answer may come after the screen was destroyed. The copied view is tested first, and
    // only then is this controller used. The own side changes only when the prop was taken.
    InviteRoomPart::ins().SetProp(prop, [this, view = gameObject, prop](bool taken) {
        if (taken && view) showOwnProp(prop);
    });
}

// --- it comes and goes -----------------------------------------------------------------------------------------------

void InviteRoomCtrl::Open() {
    BasePanelCtrl::Open();
    // Without the prop panel Init has not built the sides either, and the calls below would use
    // null pointers.
    if (!mPropPanel) return;
    InHouseOwner();
    // The player may have looked at others the last time.
    mPropPanel->choose(own_->choice.prop());
    // Both stand there when the room comes into sight.
    constexpr double Moment = .5;
    // The condition also holds once the view is gone; that test comes first, so isComplete is not
    // asked of a destroyed controller.
    engine::keepPicture([this, view = gameObject] { return !view || isComplete(); }, Moment);
}

void InviteRoomCtrl::Close() {
    // The sides exist only after Init. Clearing the slots ends their timers and removes the
    // avatars; InHouseOwner fills them again at the next opening.
    if (mPropPanel) {
        ny_update::RemoveUpdate(*this);
        own_->slot.Clear();
        other_->slot.Clear();
    }
    SDK::sdk_Zego::LogoutRoom("room");
    BasePanelCtrl::Close();
}

void InviteRoomCtrl::Destroy() {
    // A screen destroyed while open has not been through Close, so the voice room is left here.
    if (isOpen) SDK::sdk_Zego::LogoutRoom("room");
    // The countdown's update captures this controller and must not outlive it.
    ny_update::RemoveUpdate(*this);
    BasePanelCtrl::Destroy();
}

void InviteRoomCtrl::OnMessage(int msgId, const engine::Data& msg) {
    // Opening reads everything.
    if (!isOpen) return;
    if (msgId == InviteRoomPart::OtherLeft) NoAcceptUser();
    if (msgId == InviteRoomPart::RoomLoaded) InHouseOwner();
    if (msgId != InviteRoomPart::PropChanged) return;
    const auto member = msg.object<InviteRoomPart::Member>();
    // The player's own prop is left out, since choose shows it when its request is answered. The
    // other's is passed with false, so only its quality appears.
    if (member && member->user_basic_info().uid() != UserPart::Uid) other_->choice.Init(member->props(), false);
}

void InviteRoomCtrl::OnPartEvent(PartEvent e, const engine::Data& data) {
    switch (e) {
        // With a number only that prop's card is brought up to date; without one the whole panel
        // is built again.
        case PartEvent::CHANGE_PROP:
            return data.integer() ? mPropPanel->ChangePropState(static_cast<int>(*data.integer()))
                                  : mPropPanel->BuildView();
        case PartEvent::ADD_FRIENDS:
        case PartEvent::UNFOLLOW_FRIENDS:
            return mFriendMuen->LoadFriends();
        case PartEvent::UPDATA_FRIENDS:
            return mFriendMuen->update(data);
        // What remains of the events in heard is the user info, the coins and the diamonds, all of
        // which concern the balance.
        default:
            mPropPanel->ChangeBalance();
    }
}

// --- who is here -----------------------------------------------------------------------------------------------------

void InviteRoomCtrl::InHouseOwner() {
    // A player who is no longer among the room's members has no business on this screen, so it
    // closes. LoadPlayerInfo relies on this check.
    const InviteRoomPart::Member* own = InviteRoomPart::ins().GetUserInfo(UserPart::Uid);
    if (!own) return Close();
    // An open question may concern somebody who has left in the meantime.
    child("ConfirmMenu").setActive(false);
    // Prepares the next match for two players with the prop that the room has on record.
    MatchPart& match = MatchPart::ins();
    match.pCount = 2;
    match.propsKind = own->props();
    match.gamePlayType = Common::GptInvitation;
    LoadPlayerInfo();
}

void InviteRoomCtrl::LoadPlayerInfo() {
    const InviteRoomPart& room = InviteRoomPart::ins();
    // The own member is dereferenced without a test, so this may be called only after InHouseOwner
    // has found him. The other may be null, which means the player is alone.
    const InviteRoomPart::Member &own = *room.GetUserInfo(UserPart::Uid), *other = room.GetOther();
    own_->slot.Init(&own);
    showOwnProp(own.props());
    if (!other) return NoAcceptUser();
    other_->slot.Init(other);
    other_->choice.Init(other->props(), false);
    FullPlyers();
    // The time comes a moment after the other's readiness.
    other->is_ready() && room.RoomData->countdown_tms() > 0 ? InviteCountDown() : VSPanel();
}

/// What is taken into the next duel is marked among the cards below too.
void InviteRoomCtrl::showOwnProp(int prop) {
    // Init answers false when nothing changed, and the cards then keep their selection. They are
    // given choice.prop() and not the argument, because Init may have raised a low number to the
    // idle prop.
    if (own_->choice.Init(prop, true)) mPropPanel->choose(own_->choice.prop());
}

// Puts the right side back to an empty place: countdown off, invite button on, no player. Prop 0
// makes PropChoice fall back to the idle prop.
void InviteRoomCtrl::NoAcceptUser() {
    VSPanel();
    child("UserPanelMenu/invite").setActive(true);
    child("UserPanelMenu/btn_quit_r").setActive(false);
    other_->slot.Init(nullptr);
    other_->choice.Init(0, false);
}

void InviteRoomCtrl::FullPlyers() {
    // Who was waited for is here: the list of friends must not hide the countdown.
    for (const char* part : {"UserPanelMenu/invite", "FriendMenu"}) child(part).setActive(false);
    // Only the owner of the room gets the button that removes the other player.
    child("UserPanelMenu/btn_quit_r").setActive(RoomPart::ins().OwnerId() == UserPart::Uid);
}

void InviteRoomCtrl::VSPanel() {
    // The update goes first, or the next frame would write a number over "VS".
    ny_update::RemoveUpdate(*this);
    Text& middle = control<Text>("UserPanelMenu/time");
    middle.setText("VS");
    middle.setColor(Yellow);
}

void InviteRoomCtrl::InviteCountDown() {
    control<Text>("UserPanelMenu/time").setColor(White);
    // The room data is looked up in each frame, because it can be replaced or vanish while the
    // time runs. Without a room 0 is shown and the update ends.
    ny_update::doUpdate(*this, [this](float) {
        const auto& room = InviteRoomPart::ins().RoomData;
        // countdown_tms is a point in server time, not a duration: with 1000 there and a server
        // time of 995 the text is "5". From 1000 on it is "0", as negative rests are cut off, and
        // the update removes itself.
        const std::int64_t left = room ? room->countdown_tms() - TimerPart::SERVICE_TIME_SECOND() : 0;
        control<Text>("UserPanelMenu/time").setText(std::to_string(std::max<std::int64_t>(left, 0)));
        if (left <= 0) ny_update::RemoveUpdate(*this);
    });
}

}  // namespace HotFixProject::Controller
