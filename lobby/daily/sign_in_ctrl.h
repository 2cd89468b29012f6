#pragma once

#include <memory>

#include "lobby/daily/sign_in_item.h"
#include "ui/lists/scroll_view_multi.h"
#include "ui/panels/screen_ctrl.h"

namespace HotFixProject::Controller {

/// A gift for every day: what was taken, what can be taken, and what comes next.
class SignInCtrl final : public ScreenCtrl {
  public:
    static constexpr const char* ClassName = "SignInCtrl";

    void Init() override;

  private:
    void InitPanel();
    /// Brings the day that comes next into view.
    void SetRect();
    void refresh();
    void take(int day);

    std::unique_ptr<ScrollView_Multi<SignInItem>> signInlist;
};

}  // namespace HotFixProject::Controller
