#pragma once

#include "economy/invite/cash_out_menu.h"
#include "engine/elements/controls.h"
#include "engine/elements/input_field.h"

/// The form that asks where the money is to go. The address is typed twice, since money sent to a wrong one is lost.
class ConversionMenu {
  public:
    /// `applied` hears of each request that the server has taken, or may have.
    ConversionMenu(engine::Node& root, std::function<void()> applied);

    void Open(const CashOutTier& tier);
    void Close() { root_->setActive(false); }

  private:
    /// The button works only for two equal addresses, and not while an answer is on its way.
    void refresh();
    void submit();

    engine::Ref<engine::Node> root_;
    engine::Ref<engine::InputField> input1, input2;
    std::function<void()> applied_;
    CashOutTier data_;
    bool asking_ = false;
};
