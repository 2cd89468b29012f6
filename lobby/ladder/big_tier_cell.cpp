/*
 * Builds one group of the ladder: a banner for its id and a column of tier cells above it. Init
 * sets the full height from the number of tiers, while the cells come later, one for each
 * successful addTier, so the group keeps its size as it fills. LoadInterface then refreshes the
 * banner and the cells present so far.
 */
#include "lobby/ladder/big_tier_cell.h"

#include <algorithm>

#include "core/content/content_ids.h"
#include "core/content/text_manage.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "ui/look/copied_look.h"
#include "ui/look/sprite_manager.h"

namespace {

constexpr int FirstName = 128_text, LastLook = 5;

}  // namespace

BigTierCell::Heights::Heights(const engine::Node& cell)
    : banner(cell.at("bigSegment/bg").size().y + cell.at("segmentbg").size().y), tier(cell.at("item").size().y) {}

void BigTierCell::Awake() {
    viewlist =
        std::make_unique<ScrollView_General<TierCell>>(gameObject->at("Content"), &gameObject->at("item"), nullptr);
    viewlist->itemAction = [this](const std::string& event, const engine::Data& data) { SendEvent(event, data); };
}

void BigTierCell::Init(int id, std::vector<SegmentPart::Tier> tiers) {
    id_ = id;
    tiers_ = std::move(tiers);
    gameObject->setName(std::to_string(id));
    const Heights heights(*gameObject);
    gameObject->setSize({gameObject->size().x, heights.banner + heights.tier * static_cast<float>(tiers_.size())});

    engine::Node& banner = gameObject->at("segmentbg/bg");
    // Ids above 5 share the look of 5.
    copyLook(banner.at(std::to_string(std::min(id, LastLook))), banner);
    SpriteManager::GetBigSegment(id, gameObject->at("bigSegment/icon").need<engine::Image>());
    TextManaage::SetTextInfo(FirstName + id, gameObject->at("bigSegment/name").need<engine::Text>());
    LoadInterface();
}

bool BigTierCell::addTier() {
    const std::size_t next = viewlist->items().size();
    if (next == tiers_.size()) return false;
    const Heights heights(*gameObject);
    const std::shared_ptr<TierCell> cell = viewlist->Add();
    // Measured from the group's lower edge to the tier's middle; the next line makes it relative
    // to the centre. With a banner of 200 and four tiers of 100, the third gets 200 + 250 = 450,
    // less 300 is 150.
    const float place = heights.banner + (static_cast<float>(next) + .5f) * heights.tier;
    cell->gameObject->setLocalPosition({0, place - gameObject->size().y / 2});
    cell->Init(tiers_[next]);
    return true;
}

void BigTierCell::LoadInterface() {
    // Whole division gives the player's group: 7 / 4 = 1 leaves groups 0 and 1 coloured and greys
    // 2.
    const bool reached = SegmentPart::ins().HeightSegment() / Size >= id_;
    gameObject->at("segmentbg/bg").need<engine::Image>().setGrey(!reached);
    for (const auto& cell : viewlist->items()) static_cast<TierCell&>(*cell).LoadInterface();
}
