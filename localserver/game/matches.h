#pragma once

#include <list>
#include <map>

#include "localserver/base/world.h"
#include "localserver/game/frame.h"
#include "localserver/match/match.h"
#include "protocol/common/room_common.pb.h"

namespace localserver {

/// What a match is played for.
struct MatchKind {
    Common::GameRoomMode mode = Common::GrmTwoPlayers;
    Common::GamePlayType type = Common::GptIntegral;
    int bet = 0;  // in coins, of a coin match

    size_t seats() const { return mode == Common::GrmFourPlayers ? 4 : 2; }
    bool operator==(const MatchKind&) const = default;
};

/// All matches that are being played, each in a room of its own.
class Matches {
  public:
    explicit Matches(World& world);

    /// Opens a room for these players, robots among them, and tells everybody.
    void start(const std::vector<std::int64_t>& players, const MatchKind& kind);
    /// The room that a player is to be in; none when he plays no match.
    const RoomCommon::RoomSession* sessionOf(std::int64_t uid) const;
    /// Whether his match is in that room, or the last one was: its players talk on when it is over.
    bool hasPlayedIn(const std::string& room_id, std::int64_t uid) const;
    Match* matchOf(std::int64_t uid);

    /// Requests of the game server's socket.
    void enter(std::int64_t uid, const Frame& request);
    void exit(std::int64_t uid, const Frame& request);
    void play(std::int64_t uid, const Frame& request);
    /// Lets time pass in all matches.
    void tick();

    /// The prop that somebody brings, charged from the start; none leaves everybody his own.
    std::function<int(std::int64_t uid)> chargedProp = nullptr;
    bool testers = false;

  private:
    struct Room {
        RoomCommon::RoomSession session;
        MatchKind kind;
        std::vector<std::int64_t> players;
        std::unique_ptr<Match> match;
    };

    MatchHost hostOf(const Room& room);
    Room* roomOf(std::int64_t uid);
    /// The same, but none when a message names another one.
    Room* roomOf(std::int64_t uid, const RoomCommon::RoomSession& named);

    World& world_;
    std::list<Room> rooms_;
    /// By player.
    std::map<std::int64_t, std::int64_t> last_rooms_;
};

/// A notification for the game's own business, like a match that was found.
void notifyGame(World& world, std::int64_t uid, int classify, const google::protobuf::Message& content);

}  // namespace localserver
