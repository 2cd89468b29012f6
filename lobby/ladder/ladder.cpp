/*
 * Lays out the whole ladder first and fills it afterwards. The constructor creates the groups at
 * their final height, stacks them, puts the marker at the player's experience and then adds tiers,
 * a first portion at once and the rest one per update. Groups wait in unfinished_ with the most
 * urgent at the back, and addTier works from there until nothing is left.
 */
#include "lobby/ladder/ladder.h"

#include <algorithm>
#include <cstdlib>

#include "account/user_part.h"
#include "core/content/data_manager.h"
#include "engine/elements/text.h"

using nyFramework::ny_update;

namespace {

constexpr float PaddingBottom = 120, PaddingTop = 128;

}  // namespace

Ladder::Ladder(engine::Node& panel, std::function<void(const SegmentPart::Tier&)> collect)
    : content_(panel.at("ScrollView/Content")),
      heights_(panel.at("ScrollView/item")),
      groups_(content_->at("segmentContent"), &panel.at("ScrollView/item"), content_.get()) {
    groups_.itemAction = [collect = std::move(collect)](const std::string& event, const engine::Data& data) {
        const auto tier = data.object<SegmentPart::SegmentReworadData>();
        if (event == TierCell::Collect && tier) collect(tier);
    };
    // The order matters: placeGroups adds up the heights that the groups got in addGroups, and
    // LoadSlider places the marker within the content that placeGroups has sized.
    addGroups();
    placeGroups();
    LoadSlider();
    constexpr int SeenFirst = 12;
    for (int i = 0; i < SeenFirst; ++i) addTier();
    // One tier per update spreads the work over time; addTier itself ends this by clearing
    // timers_.
    ny_update::doUpdate(timers_, [this](float) { addTier(); });
}

/// The first tier of all is not listed: its group has one less.
void Ladder::addGroups() {
    const auto& tiers = SegmentPart::ins().SegmentReworadList;
    // The end starts at 3 and grows by 4, so ten tiers are cut into 0 to 2, 3 to 6 and 7 to 9. The
    // last group may be short.
    for (std::size_t first = 0, last = BigTierCell::Size - 1; first < tiers.size(); last += BigTierCell::Size) {
        const std::size_t end = std::min(last, tiers.size());
        const std::shared_ptr<BigTierCell> group = groups_.Add();
        group->Init(group->Count, {tiers.begin() + static_cast<std::ptrdiff_t>(first),
                                   tiers.begin() + static_cast<std::ptrdiff_t>(end)});
        unfinished_.push_back(group);
        first = end;
    }
    const int own = SegmentPart::ins().HeightSegment() / BigTierCell::Size;
    // Sorted from far to near, because addTier takes from the back. With the player in group 2 of
    // 0 to 4 the order is 0, 4, 1, 3, 2, so 2 is filled first, then 3 and 1.
    std::ranges::stable_sort(unfinished_, std::greater(),
                             [own](const auto& group) { return std::abs(group->Count - own); });
}

void Ladder::placeGroups() {
    float height = PaddingBottom + PaddingTop;
    for (const auto& group : groups_.items()) height += group->gameObject->size().y;
    content_->setSize({content_->size().x, height});
    // Positions count from the content's centre, so stacking starts below zero. Groups of 300 and
    // 400 make a height of 948: the start is 120 - 474 = -354, the centres are -204 and 146, and
    // 128 stays free at the top.
    float place = PaddingBottom - height / 2;
    for (const auto& group : groups_.items()) {
        const float own = group->gameObject->size().y;
        group->gameObject->setLocalPosition({0, place + own / 2});
        place += own;
    }
    // The bar goes on where the finger pulls the ladder beyond its end.
    constexpr float Beyond = 1000;
    for (const char* part : {"slider/allexp", "slider/nowexp/slider"}) {
        engine::Node& bar = content_->at(part);
        bar.setSize({bar.size().x, height + Beyond});
        bar.setLocalPosition({bar.localPosition().x, (height + Beyond) / 2});
    }
}

// Adds at most one tier. A group that has none left is dropped and the next one is tried in the
// same call.
void Ladder::addTier() {
    while (!unfinished_.empty() && !unfinished_.back()->addTier()) unfinished_.pop_back();
    if (unfinished_.empty()) timers_.clear();
}

void Ladder::LoadListView() const {
    for (const auto& group : groups_.items()) static_cast<BigTierCell&>(*group).LoadInterface();
}

// --- the player's place ----------------------------------------------------------------------------------------------

float Ladder::heightOf(int exp) const {
    const DataManager::GradeInfo tiers(exp);
    if (!tiers.nowdata) return PaddingBottom;
    const int level = tiers.nowdata->ID, from = tiers.nowdata->Exp, to = tiers.nextdata->Exp;
    // Equal bounds would divide by zero, so they count as no progress.
    const float share = from == to ? 0 : static_cast<float>(exp - from) / static_cast<float>(to - from);
    // The next level opens a new group when it is a multiple of 4, and the way there then crosses
    // a banner too.
    const bool bannerAhead = (level + 1) % BigTierCell::Size == 0;
    // The sum leads to the middle of the current tier, and the share goes on towards the next.
    // With a banner of 200 and tiers of 100, level 3 lies at 120 + 200 + 250 = 570; halfway to
    // level 4 adds half of 300, which gives 720.
    return PaddingBottom + heights_.banner * static_cast<float>(level / BigTierCell::Size + 1) +
           heights_.tier * (static_cast<float>(level) - .5f) +
           share * (heights_.tier + (bannerAhead ? heights_.banner : 0));
}

void Ladder::LoadSlider() {
    const int exp = UserPart::EXP();
    // Unchanged experience leaves the scroll position alone. The initial -1 lets the first call
    // through for any real amount.
    if (std::exchange(shownExp_, exp) == exp) return;
    const float height = heightOf(exp);
    engine::Node& reached = content_->at("slider/nowexp");
    // The height counts from the content's lower edge, but the bar starts at the slider's offset,
    // which is therefore taken off.
    reached.setSize({reached.size().x, height - content_->at("slider").offset().y});

    const auto& tiers = SegmentPart::ins().SegmentReworadList;
    // Beyond the last tier's experience there is no place to mark, so both markers are hidden.
    const bool onLadder = !tiers.empty() && exp <= tiers.back()->Exp;
    for (const char* part : {"exp", "light"}) {
        engine::Node& marker = content_->at(part);
        marker.setOffset({marker.offset().x, height});
        marker.setActive(onLadder);
    }
    content_->at("exp/number").need<engine::Text>().setText(std::to_string(exp));
    // Read only after the loop has moved the light, otherwise the ladder would scroll to the old
    // place.
    groups_.SetRect(-content_->at("light").localPosition().y);
}
