/*
 * Keeps the player's prop counts in four lists, one for each quality from 1 to 4, built from the
 * prop table and then filled in by the server. Reading the table empties the lists, so the counts
 * have to be asked for again afterwards; UpdataPropData does both in that order. Between full
 * reads, purchases and grants change single entries through ChangePropNumber, and listeners hear
 * of them by CHANGE_PROP. An entry is found by way of the quality in its table row, so an id
 * without a row is passed over.
 */
#include "economy/owned/prop_part.h"

#include <algorithm>
#include <utility>

#include "account/account_link.h"
#include "account/events/apps_flyer.h"
#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/tools/kept.h"
#include "core/tools/loger.h"
#include "economy/owned/read_again.h"
#include "economy/owned/told_balances.h"
#include "net/clients/props.h"
#include "net/rpc/ask_until.h"

// Quality 1 gives the first list and 4 the last; 0 or 5 gives null, so callers check before use.
std::vector<PropData>* PropInfo::ofQuality(int quality) {
    std::vector<PropData>* const lists[] = {&prop_jin_list, &prop_yin_list, &prop_tong_list, &prop_zi_list};
    return quality >= 1 && quality <= 4 ? lists[quality - 1] : nullptr;
}

PropPart& PropPart::ins() {
    static PropPart part;
    return part;
}

// --- the counts ------------------------------------------------------------------------------------------------------

void PropPart::InitPropData() {
    // The table comes before the counts: a reply only fills in entries that exist and adds none.
    LoadPropData();
    AddPartListner(PartEvent::NET_RECONNECT);
    DataManager::UpdateListener<Config::data_01_Prop>("updatapropdata", [this] { UpdataPropData(); });
}

void PropPart::LoadPropData() {
    // This drops the counts too: new entries start at number 0 and locked.
    propInfo = {};
    for (const auto& row : DataManager::GetConfigs<Config::data_01_Prop>()) {
        // If several rows are free the last one wins; if none is, the earlier id stays.
        if (row->free == 1) IdlePropId = row->ID;
        if (auto* list = propInfo.ofQuality(row->Quality)) list->push_back({.id = row->ID});
    }
}

void PropPart::LoadNetPropdData(std::function<void()> func) {
    askUntil(GClientProps::GetUserPropsList, {}, {"LoadPropData", 2}, succeeded(NoHead::IsFailure),
             [this, func](const std::shared_ptr<Props::GetUserPropsListRsp>& reply) {
                 // Only entries that the reply names are written; one that it leaves out keeps its
                 // number and lock.
                 for (const Props::PropsInfo& owned : reply->props_list()) {
                     const int id = owned.props_base().props_kind();
                     if (auto* list = listOf(id))
                         for (PropData& prop : *list)
                             if (prop.id == id) prop = {id, owned.amount(), false};
                 }
                 // Counted before func runs, so that func already sees this load in loads().
                 ++loads_;
                 if (!func) return;
                 func();
                 Loger::Debug("=======================道具加载完成！");
             });
}

void PropPart::reload() {
    LoadNetPropdData([] { PartMgr::Event(PartEvent::CHANGE_PROP); });
}

void PropPart::UpdataPropData() {
    LoadPropData();
    reload();
}

void PropPart::OnPartEvent(PartEvent e, const engine::Data&) {
    if (e == PartEvent::NET_RECONNECT) reload();
}

std::vector<PropData>* PropPart::listOf(int id) {
    const auto row = DataManager::GetConfig<Config::data_01_Prop>(id);
    return row ? propInfo.ofQuality(row->Quality) : nullptr;
}

const PropData* PropPart::GetProp(int id) {
    const auto* list = listOf(id);
    if (!list) return nullptr;
    const auto prop = std::ranges::find(*list, id, &PropData::id);
    return prop == list->end() ? nullptr : &*prop;
}

// --- changes ---------------------------------------------------------------------------------------------------------

void PropPart::ChangePropNumber(int id, int count, bool lockup) {
    // The count is a change, not a total: with 3 owned, 2 more give 5, while -5 gives 0 rather
    // than -2. The caller's lockup replaces the old one.
    if (auto* list = listOf(id))
        for (PropData& prop : *list)
            if (prop.id == id) prop = {id, std::max(keptSum(prop.number, count), 0), lockup};
}

void PropPart::ChangeProp(const RewardList& granted) {
    bool changed = false;
    for (const Common::RewardItem& item : granted) {
        if (itemType(item.id()) != "prop") continue;
        ChangePropNumber(static_cast<int>(item.id()), item.count(), false);
        changed = true;
    }
    // One event for the whole list, sent after its last change; a list without props sends none.
    if (changed) PartMgr::Event(PartEvent::CHANGE_PROP);
}

void PropPart::ChangeProp(const Props::PropsInfo& bought) {
    const int id = bought.props_base().props_kind();
    // This amount is added to the count, unlike that of the full list, which replaces it.
    ChangePropNumber(id, bought.amount(), false);
    PartMgr::Event(PartEvent::CHANGE_PROP, id);
}

void PropPart::BuyProp(int id, int type, Done finish) {
    constexpr int Bought = 106_text, Failed = 48_text;
    const auto row = DataManager::GetConfig<Config::data_01_Prop>(id);
    // The turn belongs to one prop, so a purchase under way holds back only the same id. Without a
    // turn or a table row the method returns and finish is never called.
    const OneCall::Turn turn = row ? purchases_[id].begin() : nullptr;
    if (!turn) return;
    Props::BuyPropsReq request;
    request.mutable_props_info()->mutable_props_base()->set_props_kind(static_cast<GameCommon::PropsKind>(id));
    request.mutable_props_info()->set_amount(row->number);
    request.set_pay_way(type);
    GClientProps::BuyProps(std::move(request), [this, finish, turn](const std::shared_ptr<Props::BuyPropsRsp>& reply) {
        SDK::AppsFlyer::BuyProp();
        const bool success = succeeded(reply, NoHead::IsFailure);
        // Runs before the new count and balances are taken over, so finish can't read them yet.
        if (finish) finish(success);
        if (!success) {
            AccountLink::instance().toast(Failed);
            // If the outcome is unknown the purchase may have gone through, so the client asks
            // what is owned instead of assuming.
            if (isUnknown(reply)) readOwnedAgain();
            return;
        }
        ChangeProp(reply->props_info());
        ToldBalances::setMoney(reply->current_coin(), reply->current_diamond());
        AccountLink::instance().toast(Bought);
    });
}

void PropPart::SetGameProp(int id, Done finish) {
    Props::SetGamePropsReq request;
    request.mutable_props()->set_props_kind(static_cast<GameCommon::PropsKind>(id));
    GClientProps::SetGameProps(std::move(request),
                               [this, finish](const std::shared_ptr<Props::SetGamePropsRsp>& reply) {
                                   const bool success = succeeded(reply, NoHead::IsFailure);
                                   if (!success) toastFailure(reply);
                                   if (finish) finish(success);
                                   // Finish has been told by now; the fresh counts arrive later
                                   // and are announced by CHANGE_PROP.
                                   if (!success) reload();
                               });
}
