#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "board/records/block_info.h"

namespace Game {

/// One step of a move that was played ahead, as copies.
struct gResultInfo_destroy {
    std::vector<game_star> destroy_list;  // without those that became special
    std::vector<game_star> special_list;
    std::vector<game_star> new_star_list;

    void SetResult(const step_plan& plan);
    void SetNewStar(const step_fall& fall);
    void add_destroy(const game_star& star) { destroy_list.push_back(star); }
    void add_special(const game_star& star) { special_list.push_back(star); }
    void add_new_star(const game_star& star) { new_star_list.push_back(star); }
};

/// Compares a move that was played ahead with the server's word, once both are complete.
class GamePart_Result_destroy {
  public:
    /// An action was sent: what an earlier one left open no longer counts.
    static void Start() { without_steps_ = false; }
    static void AddResult(gResultInfo_destroy info) { infoList.push_back(std::move(info)); }
    static void Finish();
    static void CheckResult(const result_list& result);
    static bool isWaiting();
    static bool isEmpty() { return infoList.empty(); }
    static void Clear();

  private:
    static constexpr const char* key = "GamePart_Result_destroy";

    static void check();
    static bool same();

    static inline std::vector<gResultInfo_destroy> infoList;
    static inline std::optional<result_list> resultList;
    static inline bool isFinish = false;
    static inline bool without_steps_ = false;  // the own play ended, and there was nothing to compare
};

/// Compares the whole board with the server's, for the log.
struct GamePart_check {
    static void check_allStar(std::function<void(bool same)> callback = {});
};

}  // namespace Game
