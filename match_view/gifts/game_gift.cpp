/*
 * Connects the seats' target buttons with the gift sheet and shows for a second why a gift was
 * refused. LoadPlayerInfo ties each button to the player on the same index, and a press opens the
 * sheet for that player. The flying gifts are left to the public pool.
 */
#include "match_view/gifts/game_gift.h"

#include "account/user_part.h"
#include "core/content/content_ids.h"
#include "core/content/text_manage.h"
#include "engine/elements/text.h"
#include "protocol/common/common_rsp.pb.h"
#include "ui/touch/util_button.h"

namespace Game {

game_gift::game_gift(engine::Node& root, engine::Node& targets, Send send)
    : pool(root), error_(root.find("error")), targets_(targets), sheet_(root.at("SendGift"), std::move(send)) {
    if (error_) error_->setActive(false);
    // No target can be pressed until LoadPlayerInfo has put a player behind it.
    for (const auto& target : targets.children()) target->need<engine::Button>().setInteractable(false);
}

void game_gift::LoadPlayerInfo(const std::vector<Common::UserBasicInfo>& players) {
    const auto& buttons = targets_->children();
    for (std::size_t seat = 0; seat < buttons.size() && seat < players.size(); ++seat) {
        engine::Button& button = buttons[seat]->need<engine::Button>();
        // Nobody sends a gift to himself, so the own seat's button stays off.
        button.setInteractable(players[seat].uid() != UserPart::Uid);
        Util_Button::Register(button, [this, card = players[seat]] {
            // The owner's hook closes the emote sheet first, so that the two do not overlap.
            if (opening) opening();
            sheet_.Open(card);
        });
    }
}

void game_gift::OpenError(int code) {
    constexpr float ShownSeconds = 1;
    constexpr int TooPoor = 72_text, Failed = 48_text;
    if (!error_) return;
    TextManaage::SetTextInfo(code == CommonRsp::CommonErrorNotEnoughMoney ? TooPoor : Failed,
                             error_->at("Text").need<engine::Text>());
    error_->setActive(true);
    nyFramework::ny_update::doLater(
        timers_, [this] { error_->setActive(false); }, ShownSeconds);
}

}  // namespace Game
