#pragma once

#include "board/rules/step.h"
#include "protocol/match/vex_match3.pb.h"

namespace Game {

using block_list = google::protobuf::RepeatedPtrField<VexMatch3::BlockInfo>;
using result_list = google::protobuf::RepeatedPtrField<VexMatch3::BlockMatchResult>;

/// May lie anywhere: a server says so.
cell cell_of(const VexMatch3::BlockInfo& block);
VexMatch3::BlockInfo block_at(cell c);
VexMatch3::BlockInfo block_of(cell c, const star_face& face);
/// Those that lie on the board.
cells cells_of(const block_list& blocks);

star_ref star_of(const VexMatch3::BlockInfo& block);

VexMatch3::BlockTable table_of(const board& board);
/// A table's entry for a cell; none when the table is smaller.
const VexMatch3::BlockInfo* block_in(const VexMatch3::BlockTable& table, cell c);

VexMatch3::BlockMatchResult result_of(const step& step);

}  // namespace Game
