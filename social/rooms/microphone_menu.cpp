/*
 * Keeps two parallel lists, the dolls and the names, whose items belong to the same seat when
 * their Count is equal; 0 is the owner's. LoadList compares the model's speakers with what the
 * seats show and expresses the difference as "down" and "up" events. ToItemEvent hands each event
 * to both lists, and change turns it into an Init with a uid, or with 0 for an empty seat. Names
 * and the talk button follow later, when the item's lookup has the player's card.
 */
#include "social/rooms/microphone_menu.h"

#include "core/content/util_text.h"
#include "economy/avatar/avatar_manage.h"
#include "social/models/voice_chat_part.h"
#include "ui/touch/util_button.h"

namespace {

engine::Text& label(const BaseItem& item, const char* path) {
    return item.gameObject->at(path).need<engine::Text>();
}

/// What a change of the seats means for the place `point`, where `uid` is now.
template <class Item>
void change(Item& item, std::int64_t uid, const std::string& event, const engine::Data& data) {
    const auto seat = data.object<VoiceChatPart::SpeakerInfo>();
    if (event == "up" && seat && seat->point == item.Count) item.Init(seat->uid);
    // An empty seat has uid 0 and must not take a "down" for itself, hence the test before the
    // comparison.
    if (event == "down" && uid != 0 && data.integer() == uid) item.Init(0);
}

}  // namespace

// --- a place ---------------------------------------------------------------------------------------------------------

void VoiceRoom_MicrophoneMenu::MicroItem::Awake() {
    const auto button = [this](const char* path) -> engine::Button& {
        return gameObject->at(path).need<engine::Button>();
    };
    mtack = std::make_unique<UserTack>(gameObject->at("have/btn_talk"), Count);
    Util_Button::Register(button("no/btn_up"), [this] {
        // The owner keeps his own.
        if (!VoiceChatPart::ins().isOwner(UserPart::Uid)) SendEvent("up", Count);
    });
    Util_Button::Register(button("have/kick"), [this] { SendEvent("down", Count); });
    Util_Button::Register(button("have/btn_user"), [this] { SendEvent("userinfo", uid); });
}

void VoiceRoom_MicrophoneMenu::MicroItem::Init(std::int64_t player) {
    // Has to be worked out before uid is overwritten. The doll is asked for as well, because the
    // same uid without one still needs everything built.
    const bool stays = avatar && uid == player;
    uid = player;
    // An answer still under way is for the player who sat here before, and would put his name on
    // the new one.
    lookup_.forget();
    if (!stays) mtack->Down();
    gameObject->at("no").setActive(uid == 0);
    gameObject->at("have").setActive(uid != 0);
    if (uid == 0) return;
    // Offered only on the player's own seat, and not on place 0, which the owner does not leave.
    gameObject->at("have/kick").setActive(Count > 0 && uid == UserPart::Uid);
    // Whoever stays keeps his doll, name and talk button while the card is read again, so
    // reloading the list does not make his seat blink.
    if (!stays) {
        showDoll();
        label(*this, "have/name/Text").setText("");
        gameObject->at("have/btn_talk").setActive(false);
    }
    lookup_.card(uid, [this](const Common::UserBasicInfo& card) {
        gameObject->at("have/btn_talk").setActive(true);
        mtack->Init(card);
        label(*this, "have/name/Text").setText(card.nick_name());
    });
}

void VoiceRoom_MicrophoneMenu::MicroItem::showDoll() {
    // Emptying a seat only hides its doll, so the former player's may still be here when the next
    // one sits down.
    if (avatar) avatar->node().destroy();
    avatar = uid == UserPart::Uid ? AvatarManage::CreateAvatar() : AvatarManage::CreateAvatar(uid);
    avatar->PutInto(gameObject->at("have/avatar"));
    avatar->SetRound(true);
}

void VoiceRoom_MicrophoneMenu::MicroItem::ReceiveEvent(const std::string& event, const engine::Data& data) {
    change(*this, uid, event, data);
}

void VoiceRoom_MicrophoneMenu::MicroItem::OnRecycle() {
    BaseItem::OnRecycle();
    lookup_.forget();
    mtack->Down();
    // Whoever is shown next comes in anew.
    if (avatar) avatar->node().destroy();
}

void VoiceRoom_MicrophoneMenu::NameItem::Init(std::int64_t player) {
    // Blanked only for another player; otherwise the known name stays until the card arrives.
    if (uid != player) label(*this, "name/Text").setText("");
    uid = player;
    lookup_.forget();
    gameObject->at("name").setActive(uid != 0);
    if (uid == 0) return;
    lookup_.card(uid, [this](const Common::UserBasicInfo& card) {
        label(*this, "name/Text").setText(card.nick_name());
        Util_Text::LimitWidth(label(*this, "name/Text"));
    });
}

void VoiceRoom_MicrophoneMenu::NameItem::ReceiveEvent(const std::string& event, const engine::Data& data) {
    change(*this, uid, event, data);
}

// --- all of them -----------------------------------------------------------------------------------------------------

VoiceRoom_MicrophoneMenu::VoiceRoom_MicrophoneMenu(engine::Node& board)
    : list(board.at("UserContent"), nullptr, false), namelist(board.at("NameContent"), nullptr, false) {
    list.Init();
    namelist.Init();
}

void VoiceRoom_MicrophoneMenu::LoadList() {
    const VoiceChatPart& model = VoiceChatPart::ins();
    if (!model.roomInfo) return;
    std::vector<std::int64_t> players{model.roomInfo->owner_id()};
    players.insert(players.end(), model.Speakers.begin(), model.Speakers.end());
    // Places are added here but not taken away. The index in moved relies on this: players needs
    // an entry for the Count of each place that exists. Eight entries in Speakers and the owner
    // make nine places.
    while (list.items().size() < players.size()) {
        list.Add();
        namelist.Add();
    }
    // Who has moved leaves his old place first: emptied later, it would take his voice from the new one.
    const auto moved = [&](const MicroItem& item) {
        // Say the seats show 1, 7, 0 and the model has 1, 0, 7. Place 1 holds 7 where 0 is
        // expected, so "down" goes out for 7 and place 2 receives him afterwards. The loop ends
        // because each "down" sets the uid of the seat it found to 0, which no longer matches.
        return item.uid != 0 && item.uid != players[static_cast<std::size_t>(item.Count)];
    };
    while (const auto place = list.GetItem(moved)) ToItemEvent("down", place->uid);
    // Places that are free in the model get an "up" too, with uid 0, which Init shows as an empty
    // seat.
    for (std::size_t place = 0; place < players.size(); ++place)
        ToItemEvent("up", std::make_shared<VoiceChatPart::SpeakerInfo>(
                              VoiceChatPart::SpeakerInfo{players[place], static_cast<int>(place)}));
}

bool VoiceRoom_MicrophoneMenu::isComplete() const {
    // Empty seats do not count, even if a hidden doll is left on them.
    return !list.GetItem(
        [](const MicroItem& item) { return item.uid != 0 && item.avatar && !item.avatar->isDressed(); });
}

void VoiceRoom_MicrophoneMenu::Clear() {
    list.Clear();
    namelist.Clear();
}

void VoiceRoom_MicrophoneMenu::ToItemEvent(const std::string& event, const engine::Data& data) {
    list.ToItemEvent(event, data);
    namelist.ToItemEvent(event, data);
}

engine::Ref<Game::game_avatar> VoiceRoom_MicrophoneMenu::GetAvatar(std::int64_t uid) const {
    const auto seat = list.GetItem([uid](const MicroItem& item) { return item.uid == uid; });
    return seat ? seat->avatar : nullptr;
}
