#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/hub/part_base.h"
#include "protocol/match/game_match_common.pb.h"

/// Finds a match on the game server, and knows the one that the player is in.
class MatchPart final : public PartBase {
  public:
    static MatchPart& ins();
    /// Hears the server's results from now on.
    void Init();

    /// Those that show the search.
    static void closePanels();
    /// For a search that is about to begin.
    void preLoadPanel() const;
    /// Takes the prop along and looks for a match of the chosen kind, as soon as the server has accepted it.
    void StartWithProp(int prop);
    void MatchSegment();
    void MatchCoin();
    void CancelMatch();
    /// The number of the last search, and the end of that one: a later one goes on.
    int search() const { return starts_; }
    void endSearch(int number);
    void notify_mathc_result(const GameMatchCommon::GameMatchResult& result) { match_result(result); }
    void match_result(const GameMatchCommon::GameMatchResult& result);
    void LoadScence();
    /// The server has told where the player is: into the match that it names, or out of the one that it has forgotten.
    void UpdateRome(const RoomCommon::RoomSession* session);
    /// Ends whatever is left of a match on this side. Every way back to the lobby comes through here.
    void leave();
    void CheckLeaveGame();

    /// Takes a session that the server named, with the seats and the scene that belong to it.
    void adopt(const RoomCommon::RoomSession& session);
    /// Opens the match's scene; the board then asks the server for everything.
    void openMatch();
    /// Those who were found, each seen from his own place: partners sit opposite each other in a circle.
    std::vector<const Common::UserBasicInfo*> seatedPlayers() const;
    static void seatOwnFirst(std::vector<const Common::UserBasicInfo*>& players);
    std::int64_t roomId() const { return roomSes ? roomSes->room_id() : 0; }

    /// Brings the match's scene to life, for so many seats, as soon as it has been loaded.
    std::function<void(int seats)> sceneLoaded = [](int) {};

    bool isMatched = false;
    /// None while the player is in no match.
    std::shared_ptr<RoomCommon::RoomSession> roomSes;
    int coinCount = 0, pCount = 2, propsKind = 0;
    Common::GamePlayType gamePlayType = Common::GptIntegral;
    /// The scene is entered fresh from matchmaking: with the start's effects.
    bool isMatch = false;
    std::string scencename, LeaveGame;
    google::protobuf::RepeatedPtrField<GameMatchCommon::GamePlayer> Players;
    int Introducid = 0;

  private:
    void send_match(Common::GamePlayType type, std::int64_t gear, int count);

    int starts_ = 0;
    /// The start that waits for the server to accept its prop; 0 for none.
    int startUnderWay_ = 0;
    /// The match whose scene has been asked for.
    std::weak_ptr<const RoomCommon::RoomSession> opened_;
};
