#pragma once

#include <google/protobuf/empty.pb.h>

#include <array>
#include <list>
#include <set>

#include "localserver/base/world.h"
#include "localserver/game/robot_guests.h"
#include "protocol/match/game_hall_common.pb.h"

namespace localserver {

struct HallMember {
    std::int64_t uid;
    bool ready;         // for the next match
    std::int64_t seen;  // when he was last connected
};

/// A present that was given in a room.
struct HallGift {
    std::int64_t from, to;
    std::int64_t day;
    std::int64_t charm, wealth;
};

/// A room of the lobby: two friends who play one match after the other, or a voice room with eight seats.
struct Hall {
    GameHallCommon::HallRoomInfo info;
    std::vector<HallMember> members;
    std::array<std::int64_t, 8> speakers{};
    std::vector<HallGift> gifts;
    std::int64_t starts = 0;  // the server second of the next match; 0 while somebody is missing
    std::set<std::int64_t> invited;

    HallMember* find(std::int64_t uid);
    const HallMember* find(std::int64_t uid) const { return const_cast<Hall*>(this)->find(uid); }
    bool forTwo() const { return info.game_play_type() == Common::GptInvitation; }
    bool isFull() const;
    /// A room for two is for friends, a voice room for everybody.
    bool isOpenTo(std::int64_t uid) const { return !forTwo() || invited.contains(uid); }
};

/// Somebody in a voice room who asks for a piece of a prop.
struct PieceRequest {
    std::int64_t id, from;
    int item;
    std::int64_t expires;    // server second
    std::int64_t giver = 0;  // nobody yet
};

class Halls {
  public:
    explicit Halls(World& world) : guests(world), world_(world) {}

    Hall& open(std::int64_t owner, Common::GamePlayType type, Common::GameRoomMode mode, const std::string& title);
    Hall* of(std::int64_t uid);
    Hall* find(const std::string& room_id);
    std::vector<GameHallCommon::HallRoomInfo> list(Common::GamePlayType type) const;

    void join(Hall& hall, std::int64_t uid);
    /// The room closes when its owner goes.
    void leave(Hall& hall, std::int64_t uid);
    void kick(Hall& hall, std::int64_t by, std::int64_t uid);
    void makeReady(Hall& hall, std::int64_t uid);
    /// Lets time pass: friends' matches start, and who has been away for long leaves.
    void tick();

    /// Robots who keep a voice room company play duels too, so the first room of a player isn't all.
    bool duels(std::int64_t uid) const;
    /// Whether his next match is about to start. Until then he can have no other one: `counting` hears when it begins.
    bool countsDown(std::int64_t uid) const;
    std::function<void(std::int64_t uid)> counting = [](std::int64_t) {};

    /// What happens in a room is said on its voice channel, to all but the member whom it is about.
    void tell(const Hall& hall, std::int64_t uid, int classify,
              const google::protobuf::Message& content = google::protobuf::Empty());
    /// Rooms for two hear some of it on the socket.
    void notifyOthers(const Hall& hall, std::int64_t uid, int classify, const google::protobuf::Message& content);
    GameHallCommon::RoomUserInfo describe(const HallMember& member, int seat) const;

    std::vector<PieceRequest> piece_requests;
    RobotGuests guests;

  private:
    void startMatches();
    void letAbsentOnesGo();
    void schedule(Hall& hall);
    /// Takes him out, after the others have been told.
    void forget(Hall& hall, std::int64_t uid);

    World& world_;
    std::list<Hall> halls_;
};

}  // namespace localserver
