/*
 * Keeps a local picture of the player's wardrobe: avatarInfo maps each place to the id worn there,
 * part_dict maps each owned id to its item. InitUserAvatar and UpdateAvatarList fill them from the
 * server through askUntil, and until the first has been answered the methods that read or change
 * what is worn treat him as wearing nothing. A change of clothes travels through dressUp to the
 * server and reaches the places through wear once the reply succeeds. Questions about other
 * players are gathered in loading for a moment and sent as one batch.
 */
#include "economy/avatar/avatar_store_part.h"

#include <algorithm>
#include <utility>

#include "account/timer_part.h"
#include "account/user_part.h"
#include "core/content/data_manager.h"
#include "core/hub/frame_hub.h"
#include "core/tools/guard.h"
#include "core/tools/loger.h"
#include "net/clients/props.h"
#include "net/clients/userinfo.h"
#include "net/rpc/ask_until.h"
#include "net/rpc/reply_head.h"
#include "ui/panels/ui_manager.h"

using nyFramework::ny_update;

namespace {

// RetrySeconds goes to askUntil with each repeated question; GatherSeconds is how long
// LoadUserAvatar collects uids before asking.
constexpr float RetrySeconds = 2, GatherSeconds = .1f;
constexpr int Boy = 1, Girl = 2;

/// None for what is no piece of clothing.
DataManager::Row<Config::data_07_1_AvatarParts> pieceOf(int part) {
    // Callers test the result, because doll ids and the 0 of an empty place are looked up here
    // too.
    return DataManager::GetConfig<Config::data_07_1_AvatarParts>(part, false);
}

// Dolls and pieces share one range of ids, so the table that holds a row decides which of the two
// an id is.
bool isDoll(int part) {
    return DataManager::GetConfig<Config::data_07_Avatar>(part, false) != nullptr;
}

}  // namespace

AvatarStorePart& AvatarStorePart::ins() {
    static AvatarStorePart part;
    return part;
}

// Without this call a change of gender goes unheard and the old clothes stay in avatarInfo.
void AvatarStorePart::Init() {
    AddPartListner(PartEvent::CHANGE_GENDER);
}

/// Clothes are cut for one figure, so the server has taken all off.
void AvatarStorePart::OnPartEvent(PartEvent e, const engine::Data&) {
    if (e != PartEvent::CHANGE_GENDER || !avatarInfo) return;
    // Relies on UserPart holding the new gender already when the event arrives.
    avatarInfo->set_gender(UserPart::userinfo->basic_info().gender());
    // Places are set to 0 and not erased, so isWear still finds them as known places. The whole
    // doll's place is among them and is emptied too.
    for (auto& [type, part] : *avatarInfo->mutable_avatar_info()) part = 0;
}

// --- what he wears ---------------------------------------------------------------------------------------------------

void AvatarStorePart::InitUserAvatar(Done finish) {
    // Handed over as a function and not as a finished message, so the uid is read when askUntil
    // calls it.
    const auto request = [] {
        Userinfo::GetBatchUserAvatarDressReq own;
        own.add_uid_list(UserPart::Uid);
        return own;
    };
    const auto answered = [this, finish](const std::shared_ptr<Userinfo::GetBatchUserAvatarDressRsp>& reply) {
        // A fresh object is set even when the reply failed or lacks this player: avatarInfo is
        // then empty but no longer null, and later changes can be recorded in it.
        avatarInfo = std::make_shared<Dress>();
        const auto& all = reply->avatar_dress();
        if (const auto own = all.find(UserPart::Uid); own != all.end() && succeeded(reply, NoHead::IsFailure))
            *avatarInfo = own->second;
        for (const auto& [type, part] : avatarInfo->avatar_info())
            Loger::Debug("玩家装扮:" + type + " = " + std::to_string(part));
        if (finish) finish(true);
    };
    askUntil(GClientUserinfo::GetBatchUserAvatarDress, request, {timers_, RetrySeconds}, IsAnswer, answered);
}

int AvatarStorePart::GetSlotPart(const std::string& type) const {
    if (!avatarInfo) return 0;
    const auto place = avatarInfo->avatar_info().find(type);
    return place == avatarInfo->avatar_info().end() ? 0 : place->second;
}

// The piece that sat in this place is cleared from all its places first, so no half of it stays
// on. If piece 7 covers "top" and "legs", putting 9 on "top" sets both to 0 and then "top" to 9. A
// doll has no row among the pieces, so replacing one touches its own place alone.
void AvatarStorePart::SetSlotPart(const std::string& type, int part) {
    if (!avatarInfo) return;
    auto& places = *avatarInfo->mutable_avatar_info();
    if (const auto before = pieceOf(GetSlotPart(type)))
        for (const std::string& freed : before->Type) places[freed] = 0;
    places[type] = part;
}

