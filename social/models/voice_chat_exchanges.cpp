/// What the members of a voice room say, ask for and give.
#include <algorithm>
#include <utility>

#include "account/account_link.h"
#include "account/timer_part.h"
#include "account/user_part.h"
#include "core/tools/loger.h"
#include "economy/owned/package_part.h"
#include "match/rooms/room_part.h"
#include "net/clients/game_hall.h"
#include "net/rpc/ask_until.h"
#include "net/rpc/one_call.h"
#include "net/rpc/reply_head.h"
#include "protocol/common/common_rsp.pb.h"
#include "social/models/voice_chat_part.h"

namespace {

using SDK::sdk_Zego;

constexpr float AskAgainSeconds = 2;

template <class BarrageText>
void announce(const BarrageText& text) {
    // The type sent here is what ChatInfoManage compares on the other side, so a new kind of
    // barrage needs a branch there too.
    sdk_Zego::SendBarrageMessage(writeBarrage(text), BarrageText::type);
}

/// None for one that is broken, or in the name of somebody else than who has sent it.
template <class BarrageText>
std::shared_ptr<BarrageText> readFrom(const std::string& sender, const std::string& text) try {
    const auto read = readBarrage<BarrageText>(text);
    // The number inside the text is compared with the sender as written: 42 matches "42" but not
    // "042".
    if (std::to_string(read->sender()) == sender) return read;
    Loger::Error("barrage of " + sender + " in another's name: " + text);
    return nullptr;
} catch (const std::exception& error) {
    Loger::Error("barrage of " + sender + ": " + error.what());
    return nullptr;
}

bool inVoiceRoom() {
    return RoomPart::ins().RoomType() == Common::GptChat;
}

/// Of a call that the server knows again: when nobody has answered the first, it is made once more.
auto isAnsweredOrSecond() {
    // The count lies behind a shared_ptr so that copies of this check count together. An unknown
    // first reply gives 1 and asks for another call; the second gives 2 and ends it, whatever came
    // back.
    return [calls = std::make_shared<int>(0)](const auto& reply) { return ++*calls > 1 || !isUnknown(reply); };
}

}  // namespace

void VoiceChatPart::CHatText(const std::string& info) {
    const VoiceChatText line{.time = TimerPart::SERVICE_TIME(), .uid = UserPart::Uid, .info = info};
    announce(line);
    // His own line reaches his screen from here, by the same message that ChatInfoManage uses for
    // the lines of others.
    tell(ChatLine, std::make_shared<VoiceChatText>(line));
}

void VoiceChatPart::ChatInfoManage(const sdk_Zego::Payload& info) {
    const auto part = [&](const char* name) {
        const auto found = info.find(name);
        // A part that is missing reads as empty text. No number is written that way, so readFrom
        // refuses a barrage without a sender.
        return found == info.end() ? std::string() : found->second;
    };
    const std::string type = part("type"), sender = part("uid"), text = part("msg");
    if (type == VoiceChatText::type) {
        if (const auto line = readFrom<VoiceChatText>(sender, text)) tell(ChatLine, line);
    } else if (type == GiftChatText::type) {
        if (const auto request = readFrom<GiftChatText>(sender, text)) tell(PieceAsked, request);
    } else if (type == InfoChatText::type) {
        const auto given = readFrom<InfoChatText>(sender, text);
        if (!given) return;
        tell(PieceGiven, given);
        // Anybody may claim to have given; the server knows.
        if (given->touid == UserPart::Uid) PackagePart::ins().reload();
    }
}

void VoiceChatPart::SendGift(std::int64_t touid, int giftid, Finish finish) {
    RoomPart::ins().Gift(giftid, touid, [finish = std::move(finish)](const auto& reply) {
        // After a failure this uses the toast that also reads again, and only then hears the
        // caller of it.
        const bool given = succeeded(reply, NoHead::IsFailure);
        if (!given) toastFailureAndReadAgain(reply);
        if (finish) finish(given);
    });
}

