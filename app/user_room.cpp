#include "app/user_room.h"

#include <memory>
#include <utility>

#include "account/user_part.h"
#include "net/clients/user_status.h"
#include "net/rpc/ask_until.h"

void askForUserRoom(std::function<void(const RoomCommon::RoomSession* session)> known) {
    constexpr float AgainAfterSeconds = 2;
    static int last = 0;
    const auto outdated = [question = ++last] { return question != last; };
    Tessel::GetUserRoomInfoReq request;
    request.set_uid(UserPart::Uid);
    using Reply = std::shared_ptr<Tessel::GetUserRoomInfoResp>;
    askUntil(
        GClientUserStatus::GetUserRoomInfo, std::move(request), {"askForUserRoom", AgainAfterSeconds},
        [outdated](const Reply& reply) { return reply || outdated(); },
        [outdated, known = std::move(known)](const Reply& reply) {
            if (!outdated()) known(reply->has_room_session() ? &reply->room_session() : nullptr);
        });
}
