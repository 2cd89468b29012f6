/*
 * Runs the emotes of a match: a sheet with one item per configured emote, and a puppet over each
 * seat. A chosen item closes the sheet, plays over the player's own seat and is then passed to the
 * `send` callback. Emotes are matched to seats by Uid, so LoadPlayerInfo has to come before they
 * can show.
 */
#include "match_view/expression_penel.h"

#include "account/user_part.h"
#include "core/content/config_rows.h"
#include "core/content/data_manager.h"
#include "core/tools/loger.h"
#include "engine/elements/controls.h"
#include "engine/elements/image.h"
#include "ui/look/sprite_manager.h"
#include "ui/touch/util_button.h"

void ExpressionPenel::ExpressionItem::Awake() {
    // The id is read at the press, not here, so Init may set it after the handler is registered.
    Util_Button::Register(gameObject->need<engine::Button>(), [this] { SendEvent("info", id); });
}

void ExpressionPenel::ExpressionItem::Init(int emote) {
    id = emote;
    SpriteManager::GetEmoji(emote, gameObject->need<engine::Image>());
}

ExpressionPenel::ExpressionPenel(engine::Node& root, std::function<void(int emote)> send)
    : sheet_(root.at("SetExpression/view")), list(sheet_->at("pool"), &sheet_->at("item"), false) {
    Loger::Debug("=============表情初始化！！");
    constexpr float TwoSeconds = 2;
    const auto open = [this] {
        if (opening) opening();
        sheet_->setActive(true);
    };
    Util_Button::Register(root.at("SetExpression/btn_select").need<engine::Button>(), open, TwoSeconds);
    Util_Button::Register(sheet_->at("close").need<engine::Button>(), [this] { CloseSheet(); });
    CloseSheet();

    for (const auto& seat : root.at("user").children()) {
        engine::Node& place = seat->at("GetExpression");
        place.setActive(false);
        // Uid stays 0 until the players are loaded. The order of the children is the order of the
        // seats.
        Playerlist.push_back({0, std::make_unique<ny_spineer>(place)});
    }
    list.setView.paddingtop = 3;
    list.setView.spacing = {14, 0};
    list.setView.ConstrainCout = 4;
    for (const auto& emote : DataManager::GetConfigs<Config::data_09_emoji>()) list.Add()->Init(emote->ID);
    list.itemAction = [this, send = std::move(send)](const std::string&, const engine::Data& emote) {
        // Data that holds no integer counts as emote 0.
        const int id = static_cast<int>(emote.integer().value_or(0));
        CloseSheet();
        Play(UserPart::Uid, id);
        send(id);
    };
}

void ExpressionPenel::LoadPlayerInfo(const std::vector<Common::UserBasicInfo>& players) {
    // Stops at the shorter list: with four places and two players, only seats 0 and 1 are set.
    for (std::size_t seat = 0; seat < Playerlist.size() && seat < players.size(); ++seat)
        Playerlist[seat].Uid = players[seat].uid();
}

void ExpressionPenel::Play(std::int64_t uid, int emote) {
    const auto row = DataManager::GetConfig<Config::data_09_emoji>(emote);
    // An emote without a row is ignored, and one that still plays goes on.
    if (!row) return;
    for (const AmiationItem& seat : Playerlist) {
        const engine::Ref<engine::Node> place = seat.nys->gameObject;
        if (seat.Uid != uid || !place) continue;
        place->setActive(true);
        // The callback holds the place and not the panel, and checks it again, as the node may be
        // gone by the time the animation ends.
        seat.nys->Play(
            row->spine,
            [place] {
                if (place) place->setActive(false);
            },
            false);
    }
}
