#pragma once

#include <vector>

#include "board/rules/board.h"
#include "core/random/ny_random.h"

namespace Game {

/// A swap and the hammer are "normal" moves; only they earn energy and an extra move.
enum class play_type { normal, prop };

/// What one move has done so far.
struct move_state {
    Game::play_type play_type = Game::play_type::normal;
    BlockKind play_kind = BkUnknown;  // the mover's colour
    int all_socre = 0;
    int energy = 0;
    int count = 0;  // steps played
    bool isAddPoint = false;
};

/// A tile as it was when a step took it.
struct taken_star {
    cell at;
    BlockKind kind;
    BlockFunct fun, fun2;
    cells lightning;
};

struct new_special {
    cell at;
    BlockFunct fun;
    cells region;  // the matched group that it is made of
};

struct new_star {
    cell at;
    BlockKind kind;
    BlockFunct fun;
};

struct fall {
    int column, from, to;
};

struct step_plan {
    cells matched;                             // by lines and origins
    cells hit;                                 // only by blasts
    short_list<taken_star, cell_count> taken;  // all of them, those that become specials too
    short_list<new_special, cell_count / 4> specials;
    int points = 0;
    int energy = 0;
    bool extra_move = false;
    float effect_time = 0;  // of the longest blast
    float delay = 0;        // until the step clears

    cells made() const;
    cells cleared() const { return (matched | hit) - made(); }
};

struct step_fall {
    short_list<fall, cell_count> falls;
    short_list<new_star, cell_count> new_tiles;  // in the order in which they came
    cells moved;                                 // what may match now
    float longest = 0;
    bool complete = true;  // false when a column got no tile: the board is unusable then
};

/// Where a refill takes its tiles from.
class tile_source {
  public:
    virtual ~tile_source() = default;
    /// The next tile for this column, or nothing.
    virtual star_ref next(int column) = 0;
};

class drawn_tiles : public tile_source {
  public:
    explicit drawn_tiles(ny_Random& random) : random_(random) {}
    star_ref next(int column) override;

  private:
    ny_Random& random_;
};

class queued_tiles : public tile_source {
  public:
    explicit queued_tiles(board& board) : board_(board) {}
    star_ref next(int column) override;

  private:
    board& board_;
};

constexpr float banner_time = 0.5f;   // of the extra move, which comes at its end
constexpr float refill_delay = 0.2f;  // between clearing and falling

/// One step of a cascade is these three calls, in this order, with a view's pauses between them.
/// A step on a full board starts from `origins`: tiles with a match in their `destroy_list`, or just tiles to clear.
step_plan plan_step(const board& board, ny_Random& random, cells origins, move_state& move);
void clear_step(board& board, const step_plan& plan);
step_fall fall_step(board& board, const step_plan& plan, tile_source& source);

/// Lets the tiles of the given columns fall and fills them from above.
step_fall check_empty(board& board, cells columns, tile_source& source);

/// The next step's origins; none ends the move.
cells next_origins(const board& board, const step_fall& fall);

struct step {
    step_plan plan;
    step_fall fall;
};

/// Plays a whole move, drawing its new tiles.
std::vector<step> resolve(board& board, ny_Random& random, cells origins, move_state& move);

}  // namespace Game
