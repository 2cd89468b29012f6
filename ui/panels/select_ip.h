#pragma once

#include <functional>
#include <string>

#include "engine/elements/controls.h"
#include "ui/panels/closable_ctrl.h"

namespace SceneLogin {

/// Lets a tester choose the server, or type the address of another one.
class SelectIP {
  public:
    /// `close` takes the panel away; without one it hides itself.
    explicit SelectIP(engine::Node& root, std::function<void()> close = {});

    /// Shows it, but only to testers.
    void Open();
    void Close();

  private:
    void addServers();
    /// Marks what is chosen now.
    void load();
    void mark(const std::string& name);
    void confirm();

    engine::Ref<engine::Node> gameObject;
    std::function<void()> close_;
    /// The choice that has the mark, by its name.
    std::string chosen_;
};

/// Opens something when its buttons are pressed in the order of a secret number. Each is called after its digit.
class SelectIPBtn {
  public:
    SelectIPBtn(engine::Node& buttons, std::function<void()> open);

  private:
    void tap(const std::string& digit);

    std::function<void()> open_;
    std::string check;
};

}  // namespace SceneLogin

namespace HotFixProject::Controller {

/// The same choice as a panel of its own.
class selectIPCtrl final : public ClosableCtrl {
  public:
    static constexpr const char* ClassName = "selectIPCtrl";

    void Init() override;

  private:
    std::unique_ptr<SceneLogin::SelectIP> view;
};

}  // namespace HotFixProject::Controller
