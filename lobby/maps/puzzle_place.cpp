/*
 * Switches one place between three nodes at the same index: the placed piece, the falling one and
 * the button. show sets the state at once from the piece's status, while fall gets there through
 * timers. fall needs a piece from an earlier show.
 */
#include "lobby/maps/puzzle_place.h"

#include <utility>

#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "engine/elements/image.h"
#include "progress/map_part.h"
#include "ui/look/sprite_manager.h"

using nyFramework::ny_update;

namespace {

constexpr int ClickIntoPlace = 29_sound;
constexpr float SoundAfter = .8f, FallSeconds = 1;

engine::Node* placeOf(engine::Node& view, const char* kind, std::size_t index) {
    return view.at(kind).children().at(index).get();
}

}  // namespace

PuzzlePlace::PuzzlePlace(engine::Node& view, std::size_t index)
    : placed_(placeOf(view, "puzzles", index)),
      falling_(placeOf(view, "animation", index)),
      button_(placeOf(view, "buttonlist", index)) {}

void PuzzlePlace::show(Piece piece) {
    piece_ = std::move(piece);
    // Dropped first, or a fall begun for the last piece would end by showing this one as placed.
    timers_.clear();
    falling_->setActive(false);
    showPlaced(piece_ && piece_->status() == Props::Bind);
    showButton();
}

void PuzzlePlace::showPlaced(bool placed) {
    placed_->setActive(placed);
    if (placed) SpriteManager::GetMapfragment(piece_->id(), placed_->need<engine::Image>());
}

void PuzzlePlace::showButton() {
    button_->setActive(piece_ && MapPart::canBind(*piece_));
}

void PuzzlePlace::fall() {
    // Hidden directly, without asking canBind, as the piece has just been used.
    button_->setActive(false);
    placed_->setActive(false);
    SpriteManager::GetMapfragment(piece_->id(), falling_->need<engine::Image>());
    falling_->setActive(true);
    // The sound comes at 0.8 seconds, shortly before the falling piece gives way to the placed one
    // at 1.
    ny_update::doLater(
        timers_, [] { DataManager::PlaySound(ClickIntoPlace); }, SoundAfter);
    ny_update::doLater(
        timers_,
        [this] {
            falling_->setActive(false);
            showPlaced(true);
        },
        FallSeconds);
}
