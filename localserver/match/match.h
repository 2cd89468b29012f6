#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "board/rules/step.h"
#include "core/random/ny_random.h"
#include "localserver/match/robot.h"
#include "protocol/common/game_common.pb.h"
#include "protocol/match/vex_match3.pb.h"

namespace localserver {

struct MatchPlayer {
    Common::UserBasicInfo card;
    GameCommon::PropsKind prop = GameCommon::PkUnknown;
    int prop_cost = 0;  // the energy at which the prop can be used
    bool charged = false;
    bool robot = false;
    int league = 0;  // four tiers each; robots have none of their own
};

/// What a match asks of the room that it is played in.
struct MatchHost {
    std::function<std::int64_t()> clock;  // in milliseconds
    /// Everything that a player hears, without the room's session. Robots are sent nothing.
    std::function<void(std::int64_t uid, const GameCommon::GameSrvMessage& message)> send;
    /// Books what everybody earned and adds it to the result before that goes out. May be none.
    std::function<void(VexMatch3::GameOverRsp& result)> reward = nullptr;
    /// Takes a gift's price from the giver and answers with a CommonRsp::RetCode. Without it nothing can be given.
    std::function<std::int32_t(std::int64_t uid, const VexMatch3::InGameGameGiftReq& gift)> pay = nullptr;
    /// Testers may change single tiles.
    bool testers = false;
};

/// One match from its first board to its result: four rounds, and in each one turn for everybody, in the players'
/// order. Of four players the first and third play against the others.
class Match {
  public:
    Match(const std::vector<MatchPlayer>& players, std::int64_t seed, MatchHost host);

    /// The state for a player who enters or comes back.
    VexMatch3::Match3Context enter(std::int64_t uid);
    /// One of the two players gives up, and the match ends. Partners cannot be left: false.
    bool leave(std::int64_t uid);
    /// A request out of the in-match envelope; answers go out through `send`.
    void handle(std::int64_t uid, const GameCommon::GameSrvMessage& request);
    /// Lets time pass: turns end, robots play. To be called several times a second.
    void tick();

    bool finished() const { return finished_; }
    const Game::board& board() const { return board_; }
    /// The whole state, as players who enter are told it.
    VexMatch3::Match3Context context() const;

  private:
    struct Seat {
        VexMatch3::PlayerInfo info;
        int prop_cost;
        bool robot;
        bool entered;
    };

    void startClock(std::int64_t starts);
    void nextTurn();
    void finish(const Seat* quitter);
    void playRobot();
    void act(Seat& robot, const RobotAction& action);

    /// Each answers with a CommonRsp::RetCode, and with its reply to everybody when that is 0.
    std::int32_t answer(Seat& seat, const GameCommon::GameSrvMessage& request);
    std::int32_t move(Seat& seat, const VexMatch3::BlaockMoveReq& request);
    std::int32_t useProp(Seat& seat, const VexMatch3::UsePropsReq& request);
    std::int32_t useSkill(Seat& seat, const VexMatch3::UseSkillReq& request);
    std::int32_t checkDeadlock(const Seat& seat);
    std::int32_t changeTile(const VexMatch3::TestSoecialReq& request);
    std::int32_t chat(const Seat& seat, const VexMatch3::InGameChatReq& request);
    std::int32_t give(const Seat& seat, const VexMatch3::InGameGameGiftReq& gift);

    VexMatch3::BlockChangeRsp play(Seat& seat, Game::cells origins, std::int64_t lead);
    void book(Seat& seat, const Game::move_state& state, std::int64_t shown);
    VexMatch3::Match3Context mixBoard(const Seat& seat, std::int64_t shown);

    static bool charged(const Seat& seat);
    static VexMatch3::Skills* usableSkill(Seat& seat, GameCommon::SkillsKind kind);
    Seat* find(std::int64_t uid);
    bool onTurn(const Seat& seat) const { return &seat == &seats_[turn_]; }
    Game::BlockKind colour(const Seat& seat) const;
    void send(const Seat& seat, GameCommon::Match3SEL command, const google::protobuf::Message& body);
    void broadcast(GameCommon::Match3SEL command, const google::protobuf::Message& body);

    MatchHost host_;
    std::vector<Seat> seats_;
    const int league_;
    Game::board board_;
    ny_Random random_;  // shared with the clients
    ny_Random own_;     // for what only the server decides
    int round_ = 1;
    size_t turn_ = 0;
    bool started_ = false;
    bool finished_ = false;
    std::int64_t created_;
    std::int64_t deadline_ = 0;     // of the running turn
    std::int64_t shown_until_ = 0;  // when the clients have played out all that they were sent
    std::int64_t robot_acts_ = 0;
    bool robot_has_used_skill_ = false;  // in this turn; one is enough
};

}  // namespace localserver
