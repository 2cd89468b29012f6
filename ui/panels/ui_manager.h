#pragma once

#include <functional>
#include <list>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/data.h"
#include "ui/panels/base_panel_ctrl.h"

namespace HotFixProject::Manager {

/// A message that waits for its panel.
struct MessageInfo {
    int msgId;
    engine::Data msg;
};

/// Makes, loads, opens, closes and informs the panels. There is one of each class; a lower module names one that it
/// does not know by its class's name.
class UIManager {
  public:
    using Ctrl = Controller::BasePanelCtrl;
    using CtrlPtr = std::shared_ptr<Ctrl>;
    using Callback = std::function<void(bool)>;

    static UIManager& Instance();
    /// Clear until the lobby is set up; messages are dropped meanwhile.
    static inline bool InitStatus = false;
    /// Runs when a scene's panels can be opened.
    std::function<void()> onInit = [] {};

    /// T has a `static constexpr const char* ClassName`. Modules call this once for each of their panels.
    template <class T>
    void Register(const UIRootManager::LayerObj& layer, const std::string& bundle, const std::string& asset) {
        classes_[T::ClassName] = {{T::ClassName, &layer, bundle, asset}, [] { return std::make_shared<T>(); }};
    }
    /// Of all registered panels.
    std::vector<std::string> classNames() const;
    bool isRegistered(const std::string& className) const { return classes_.contains(className); }

    template <class T>
    std::shared_ptr<T> GetCtrl(bool create) {
        return std::static_pointer_cast<T>(GetCtrl(T::ClassName, create));
    }
    template <class T>
    std::shared_ptr<T> Open(Callback func = {}) {
        return std::static_pointer_cast<T>(Open(T::ClassName, std::move(func)));
    }
    template <class T>
    std::shared_ptr<T> PreLoad(Callback fun = {}) {
        return std::static_pointer_cast<T>(PreLoad(T::ClassName, std::move(fun)));
    }
    template <class T>
    void Close() {
        Close(T::ClassName);
    }
    template <class T>
    bool CheckOpen() const {
        return CheckOpen(T::ClassName);
    }
    template <class T>
    void OnMessage(int msgId, const engine::Data& msg = {}) {
        OnMessage(T::ClassName, msgId, msg);
    }

    /// None when it does not exist and is not to be made, or when nobody registered it.
    CtrlPtr GetCtrl(const std::string& className, bool create);
    /// Shows the panel, loading it first when needed, and closes the others of its layer.
    CtrlPtr Open(const std::string& className, Callback func = {});
    /// Loads the panel without showing it; one load runs at a time.
    CtrlPtr PreLoad(const std::string& className, Callback fun = {});
    /// Reads the panel's bundles and pictures while another scene still stands, so that it will appear at once.
    void Fetch(const std::string& className) const;
    void Close(const std::string& className);
    void Close(const CtrlPtr& ctrl);
    bool CheckOpen(const std::string& className) const;
    /// Delivered at once to a loaded panel, open or not; else after its load.
    void OnMessage(const std::string& className, int msgId, const engine::Data& msg = {});
    void ClearMessage() { MessageList.clear(); }
    template <class T>
    void ClearMessage() {
        MessageList.erase(T::ClassName);
    }

    using Layers = std::vector<const UIRootManager::LayerObj*>;
    /// An open panel lies above this one's layer.
    bool CheckMaskCtrl(const Ctrl& ctrl, const Layers& ignore = {}) const;
    /// The same, but the lobby's frame does not count.
    bool CheckMaskCtrl1(const Ctrl& ctrl, const Layers& ignore = {}) const;
    bool CheckCtrl(const UIRootManager::LayerObj& layer) const;
    /// Whether a panel that is open above this order takes the keys from everything below it, even if it has no use for
    /// them. Toasts, the spinner and the tutorial's hand do not.
    bool keysEndAbove(int order) const;
    /// Every panel that is open has its view, and there is one.
    bool allShown() const;
    /// The layer's canvas; none when there is none.
    engine::Node* _GetPanelRoot(const UIRootManager::LayerObj& layer) const;

    /// Sets the lobby's layers up; the panels of the scene before are forgotten.
    void Init();
    void Clear();

  private:
    struct PanelClass {
        PanelInfo info;
        std::function<CtrlPtr()> make;
    };
    /// A pre-load that waits for its turn.
    struct UILoadInfo {
        CtrlPtr ctrl;
        Callback callback;
    };

    void LoadUI(const CtrlPtr& t, Callback func, bool preload);
    void arrive(const CtrlPtr& t, engine::Node& view, const Callback& func);
    void show(const CtrlPtr& t, engine::Node& view, const Callback& func);
    bool CanLoad(const CtrlPtr& ctrl, const Callback& callback);
    void LoadFinish();
    void SendMessage(const CtrlPtr& t);
    void CloseOtherPanel(const CtrlPtr& t);
    bool knows(const CtrlPtr& t) const;
    bool isBelow(const Ctrl& ctrl, const Layers& ignore, bool (*counts)(const Ctrl& above)) const;

    std::map<std::string, PanelClass> classes_;
    std::map<std::string, CtrlPtr> dict_ctrl;
    std::map<const UIRootManager::LayerObj*, std::vector<CtrlPtr>> dict_layer_ctrl;
    std::map<std::string, std::vector<MessageInfo>> MessageList;
    CtrlPtr ctrl_loading;
    std::list<UILoadInfo> ctrl_waiting;
};

}  // namespace HotFixProject::Manager
