/*
 * Asks the test server to change a single tile and applies its answer. The two setters send the
 * tile's block with the new values and leave the tile itself as it is. The change comes with
 * set_specila_rsp, which writes the reply's values into the tile at that cell and has its picture
 * made again.
 */
#include "board/session/game_test.h"

#include "board/records/block_info.h"
#include "board/session/game_part.h"

namespace Game {
namespace {

void send(const game_star& star, int kind, int fun) {
    VexMatch3::TestSoecialReq request;
    *request.mutable_block() = block_at(star.pos());
    request.mutable_block()->set_block_kind(static_cast<GameCommon::BlockKind>(kind));
    request.set_funct(static_cast<GameCommon::BlockFunct>(fun));
    GamePart::link().SendGameMsg(GameCommon::MsTestSpecialReq, request);
}

/// The value after this one, the first after the last; nothing after an unknown one.
int next(int value, int last) {
    if (value > last) return 0;
    // With a last value of 5, 2 gives 3 and 5 gives 1. A value of 0 is lifted to 1 first and so
    // gives 2.
    return value == last ? 1 : std::max(value, 1) + 1;
}

}  // namespace

void game_test::set_kind(const game_star& star, BlockKind kind) {
    send(star, kind == BkUnknown ? next(star.kind, BkPurple) : kind, star.fun);
}

void game_test::set_special(const game_star& star, BlockFunct fun) {
    send(star, star.kind, fun == BfUnknown ? next(star.fun, BkLightning) : fun);
}

void game_test::set_specila_rsp(const VexMatch3::TestSoecialRsp& reply) {
    const cell c = cell_of(reply.block());
    const star_ref star = GamePart::GetStar(c.x, c.y);
    if (!star) return;
    star->kind = static_cast<BlockKind>(reply.block().block_kind());
    star->fun = static_cast<BlockFunct>(reply.block().block_finct());
    GamePart::view()->CreateStar(*star);
    star->SetToPos();
}

}  // namespace Game
