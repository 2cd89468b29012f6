#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/hub/frame_hub.h"
#include "core/hub/part_base.h"
#include "engine/base/signal.h"
#include "net/rpc/one_call.h"
#include "net/socket/push_routes.h"
#include "protocol/match/game_hall.pb.h"

/// The room in which two friends choose their props for one duel after the other. The server starts each as soon as
/// both are ready.
class InviteRoomPart final : public PartBase {
  public:
    using Member = GameHallCommon::RoomUserInfo;
    /// Whoever asks for something may want to know whether it came about.
    using Finish = std::function<void(bool)>;
    static void nobodyAsks(bool) {}

    /// The room's screen, and what it hears.
    static constexpr const char* Screen = "InviteRoomCtrl";
    enum Message {
        OtherLeft = 0,
        /// With the member.
        PropChanged = 2,
        RoomLoaded = 3
    };

    static InviteRoomPart& ins();
    void OnPartEvent(PartEvent e, const engine::Data& data) override;

    /// None: the player is in no such room, or nobody has told yet who is in it.
    std::shared_ptr<GameHallCommon::InviteRoomData> RoomData;
    const Member* GetUserInfo(std::int64_t uid) const;
    /// Of several the last one.
    const Member* GetOther() const;

    /// Who is in the room that the player is in.
    void CheckInRoom(const Finish& finish = nobodyAsks);
    /// The same, and shows it. Whoever stands there is ready for the next duel.
    void RefreshRoom(const Finish& finish = nobodyAsks);

    /// Back into the room that the player has not left; false when there is none. `otherwise` runs when it turns out to
    /// be gone.
    bool comeBack(const Finish& finish, const std::function<void()>& otherwise);
    /// These two lead back into the room that the player is still in, if there is one.
    void BuildRoom(const Finish& finish = nobodyAsks);
    void AcceptInvite(const std::string& roomid, const Finish& finish = nobodyAsks);
    void InvitePlayer(std::int64_t uid, const Finish& finish = nobodyAsks);
    /// Into a new room, or into the one that the player has.
    void ChatInvite(std::int64_t uid, const Finish& finish = nobodyAsks);

    void SetProp(int kind, const Finish& finish = nobodyAsks);
    void KickPlayer(const Finish& finish = nobodyAsks);
    void LeaveRoom(const Finish& finish = nobodyAsks);
    /// After a match, or at the start.
    void ReturnRoom(const Finish& finish = nobodyAsks);

    void OnServiceBrd(const PushRoutes::Notice& notice);

  private:
    using DataReply = std::shared_ptr<GameHall::GetRoomDataResp>;

    InviteRoomPart();

    /// The room that the player holds is one for two.
    static bool isInside();
    /// Whether the player is among those in it.
    bool takeData(const DataReply& reply);
    void show() const;
    /// A friend invites the player. When both have invited each other, and each waits alone in a room of his own, one
    /// of them goes over.
    void meet(std::int64_t uid, const std::string& room);

    /// Tells the server that the player is ready, unless it knows or he is in a match. Tries until it has answered.
    void getReady();
    void keepPlaying(const OneCall::Turn& turn);
    void getReadyLater();

    void OwnerKickNty(std::int64_t uid);
    void PlayerLeaveRoom(const Member& member);
    void PlayerChangeProp(const std::shared_ptr<Member>& member);
    void removeMember(std::int64_t uid);
    void RoomDestroy();
    /// Forgets the room, as somebody else has decided.
    void drop();

    /// Friends, with the room into which the player has invited each the last time.
    std::map<std::int64_t, std::string> invited_;
    OneCall readiness_;
    nyFramework::Timers timers_;
    std::vector<engine::Hearing> heard_;
};
