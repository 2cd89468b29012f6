#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "core/hub/frame_hub.h"
#include "core/hub/part_base.h"
#include "engine/base/signal.h"
#include "protocol/match/game_hall.pb.h"

/// The one room of the lobby that the player is in: a voice room, a friend's, or one that looks for a match together.
class RoomPart final : public PartBase {
  public:
    using Info = GameHallCommon::HallRoomInfo;
    using Message = std::shared_ptr<google::protobuf::Message>;
    /// What happens in the room. The listener gets the text of the uid that it came from, and what it says, if
    /// anything.
    enum EventType {
        GiftNty,
        KickNty,
        RoomRelease,
        UserSpeaker,
        UserUnSperker,
        UserJoinRoom,
        UserLeaveRoom,
        RoomMapNty,
        EventTypes
    };
    using Listener = std::function<void(const std::string& uid, const Message& message)>;
    /// Gets the server's answer, or none when there was none.
    template <class Reply>
    using Finish = std::function<void(const std::shared_ptr<Reply>& reply)>;

    static RoomPart& ins();

    bool isInRoom() const { return roomInfo != nullptr; }
    /// Of no room: one without a name, an owner and a type.
    const Info& info() const { return roomInfo ? *roomInfo : Info::default_instance(); }
    const std::string& RoomID() const { return info().room_id(); }
    std::int64_t OwnerId() const { return info().owner_id(); }
    Common::GamePlayType RoomType() const { return info().game_play_type(); }

    /// The listener hears for as long as somebody holds what comes back.
    [[nodiscard]] engine::Hearing EventListener(EventType type, Listener listener) {
        return listeners_.at(type).hear(std::move(listener));
    }
    /// A message that the room's voice channel has brought from `uid`: a notice in hexadecimal text. Throws when it is
    /// none.
    void on_broadcast(const std::string& uid, const std::string& msg);

    /// The room that the player is in from now on; none: he is in no room.
    void update_roomInfo(const Info* info);
    /// These two do nothing while he is in a room.
    void CreateRoom(const std::string& title, Common::GamePlayType type, Common::GameRoomMode mode,
                    Finish<GameHall::CreateHallRoomResp> finish = {});
    void JoinRoom(const Info& room, Finish<GameHall::JoinHallRoomResp> finish = {});
    /// Nothing without a room, as with the two below.
    void LeaveRoom(Finish<GameHall::UserLeaveHallRoomResp> finish = {});
    /// The code is -1 when nobody has answered.
    void KickPlayer(std::int64_t uid, std::function<void(int code)> callback = {});
    void Gift(int gift, std::int64_t uid, Finish<GameHall::SendGiftsInRoomResp> callback = {});

    void GetRooms(Common::GamePlayType type, std::int64_t page, std::int64_t size,
                  Finish<GameHall::GetHallRoomsResp> finish) const;
    /// Asks the server whether the player is in a room, until it says so.
    void CheckInRoom(Finish<GameHall::ReBackToHallResp> finish);
    /// Who is in the room. Gives none when the player has left it before the answer came.
    void GetRoomData(Finish<GameHall::GetRoomDataResp> finish);

  private:
    RoomPart();
    void on_event(EventType type, const std::string& uid, const Message& message = {});

    std::shared_ptr<const Info> roomInfo;
    std::array<engine::Signal<const std::string&, const Message&>, EventTypes> listeners_;
    nyFramework::Timers timers_;
};
