#pragma once

#include <string>

#include "core/hub/frame_hub.h"
#include "core/hub/part_mgr.h"
#include "engine/scene/node.h"
#include "ui/panels/ui_root_manager.h"

namespace HotFixProject::Manager {

class UIManager;

enum class UIState { None = 1, Loading = 2, Loaded = 3, InitOver = 4 };

/// Where a panel lies and what it looks like.
struct PanelInfo {
    std::string className;
    const UIRootManager::LayerObj* layer;
    std::string bundle, asset;
};

}  // namespace HotFixProject::Manager

namespace HotFixProject::Controller {

/// Base of every panel: it brings the panel's view to life and hears its messages and part events. The panel manager
/// makes one of each class and gives it its view when that has loaded.
class BasePanelCtrl : public IPartListener {
  public:
    engine::Ref<engine::Node> gameObject;
    Manager::UIState State = Manager::UIState::None;
    /// Shown, or to be shown as soon as the view is there.
    bool isOpen = true;

    /// Its timers and tweens end with it.
    ~BasePanelCtrl() override { nyFramework::ny_update::Clear(*this); }

    const Manager::PanelInfo& info() const { return *info_; }
    const UIRootManager::LayerObj& Layer() const { return *info_->layer; }
    const std::string& ABName() const { return info_->bundle; }
    const std::string& AssetName() const { return info_->asset; }

    virtual void OnLoadDown(engine::Node& view);
    /// Finds the view's controls and binds them; once for each view.
    virtual void Init() = 0;
    /// Ties the labels called "Text_<number>" to the player's language.
    virtual void SetText();
    virtual void OnMessage(int /*msgId*/, const engine::Data& /*msg*/) {}
    virtual void Close();
    virtual void Open();
    virtual void Destroy();
    void OnPartEvent(PartEvent /*e*/, const engine::Data& /*data*/) override {}

    void AddPartListner(PartEvent e, PartMgr::Action a) { PartMgr::AddListener(*this, e, std::move(a)); }
    void RemovePartListener(PartEvent e) { PartMgr::RemoveListener(*this, e); }
    void ClearPartListener() { PartMgr::ClearListener(*this); }

  protected:
    /// A child of the view; throws with the panel's and the child's name when the template lacks it.
    engine::Node& child(const std::string& path) const { return gameObject->at(path); }
    template <class T>
    T& control(const std::string& path) const {
        return child(path).template need<T>();
    }

  private:
    friend class Manager::UIManager;

    const Manager::PanelInfo* info_ = nullptr;
};

}  // namespace HotFixProject::Controller
