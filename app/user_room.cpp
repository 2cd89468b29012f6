#include "app/user_room.h"

#include <memory>
#include <utility>

#include "account/user_part.h"
#include "net/clients/user_status.h"

void askForUserRoom(std::function<void(bool answered, const RoomCommon::RoomSession* session)> known) {
    Tessel::GetUserRoomInfoReq request;
    request.set_uid(UserPart::Uid);
    GClientUserStatus::GetUserRoomInfo(
        request, [known = std::move(known)](const std::shared_ptr<Tessel::GetUserRoomInfoResp>& reply) {
            known(reply != nullptr, reply && reply->has_room_session() ? &reply->room_session() : nullptr);
        });
}
