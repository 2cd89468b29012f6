/*
 * Draws one tier of the ladder and reports a tap on its button. Init stores the tier, fills in
 * what stays fixed for it and lays out its rewards, then LoadInterface draws the part that depends
 * on the player's progress. LoadInterface can run again alone, but needs a tier from Init and the
 * colour that Awake has kept.
 */
#include "lobby/ladder/tier_cell.h"

#include "core/content/content_ids.h"
#include "core/content/number_cells.h"
#include "core/content/text_manage.h"
#include "economy/owned/reward_list.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "progress/season_part.h"
#include "ui/look/sprite_manager.h"
#include "ui/touch/util_button.h"

namespace {

using engine::Image;
using engine::Text;

// A prop or a fragment of one uses the "prop" picture with its background, and other types use
// "outher". Features, that is systems and skills, carry the "new" mark instead of a number.
void showReward(engine::Node& cell, int id, int count) {
    const std::string type = itemType(id);
    const auto piece = DataManager::GetConfig<Config::data_01_1_Propfragment>(type == "propfragment" ? id : 0);
    const bool prop = type == "prop" || piece, feature = type == "system" || type == "skill";
    cell.at("award/prop").setActive(prop);
    cell.at("award/prop/fra").setActive(piece != nullptr);
    cell.at("award/outher").setActive(!prop);
    cell.at("award/new").setActive(feature);
    cell.at("number").setActive(!feature);
    cell.at("number").need<Text>().setText((prop ? "x" : "  x") + std::to_string(count));
    if (!prop) return SpriteManager::GetReword(id, cell.at("award/outher").need<Image>());
    // A fragment borrows the picture and background of the prop it belongs to; only the "fra" mark
    // tells them apart.
    const int shown = piece ? piece->Prop : id;
    SpriteManager::GetPropBg(shown, cell.at("award/prop/bg").need<Image>());
    SpriteManager::GetReword(shown, cell.at("award/prop/icon").need<Image>());
}

}  // namespace

void TierCell::Awake() {
    // Kept before LoadInterface first recolours the number, since this colour has to come back
    // when the tier is within reach.
    numberColor_ = gameObject->at("segment/exp/number").need<Text>().color();
    Util_Button::Register(gameObject->at("btn_receive").need<engine::Button>(), [this] {
        // The event goes out first, so that a change which its listener makes at once already
        // shows in the redraw.
        SendEvent(Collect, data_);
        LoadInterface();
    });
}

void TierCell::Init(const SegmentPart::Tier& tier) {
    data_ = tier;
    gameObject->setName(std::to_string(tier->Segmentid));
    gameObject->at("segment/exp/number").need<Text>().setText(std::to_string(tier->Exp));
    SpriteManager::GetSegment(tier->Segmentid, gameObject->at("segment/segmenticon").need<Image>());
    showRewards();
    LoadInterface();
}

void TierCell::showRewards() const {
    constexpr float Step = 165;
    const auto row = DataManager::GetConfig<Config::data_02_1_SegmentRewrad>(data_->Reworadid);
    const Config::Lists rewards = row ? row->reward : Config::Lists();
    std::size_t place = 0;
    for (const auto& cell : gameObject->at("rewoed").children()) {
        const std::size_t i = place++;
        cell->setActive(i < rewards.size());
        if (!cell->active()) continue;
        // The row is centred on 0: three rewards stand at -165, 0 and 165, two at -82.5 and 82.5.
        // Cells without a reward have been skipped above, so the size is at least 1 here and the
        // subtraction can't wrap.
        const float fromMiddle = static_cast<float>(i) - static_cast<float>(rewards.size() - 1) / 2;
        cell->setLocalPosition({fromMiddle * Step, 0});
        showReward(*cell, Config::numberIn(rewards, i, 0), Config::numberIn(rewards, i, 1));
    }
}

void TierCell::LoadInterface() {
    // Exactly one of the three states holds, and a collected reward counts as received whatever
    // the highest segment is.
    const bool received = data_->received();
    const bool outOfReach = !received && SegmentPart::ins().HeightSegment() < data_->Reworadid;
    const bool waits = !received && !outOfReach;

    // This mark follows the latest experience, not the highest segment, so it can differ from the
    // state of the reward.
    gameObject->at("segment/reach").setActive(SeasonPart::ins().latestExp >= data_->Exp);
    gameObject->at("segment/exp/number").need<Text>().setColor(outOfReach ? engine::Color() : numberColor_);
    gameObject->at("bg").need<Image>().setGrey(outOfReach);
    for (const auto& cell : gameObject->at("rewoed").children()) {
        cell->at("light").setActive(waits);
        for (Image* image : cell->at("award").collect<Image>(true)) image->setGrey(outOfReach);
    }
    TextManaage::SetTextInfo(received ? 1014_text : 17_text, gameObject->at("btn_receive/txt").need<Text>());
    Util_Button::ActiveButton(gameObject->at("btn_receive").need<engine::Button>(), waits);
}
