/*
 * Sells the server's goods on a sheet. init() fetches the list for a player's credential and
 * passes it to the game; buy() looks an item up there and opens an offer. From then on offer() and
 * order() take turns on the same sheet with the same request, until it is paid for, refused or
 * cancelled.
 */
#include "desktop/store.h"

#include <fmt/format.h>

#include <random>

#include "desktop/answer.h"
#include "net/clients/phone.h"
#include "net/rpc/ask_until.h"
#include "net/rpc/reply_head.h"

namespace {

constexpr int OnlyChannel = 1;

// Four random parts, each padded to eight digits, give 32 in all; without the padding a part like
// 1f would shorten the number.
std::string newNumber() {
    std::random_device random;
    std::string number;
    for (int part = 0; part < 4; ++part) number += fmt::format("{:08x}", random());
    return number;
}

}  // namespace

void Store::init(const Values& values) {
    constexpr float AgainAfterSeconds = 2;
    // The shared pointer also marks which init() is the current one: replacing it expires the weak
    // pointers of earlier calls, even if the text is the same.
    credential_ = std::make_shared<const std::string>(values.at("pcred"));
    Phone::ListGoodsReq request;
    request.set_pay_token(*credential_);
    // Another player brings another credential, and asks for himself.
    const auto outdated = [credential = std::weak_ptr(credential_)] { return credential.expired(); };
    askUntil(
        GClientPhone::ListGoods, std::move(request), {"phone's goods", AgainAfterSeconds},
        [outdated](const auto& reply) { return !unanswered(reply) || outdated(); },
        [this, outdated](const auto& reply) {
            // A late reply for the former player must not fill the list of the present one.
            if (outdated() || !succeeded(reply, NoHead::IsFailure)) return;
            auto list = nlohmann::ordered_json::array();
            for (const Phone::Goods& goods : reply->goods()) {
                // Filed under the id as text, because buy() gets its "goods_id" as text.
                goods_[std::to_string(goods.id())] = goods;
                list.push_back({{"name", goods.name()},
                                {"goodsId", goods.id()},
                                {"gPrice", goods.price()},
                                {"ticket", goods.ticket()}});
            }
            answerGame({{"key", "coffer"},
                        {"method", "init_goods"},
                        {"channels", {OnlyChannel}},
                        {std::to_string(OnlyChannel), list}});
        });
}

void Store::buy(const Values& values) {
    const auto goods = goods_.find(values.at("goods_id"));
    // Goods that the server has not listed, or not yet, are ignored without an answer to the game.
    if (goods == goods_.end()) return;
    Phone::OrderReq request;
    request.set_pay_token(*credential_);
    request.set_goods_id(goods->second.id());
    // Drawn once per purchase, before the sheet opens: every "Try again" sends this same number,
    // which marks it as the same order.
    request.set_number(newNumber());
    Sheet::open([=, this, name = goods->second.name(), price = goods->second.price()](Sheet& sheet) {
        offer(sheet, request, {.title = name, .text = "Buy this for " + price + "?", .buttons = {"Buy", "Cancel"}});
    });
}

void Store::offer(Sheet& sheet, const Phone::OrderReq& request, const Sheet::Page& page) {
    sheet.show(page, [=, this](Sheet& answered, Sheet::Button button) {
        button == Sheet::First ? order(answered, request) : answered.close();
    });
}

void Store::order(Sheet& opened, const Phone::OrderReq& request) {
    opened.show({.title = "One moment", .text = "The store takes your order."});
    GClientPhone::Order(request, [=, this, sheet = engine::Ref(opened)](const auto& reply) {
        // Whether the order went through or not, there is no sheet left to show it on.
        if (!sheet) return;
        if (succeeded(reply, NoHead::IsFailure)) return sheet->close();
        // A reply that is no success is a refusal and ends the purchase. Without any reply the
        // outcome is unknown, so the same request is offered again.
        if (reply)
            return sheet->show({.title = "Not bought", .text = "The store refused this order.", .buttons = {"Close"}},
                               [](Sheet& answered, Sheet::Button) { answered.close(); });
        offer(*sheet, request,
              {.title = "No answer",
               .text = "The store can't be reached. Try again: you will not pay twice.",
               .buttons = {"Try again", "Cancel"}});
    });
}
