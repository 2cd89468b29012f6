/*
 * Decides from a table which features are closed, and remembers for each gate whether its opening
 * has been shown. InitUnLockData() compares the stored states with what the player has now; after
 * that, onChangeStar() opens star gates as stars come in. Both go through SetLockItemInfo(), which
 * moves a gate from Closed to Opened, and PlayLockAnimation() later shows the Opened ones and
 * makes them Announced. LockPool holds what is closed now, LockStatelist what the player has been
 * told.
 */
#include "progress/unlock_part.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <string_view>

#include "account/events/apps_flyer.h"
#include "account/user_part.h"
#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/content/filled_text.h"
#include "core/content/text_manage.h"
#include "core/tools/number_parser.h"
#include "economy/rewards/goods_ctrl.h"
#include "engine/files/preferences.h"
#include "progress/segment_part.h"

// The states are stored as plain numbers, so the order of State has to stay as it is or old
// records change their meaning.
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(UnLockPart::UnlockItemInfo, id, state)

namespace {

using Gates = std::vector<UnLockPart::UnlockItemInfo>;

std::string keyOfPlayer() {
    // The player's number keeps accounts on one device apart, so it must be known before anything
    // is read or stored.
    return std::to_string(UserPart::Uid) + "LockInfo";
}

/// None when nothing was ever stored, or nothing that can be read.
std::optional<Gates> stored() {
    try {
        return nlohmann::json::parse(engine::Preferences::text(keyOfPlayer())).get<Gates>();
    } catch (const nlohmann::json::exception&) {
        // Broken text, a missing field and a value of the wrong type all end here, and the account
        // is then treated as new.
        return std::nullopt;
    }
}

// Keeps a gate closed until the reward of that tier has been taken. A tier that has no entry on
// the ladder, such as the first, holds nothing back.
bool rewardWaits(int tier) {
    const auto& tiers = SegmentPart::ins().SegmentReworadList;
    const auto found = std::ranges::find(tiers, tier, &SegmentPart::SegmentReworadData::Segmentid);
    return found != tiers.end() && !(*found)->received();
}

/// A kind of condition, and whether the player still lacks what it asks for.
struct Condition {
    std::string_view type;
    bool (*lacking)(int needed);
};
constexpr std::string_view ByStars = "Star", ByTier = "Segment";
// Tiers are compared by their IDs, which therefore have to rise along the ladder.
constexpr Condition conditions[] = {
    {ByStars, [](int stars) { return UserPart::STAR() < stars; }},
    {ByTier, [](int tier) { return SegmentPart::ins().HeightSegment() < tier; }},
    {"SegmentRewrad", rewardWaits},
};

int conditionOf(const Config::data_10_unlock& row) {
    return nyFramework::ny_Parser::toInt(row.Condition);
}

}  // namespace

UnLockPart& UnLockPart::ins() {
    static UnLockPart part;
    return part;
}

bool UnLockPart::locked(int id) const {
    // An id that isn't in the pool counts as open, including one that the table doesn't have, and
    // so does every gate before InitUnLockData().
    return std::ranges::count(LockPool, id) > 0;
}

void UnLockPart::AddListener(int id, std::function<void()> func) {
    UnLockEvent.try_emplace(id, std::move(func));
}

// --- looking at the gates --------------------------------------------------------------------------------------------

void UnLockPart::InitUnLockData() {
    std::optional<Gates> known = stored();
    // Without a record, gates that are already open go straight to Announced, so a first start
    // doesn't celebrate them.
    const bool play = known.has_value();
    LockStatelist = std::move(known).value_or(Gates());
    LockPool.clear();
    bool locked = true;
    for (const auto& row : DataManager::GetConfigs<Config::data_10_unlock>()) {
        // A row of no known kind goes with the one before it.
        const auto kind = std::ranges::find(conditions, row->Type, &Condition::type);
        // If a row asks for 50 stars and the player has 30, it is closed, and so is a row of
        // unknown kind right after it. Such a row at the very top is closed too.
        if (kind != std::end(conditions)) locked = kind->lacking(conditionOf(*row));
        if (locked) LockPool.push_back(row->ID);
        SetLockItemInfo(row->ID, locked, play);
    }
    store();
    AddPartListner(PartEvent::CHANGE_STAR, [this] { onChangeStar(); });
    AddPartListner(PartEvent::UPDATE_USERINFO, [this] { onChangeStar(); });
}

void UnLockPart::onChangeStar() {
    // Walks over a copy, because the loop removes entries from the pool.
    for (const int id : std::vector(LockPool)) {
        const auto row = DataManager::GetConfig<Config::data_10_unlock>(id, false);
        // Gates of other kinds stay in the pool until InitUnLockData() looks at them again.
        if (!row || row->Type != ByStars || UserPart::STAR() < conditionOf(*row)) continue;
        std::erase(LockPool, id);
        // This state is stored with the next store(). If the program ends before that, the record
        // still says Closed, and the next start finds the gate open and marks it Opened again.
        SetLockItemInfo(id, false, true);
        // The gate has left the pool by now, so a listener that asks locked() hears that it is
        // open.
        if (const auto listener = UnLockEvent.find(id); listener != UnLockEvent.end()) listener->second();
    }
}

void UnLockPart::SetLockItemInfo(int id, bool locked, bool play) {
    const auto state = [=] { return locked ? Closed : play ? Opened : Announced; };
    const auto gate = std::ranges::find(LockStatelist, id, &UnlockItemInfo::id);
    if (gate == LockStatelist.end())
        LockStatelist.push_back({id, state()});
    else if (gate->state == Closed)
        gate->state = state();
}

void UnLockPart::store() const {
    engine::Preferences::set(keyOfPlayer(), nlohmann::json(LockStatelist).dump());
}

// --- telling the player ----------------------------------------------------------------------------------------------

std::string UnLockPart::GetTips(int id) {
    const auto row = DataManager::GetConfig<Config::data_10_unlock>(id, false);
    if (!row) return "";
    std::string what;
    // A star gate names the number of stars, a tier gate the tier's name in the player's language.
    // Other kinds, or a tier missing from the table, leave the text empty.
    if (row->Type == ByStars) {
        what = std::to_string(conditionOf(*row));
    } else if (row->Type == ByTier) {
        const auto tier = DataManager::GetConfig<Config::data_02_Segment>(conditionOf(*row));
        if (tier) what = TextManaage::GetTextInfo(tier->name);
    }
    if (what.empty()) return "";
    return filledText(121_text, what);
}

void UnLockPart::PlayLockAnimation() {
    RewardList opened;
    for (UnlockItemInfo& gate : LockStatelist) {
        if (gate.state != Opened) continue;
        gate.state = Announced;
        SDK::AppsFlyer::UnLock(gate.id);
        Common::RewardItem& item = *opened.Add();
        item.set_id(gate.id);
        item.set_count(1);
    }
    // Stored before the display starts, so an interrupted display isn't repeated at the next
    // start.
    store();
    if (!opened.empty()) HotFixProject::Controller::showRewards(std::move(opened));
}
