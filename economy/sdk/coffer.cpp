/*
 * Links the phone's store with the server's payment credential. InitCoffer asks the server for a
 * token and passes it to the phone; the phone's list of goods comes in through the listener that
 * Init adds, so Init has to be called first. init_goods rebuilds goodsList and raises goodsListed,
 * and Buy sends the chosen entry's numbers back to the phone.
 */
#include "economy/sdk/coffer.h"

#include <fmt/format.h>

#include "account/user_part.h"
#include "core/hub/native_bridge.h"
#include "core/resources/app_const.h"
#include "core/settings/settings.h"
#include "core/startup/payment_link.h"
#include "core/tools/guard.h"
#include "core/tools/loger.h"
#include "core/tools/util_json.h"
#include "net/clients/pay_auth.h"
#include "net/rpc/ask_until.h"
#include "net/rpc/grpc_client.h"

using nyFramework::nyNative;

namespace SDK {
namespace {

/// Channels come as a list of numbers, and the goods of each under its number. What is broken is passed over.
void init_goods(const nlohmann::json& message) {
    Coffer::goodsList.clear();
    const nlohmann::json& channels = message.at("channels");
    for (const nlohmann::json& channel : channels) {
        if (!channel.is_number_integer()) {
            Loger::Error("解析Channel错误:" + channels.dump());
            continue;
        }
        // The channel's own text is the key: channel 3 has its goods under "3". A channel without
        // goods is skipped.
        const auto goods = message.find(channel.dump());
        if (goods == message.end()) continue;
        // Each entry has its own guard, because the constructor of Goods throws on a missing
        // field: that entry is lost alone and the rest of the channel still goes in.
        for (const nlohmann::json& entry : *goods)
            guarded("goods of the phone", channel.dump(), [&] {
                Coffer::goodsList.emplace_back(channel.get<std::int64_t>(), entry);
                Loger::Debug(Coffer::goodsList.back().ToString());
            });
    }
    // Raised even when no goods came in, so hearers have to check for an empty list.
    Coffer::goodsListed.raise();
}

}  // namespace

Goods::Goods(std::int64_t channel, const nlohmann::json& json)
    : channel_id(channel),
      name(json.at("name")),
      goodsId(json.at("goodsId")),
      gPrice(json.at("gPrice")),
      ticket(json.at("ticket")) {}

std::string Goods::ToString() const {
    return fmt::format("channel:{},name:{},goodsId:{},gPrice:{},ticket:{},", channel_id, name, goodsId, gPrice, ticket);
}

void Coffer::Init() {
    nyNative::AddListener("coffer", [](const nlohmann::json& message) {
        if (message.at("method") == "init_goods") init_goods(message);
    });
}

void Coffer::InitCoffer() {
    constexpr const char* Key = "GetPayAuth";
    constexpr float AgainAfterSeconds = 2;
    // Whoever has signed in meanwhile gets a credential of his own.
    nyFramework::ny_update::ClearLater(Key);
    Tessel::GetPayAuthReq request;
    request.set_bid(Tessel::Pay);
    request.set_appid(Settings::current().paymentAppId);
    const auto answered = [](const auto& reply) {
        // The phone knows this message by a capital letter.
        nyNative::SendToNative("Coffer", "init",
                               {{"pcred", reply->token()},
                                {"phost", GrpcClient::pay_host},
                                {"uid", std::to_string(UserPart::Uid)},
                                {"did", AppConst::deviceID()}});
    };
    // A null reply is the one case that is asked again; the token goes to the phone with the first
    // other reply.
    askUntil(
        GClientPayAuth::GetPayAuth, std::move(request), {Key, AgainAfterSeconds},
        [](const auto& reply) { return reply != nullptr; }, answered);
}

void Coffer::Buy(const std::optional<Goods>& goods) {
    if (!goods) return;
    // Set before the phone is told; nothing here takes the mark back.
    PaymentLink::instance().isPay = true;
    nyNative::SendToNative(
        "coffer", "buy",
        {{"goods_id", std::to_string(goods->goodsId)}, {"channel_id", std::to_string(goods->channel_id)}});
}

}  // namespace SDK