// All places are emptied before any is filled. In a single pass, freeing an old piece could wipe a
// place just written: with A empty and B holding a piece listed for A and B, filling A and then B
// would set A back to 0.
void AvatarStorePart::SetSlotParts(const std::vector<std::string>& types, int part) {
    for (const std::string& type : types) SetSlotPart(type, 0);
    for (const std::string& type : types) SetSlotPart(type, part);
}

// While a doll that fits his gender is worn, it hides the single pieces, so nothing but the doll's
// own id counts as worn. Otherwise one place is enough to tell, since a piece is put on in all its
// places together.
bool AvatarStorePart::isWear(int part) const {
    if (!avatarInfo) return false;
    const int doll = GetSlotPart(WholeDoll);
    if (CheckAvatarGen(doll, avatarInfo->gender())) return part == doll;
    const auto piece = pieceOf(part);
    if (!piece) return false;
    // Places missing from the map are passed over; a known place that holds 0 is taken, and the
    // comparison below then fails.
    const auto place =
        std::ranges::find_if(piece->Type, [&](const auto& type) { return avatarInfo->avatar_info().contains(type); });
    return place != piece->Type.end() && GetSlotPart(*place) == part;
}

// Gender is searched as text, so a doll whose Gender contains both "boy" and "girl" fits either. A
// gen other than 1 or 2 fits no doll.
bool AvatarStorePart::CheckAvatarGen(int avatar, int gen) {
    const auto doll = DataManager::GetConfig<Config::data_07_Avatar>(avatar, false);
    if (!doll) return false;
    const char* name = gen == Boy ? "boy" : gen == Girl ? "girl" : nullptr;
    return name && doll->Gender.find(name) != std::string::npos;
}

// --- dressing --------------------------------------------------------------------------------------------------------

void AvatarStorePart::ChangePart(int part, Changed finish) {
    dressUp(part, true, std::move(finish));
}

void AvatarStorePart::CancelPart(int part, Changed finish) {
    dressUp(part, false, std::move(finish));
}

// When the place is empty nothing is sent and finish is not called, so a caller must not wait for
// it.
void AvatarStorePart::CancelPart(const std::string& type, Changed finish) {
    if (const int part = GetSlotPart(type); part > 0) CancelPart(part, std::move(finish));
}

// An id found in neither table ends here without a request and without a call to finish.
void AvatarStorePart::dressUp(int part, bool on, Changed finish) {
    if (!isDoll(part) && !pieceOf(part)) return;
    Props::DressUpAvatarDressReq request;
    request.set_dress_id(part);
    request.set_is_dress_up(on);
    const auto answered = [this, part, on, finish](const std::shared_ptr<Props::DressUpAvatarDressRsp>& reply) {
        // The places are updated before finish runs, so the callback already sees the new dress.
        // After a failure they stay as they were, but finish is still called.
        if (succeeded(reply, NoHead::IsFailure)) wear(part, on);
        if (finish) finish(reply);
    };
    GClientProps::DressUpAvatarDress(std::move(request), answered);
}

// A doll takes just its own place and leaves the pieces recorded beneath it, so they count as worn
// again when it comes off. Putting on a piece takes the doll off, as isWear would otherwise go on
// reporting the doll alone.
void AvatarStorePart::wear(int part, bool on) {
    const int worn = on ? part : 0;
    if (isDoll(part)) return SetSlotPart(WholeDoll, worn);
    const auto piece = pieceOf(part);
    if (!piece) return;
    if (on) SetSlotPart(WholeDoll, 0);
    SetSlotParts(piece->Type, worn);
}

// --- what he owns ----------------------------------------------------------------------------------------------------

void AvatarStorePart::UpdateAvatarList(Done finish) {
    constexpr int WornOrNot = -1;
    Props::GetMyAvatarDressListReq request;
    request.set_is_wear(WornOrNot);
    const auto answered = [this, finish](const std::shared_ptr<Props::GetMyAvatarDressListRsp>& reply) {
        // The list is rebuilt from nothing, so what the server no longer names disappears here as
        // well.
        part_dict.clear();
        for (const Item& item : reply->list()) {
            part_dict[item.dress_id()] = item;
            // The listener keeps its own copy of the item, expiry included, by which TimeoutPart
            // can tell whether the item has been renewed in the meantime.
            if (item.expire_unix() != Never)
                TimerPart::ins().AddTimeListener("avatarpart_" + std::to_string(item.dress_id()), item.expire_unix(),
                                                 [this, item] { TimeoutPart(item); });
        }
        if (finish) finish(true);
    };
    askUntil(GClientProps::GetMyAvatarDressList, std::move(request), {timers_, RetrySeconds}, IsAnswer, answered);
}

