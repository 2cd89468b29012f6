#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "core/hub/part_base.h"
#include "engine/base/signal.h"
#include "protocol/match/game_hall.pb.h"

/// Shows who is in a room that looks for a ranked or a coin match together. In all other rooms it does nothing.
class RoomMatchPart final : public PartBase {
  public:
    static RoomMatchPart& ins();

    /// Whether the player has come back into such a room.
    void CheckInRoom(std::function<void(bool)> finish);
    /// Opens the panel that shows the room.
    void RefreshRoom();
    /// The room is gone, or its match has begun.
    void RoomRelease();

    /// None until the server has told.
    std::shared_ptr<const GameHallCommon::NormalMatchRoomData> RoomData;

  private:
    RoomMatchPart();

    void readMembers();
    void show(bool open);

    std::vector<engine::Hearing> heard_;
};
