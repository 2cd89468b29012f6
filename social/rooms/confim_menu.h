#pragma once

#include <cstdint>

#include "engine/elements/controls.h"

/// Asks before the player leaves the voice room, or sends somebody out of it.
class ConfimMenu {
  public:
    explicit ConfimMenu(engine::Node& menu);

    /// To leave.
    void Open();
    /// To send this player out.
    void Open(std::int64_t player);
    void Close() { root_->setActive(false); }

  private:
    void ask(int question);
    /// Without it the question has the room for itself.
    void showCost(bool shown);
    /// Only the owner sends people out for nothing.
    void CostManage();
    void QuitEvet();

    engine::Ref<engine::Node> root_;
    engine::Ref<engine::Button> btn_yes;
    std::int64_t uid = 0;
    bool leave = true;
};
