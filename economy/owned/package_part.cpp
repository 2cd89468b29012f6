/*
 * Keeps the list of pieces that the player owns and announces its changes with CHANGE_PACKAGE. The
 * list is replaced as a whole by a reading from the server and altered entry by entry after
 * rewards and gifts. Entries are shared pointers, so a change of amount shows up for whoever holds
 * the entry, while a full reading puts new objects in their place. Two numbers must be kept apart:
 * kind says which piece it is, id names the entry at the server.
 */
#include "economy/owned/package_part.h"

#include <algorithm>
#include <utility>

#include "account/account_link.h"
#include "core/content/data_manager.h"
#include "core/tools/kept.h"
#include "core/tools/loger.h"
#include "economy/owned/economy_link.h"
#include "net/clients/gift.h"
#include "net/clients/props.h"
#include "net/rpc/ask_until.h"
#include "net/rpc/one_call.h"
#include "protocol/common/common_rsp.pb.h"

namespace {

int kindOf(const PackagePart::Entry& entry) {
    return entry->pkg_content().kind();
}

int amountOf(const PackagePart::Entry& entry) {
    return entry->pkg_content().amount();
}

}  // namespace

PackagePart& PackagePart::ins() {
    static PackagePart part;
    return part;
}

void PackagePart::Init() {
    // After a pause or a lost connection the list may be outdated, and both events lead to a full
    // reading.
    AddPartListner(PartEvent::APP_ACTIVE);
    AddPartListner(PartEvent::NET_RECONNECT);
}

void PackagePart::OnPartEvent(PartEvent e, const engine::Data&) {
    if (e == PartEvent::APP_ACTIVE || e == PartEvent::NET_RECONNECT) reload();
}

void PackagePart::reload() {
    LoadFragmentData([] { PartMgr::Event(PartEvent::CHANGE_PACKAGE); });
}

void PackagePart::LoadFragmentData(std::function<void()> func) {
    // Repeated until the call succeeds, so a refusal is asked again too and func runs only with a
    // complete list.
    askUntil(GClientProps::GetPersonalPackage, {}, {"LoadPropFragment", 1}, succeeded(NoHead::IsFailure),
             [this, func](const std::shared_ptr<Props::GetPersonalPackageRsp>& reply) {
                 // The old list stays in use until the new one has arrived. The callback comes
                 // after the filling, so listeners to the event it sends find the new entries.
                 PackList.clear();
                 for (const Props::PersonalPkgBase& entry : reply->personal_package_list())
                     PackList.push_back(std::make_shared<Props::PersonalPkgBase>(entry));
                 ++loads_;
                 if (!func) return;
                 func();
                 Loger::Debug("==============碎片信息加载完成！");
             });
}

// --- changes ---------------------------------------------------------------------------------------------------------

void PackagePart::ChangeRewardFrogment(const RewardList& granted) {
    for (const Common::RewardItem& item : granted) {
        const std::string type = itemType(item.id());
        // A reward list may hold other things as well, which are passed over here. For pieces the
        // item's id is the kind.
        if (type == "propfragment" || type == "mapfragment")
            ChangeFrogmentAmout(static_cast<int>(item.id()), item.count());
    }
}

void PackagePart::ChangeFrogmentAmout(int fragmentid, int amout) {
    const Entry entry = LookPackgeInfo(fragmentid);
    // Only the server knows the number of a new entry.
    if (!entry) return LoadFragmentData([fragmentid] { PartMgr::Event(PartEvent::CHANGE_PACKAGE, fragmentid); });
    // Never below 0, and an entry that reaches 0 leaves the list: taking 3 from 3 removes it.
    entry->mutable_pkg_content()->set_amount(std::max(keptSum(amountOf(entry), amout), 0));
    // The local entry is a copy of the shared pointer, not a reference into the list, so it stays
    // valid while its twin is erased.
    if (amountOf(entry) == 0) std::erase(PackList, entry);
    PartMgr::Event(PartEvent::CHANGE_PACKAGE, fragmentid);
}

void PackagePart::ChangeFragment(const Props::PersonalPkgBase& info) {
    // Compared by the entry's id, not by kind as in LookPackgeInfo, because the server sends the
    // entry itself.
    const auto known = std::ranges::find(PackList, info.id(), [](const Entry& entry) { return entry->id(); });
    if (known == PackList.end()) {
        PackList.push_back(std::make_shared<Props::PersonalPkgBase>(info));
    } else {
        (*known)->mutable_pkg_content()->set_amount(info.pkg_content().amount());
        // The amount in the message is the new total and replaces the old one; nothing is added
        // up.
        if (amountOf(*known) <= 0) PackList.erase(known);
    }
    PartMgr::Event(PartEvent::CHANGE_PACKAGE, info.pkg_content().kind());
}

void PackagePart::GiveGift(const Entry& data, std::function<void(GiftOutcome)> func) {
    static OneCall gifts;
    // One gift at a time: the answer's lambda holds the turn, and a press in the meantime returns
    // without calling func.
    const OneCall::Turn turn = gifts.begin();
    if (!turn) return;
    // Read once and kept for the answer, since the player may have moved to another chat by then.
    // The piece is copied for the same reason: the entry can change before the answer comes.
    const std::int64_t partner = EconomyLink::instance().chatPartner();
    Gift::SendPkgGiftReq request;
    request.set_to_uid(partner);
    request.set_id(data->id());
    request.set_amount(1);
    const auto answered = [this, func, partner, turn,
                           piece = kindOf(data)](const std::shared_ptr<Gift::SendPkgGiftRsp>& reply) {
        if (succeeded(reply, NoHead::IsFailure)) {
            // The caller hears of the gift before it is filed in the chat and before
            // CHANGE_PACKAGE is sent.
            func(GiftOutcome::Given);
            EconomyLink::instance().fileGift(partner, piece);
            return ChangeFragment(reply->pkg_info());
        }
        // Too many gifts in a short time is an outcome of its own, left to the caller to show,
        // without the general toast and the new reading.
        if (reply && codeOf(*reply, NoHead::IsFailure) == CommonRsp::CommonErrorRateLimit)
            return func(GiftOutcome::TooOften);
        toastFailureAndReadAgain(reply);
        func(GiftOutcome::Failed);
    };
    GClientGift::SendPkgGift(std::move(request), answered);
}

// --- questions -------------------------------------------------------------------------------------------------------

PackagePart::Entry PackagePart::LookPackgeInfo(int id) const {
    // The parameter is compared with the kind, not with the entry's id. The result may be null,
    // and its amount may be 0.
    const auto entry = std::ranges::find(PackList, id, kindOf);
    return entry == PackList.end() ? nullptr : *entry;
}

bool PackagePart::GetHaveFragment(int id) const {
    return std::ranges::any_of(PackList,
                               [id](const Entry& entry) { return kindOf(entry) == id && amountOf(entry) > 0; });
}

bool PackagePart::GetHaveCompound() const {
    return std::ranges::any_of(PackList, [](const Entry& entry) {
        // Kinds of map pieces are not looked up in the table of props, so they are left out first.
        if (entry->pkg_content().pkg_typ() != Common::PptpropPieces) return false;
        const auto row = DataManager::GetConfig<Config::data_01_1_Propfragment>(kindOf(entry));
        // Exactly Count pieces are enough: with a Count of 10, ten pieces will do and nine will
        // not.
        return row && amountOf(entry) >= row->Count;
    });
}
