/*
 * Times the rules of the board: whole swaps with all they set off, the making of a random
 * generator, and two searches, one for a hint and one for whether a move is left. Boards are dealt
 * from fixed seeds and outside the measured spans, so each run works on the same input. The
 * benchmark of moves reports its own clock readings to the library and sets them against the cost
 * of a generator. The searches keep the time of every single call, since their slowest boards
 * matter as much as the usual ones.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "board/rules/hint.h"
#include "board/rules/moves.h"
#include "board/rules/shuffle.h"
#include "board/rules/step.h"

namespace Game {
namespace {

using clock = std::chrono::steady_clock;

// A swap alters its board, so each pair is good for one measurement.
struct prepared_move {
    board start;
    swap_move move;
};

std::vector<prepared_move> prepare(int count, ny_Random& random) {
    std::vector<prepared_move> result(static_cast<std::size_t>(count));
    for (prepared_move& prepared : result) {
        deal_board(prepared.start, random);
        const auto moves = possible_moves(prepared.start);
        prepared.move = random.elementOf(moves);
    }
    return result;
}

double seconds_since(clock::time_point start) {
    return std::chrono::duration<double>(clock::now() - start).count();
}

// Making the generator anew, as every turn does: on average with half of the longest replay.
constexpr int usual_replay = 5000;
// Seconds for one generator; reading the clock twice for 2000 of them makes its own cost vanish.
double generator_seconds() {
    constexpr int count = 2000;
    const auto start = clock::now();
    for (int seed = 0; seed < count; ++seed) benchmark::DoNotOptimize(ny_Random(seed, usual_replay));
    return seconds_since(start) / count;
}

// Whole moves from random boards, with the generator already made.
void moves(benchmark::State& state) {
    constexpr int batch = 500;
    ny_Random random(1);
    double steps = 0, seconds = 0;
    for (auto _ : state) {
        auto prepared = prepare(batch, random);
        const auto start = clock::now();
        for (prepared_move& each : prepared) {
            move_state move{.play_kind = BkRed};
            // The swap comes first because resolve starts from the cells it returns.
            const cells origins = apply_swap(each.start, each.move.from, each.move.to);
            benchmark::DoNotOptimize(resolve(each.start, random, origins, move));
            steps += move.count;
        }
        const double passed = seconds_since(start);
        // UseManualTime makes the library take this number, so the dealing in prepare stays out of
        // the result.
        state.SetIterationTime(passed);
        seconds += passed;
    }
    const auto count = static_cast<double>(state.iterations() * batch);
    state.SetItemsProcessed(state.iterations() * batch);
    state.counters["steps_a_move"] = steps / count;
    // How many moves fit into the making of one generator: 2 ms against 20 µs a move gives 100.
    state.counters["moves_a_generator"] = generator_seconds() / (seconds / count);
}
BENCHMARK(moves)->UseManualTime()->Unit(benchmark::kMicrosecond);

// What every turn costs before its first move.
void generator(benchmark::State& state) {
    int64_t seed = 0;
    for (auto _ : state) {
        ny_Random random(++seed, static_cast<int>(state.range(0)));
        benchmark::DoNotOptimize(random.__temper());
    }
}
BENCHMARK(generator)->Arg(0)->Arg(usual_replay)->Arg(2 * usual_replay);

template <class Search>
void on_random_boards(benchmark::State& state, Search search) {
    constexpr int boards = 10000;
    ny_Random random(1);
    std::vector<board> prepared(boards);
    for (board& board : prepared) deal_board(board, random);
    std::vector<double> times;
    for (auto _ : state) {
        for (const board& board : prepared) {
            const auto start = clock::now();
            benchmark::DoNotOptimize(search(board));
            times.push_back(std::chrono::duration<double, std::nano>(clock::now() - start).count());
        }
    }
    // Sorting turns ranks into indices: of 10000 times the median is at 5000, the 99th percentile
    // at 9900.
    std::ranges::sort(times);
    state.counters["median_ns"] = times[times.size() / 2];
    state.counters["p99_ns"] = times[times.size() * 99 / 100];
    state.counters["worst_ns"] = times.back();
}

// One iteration already gives a time for each of the 10000 boards.
BENCHMARK_CAPTURE(on_random_boards, hint, [](const board& board) { return find_hint(take_snapshot(board)); })
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(on_random_boards, deadlock, [](const board& board) { return check_can_move(board); })
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Game

BENCHMARK_MAIN();
