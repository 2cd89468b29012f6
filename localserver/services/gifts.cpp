/*
 * Moves pieces of props or maps from one player to another, returns the sender's remaining package
 * and tells the receiver in a chat message.
 */
#include <nlohmann/json.hpp>

#include "localserver/lobby/packages.h"
#include "localserver/players/chat.h"
#include "localserver/players/items.h"
#include "localserver/services/services.h"
#include "protocol/economy/gift.pb.h"

namespace localserver {
namespace {

constexpr int most_gifts = 99;

RetCode sendPkgGift(World& world, std::int64_t uid, const Gift::SendPkgGiftReq& request, Gift::SendPkgGiftRsp& reply) {
    const std::int64_t item = request.id();
    // Other items cannot be given away. The lower bound matters as much as the upper one, since a
    // negative amount would turn the transfer around.
    if ((!prop_pieces.has(item) && !map_pieces.has(item)) || request.amount() < 1 || request.amount() > most_gifts)
        return CommonRsp::RequestReject;
    if (request.to_uid() == uid || !accountExists(world, request.to_uid())) return CommonRsp::CommonErrorTargetNotExist;
    // The last check and the first change: the receiver gets something only after the sender has
    // lost the same amount.
    if (!takeItems(world, uid, item, request.amount())) return CommonRsp::CommonErrorAmountIsNotEnough;
    giveItems(world, request.to_uid(), item, request.amount());
    *reply.mutable_pkg_info() = packageOf(world, uid, static_cast<int>(item));
    // The message carries the item and the amount as JSON under pkg_content, not as text to read.
    const nlohmann::json content = {{"pkg_content", {{"kind", item}, {"amount", request.amount()}}}};
    sendChat(world, uid, request.to_uid(), Proto::Msg::SendPkgGift, content.dump());
    return CommonRsp::Success;
}

}  // namespace

void addGifts(Rpcs& rpcs) {
    rpcs.service("gift.SendGiftService").add("SendPkgGift", sendPkgGift);
}

}  // namespace localserver
