/// What stands in for a phone's store, advert network and social networks. Nobody pays anything here.
#include "protocol/phone/phone.pb.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include "localserver/players/network_accounts.h"
#include "localserver/players/orders.h"
#include "localserver/players/rewards.h"
#include "localserver/services/services.h"

namespace localserver {
namespace {

constexpr int film_seconds = 5;

bool mayPay(const World& world, std::int64_t uid, const std::string& token) {
    return world.tokens.valid(token, TokenKind::payment, uid, world.seconds());
}

RetCode listGoods(World& world, std::int64_t uid, const Phone::ListGoodsReq& request, Phone::ListGoodsRsp& reply) {
    if (!mayPay(world, uid, request.pay_token())) return CommonRsp::TokenInvalid;
    for (const Offer& offer : offers()) {
        const Tables::Json& row = *world.tables.row("04_Store", offer.goods);
        Phone::Goods& goods = *reply.add_goods();
        goods.set_id(offer.goods);
        goods.set_name(row.at("name"));
        goods.set_price(fmt::format("${:.2f}", offer.price));
        goods.set_ticket(row.at("goods").at(0).at("value").at(1).dump());
    }
    return CommonRsp::Success;
}

RetCode order(World& world, std::int64_t uid, const Phone::OrderReq& request, Phone::OrderRsp&) {
    if (!mayPay(world, uid, request.pay_token())) return CommonRsp::TokenInvalid;
    return takeOrder(world, uid, request.number(), request.goods_id());
}

RetCode openFilm(World& world, std::int64_t uid, const Phone::OpenFilmReq& request, Phone::OpenFilmRsp& reply) {
    if (!world.tables.row("16_AdsReward", request.advert())) return CommonRsp::RequestReject;
    world.database.run("INSERT INTO films (uid, advert, begun) VALUES (?, ?, ?)", uid, request.advert(), world.clock());
    reply.set_showing(world.database.lastId());
    // Nobody watches two at once: the one that he left for this is never paid.
    world.database.run("DELETE FROM films WHERE uid = ? AND booked = 0 AND id != ?", uid, reply.showing());
    reply.set_seconds(film_seconds);
    return CommonRsp::Success;
}

/// Gives the film's reward, once: the client shows the same without asking.
RetCode endFilm(World& world, std::int64_t uid, const Phone::EndFilmReq& request, Phone::EndFilmRsp&) {
    const auto films =
        world.database.run("SELECT advert, begun, booked FROM films WHERE id = ? AND uid = ?", request.showing(), uid);
    if (films.empty() || world.clock() - films[0].number(1) < film_seconds * 1000) return CommonRsp::RequestReject;
    if (films[0].number(2)) return CommonRsp::Success;
    world.database.run("UPDATE films SET booked = 1 WHERE id = ?", request.showing());
    RewardList given;
    reward(world, uid, world.tables.row("16_AdsReward", films[0].number(0))->at("Rewards"), given);
    reward(world, uid, Item::wool, world.tables.define(12007).at(0).at(0), given);
    return CommonRsp::Success;
}

RetCode logIn(World& world, std::int64_t, const Phone::LogInReq& request, Phone::LogInRsp& reply) {
    const auto account = logInTo(world, request.network(), request.name());
    if (!account) return CommonRsp::RequestReject;
    reply.set_id(account->id);
    reply.set_token(tokenOf(world, *account));
    reply.set_name(account->name);
    reply.set_gender(account->gender);
    reply.set_picture(account->picture);
    return CommonRsp::Success;
}

}  // namespace

void addPhone(Rpcs& rpcs) {
    rpcs.service("phone.PhoneService")
        .add("ListGoods", listGoods)
        .add("Order", order)
        .add("OpenFilm", openFilm)
        .add("EndFilm", endFilm)
        .open("LogIn", logIn);
}

}  // namespace localserver
