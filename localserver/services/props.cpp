/// Props for matches, the store and the backpack.
#include <nlohmann/json.hpp>

#include "localserver/lobby/packages.h"
#include "localserver/players/days.h"
#include "localserver/players/rewards.h"
#include "localserver/services/services.h"

namespace localserver {
namespace {

/// What a price column asks in this currency; none when it is not sold for it.
std::optional<int> priceIn(const Tables::Json& costs, int currency) {
    for (const Tables::Json& cost : costs)
        if (cost.at("value").at(0) == currency) return cost.at("value").at(1).get<int>();
    return std::nullopt;
}

/// Props that have run out are told too: clients keep the count of what is missing.
RetCode getUserPropsList(World& world, std::int64_t uid, const Props::GetUserPropsListReq&,
                         Props::GetUserPropsListRsp& reply) {
    for (const Database::Row& row :
         world.database.run("SELECT item, count FROM items WHERE uid = ? AND item BETWEEN ? AND ? ORDER BY item", uid,
                            props.first, props.last)) {
        Props::PropsInfo& entry = *reply.add_props_list();
        entry.mutable_props_base()->set_props_kind(static_cast<GameCommon::PropsKind>(row.number(0)));
        entry.set_amount(static_cast<std::int32_t>(row.number(1)));
    }
    return CommonRsp::Success;
}

RetCode setGameProps(World& world, std::int64_t uid, const Props::SetGamePropsReq& request,
                     Props::SetGamePropsRsp& reply) {
    if (const RetCode code = chooseMatchProp(world, uid, request.props().props_kind())) return code;
    *reply.mutable_props() = request.props();
    return CommonRsp::Success;
}

RetCode buyProps(World& world, std::int64_t uid, const Props::BuyPropsReq& request, Props::BuyPropsRsp& reply) {
    const int prop = request.props_info().props_base().props_kind();
    const Tables::Json* row = world.tables.row("01_Prop", prop);
    if (!row || request.props_info().amount() != row->at("number")) return CommonRsp::RequestReject;
    const auto price = priceIn(row->at("Cost"), request.pay_way());
    if (!price) return CommonRsp::RequestReject;
    if (const RetCode code = pay(world, uid, request.pay_way(), *price)) return code;
    giveItems(world, uid, prop, row->at("number"));
    *reply.mutable_props_info() = request.props_info();
    const Common::BalanceInfo balance = balanceOf(world, uid);
    reply.set_current_coin(balance.user_coin());
    reply.set_current_diamond(balance.user_diamond());
    return CommonRsp::Success;
}

std::string boughtNote(int row) {
    return "bought " + std::to_string(row);
}

/// What can be had only once.
bool hasAlready(World& world, std::int64_t uid, const Tables::Json& goods) {
    for (const Tables::Json& pair : goods) {
        const int item = pair.at("value").at(0);
        if ((heads.has(item) || dolls.has(item) || clothes.has(item)) && itemsOf(world, uid, item) > 0) return true;
    }
    return false;
}

RetCode storeBuy(World& world, std::int64_t uid, const Props::StoreBuyReq& request, Props::StoreBuyRsp& reply) {
    const Tables::Json* row = world.tables.row("04_Store", request.store_id());
    if (!row) return CommonRsp::RequestReject;
    const auto price = priceIn(row->at("Cost"), request.pay_way());
    if (!price || hasAlready(world, uid, row->at("goods"))) return CommonRsp::RequestReject;
    const int limit = row->at("Limit");
    const std::string bought = boughtNote(request.store_id());
    if (limit > 0 && dailyCount(world, uid, bought) >= limit) return CommonRsp::CommonErrorLotteryDrawNlimit;
    if (const RetCode code = pay(world, uid, request.pay_way(), *price)) return code;
    if (limit > 0) countToday(world, uid, bought);
    // After paying: what the list brings, clients add themselves.
    const Common::BalanceInfo balance = balanceOf(world, uid);
    reply.set_current_gold(balance.user_coin());
    reply.set_current_diamond(balance.user_diamond());
    reward(world, uid, row->at("goods"), *reply.mutable_reward_list());
    return CommonRsp::Success;
}

RetCode getStoreExt(World& world, std::int64_t uid, const Props::GetStoreExtReq&, Props::GetStoreExtRsp& reply) {
    for (const Tables::Json& row : world.tables.rows("04_Store")) {
        if (row.at("Limit") == 0) continue;
        const int id = row.at("ID");
        (*reply.mutable_goods_purchased_amount())[id] =
            static_cast<std::int32_t>(dailyCount(world, uid, boughtNote(id)));
    }
    return CommonRsp::Success;
}

RetCode getPersonalPackage(World& world, std::int64_t uid, const Props::GetPersonalPackageReq&,
                           Props::GetPersonalPackageRsp& reply) {
    for (const ItemRange range : {prop_pieces, map_pieces})
        for (const auto& [item, count] : itemsIn(world, uid, range))
            *reply.add_personal_package_list() = packageOf(world, uid, item);
    return CommonRsp::Success;
}

RetCode getPropsFromPieces(World& world, std::int64_t uid, const Props::GetPropsFromPiecesReq& request,
                           Props::GetPropsFromPiecesRsp& reply) {
    const Tables::Json* row = world.tables.row("01_1_Propfragment", request.id());
    if (!row || request.num() < 1) return CommonRsp::RequestReject;
    const std::int64_t pieces = row->at("Count").get<std::int64_t>() * request.num();
    if (!takeItems(world, uid, request.id(), pieces)) return CommonRsp::CommonErrorAmountIsNotEnough;
    const int prop = row->at("Prop");
    const std::int64_t made = row->at("PropCount").get<std::int64_t>() * request.num();
    giveItems(world, uid, prop, made);
    *reply.mutable_pkg_info() = packageOf(world, uid, row->at("ID"));
    reply.mutable_props_info()->mutable_props_base()->set_props_kind(static_cast<GameCommon::PropsKind>(prop));
    reply.mutable_props_info()->set_amount(static_cast<std::int32_t>(made));
    return CommonRsp::Success;
}

}  // namespace

Props::PersonalPkgBase packageOf(World& world, std::int64_t uid, int item) {
    Props::PersonalPkgBase entry;
    entry.set_id(item);
    Common::PkgContent& content = *entry.mutable_pkg_content();
    content.set_pkg_typ(map_pieces.has(item) ? Common::PptmapFragement : Common::PptpropPieces);
    content.set_kind(item);
    content.set_amount(static_cast<std::int32_t>(itemsOf(world, uid, item)));
    return entry;
}

void addProps(Rpcs& rpcs) {
    rpcs.service("props.PropsService")
        .add("GetUserPropsList", getUserPropsList)
        .add("SetGameProps", setGameProps)
        .add("BuyProps", buyProps)
        .add("StoreBuy", storeBuy)
        .add("GetStoreExt", getStoreExt)
        .add("GetPersonalPackage", getPersonalPackage)
        .add("GetPropsFromPieces", getPropsFromPieces);
}

}  // namespace localserver
