#pragma once

#include <memory>
#include <vector>

#include "lobby/maps/puzzle_place.h"
#include "progress/map_part.h"
#include "ui/panels/closable_ctrl.h"

namespace HotFixProject::Controller {

/// A map as a puzzle, into which the player puts the pieces that he has won.
class PuzzleCtrl final : public ClosableCtrl {
  public:
    static constexpr const char* ClassName = "PuzzleCtrl";
    /// Carries the map's id.
    enum Message { Map = 0 };
    static void open(int map);

    void Init() override;
    void Open() override;
    void OnMessage(int msgId, const engine::Data& msg) override;

  private:
    void LoadPuzzle(const MapPart::Map& map);
    void Unlock(std::size_t place);
    /// Celebrates a map whose last piece has come.
    void SetMapFull();

    MapPart::Map item;
    std::vector<std::unique_ptr<PuzzlePlace>> places_;
};

}  // namespace HotFixProject::Controller
