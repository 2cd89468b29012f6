/*
 * Lists the possible receivers of a gift next to the gifts themselves, and keeps the chosen
 * receiver in uid. The state decides who is listed: one player, the owner with those on the seats,
 * or all members. LoadPlayers rebuilds the list from the room, and choose sets uid and sends
 * "click" through the list so that each item updates its mark. RefreshPlayer repeats this when
 * somebody comes, goes or changes seats, and finds a new receiver if the chosen one has gone.
 */
#include "social/rooms/gift_menu.h"

#include <algorithm>
#include <vector>

#include "core/content/data_manager.h"
#include "core/content/util_text.h"
#include "core/tools/loger.h"
#include "engine/elements/text.h"
#include "social/models/player_lookup.h"
#include "social/models/voice_chat_part.h"
#include "social/rooms/seat_badge.h"
#include "ui/look/head_panel.h"
#include "ui/touch/util_button.h"

// One player in the list. It refers to the menu's uid instead of copying it, so its mark follows
// the choice; the menu must therefore outlive its items and stay where it is in memory.
class VoiceRoom_GiftMenu::PlayerItem final : public BaseItem {
  public:
    PlayerItem(std::int64_t player, const std::int64_t& chosen) : uid(player), chosen_(chosen) {}

    const std::int64_t uid;

    void Awake() override {
        // Only reports the press; the mark changes when "click" comes back through choose.
        Util_Button::Register(gameObject->at("btn").need<engine::Button>(), [this] { SendEvent("click", uid); });
        HeadPanel nobody(gameObject->at("Head"));
        engine::Text& name = gameObject->at("name").need<engine::Text>();
        name.setText("");
        showSeatBadge(*gameObject, uid);
        mark();
        // The head stays empty and the name blank until the card arrives.
        lookup_.card(uid, [this, &name](const Common::UserBasicInfo& card) {
            HeadPanel(gameObject->at("Head")).LoadInterface(&card);
            name.setText(card.nick_name());
            Util_Text::LimitWidth(name);
        });
    }
    void OnRecycle() override {
        BaseItem::OnRecycle();
        // The callback uses this item's node, so it must not run after recycling.
        lookup_.forget();
    }
    void ReceiveEvent(const std::string& event, const engine::Data& data) override {
        // Every item checks itself, whoever was pressed: the old choice loses its mark as the new
        // one gets it.
        if (event == "click") mark();
        if (event == "point" && data.integer() == uid) showSeatBadge(*gameObject, uid);
    }

  private:
    void mark() { gameObject->at("bg").setActive(uid == chosen_); }

    // Refers to VoiceRoom_GiftMenu::uid, not to this item's own uid.
    const std::int64_t& chosen_;
    PlayerLookup lookup_;
};

VoiceRoom_GiftMenu::VoiceRoom_GiftMenu(engine::Node& menu)
    : root_(menu),
      playerlist(menu.at("bg/userlist/Content"), menu.at("bg/userlist/item"),
                 {.paddingtop = 10, .spacing = {}, .Horizontal = false}),
      giftlist(menu.at("bg/giftlist/Content"), &menu.at("bg/giftlist/item"), false) {
    giftlist.setView = {.paddingleft = 50, .paddingtop = 10, .spacing = {10, 5}, .ConstrainCout = 5, .Rolling = false};
    // The gifts are loaded once, here; opening the menu later only rebuilds the players.
    for (const auto& gift : DataManager::GetConfigs<Config::data_14_gamegift>()) giftlist.Add()->Init(*gift);
    Util_Button::Register(menu.at("close").need<engine::Button>(), [this] { Close(); });
    Close();
}

void VoiceRoom_GiftMenu::Open() {
    state = State::Seats;
    root_->setActive(true);
    LoadPlayers();
    // Must follow LoadPlayers, as first reads the new list. With nobody on it, uid becomes 0.
    choose(first());
}

void VoiceRoom_GiftMenu::Open(std::int64_t player, bool list) {
    state = list ? State::Members : State::One;
    // Set before LoadPlayers, which in the state One builds its list from uid.
    uid = player;
    root_->setActive(true);
    LoadPlayers();
    choose(player);
    if (list) Location();
}

void VoiceRoom_GiftMenu::choose(std::int64_t player) {
    uid = player;
    Loger::Debug("送礼物的对象：" + std::to_string(uid));
    // uid has to be set by now, because the items compare themselves with it when they get the
    // event.
    playerlist.ToItemEvent("click", uid);
}

// --- the players -----------------------------------------------------------------------------------------------------

void VoiceRoom_GiftMenu::LoadPlayers() {
    VoiceChatPart& room = VoiceChatPart::ins();
    // This is the list for State::One; the other states replace it.
    std::vector<std::int64_t> players{uid};
    if (state == State::Members) players = room.GetUserList();
    if (state == State::Seats) {
        // The owner comes first, so he is the default choice unless he is the player himself.
        players = {room.roomInfo ? room.roomInfo->owner_id() : 0};
        players.insert(players.end(), room.Speakers.begin(), room.Speakers.end());
    }
    // Drops 0, which stands for nobody, and the player himself. With owner 7, speakers 0, 5 and 9,
    // and the player being 5, the list is 7 and 9.
    std::erase_if(players, [](std::int64_t player) { return player <= 0 || player == UserPart::Uid; });
    playerlist.Clear();
    std::vector<ScrollView_Dynamic::ItemPtr> items;
    for (const std::int64_t player : players) items.push_back(std::make_shared<PlayerItem>(player, uid));
    playerlist.AddList(items, false);
}

std::int64_t VoiceRoom_GiftMenu::first() const {
    return playerlist.items().empty() ? 0 : static_cast<const PlayerItem&>(*playerlist.items().front()).uid;
}

void VoiceRoom_GiftMenu::Location() {
    // Nothing is scrolled when nobody is chosen or when it is the owner.
    if (uid <= 0 || VoiceChatPart::ins().isOwner(uid)) return;
    const auto isHis = [this](const auto& item) { return static_cast<const PlayerItem&>(*item).uid == uid; };
    const auto& items = playerlist.items();
    const auto item = std::ranges::find_if(items, isHis);
    // The chosen player may be missing from the list, as LoadPlayers filters it.
    if (item == items.end()) return;
    const auto place = static_cast<int>(item - items.begin());
    Loger::Debug("要加载的点！" + std::to_string(place));
    playerlist.RemovetoPoint(place);
}

// The room must already hold the change, because LoadPlayers reads the members and seats from it.
void VoiceRoom_GiftMenu::RefreshPlayer(std::int64_t player, Change change) {
    const bool ofSeats = change == Change::SatDown || change == Change::GotUp;
    const bool gone = change == Change::Left || change == Change::GotUp;
    switch (state) {
        case State::One:
            // With a single player only his own leaving matters.
            if (player != uid || change != Change::Left) return;
            // LoadPlayers filters out 0, so the list becomes empty.
            uid = 0;
            return LoadPlayers();
        case State::Seats:
            // Somebody who joins has no seat yet; leaving can free one, so it goes on to the
            // reload.
            if (change == Change::Joined) return;
            break;
        case State::Members:
            // Sitting down or getting up doesn't change who is in the room.
            if (ofSeats) return;
            break;
    }
    LoadPlayers();
    // If 7 is chosen and gets up while the seats are listed, the first of those left is chosen, or
    // 0 if there is none.
    if (gone && player == uid) return choose(first());
    // A list that was empty may have somebody now, and he becomes the choice.
    if (uid == 0) uid = first();
    Location();
    // The items are new, so the choice is announced to them again.
    choose(uid);
}
