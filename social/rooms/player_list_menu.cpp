/*
 * Lists the players of the voice room, one row each, and keeps the rows up to date by events.
 * LoadPlayerList builds them all from the model, while AddUser appends a single newcomer. A row
 * first shows placeholders, then fills itself when its account lookup answers; later changes come
 * in through ReceiveEvent, where each row picks out those for its own uid. Presses for a gift or
 * for sending somebody out leave as events of the list.
 */
#include "social/rooms/player_list_menu.h"

#include <algorithm>

#include "core/content/util_text.h"
#include "engine/elements/text.h"
#include "lobby/profile/user_info_ctrl.h"
#include "social/models/player_lookup.h"
#include "social/models/voice_chat_part.h"
#include "social/rooms/seat_badge.h"
#include "ui/look/head_panel.h"
#include "ui/touch/follow_button.h"
#include "ui/touch/util_button.h"

// One row, tied to its player for good: uid is constant, so another player needs another item.
// Awake prepares the cell and asks for the account, and show may then run as often as new records
// come.
class VoiceRoom_PlayerListMenu::PlayerItem final : public BaseItem {
  public:
    explicit PlayerItem(std::int64_t player) : uid(player) {}

    const std::int64_t uid;

    void Awake() override;
    void OnRecycle() override;
    void ReceiveEvent(const std::string& event, const engine::Data& data) override;

  private:
    void show(const Common::UserInfo& player, Common::FollowRelation relation);
    void registerButtons();

    PlayerLookup lookup_;
};

void VoiceRoom_PlayerListMenu::PlayerItem::Awake() {
    // The relation is not known before the account is, so the button starts with the unknown
    // state. Gender and name are likewise held back below, so that the cell shows nothing of
    // another player.
    FollowButton::of(gameObject->at("btn_atten")).show(uid, Common::FollowActionUnKnown);
    HeadPanel hidden(gameObject->at("Head"));
    gameObject->at("gender").setActive(false);
    gameObject->at("name").need<engine::Text>().setText("");
    gameObject->at("btn_kick").setActive(!VoiceChatPart::ins().isOwner(uid));
    showSeatBadge(*gameObject, uid);
    registerButtons();
    // Asked last, so that the answer is written over the placeholders above and not the other way
    // round, however soon it comes.
    lookup_.account(uid,
                    [this](const SocialPart::PlayerInfo& player) { show(player->user_info(), player->relation()); });
}

void VoiceRoom_PlayerListMenu::PlayerItem::registerButtons() {
    const auto bind = [this](const char* path, auto click) {
        Util_Button::Register(gameObject->at(path).need<engine::Button>(), click);
    };
    bind("btn_userinfo", [this] { HotFixProject::Controller::UserInfoCtrl::showPlayer(uid); });
    bind("btn_gift", [this] { SendEvent("gift", uid); });
    bind("btn_kick", [this] { SendEvent("kick", uid); });
}

void VoiceRoom_PlayerListMenu::PlayerItem::show(const Common::UserInfo& player, Common::FollowRelation relation) {
    constexpr int Male = 1;
    const Common::UserBasicInfo& card = player.basic_info();
    HeadPanel(gameObject->at("Head")).LoadInterface(&card);
    engine::Text& name = gameObject->at("name").need<engine::Text>();
    name.setText(card.nick_name());
    Util_Text::LimitWidth(name);
    gameObject->at("gender").setActive(true);
    gameObject->at("gender/1").setActive(card.gender() == Male);
    // Everything but 1 counts here, an unset gender included, so exactly one of the two signs is
    // visible.
    gameObject->at("gender/2").setActive(card.gender() != Male);
    FollowButton::of(gameObject->at("btn_atten")).show(uid, relation);
}

void VoiceRoom_PlayerListMenu::PlayerItem::ReceiveEvent(const std::string& event, const engine::Data& data) {
    // The number is read from the model again and not from the event, which carries only the uid.
    // The model therefore has to know the new seat before "point" is sent.
    if (event == "point" && data.integer() == uid) showSeatBadge(*gameObject, uid);
    // Data of another type gives a null entry, so it is tested before its uid is read. The same
    // holds for the player's record below.
    if (const auto entry = data.object<SocialPart::FriendInfo>(); event == "updata" && entry && entry->uid() == uid)
        show(entry->info->user_info(), entry->info->follow_action());
    const auto player = data.object<Userinfo::GetAccountInfoResponse>();
    if (event == "player" && player && player->user_info().basic_info().uid() == uid)
        show(player->user_info(), player->relation());
}

void VoiceRoom_PlayerListMenu::PlayerItem::OnRecycle() {
    BaseItem::OnRecycle();
    // The answer's callback writes to this row's cell through the captured this, so it must not
    // come once the row is put away.
    lookup_.forget();
}

// --- the list --------------------------------------------------------------------------------------------------------

VoiceRoom_PlayerListMenu::VoiceRoom_PlayerListMenu(engine::Node& menu)
    : root_(menu), list(menu.at("bg/list/Content"), menu.at("bg/list/item"), {.spacing = {0, 20}}) {
    Util_Button::Register(menu.at("bg/close").need<engine::Button>(), [this] { Close(); });
    Close();
}

void VoiceRoom_PlayerListMenu::LoadPlayerList() {
    // The rows are made anew instead of being compared, so each of them asks for its account
    // again.
    list.Clear();
    std::vector<ScrollView_Dynamic::ItemPtr> rows;
    for (const std::int64_t uid : VoiceChatPart::ins().GetUserList()) rows.push_back(std::make_shared<PlayerItem>(uid));
    list.AddList(rows, false);
}

void VoiceRoom_PlayerListMenu::AddUser(std::int64_t uid) {
    // The cast relies on the list holding nothing but PlayerItem, as both LoadPlayerList and
    // AddUser put in.
    const auto isHis = [uid](const auto& item) { return static_cast<const PlayerItem&>(*item).uid == uid; };
    // A player who is listed already is left as he is, so being told of him twice does not make
    // two rows.
    if (std::ranges::none_of(list.items(), isHis)) list.Add(std::make_shared<PlayerItem>(uid), true);
}
