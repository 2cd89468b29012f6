#pragma once

#include <map>

#include "localserver/players/accounts.h"

namespace localserver {

/// Where the items of each kind stand in the item table.
struct ItemRange {
    int first, last;
    constexpr bool has(std::int64_t item) const { return item >= first && item <= last; }
};
constexpr ItemRange props{101, 299}, prop_pieces{2000, 2199}, medals{3001, 3012}, frames{4001, 4012},
    heads{10001, 10999}, dolls{13001, 13999}, clothes{14001, 14499}, map_pieces{41011, 41089};

inline std::vector<std::pair<int, int>> itemsIn(World& world, std::int64_t uid, ItemRange range) {
    return itemsBetween(world, uid, range.first, range.last);
}

/// Some heads belong to everybody.
bool ownsHead(World& world, std::int64_t uid, std::int64_t head);

/// The prop that a player takes into his next match: the one that he chose, as long as he has any of it, else the free
/// one.
std::int64_t matchPropOf(World& world, std::int64_t uid);
RetCode chooseMatchProp(World& world, std::int64_t uid, std::int64_t prop);

/// Where a piece of clothing sits; nowhere when there is no such piece.
std::vector<std::string> placesOf(const World& world, int piece);
/// What a player wears: a doll or clothes, by the place where they sit.
std::map<std::string, int> dressOf(World& world, std::int64_t uid);
void undress(World& world, std::int64_t uid);
/// Just so, and in nothing else.
void dressAs(World& world, std::int64_t uid, const std::map<std::string, int>& dress);
/// False for what is neither doll nor clothes.
bool changeDress(World& world, std::int64_t uid, int dress, bool on);

/// Remembers for which season a medal was won, by the second in which that began.
void noteMedal(World& world, std::int64_t uid, std::int64_t medal, std::int64_t season_start);
std::vector<Common::UserMedal> medalsOf(World& world, std::int64_t uid);

/// Pieces of a map are placed one by one; it is complete with all of them.
bool placed(World& world, std::int64_t uid, int piece);
std::vector<int> completeMaps(World& world, std::int64_t uid);

}  // namespace localserver
