#pragma once

#include "board/records/block_info.h"
#include "board/rules/step.h"
#include "board/session/result_destroy.h"

namespace Game {

/// Replays what the server says another player's action did. Computes nothing and draws nothing.
class game_logic_server {
  public:
    static void Init(const VexMatch3::PlayerInfo& player, play_type type);
    /// The cells that the player has touched: their blasts come first.
    static void SetMove(std::initializer_list<cell> list);
    /// The action runs when the last step has been shown, before anybody else may use the board.
    static void Play(const result_list& result, std::function<void()> finish = {});
    static void End();
    static void Clear();

    /// A step's parts: tiles that go, tiles that become special, tiles that will fall in.
    static void logic_cBlock(const VexMatch3::BlockInfo& block);
    static void logic_sBlock(const VexMatch3::BlockInfo& block);
    static void logic_nBlock(const VexMatch3::BlockInfo& block);

  private:
    static constexpr const char* ins = "game_logic_server";

    static void play_one();
    static void play_finish();
    static void apply(const VexMatch3::BlockMatchResult& step);
    static float playEffects(const VexMatch3::BlockMatchResult& step);
    static void effect_csBlock(const VexMatch3::BlockMatchResult& step);
    static void credit(const game_star& star);

    static inline result_list play_result;
    static inline std::function<void()> finish_;
    static inline int play_index = 0;
    static inline std::int64_t play_player = 0;
    static inline Game::play_type play_type = Game::play_type::normal;
    static inline BlockKind pKind = BkUnknown;
    static inline bool isAddTurn = false;
    static inline int addScore = 0;
};

}  // namespace Game
