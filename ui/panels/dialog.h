#pragma once

#include <functional>
#include <memory>

#include "engine/base/signal.h"
#include "engine/scene/component.h"

/// On the node of a small dialog inside a panel, which whoever opens and closes the dialog switches on and off. The
/// Escape key closes it alone, and it is closed with its panel.
class Dialog final : public engine::Component {
  public:
    /// A lifted one lies above the lobby's frame too. What a sheet leaves free stays in reach when it is not.
    explicit Dialog(bool lifted = true);
    std::unique_ptr<engine::Component> copy() const override { return std::make_unique<Dialog>(lifted_); }

    /// Whether a dialog is open above the node, so that nothing may point at it.
    static bool covers(const engine::Node& node);

    /// What the key does. At first it hides the dialog.
    std::function<void()> escape;
    /// The Return key does the same.
    bool returnToo = false;

  protected:
    void created() override;
    void enabled() override;
    void disabled() override;

  private:
    const bool lifted_;
    engine::Hearing keys_;
};
