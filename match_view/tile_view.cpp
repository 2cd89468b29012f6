/*
 * Draws one tile and moves its picture. Two groups of tweens keep apart: those under way_ move the
 * whole node across the board, and those under the view itself squash or lift the inner "star"
 * through hold, so a tile can do both at once. go clears way_ before it starts, so the latest move
 * wins. MoveToY and MoveToPos take the star's own position as the goal, so the star is moved first
 * and the view catches up.
 */
#include "match_view/tile_view.h"

#include <algorithm>
#include <string>
#include <utility>

#include "board/session/game_part.h"
#include "core/hub/frame_hub.h"
#include "engine/elements/text.h"
#include "match_view/pulse.h"

using nyFramework::ny_update;

namespace Game {
namespace {

constexpr float HolderRest = -36;
constexpr float FallDelay = .1f, SlideSeconds = .3f, TouchSeconds = .4f, LandingSeconds = .22f;

/// The pictures of a tile's kinds, by the number of the child that shows them.
constexpr BlockFunct func_list[] = {BfNormal, BfHorizontal, BkVertical, BkLightning, BkSuperBomb};

/// Slow at first: a stretch from the beginning of a sine.
float speedUp(float v) {
    // The stretch from .1 to .5 is scaled back to 0..1, so a fall begins with some speed; at v =
    // .5 it has covered about a third.
    constexpr float from = .1f, to = .5f;
    return (hastening(from + (to - from) * v) - hastening(from)) / (hastening(to) - hastening(from));
}

/// Up, a little below rest, up once more, and still.
float touchCurve(float v) {
    if (v < .35f) return slowing(v / .35f);
    // The factor 1.1 and the -.1 let this stretch begin at 1, where the first ended, and sink to
    // -.1.
    if (v < .6f) return (1 - slowing((v - .35f) / .25f)) * 1.1f - .1f;
    if (v < .8f) return slowing((v - .6f) / .2f) * .4f;
    return (1 - slowing((v - .8f) / .2f)) * .4f;
}

}  // namespace

int slotOf(BlockKind kind) {
    const auto found = std::ranges::find(GamePart::kindList, kind);
    return found == GamePart::kindList.end() ? -1 : static_cast<int>(found - GamePart::kindList.begin());
}

engine::Ref<engine::Node> pictureOf(const game_star& star) {
    const auto view = viewOf(star);
    return view ? view->node : nullptr;
}

tile_view::~tile_view() {
    if (node) node->destroy();
}

void tile_view::OnCreate() {
    if (!node) return;
    // A temporary kind counts only above BfNormal; else the star's own is shown.
    const BlockFunct shown = star_->tempFun > BfNormal ? star_->tempFun : star_->fun;
    for (std::size_t i = 0; i < std::size(func_list); ++i)
        node->at("star/" + std::to_string(i)).setActive(func_list[i] == shown);
    engine::Node& label = node->at("tx_kind");
    label.need<engine::Text>().setText(std::to_string(star_->fun) + std::to_string(star_->kind));
    label.setActive(false);
    node->setScale(1);
}

void tile_view::go(engine::Vec2 to, float seconds, nyFramework::ny_delegate_ff curve, float delay,
                   std::function<void()> arrived) {
    way_.clear();
    if (!node) return;
    const auto tween = ny_update::Tweener(
        way_,
        [this, from = node->localPosition(), to](float v) {
            if (node) node->setLocalPosition(from + (to - from) * v);
        },
        seconds, delay, std::move(arrived));
    if (tween) tween->SetCuve(std::move(curve));
}

void tile_view::lift() const {
    if (node) node->setSiblingIndex(node->parent()->children().size());
}

void tile_view::SetToPos() {
    way_.clear();
    if (node) node->setLocalPosition(pointOf(star_->pos()));
}

void tile_view::MoveToY(int from_row, float seconds) {
    const engine::Vec2 from = pointOf({star_->posX, from_row}), to = pointOf(star_->pos());
    // go waits FallDelay and takes its start from the node, so the tile is put at the old row
    // first.
    if (node) node->setLocalPosition(from);
    // A fall of 100 gives a jump of 100 * .02 + 5 = 7.
    go(to, seconds, speedUp, FallDelay, [=, this] { play_jump((from.y - to.y) * .02f + 5); });
}

void tile_view::MoveToPos(float delay) {
    lift();
    // Until then it may still fall.
    ny_update::ClearLater(way_);
    // go has a delay too, but it would clear way_ and read its start at once, cutting a fall
    // short; here both wait until the slide begins.
    ny_update::doLater(
        way_, [this, to = pointOf(star_->pos())] { go(to, SlideSeconds); }, delay);
}

void tile_view::hold(float up, engine::Vec2 scale) {
    engine::Node* holder = node ? node->find("star") : nullptr;
    if (!holder) return;
    holder->setScale(scale);
    holder->setLocalPosition({holder->localPosition().x, HolderRest + up});
}

void tile_view::play_touch(float delay) {
    const auto tween = ny_update::Tweener(
        *this,
        [this](float v) {
            // At the peak the tile is 1.3 wide, half as high and 5 lower; the curve's -.1 makes it
            // .97 wide and 1.05 high.
            hold(-5 * v, {1 + .3f * v, 1 - .5f * v});
        },
        TouchSeconds, delay);
    if (tween) tween->SetCuve(touchCurve);
}

void tile_view::play_jump(float height) {
    const auto tween = ny_update::Tweener(
        *this,
        [this, height](float v) {
            hold(height * v, {1, 1});
        },
        LandingSeconds);
    if (tween) tween->SetCuve(thereAndBack);
}

}  // namespace Game
