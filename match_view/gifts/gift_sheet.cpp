/*
 * Lists all configured gifts and passes the chosen one on with the uid of the player for whom the
 * sheet was opened. The list is filled once in the constructor, and Open then changes only the
 * player's card and the prices' state. to_uid is what Open, the choice and the player card button
 * share.
 */
#include "match_view/gifts/gift_sheet.h"

#include <string>

#include "core/content/data_manager.h"
#include "core/tools/loger.h"
#include "engine/elements/controls.h"
#include "engine/elements/text.h"
#include "match_view/player_card.h"
#include "ui/look/player_name.h"
#include "ui/touch/util_button.h"

namespace Game {

gift_sheet::gift_sheet(engine::Node& root, std::function<void(std::int64_t uid, int gift)> send)
    : root_(root), head_(root.at("UserInfo/Head")), list_(root.at("view/pool"), &root.at("view/item"), false) {
    list_.setView.spacing = {10, 5};
    list_.setView.ConstrainCout = 4;
    for (const auto& gift : DataManager::GetConfigs<Config::data_14_gamegift>()) list_.Add()->Init(*gift);
    list_.itemAction = [this, send = std::move(send)](const std::string&, const engine::Data& gift) {
        Close();
        const auto id = static_cast<int>(gift.integer().value_or(0));
        Loger::Debug("选中：" + std::to_string(id));
        // to_uid is read at the moment of the choice, so it names the player of the latest Open.
        send(to_uid, id);
    };
    Util_Button::Register(root.at("close").need<engine::Button>(), [this] { Close(); });
    Util_Button::Register(root.at("btn").need<engine::Button>(), [this] { openPlayerCard(to_uid); });
    Close();
}

void gift_sheet::Open(const Common::UserBasicInfo& card) {
    to_uid = card.uid();
    showPlayerName(root_->at("UserInfo/name").need<engine::Text>(), false, card.nick_name());
    head_.LoadInterface(&card);
    // Balances may have changed while the sheet was closed, so the prices are checked before it is
    // shown.
    UpdataCost();
    root_->setActive(true);
}

}  // namespace Game
