#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "board/rules/timings.h"
#include "board/session/board_view.h"
#include "board/session/game_logic2.h"
#include "board/session/match_link.h"
#include "core/content/content_ids.h"

/// The running match, as the local player's client knows it. Whenever this board and the server's may differ, the
/// session enters the room again and builds everything anew; nothing is ever mended here.
class GamePart {
  public:
    using Message = std::shared_ptr<const google::protobuf::Message>;

    /// What the rest of the program fills in: the link for good, the view with each match scene.
    static inline std::shared_ptr<Game::match_link> LINK;
    static inline std::weak_ptr<Game::board_view> VIEW;
    static Game::match_link& link();
    /// The silent one while there is no scene.
    static std::shared_ptr<Game::board_view> view();

    /// The match.
    static inline Game::board board;
    static inline auto& Stars_7x7 = board.Stars_7x7;
    static inline auto& Stars_7xN = board.Stars_7xN;
    static inline Game::game_logic2 LOGIC;
    static inline bool isINIT = false;
    static inline bool wait = false;  // for the server's word on an own action, or for the board that it mixes
    /// The match has ended. Nothing keeps its result from being shown, and the player leaves when he has read it.
    static inline bool isOver = false;
    static inline int tRound = Game::rounds_a_match;
    static inline int Round = 0;
    static inline std::int64_t Round_Uid = 0;
    static inline bool Round_End = false;

    /// By seats: the local player first, then his partner.
    static inline std::vector<VexMatch3::PlayerInfo> player_list;
    static inline std::array<Game::BlockKind, 6> kindList{};  // their colours, then the others

    /// Entering and leaving.
    static void EnterRoom();
    static void InitPlayer(const google::protobuf::RepeatedPtrField<VexMatch3::PlayerInfo>& players);
    static void GameInit(const VexMatch3::BlockTable& table);
    static void GameLeft();
    static void ClearGame();
    /// Shows who has won, and then the result.
    static void endMatch(const VexMatch3::GameOverRsp& result);

    /// Questions.
    static VexMatch3::PlayerInfo* GetPlayerInfo(std::int64_t uid);
    static VexMatch3::PlayerInfo* GetTeamerInfo(std::int64_t uid);
    static Game::BlockKind UserKind(std::int64_t uid);
    static bool own_turn() { return Round_Uid == link().Uid(); }
    static bool CanPlay();
    static bool CanUseProp(std::int64_t uid);
    /// The player has not yet come so far that he knows it.
    static bool SkillLocked(GameCommon::SkillsKind kind);
    static bool CanUseSkill(std::int64_t uid, GameCommon::SkillsKind kind);
    /// Nothing while no match runs.
    static Game::star_ref GetStar(int x, int y);
    static void RoundEnd() { Round_End = true; }

    /// The local player's actions. They do nothing while another one waits.
    static void Swape(Game::cell a, Game::cell b);
    static void UseTool(GameCommon::PropsKind kind, const std::vector<Game::star_ref>& stars = {});
    static void UseSkill(GameCommon::SkillsKind kind, const Game::star_ref& star = nullptr);
    /// Whether the board has a move left; without one the server is asked to mix it.
    static bool CheckCanMove();

    /// Every in-match message comes in here. Without a body when it carries an error.
    static void GameSrvMessage(GameCommon::Match3SEL cmd, Message body, std::int32_t code);

  private:
    static constexpr const char* ins = "GamePart";  // the key of the match's own delayed calls
    static constexpr int turn_sound = 2_sound;

    /// No answer has come yet to the wish to enter.
    static inline bool entering_ = false;
    /// How it has ended, until that is shown.
    static inline std::shared_ptr<const VexMatch3::GameOverRsp> ending_;

    /// Nothing that was under way goes on.
    static void halt();
    /// Until there is an answer.
    static void askToEnter();
    static void enterReply(const Room::EnterRoomRsp& reply);
    static void startMatch(const VexMatch3::Match3Context& context);
    static void send(GameCommon::Match3SEL command, const google::protobuf::Message& message);

    static void dispatch(GameCommon::Match3SEL cmd, const Message& body);
    static void __blockMoveRsp(std::shared_ptr<const VexMatch3::BlockChangeRsp> reply);
    static void __usePropsRsp(std::shared_ptr<const VexMatch3::UsePropsRsp> reply);
    static void __useSkillRsp(std::shared_ptr<const VexMatch3::UseSkillRsp> reply);
    static void __deadLockRsp(const VexMatch3::CheckDeadlockRsp& reply);
    static void __roundStartBrd(std::shared_ptr<const VexMatch3::Match3Context> context);
    static void __turnPlayBrd(std::shared_ptr<const VexMatch3::Match3Context> context);
    static void __gameOverBrd(std::shared_ptr<const VexMatch3::GameOverRsp> result);

    enum class Turn { next, first_of_round, resumed };
    static float turn_time(const VexMatch3::Match3Context& context);
    static void logRound(const VexMatch3::Match3Context& context);
    static void logTurn(const VexMatch3::Match3Context& context);
    static void startRound(const VexMatch3::Match3Context& context);
    static void takeTurn(const VexMatch3::Match3Context& context, Turn turn);
    static void announceTurn(Turn turn);
    static void playTurn();
    static void showMove(const VexMatch3::BlockChangeRsp& reply);
    static void showWinner(const VexMatch3::PlayerInfo& winner);
    static const VexMatch3::PlayerInfo* resultPlayer(const VexMatch3::GameOverRsp& result);
};
