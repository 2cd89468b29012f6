#pragma once

#include <functional>
#include <memory>

#include "board/rules/game_star.h"
#include "board/session/board_points.h"
#include "core/hub/frame_hub.h"
#include "engine/scene/node.h"

namespace Game {

/// The middle of a cell, measured from the middle of the board.
inline engine::Vec2 pointOf(cell at) {
    const board_point point = posToPoint(at);
    return {point.x, point.y};
}

/// Where a picture waits until it has its place.
inline constexpr engine::Vec2 OutOfSight{10000, 0};

/// The seat whose colour this is, counted from 0; -1 for none. Tiles are drawn by seats: everybody's own are red.
int slotOf(BlockKind kind);
/// None when the tile has no picture.
engine::Ref<engine::Node> pictureOf(const game_star& star);
inline engine::Ref<engine::Node> pictureOf(const star_ref& star) {
    return star ? pictureOf(*star) : nullptr;
}

/// A tile's picture: it falls, slides, and gives when it is touched.
class tile_view final : public star_view {
  public:
    /// `view` is a copy of a tile template, out of sight until it is moved.
    tile_view(game_star& star, engine::Node& view) : node(view), star_(&star) {}
    ~tile_view() override;

    void OnCreate() override;
    void SetToPos() override;
    void MoveToY(int from_row, float time) override;
    void MoveToPos(float delay) override;
    void play_touch(float delay) override;

    /// Whatever moves the picture moves it by this. A new way ends the one before: the last word on its place counts.
    void go(engine::Vec2 to, float seconds, nyFramework::ny_delegate_ff curve = {}, float delay = 0,
            std::function<void()> arrived = {});
    /// Over all other tiles.
    void lift() const;

    const engine::Identity& identity() const { return timers_.identity(); }

    const engine::Ref<engine::Node> node;

  private:
    /// A tile that lands hops so high.
    void play_jump(float height);
    /// Moves the picture within its cell, measured from where it rests, and stretches it.
    void hold(float up, engine::Vec2 scale);

    nyFramework::Timers timers_, way_;
    game_star* star_;
};

/// None when the tile has no picture.
inline std::shared_ptr<tile_view> viewOf(const game_star& star) {
    return std::dynamic_pointer_cast<tile_view>(star.go);
}

}  // namespace Game
