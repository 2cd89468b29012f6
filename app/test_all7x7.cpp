/*
 * Lists by recursion the ways to split a total into a fixed number of parts that do not grow from
 * left to right, and logs those of 49 tiles in 6 colours with at most 30 of one colour.
 */
#include "app/test_all7x7.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <string>

#include "core/tools/loger.h"

std::vector<test_all7x7::Split> test_all7x7::check_countn(int total, int most, int least, int parts) {
    if (parts == 0) return total == 0 ? std::vector<Split>{{}} : std::vector<Split>{};
    std::vector<Split> all;
    // The part chosen here is the upper limit for the rest, so a combination comes in one order
    // only: 4 in two parts from 0 to 3 gives 3,1 and 2,2, but not 1,3.
    for (int first = std::min(total, most); first >= least; --first)
        for (Split& rest : check_countn(total - first, first, least, parts - 1)) {
            rest.insert(rest.begin(), first);
            all.push_back(std::move(rest));
        }
    return all;
}

std::size_t test_all7x7::Test() {
    constexpr int Tiles = 49, Most = 30, Colours = 6;
    constexpr std::size_t InALine = 5, InAnEntry = 500;
    const std::vector<Split> all = check_countn(Tiles, Most, 0, Colours);
    Loger::Debug("================ 测试结果 :" + std::to_string(all.size()));
    std::string entry;
    for (std::size_t i = 0; i < all.size(); ++i) {
        entry += fmt::format("{},{}", fmt::join(all[i], ","), (i + 1) % InALine ? "\t\t" : "\n");
        // An entry is written after 500 splits, and after the last split even if it is not full.
        if ((i + 1) % InAnEntry && i + 1 < all.size()) continue;
        Loger::Debug(entry);
        entry.clear();
    }
    return all.size();
}