// --- pieces of props -------------------------------------------------------------------------------------------------

void VoiceChatPart::GetPropfragment(int id, std::function<void()> callback) {
    static OneCall requests;
    // Checked before begin(), so that a request that is not allowed takes no turn. Without a turn
    // nothing is sent and `callback` does not run.
    const bool allowed = inVoiceRoom() && TimerPart::SERVICE_TIME_SECOND() >= GetPropTime;
    const OneCall::Turn turn = allowed ? requests.begin() : nullptr;
    if (!turn) return;
    GameHall::SendPkgGiftsRequestReq request;
    request.set_room_id(RoomPart::ins().RoomID());
    Common::PkgContent& piece = *request.mutable_pkg_content();
    piece.set_pkg_typ(Common::PptpropPieces);
    piece.set_kind(id);
    piece.set_amount(1);
    // `turn` is captured though the body does not use it: it is held for as long as this handler
    // exists, which covers a repeated call.
    const auto answered = [this, id, turn, callback = std::move(callback)](const auto& reply) {
        if (succeeded(reply, NoHead::IsFailure)) {
            // The server's seq_id travels with the barrage, since SendPropfragment needs it to say
            // which request a gift answers.
            const GiftChatText asked{.uid = UserPart::Uid, .giftid = id, .seqId = reply->seq_id()};
            tell(PieceAsked, std::make_shared<GiftChatText>(asked));
            announce(asked);
        } else {
            toastFailure(reply);
        }
        // Runs after a failure as well. `callback` waits until GetPropTime is set, so it can rely
        // on the new time.
        UpdatePropTime(callback);
    };
    askUntil(GClientGameHall::SendPkgGiftsRequest, request, {*this, AskAgainSeconds}, isAnsweredOrSecond(), answered);
}

void VoiceChatPart::SendPropfragment(std::int64_t seqId, std::int64_t toUid, int giftid, std::function<void()> past) {
    static OneCall gifts;
    const OneCall::Turn turn = inVoiceRoom() ? gifts.begin() : nullptr;
    if (!turn) return;
    GameHall::SendPkgGiftsInRoomReq request;
    request.set_seq_id(seqId);
    // The arguments are copied, as the answer comes after this function has returned; `begun`
    // holds the turn meanwhile.
    const auto answered = [=, past = std::move(past), begun = turn](const auto& reply) {
        // It may have been read between two calls, with the piece or without it.
        PackagePart::ins().reload();
        if (succeeded(reply, NoHead::IsFailure)) {
            const InfoChatText given{.fromuid = UserPart::Uid, .touid = toUid, .seqId = seqId, .giftid = giftid};
            tell(PieceGiven, std::make_shared<InfoChatText>(given));
            return announce(given);
        }
        // No reply becomes -1, so that a lost answer is not taken for an ended request. `past` is
        // called without a check, so the caller has to pass a real function.
        const int code = reply ? codeOf(*reply, NoHead::IsFailure) : -1;
        if (code == CommonRsp::CommonErrorMsgExpired || code == CommonRsp::CommonErrorItemHasBeenGiven) past();
        toastFailure(reply);
    };
    askUntil(GClientGameHall::SendPkgGiftsInRoom, request, {*this, AskAgainSeconds}, isAnsweredOrSecond(), answered);
}

void VoiceChatPart::UpdatePropTime(std::function<void()> finish) {
    askUntil(GClientGameHall::GetUserPkgGiftsTime, {}, {*this, AskAgainSeconds}, IsAnswer,
             [this, finish = std::move(finish)](const auto& reply) {
                 // The countdown is divided by 1000 and rounded down, then added to the present
                 // second: at 5000, a countdown of 90500 gives 5090. A negative one counts as 0,
                 // so the player may ask at once. The reply is read without a check because
                 // IsAnswer has to accept it first.
                 GetPropTime =
                     TimerPart::SERVICE_TIME_SECOND() + std::max<std::int64_t>(reply->countdown_tms() / 1000, 0);
                 if (finish) finish();
             });
}
