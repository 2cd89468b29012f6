/*
 * Holds the table that ties a ranking type to its tab and icon names, so that tabs and score
 * pictures follow the same four entries.
 */
#include "lobby/ladder/leaderboard.h"

#include <string>

#include "engine/elements/text.h"

std::span<const Leaderboard> Leaderboard::all() {
    static constexpr Leaderboard boards[] = {{Rank::Gold, "coin", "gold"},
                                             {Rank::Exp, "segment", "segment"},
                                             {Rank::Charm, "charm", "charm"},
                                             {Rank::Wealth, "wealth", "wealth"}};
    return boards;
}

void showScore(engine::Node& info, Rank::RankingType board, std::int64_t score) {
    // Switches the other pictures off as well, since the same node may have shown another board
    // before.
    for (const Leaderboard& each : Leaderboard::all()) info.at(each.icon).setActive(each.type == board);
    info.at("number").need<engine::Text>().setText(std::to_string(score));
}
