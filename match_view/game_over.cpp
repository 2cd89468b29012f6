#include <memory>

#include "board/session/game_part.h"
#include "core/hub/frame_hub.h"
#include "match_view/banners.h"
#include "match_view/match_screen.h"
#include "match_view/pulse.h"

using nyFramework::ny_update;

// The end of a match: the winner's colour spreads over the board, from the lower left corner to the upper right.
namespace Game {
namespace {

constexpr float SpreadsAfter = 1, DiagonalSeconds = .1f, SwellSeconds = .2f, Swollen = 1.2f;
constexpr int Diagonals = 2 * board_size - 1;

}  // namespace

void match_screen::paintDiagonal(int diagonal, BlockKind colour) {
    for (int row = 0; row <= diagonal; ++row) {
        // The match is over, so the session names no tiles any more.
        const star_ref star = GamePart::board.GetStar(diagonal - row, row);
        if (!star) continue;
        star->kind = colour;
        star->tempFun = BfNormal;
        star->ChangeFun(BfNormal);
        CreateStar(*star);
        star->SetToPos();
        if (const auto picture = pictureOf(star)) pulse(*picture, Swollen, SwellSeconds);
    }
}

void match_screen::PlayGameOver(const player& winner) {
    effects_.ClearEffect<effect_round>();
    // It is nobody's turn any more, and nothing can be used.
    waiting_->setActive(false);
    bar_.Hide();
    for (const auto& seat : seats_) seat->rest();
    if (seat_panel* seat = seatOf(winner)) seat->showWin();
    const auto spread = [this, colour = GamePart::UserKind(winner.usr_basic_info().uid())] {
        ny_update::doInterval(
            *this, [this, colour](int diagonal) { paintDiagonal(diagonal, colour); }, DiagonalSeconds, Diagonals);
    };
    ny_update::RemoveInterval(*this);
    ny_update::ClearLater(*this);
    ny_update::doLater(*this, spread, SpreadsAfter);
}

}  // namespace Game
