#pragma once

#include <memory>

#include "core/hub/frame_hub.h"
#include "engine/scene/node.h"
#include "protocol/economy/props.pb.h"

/// One place of a puzzle: the piece that lies in it, the same one on its way there, and the button that sends it.
class PuzzlePlace {
  public:
    /// Part of the player's map, which changes with it.
    using Piece = std::shared_ptr<Props::MapFragmentItem>;

    /// `view` holds all places of each kind together; `index` counts from 0.
    PuzzlePlace(engine::Node& view, std::size_t index);

    /// None for a map with fewer pieces. Nothing is on its way any more.
    void show(Piece piece);
    const Piece& piece() const { return piece_; }
    /// The button shows while the player has the piece in his backpack.
    void showButton();
    /// The piece, which is the map's now, moves into its place.
    void fall();

    engine::Node& button() const { return *button_; }

  private:
    void showPlaced(bool placed);

    engine::Ref<engine::Node> placed_, falling_, button_;
    Piece piece_;
    nyFramework::Timers timers_;
};