// Returns a copy, which stays valid when a later refresh clears part_dict.
std::optional<AvatarStorePart::Item> AvatarStorePart::GetPartInfo(int part) const {
    const auto owned = part_dict.find(part);
    return owned == part_dict.end() ? std::nullopt : std::optional(owned->second);
}

void AvatarStorePart::TimeoutPart(const Item& item) {
    // Its time may have been prolonged since.
    const auto owned = part_dict.find(item.dress_id());
    // If the timer was set for 1000 and a refresh has since brought 2000, the two differ and the
    // item stays until its later timer.
    if (owned == part_dict.end() || owned->second.expire_unix() != item.expire_unix()) return;
    part_dict.erase(owned);
    if (!avatarInfo) return;
    const std::map<std::string, int> places(avatarInfo->avatar_info().begin(), avatarInfo->avatar_info().end());
    const auto worn = std::ranges::find_if(places, [&](const auto& place) { return place.second == item.dress_id(); });
    if (worn != places.end()) (*avatarInfo->mutable_avatar_info())[worn->first] = 0;
}

// The message is sent from the answer, so the wardrobe redraws from the new list and not from the
// old one.
void AvatarStorePart::readAgain() {
    constexpr int Refresh = 0;
    UpdateAvatarList([](bool) { HotFixProject::Manager::UIManager::Instance().OnMessage("AvatarStoreCtrl", Refresh); });
}

// The doll table is asked as well, so a doll counts even when its item type is neither of the two
// names.
void AvatarStorePart::AddAvatar(const RewardList& rewards) {
    for (const Common::RewardItem& item : rewards) {
        const std::string type = itemType(item.id());
        if (type == "avatarPart" || type == "avatar" || isDoll(static_cast<int>(item.id()))) readAgain();
    }
}

// --- what others wear ------------------------------------------------------------------------------------------------

void AvatarStorePart::LoadUserAvatar(std::int64_t uid, std::function<void(const Dress&)> finish) {
    constexpr const char* Key = "AvatarStorePart.LoadUserAvatar";
    // An empty map means no question is pending, so the first caller starts the timer and later
    // ones just join. Calls at 0 and .05 s go out together at .1 s. The test has to come before
    // the push below, which makes the map non-empty.
    if (loading.empty()) {
        ny_update::ClearLater(Key);
        ny_update::doLater(
            Key, [this] { askForAll(); }, GatherSeconds);
    }
    loading[uid].push_back(std::move(finish));
}

void AvatarStorePart::askForAll() {
    // Emptied before asking, so a question that arrives while this one is under way starts a batch
    // of its own. A uid asked for twice is sent once and keeps both callbacks.
    const Waiting waiting = std::exchange(loading, {});
    std::vector<std::int64_t> uids;
    for (const auto& [uid, callbacks] : waiting) uids.push_back(uid);
    LoadUserAvatars(uids, [waiting](const std::shared_ptr<Userinfo::GetBatchUserAvatarDressRsp>& reply) {
        for (const auto& [uid, callbacks] : waiting) {
            const auto dress = reply->avatar_dress().find(uid);
            if (dress == reply->avatar_dress().end()) continue;
            for (const auto& finish : callbacks)
                guarded("dress of", std::to_string(uid), [&] { finish(dress->second); });
        }
    });
}

// The reply is passed on without a look at its result, so finish has to check for failure itself
// if that matters.
void AvatarStorePart::LoadUserAvatars(
    std::vector<std::int64_t> uids,
    std::function<void(const std::shared_ptr<Userinfo::GetBatchUserAvatarDressRsp>&)> finish) {
    Userinfo::GetBatchUserAvatarDressReq request;
    request.mutable_uid_list()->Add(uids.begin(), uids.end());
    const auto answered = [=, this](const std::shared_ptr<Userinfo::GetBatchUserAvatarDressRsp>& reply) {
        finish(reply);
    };
    askUntil(GClientUserinfo::GetBatchUserAvatarDress, std::move(request), {timers_, RetrySeconds}, IsAnswer, answered);
}
