/*
 * Opens and closes the voice of one seat and keeps its button, its speaking marks and the stored
 * choice in step. Init puts a player on the seat and opens it with what is remembered; a press or
 * a change of the microphone permission goes through set_talk, which applies the new state and
 * stores it. The own seat sends the voice, any other seat receives one, and own() decides which by
 * the seat's current uid_. Down ends the stream but leaves the stored choice as it is.
 */
#include "match_view/user_tack.h"

#include "account/user_part.h"
#include "core/tools/loger.h"
#include "core/tools/strings.h"
#include "economy/sdk/pm_mgr.h"
#include "engine/elements/controls.h"
#include "engine/files/preferences.h"
#include "ui/touch/util_button.h"
#include "voice/sdk_zego.h"

using nyFramework::ny_update;
using SDK::sdk_Zego;

namespace {

// These words are also what is stored, so changing them would make the choices already on a device
// unreadable.
constexpr const char *Open = "open", *Closed = "close";
/// Written by the rooms, whose choice counts in a friends' duel that comes of them.
constexpr const char* AnyRoom = "yaozhan";
constexpr int AudibleVolume = 150;
/// A voice is louder than this.
constexpr float RoomThreshold = 20001, MatchThreshold = 20000;

}  // namespace

// The threshold is chosen by match_, not by the parameter, which has been moved from by then;
// match_ must therefore stay declared before threshold_.
UserTack::UserTack(engine::Node& toggle, int place, std::optional<Match> match)
    : p_idx(place),
      match_(std::move(match)),
      btn_talk(toggle),
      go_close(toggle.at("close")),
      go_open1(toggle.at("open1")),
      threshold_(match_ ? MatchThreshold : RoomThreshold) {
    if (match_)
        go_talker = {match_->speaking, toggle.at("open2")};
    else
        go_talker = {toggle.at("talker")};
    toggle.at("open2").setActive(false);
    for (const auto& mark : go_talker) mark->setActive(false);
    Util_Button::Register(
        toggle.need<engine::Button>(), [this] { onClickTalk(); }, 0);
    SDK::PMMgr::AddPmListener(timers_, [this](const std::string& permission) { onPermissionChange(permission); });
}

// Both callbacks hold `this`, so they have to go with the seat.
UserTack::~UserTack() {
    SDK::PMMgr::RemovePmListener(timers_);
    if (btn_talk) Util_Button::Cancel(btn_talk->need<engine::Button>());
}

bool UserTack::own() const {
    return uid_ == UserPart::Uid;
}

void UserTack::Init(const Common::UserBasicInfo& info) {
    // Nobody may be heard whose seat has another player by now.
    if (uid_ != info.uid()) Down();
    uid_ = info.uid();
    ny_update::doUpdate(timers_, [this](float) { showSpeaking(); });
    open();
}

// Stores nothing. uid_ is cleared last, because own() and StopPull still need the player who
// leaves.
void UserTack::Down() {
    if (uid_ == 0) return;
    show(Closed);
    own() ? sdk_Zego::StopPush() : sdk_Zego::StopPull(uid_);
    uid_ = 0;
}

// --- what is remembered ----------------------------------------------------------------------------------------------

std::string UserTack::key() const {
    return own() ? SDK::PMMgr::OwnTalk : "player_talk_" + std::to_string(p_idx);
}

// Without a record the seat counts as open. "yaozhan_close" gives the room "yaozhan" and the state
// "close"; a single piece is a state alone. A room's name must hold no '_', since only the first
// two pieces are read.
UserTack::Choice UserTack::remembered() const {
    if (!engine::Preferences::has(key())) return {"", Open};
    const std::vector<std::string> pieces = split(engine::Preferences::text(key()), '_');
    return pieces.size() == 1 ? Choice{"", pieces[0]} : Choice{pieces[0], pieces[1]};
}

// Outside a match every choice counts. In a match, one made in room 512 counts only in room 512,
// and one made in the rooms only among friends.
bool UserTack::countsHere(const Choice& choice) const {
    return !match_ || choice.room == match_->room() || (choice.room == AnyRoom && match_->amongFriends());
}

void UserTack::open() {
    const Choice choice = remembered();
    if (!own()) return set_talk(choice.state.empty() ? Open : choice.state);
    // Closed without his doing: the next room still knows what he wants there.
    if (!countsHere(choice)) return apply(Closed);
    // Unlike above, a missing permission closes the seat through set_talk, so that is remembered
    // too.
    const bool may = !choice.state.empty() && SDK::PMMgr::CheckPermission(SDK::PMMgr::PM_AUDIO);
    set_talk(may ? choice.state : Closed);
}

// --- changes ---------------------------------------------------------------------------------------------------------

void UserTack::onClickTalk() {
    if (uid_ == 0) return;
    const bool opens = state_ != Open;
    // Asks the player when it has to; his answer opens the seat then.
    set_talk((!own() || SDK::PMMgr::GetPer_AUDIO()) && opens ? Open : Closed);
}

void UserTack::onPermissionChange(const std::string& permission) {
    // Nobody may be heard who doesn't see it.
    if (permission == SDK::PMMgr::PM_AUDIO && own() && btn_talk && btn_talk->shown()) set_talk(Open);
}

// The room is stored in front of the state, for countsHere to compare: "512_open" from a match in
// room 512, "yaozhan_open" from the rooms.
void UserTack::set_talk(const std::string& state) {
    apply(state);
    const std::string kept = (match_ ? match_->room() : AnyRoom) + ("_" + state);
    engine::Preferences::set(key(), kept);
    Loger::Debug("key:" + key() + "，status:" + kept);
}

// Changes what is heard without storing it. Another player's closed seat is still pulled, at
// volume 0; only Down stops that stream.
void UserTack::apply(const std::string& state) {
    show(state);
    const bool closed = state == Closed;
    if (own())
        closed ? sdk_Zego::StopPush() : sdk_Zego::StartPush();
    else
        sdk_Zego::StartPull(uid_, closed ? 0 : AudibleVolume);
}

void UserTack::show(const std::string& state) {
    state_ = state;
    if (!btn_talk) return;
    go_close->setActive(state == Closed);
    go_open1->setActive(state == Open);
}

void UserTack::showSpeaking() {
    // An empty seat is ruled out before its volume is asked for, so the marks go out after Down.
    const bool speaks = uid_ != 0 && sdk_Zego::getVolume(uid_) > threshold_;
    for (const auto& mark : go_talker)
        if (mark) mark->setActive(speaks);
}
