#pragma once

#include <span>

#include "engine/scene/node.h"
#include "protocol/account/rank.pb.h"

/// One of the four leaderboards: its tab, and the picture beside the scores.
struct Leaderboard {
    Rank::RankingType type;
    const char *tab, *icon;

    static std::span<const Leaderboard> all();
};

/// Writes what somebody is ranked by beside the board's picture. `info` holds the number and all four pictures.
void showScore(engine::Node& info, Rank::RankingType board, std::int64_t score);
