#pragma once

#include "economy/owned/package_part.h"
#include "net/rpc/one_call.h"
#include "ui/panels/closable_ctrl.h"

namespace HotFixProject::Controller {

/// Pieces of a prop, and what can be made of them.
class GoodsDescribeCtrl final : public ClosableCtrl {
  public:
    static constexpr const char* ClassName = "GoodsDescribeCtrl";
    /// Carries a PackagePart::Entry of a prop's piece.
    enum Message { PropFragment = 1 };

    void Init() override;
    void OnMessage(int msgId, const engine::Data& msg) override;

  protected:
    void Escape() override;

  private:
    void LoadPropFragment(const PackagePart::Entry& entry);
    /// How many props the pieces make that the player has now.
    int most() const;
    void Compound(int count);

    PackagePart::Entry data_;
    OneCall making_;
};

}  // namespace HotFixProject::Controller
