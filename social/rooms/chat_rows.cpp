/*
 * Fills the rows of the voice room's chat whenever the list gives them a view. Player cards and
 * text sizes may arrive later, through callbacks that hold on to that view, so OnRecycle has to
 * cancel them before the view serves another row. Each RefreshData leads to RefreshFinish: at once
 * for requests and gifts, but for a chat line only when its text has been measured.
 */
#include "social/rooms/chat_rows.h"

#include <algorithm>

#include "core/content/data_manager.h"
#include "core/content/util_text.h"
#include "economy/owned/package_part.h"
#include "ui/look/head_panel.h"
#include "ui/look/sprite_manager.h"
#include "ui/touch/util_button.h"

using engine::Text;

namespace {

void showName(Text& label, const std::string& name) {
    label.setText(name);
    Util_Text::LimitWidth(label);
}

}  // namespace

void SenderRow::showSender(engine::Node& view) {
    constexpr int Male = 1;
    Util_Button::Register(view.at("userinfo/btn").need<engine::Button>(), [this] { SendEvent("data", sender_); });
    HeadPanel nobody(view.at("userinfo/Head"));
    // Hidden until the card is there, so that a reused view doesn't show the previous sender's
    // name and sign.
    for (const char* part : {"userinfo/name", "userinfo/1", "userinfo/2"}) view.at(part).setActive(false);
    lookup_.card(sender_, [&view](const Common::UserBasicInfo& card) {
        HeadPanel(view.at("userinfo/Head")).LoadInterface(&card);
        view.at("userinfo/name").setActive(true);
        showName(view.at("userinfo/name").need<Text>(), card.nick_name());
        view.at("userinfo/1").setActive(card.gender() == Male);
        // Any gender other than 1 gets this sign, so exactly one of the two is on.
        view.at("userinfo/2").setActive(card.gender() != Male);
    });
}

// --- a line ----------------------------------------------------------------------------------------------------------

void ChatItem::RefreshData(engine::Node& view) {
    constexpr engine::Vec2 WidestText{510, 20};
    showSender(view);
    // The row's height depends on the text, so fit runs from the callback and not right away.
    mManageTextSize.Calculateout(data->info, view.at("chat/chatfram/Text").need<Text>(), WidestText,
                                 [this, &view] { fit(view); });
}

void ChatItem::fit(engine::Node& view) {
    constexpr float Line = 20, RowWidth = 750, RowHeight = 70;
    const engine::Vec2 text = view.at("chat/chatfram/Text").size();
    // The frame leaves a margin around the text but never shrinks below 34 by 30: a text of 100 by
    // 20 gets 125 by 30, one 5 wide gets 34.
    view.at("chat/chatfram").setSize({std::max(text.x + 25, 34.f), std::max(text.y + 10, 30.f)});
    // RowHeight already includes one line of text, so only the excess is added: 20 high gives 70,
    // 40 high gives 90.
    view.setSize({RowWidth, RowHeight + text.y - Line});
    RefreshFinish();
}

void ChatItem::OnRecycle() {
    SenderRow::OnRecycle();
    // A measurement that ends later would call fit with a view that is no longer this row's.
    mManageTextSize.Clear();
}

// --- pieces of props -------------------------------------------------------------------------------------------------

void GiftItem::RefreshData(engine::Node& view) {
    showSender(view);
    Util_Button::Register(
        view.at("bg/btn_gift").need<engine::Button>(), [this] { SendEvent("gift", chatdata); }, 1);
    const auto piece = DataManager::GetConfig<Config::data_01_1_Propfragment>(chatdata->giftid);
    // Without a config for this piece the prop is hidden, so that a reused view doesn't show
    // another one's picture.
    view.at("bg/prop").setActive(piece != nullptr);
    if (piece) {
        SpriteManager::GetPropBg(piece->Prop, view.at("bg/prop/bg").need<engine::Image>());
        SpriteManager::GetProp(piece->Prop, view.at("bg/prop/icon").need<engine::Image>());
    }
    showButton();
    RefreshFinish();
}

void GiftItem::showButton() {
    // Messages can reach a row that has no view; RefreshData calls this again once it gets one.
    if (!gameObject) return;
    // Hidden once the request is over, on the player's own request, and when he has no such piece.
    const bool possible = !give && sender_ != UserPart::Uid && PackagePart::ins().GetHaveFragment(chatdata->giftid);
    gameObject->at("bg/btn_gift").setActive(possible);
}

void GiftItem::OnReceiveMsg(const std::string& msg, const engine::Data& data) {
    // The flag stays with the row, so the button remains hidden when the row is scrolled away and
    // back.
    if (msg == "gift" && data.integer() == chatdata->seqId) give = true;
    // Runs for every message, which is how "updata" brings the button in line with the backpack.
    showButton();
}

void InfoItem::RefreshData(engine::Node& view) {
    const auto name = [&view](PlayerLookup& lookup, std::int64_t uid, const char* path) {
        Text& label = view.at(path).need<Text>();
        // Emptied first, as the view may still carry the name from another row.
        label.setText("");
        lookup.card(uid, [&label](const Common::UserBasicInfo& card) { showName(label, card.nick_name()); });
    };
    name(from_, data->fromuid, "bg/from");
    name(to_, data->touid, "bg/to");
    RefreshFinish();
}

void InfoItem::OnRecycle() {
    from_.forget();
    to_.forget();
}
