/*
 * Asks the server repeatedly for the user's room and passes on the answer that counts, unless the
 * question has been overtaken. That happens through a newer question of the same asker or a change
 * of MatchPart's session, both compared with what was captured at the time of asking.
 */
#include "app/user_room.h"

#include <map>
#include <memory>
#include <utility>

#include "account/user_part.h"
#include "core/startup/app_link.h"
#include "match/search/match_part.h"
#include "net/clients/user_status.h"
#include "net/rpc/ask_until.h"

bool tellsUserRoom(const Tessel::GetUserRoomInfoResp* reply) {
    // A session counts even beside the rate-limit code. Without a session, any other code is taken
    // as an answer too.
    return reply && (reply->has_room_session() || reply->resp_head().code() != CommonRsp::CommonErrorRateLimit);
}

void askForUserRoom(const engine::Key& asker, std::function<void(const RoomCommon::RoomSession* session)> known) {
    constexpr float AgainAfterSeconds = 2;
    static std::map<engine::Key, int> questions;
    // An asker's first question gets number 1. When he asks again the counter stands at 2, and the
    // first one is outdated.
    const auto outdated = [asker, question = ++questions[asker], room = MatchPart::ins().roomSes] {
        return question != questions[asker] || room != MatchPart::ins().roomSes;
    };
    const auto own = [] {
        Tessel::GetUserRoomInfoReq request;
        request.set_uid(UserPart::Uid);
        return request;
    };
    using Reply = std::shared_ptr<Tessel::GetUserRoomInfoResp>;
    // A start ends where the player belongs; only then may anything else lead him away.
    const auto tells = [](const Reply& reply) { return !AppLink::instance().starting && tellsUserRoom(reply.get()); };
    askUntil(
        GClientUserStatus::GetUserRoomInfo, own, {asker, AgainAfterSeconds},
        [=](const Reply& reply) { return tells(reply) || outdated(); },
        [=, known = std::move(known)](const Reply& reply) {
            // Being outdated ends the asking too, perhaps without a reply, so this test must come
            // before the reply is dereferenced.
            if (!outdated()) known(reply->has_room_session() ? &reply->room_session() : nullptr);
        });
}
