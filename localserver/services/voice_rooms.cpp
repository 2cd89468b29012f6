/// What happens inside voice rooms: seats, backgrounds, presents, and pieces that members ask each other for.
#include <algorithm>
#include <nlohmann/json.hpp>

#include "localserver/game/halls.h"
#include "localserver/game/match_rewards.h"
#include "localserver/lobby/pages.h"
#include "localserver/players/accounts.h"
#include "localserver/players/days.h"
#include "localserver/players/items.h"
#include "localserver/players/notices.h"
#include "localserver/services/services.h"
#include "protocol/match/game_hall.pb.h"
#include "protocol/socket/sys_classify_game_nty.pb.h"
#include "protocol/socket/sys_classify_social_nty.pb.h"

namespace localserver {
namespace {

using namespace GameHall;
using namespace Proto::SysClassifyGameNty;

constexpr std::int64_t longest_ranking = 7;                          // days
constexpr std::int64_t ask_again_after = 600, request_lives = 3600;  // seconds

Hall* voiceRoomOf(World& world, std::int64_t uid) {
    Hall* hall = world.halls->of(uid);
    return hall && hall->info.game_play_type() == Common::GptChat ? hall : nullptr;
}

RetCode changeSpeaker(World& world, std::int64_t uid, const ChangeSpeakerReq& request, ChangeSpeakerResp&) {
    Hall* hall = voiceRoomOf(world, uid);
    if (!hall) return CommonRsp::CommonErrorNotInRoom;
    if (request.status() != Common::SsOn && request.status() != Common::SsOff) return CommonRsp::RequestReject;
    const auto seat = static_cast<size_t>(request.seat());
    if (request.status() == Common::SsOn) {
        if (seat >= hall->speakers.size()) return CommonRsp::RequestReject;
        if (hall->speakers[seat] != 0 && hall->speakers[seat] != uid) return CommonRsp::CommonErrorRoomSeatIsOccupied;
    }
    const auto before = std::ranges::find(hall->speakers, uid);
    const bool seated = before != hall->speakers.end();
    SpeakerNty change;
    change.set_room_id(hall->info.room_id());
    change.set_speaker_id(uid);
    change.set_speaker_name(cardOf(world, uid).value().nick_name());
    change.set_speaker_seat(static_cast<int>(before - hall->speakers.begin()));
    if (seated) *before = 0;
    if (request.status() == Common::SsOn) {
        hall->speakers[seat] = uid;
        change.set_speaker_seat(request.seat());
        world.halls->tell(*hall, uid, GncGameUserBecomeSpeaker, change);
    } else if (seated) {
        world.halls->tell(*hall, uid, GncGameUserLeaveSpeakerSeat, change);
    }
    return CommonRsp::Success;
}

RetCode setBackground(World& world, std::int64_t uid, const SetRoomBackGroundReq& request, SetRoomBackGroundResp&) {
    Hall* hall = voiceRoomOf(world, uid);
    if (!hall) return CommonRsp::CommonErrorNotInRoom;
    if (hall->info.owner_id() != uid) return CommonRsp::OpNotPermitted;
    const std::vector<int> maps = completeMaps(world, uid);
    if (request.map_id() != 0 && std::ranges::find(maps, request.map_id()) == maps.end())
        return CommonRsp::CommonErrorDoNotOwnThisProps;
    hall->info.set_map_id(request.map_id());
    HallRoomMapNty change;
    change.set_room_id(hall->info.room_id());
    change.set_map_id(request.map_id());
    world.halls->tell(*hall, uid, GncGameUserChangeHallRoomMap, change);
    return CommonRsp::Success;
}

RetCode sendGift(World& world, std::int64_t uid, const SendGiftsInRoomReq& request, SendGiftsInRoomResp&) {
    Hall* hall = voiceRoomOf(world, uid);
    if (!hall) return CommonRsp::CommonErrorNotInRoom;
    if (request.to_uid() == uid || !hall->find(request.to_uid())) return CommonRsp::CommonErrorTargetNotExist;
    if (const RetCode code = payGift(world, uid, request.to_uid(), request.gift_id(), request.amount())) return code;
    const Tables::Json& gift = *world.tables.row("14_gamegift", request.gift_id());
    const auto amount = static_cast<std::int64_t>(request.amount());
    std::erase_if(hall->gifts, [&](const HallGift& old) { return old.day <= today(world) - longest_ranking; });
    hall->gifts.push_back({uid, request.to_uid(), today(world), gift.at("charm").get<std::int64_t>() * amount,
                           gift.at("wealth").get<std::int64_t>() * amount});
    Proto::SysClassifySocialNty::GiftNty given;
    given.set_room_id(hall->info.room_id());
    given.set_from_uid(uid);
    given.set_from_name(cardOf(world, uid).value().nick_name());
    given.set_to_uid(request.to_uid());
    given.set_to_name(cardOf(world, request.to_uid()).value().nick_name());
    given.set_gift_id(request.gift_id());
    given.set_amount(request.amount());
    tellRoom(world, given.room_id(), uid, Proto::SysNotify::SocialNty, Proto::SysClassifySocialNty::SncGiftReceived,
             given);
    return CommonRsp::Success;
}

RetCode getRanks(World& world, std::int64_t uid, const GetRankListInRoomReq& request, GetRankListInRoomResp& reply) {
    const Hall* hall = voiceRoomOf(world, uid);
    if (!hall || hall->info.room_id() != request.room_id()) return CommonRsp::CommonErrorNotInRoom;
    const std::int64_t days = request.rank_date() == GameHallCommon::RdtWeek ? longest_ranking : 1;
    const bool charm = request.rank_type() == GameHallCommon::RtiCharm;
    std::map<std::int64_t, std::int64_t> scores;
    for (const HallGift& gift : hall->gifts) {
        if (gift.day <= today(world) - days) continue;
        scores[charm ? gift.to : gift.from] += charm ? gift.charm : gift.wealth;
    }
    std::vector<std::pair<std::int64_t, std::int64_t>> ranks(scores.begin(), scores.end());
    std::ranges::stable_sort(ranks, std::greater(), &std::pair<std::int64_t, std::int64_t>::second);
    for (const auto& [member, score] : pageOf(ranks, request, reply)) {
        RankUserBase& row = *reply.add_list();
        row.set_uid(member);
        row.set_score(score);
    }
    return CommonRsp::Success;
}

std::int64_t secondsToWait(World& world, std::int64_t uid) {
    return std::max<std::int64_t>(note(world, uid, "asked for a piece") + ask_again_after - world.seconds(), 0);
}

RetCode getPiecesTime(World& world, std::int64_t uid, const GetUserPkgGiftsTimeReq&, GetUserPkgGiftsTimeResp& reply) {
    reply.set_countdown_tms(secondsToWait(world, uid) * 1000);
    return CommonRsp::Success;
}

RetCode askForPiece(World& world, std::int64_t uid, const SendPkgGiftsRequestReq& request,
                    SendPkgGiftsRequestResp& reply) {
    const int item = request.pkg_content().kind();
    if (!voiceRoomOf(world, uid)) return CommonRsp::CommonErrorNotInRoom;
    if (!prop_pieces.has(item) || request.pkg_content().amount() != 1) return CommonRsp::RequestReject;
    std::vector<PieceRequest>& requests = world.halls->piece_requests;
    if (secondsToWait(world, uid) > 0) {
        // Who has to wait and asks for the same has only missed the answer.
        const auto last = std::find_if(requests.rbegin(), requests.rend(),
                                       [&](const PieceRequest& asked) { return asked.from == uid; });
        if (last == requests.rend() || last->item != item || last->giver) return CommonRsp::CommonErrorRateLimit;
        reply.set_seq_id(last->id);
        return CommonRsp::Success;
    }
    setNote(world, uid, "asked for a piece", world.seconds());
    const std::int64_t id = requests.empty() ? world.clock() : std::max(requests.back().id + 1, world.clock());
    requests.push_back({id, uid, item, world.seconds() + request_lives});
    reply.set_seq_id(id);
    return CommonRsp::Success;
}

RetCode handOver(World& world, std::int64_t uid, PieceRequest& asked) {
    // He has given it, and only missed the answer.
    if (asked.giver == uid) return CommonRsp::Success;
    if (asked.expires < world.seconds()) return CommonRsp::CommonErrorMsgExpired;
    if (asked.giver) return CommonRsp::CommonErrorItemHasBeenGiven;
    if (asked.from == uid || world.halls->of(asked.from) != world.halls->of(uid))
        return CommonRsp::CommonErrorTargetNotExist;
    if (!takeItems(world, uid, asked.item, 1)) return CommonRsp::CommonErrorAmountIsNotEnough;
    giveItems(world, asked.from, asked.item, 1);
    asked.giver = uid;
    return CommonRsp::Success;
}

RetCode givePiece(World& world, std::int64_t uid, const SendPkgGiftsInRoomReq& request, SendPkgGiftsInRoomResp& reply) {
    if (!voiceRoomOf(world, uid)) return CommonRsp::CommonErrorNotInRoom;
    std::vector<PieceRequest>& requests = world.halls->piece_requests;
    const auto asked = std::ranges::find(requests, request.seq_id(), &PieceRequest::id);
    if (asked == requests.end()) return CommonRsp::CommonErrorMsgExpired;
    if (const RetCode code = handOver(world, uid, *asked)) return code;
    reply.set_id(asked->item);
    reply.mutable_pkg_content()->set_pkg_typ(Common::PptpropPieces);
    reply.mutable_pkg_content()->set_kind(asked->item);
    reply.mutable_pkg_content()->set_amount(1);
    return CommonRsp::Success;
}

}  // namespace

void addVoiceRooms(Rpcs& rpcs) {
    rpcs.service("game_hall.GameHallService")
        .add("ChangeSpeaker", changeSpeaker)
        .add("SetRoomBackGround", setBackground)
        .add("SendGiftsInRoom", sendGift)
        .add("GetRankListInRoom", getRanks)
        .add("GetUserPkgGiftsTime", getPiecesTime)
        .add("SendPkgGiftsRequest", askForPiece)
        .add("SendPkgGiftsInRoom", givePiece);
}

}  // namespace localserver
