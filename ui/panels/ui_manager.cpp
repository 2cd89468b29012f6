/*
 * Keeps one controller for each panel class and takes it from registration to a visible view.
 * Open() and PreLoad() get the controller from GetCtrl() and pass it to LoadUI(); the loaded view
 * comes back through arrive() to show(), which binds it, opens it if isOpen is set by then, and
 * delivers the messages that waited. State tells how far a panel has come, isOpen whether it is
 * wanted on the screen, and the two change independently. Init() has to run before messages are
 * accepted, and Clear() forgets the controllers but keeps the registered classes.
 */
#include "ui/panels/ui_manager.h"

#include <algorithm>
#include <utility>

#include "core/hub/destroy_listener.h"
#include "core/resources/resource_manager.h"
#include "core/tools/guard.h"
#include "core/tools/loger.h"
#include "engine/base/clock.h"
#include "engine/elements/prepared_pictures.h"
#include "engine/host/window.h"
#include "engine/scene/world.h"
#include "ui/look/picture_loader.h"
#include "ui/panels/pop_manager.h"

namespace HotFixProject::Manager {
namespace {

// Indexed by the number of the state, so the order must follow UIState; number 0 has a blank name.
std::string_view stateName(UIState state) {
    static constexpr std::string_view names[] = {"", "None", "Loading", "Loaded", "InitOver"};
    return names[static_cast<int>(state)];
}

/// A panel comes into sight as a whole: until it has its view, and for a moment until it has its pictures, what was
/// there before stays on the screen.
void comeWithPictures(const UIManager::CtrlPtr& panel) {
    // Parts that a new view loads for itself come within some frames.
    const double shortest = panel->State == UIState::InitOver ? 0 : .06;
    // Asked again and again until it returns true. It holds the panel weakly, so that waiting for
    // pictures does not keep alive a panel that Clear() has dropped.
    engine::keepPicture(
        [wanted = std::weak_ptr(panel), shortest, loaded = 0., pictures = std::function<bool()>()]() mutable {
            const UIManager::CtrlPtr opened = wanted.lock();
            // A panel that was closed or dropped meanwhile ends the wait at once.
            if (!opened || !opened->isOpen) return true;
            if (opened->State != UIState::InitOver) return false;
            // Happens once, at the first call that finds the view bound: from here on the pictures
            // and the shortest time count. A view first seen at 2.00 s is held back until 2.06 s
            // at least, and longer if its pictures take longer.
            if (!pictures) {
                pictures = PictureLoader::untilShown();
                loaded = engine::monotonicSeconds();
            }
            return engine::monotonicSeconds() - loaded >= shortest && pictures();
        });
}

}  // namespace

UIManager& UIManager::Instance() {
    static UIManager manager;
    return manager;
}

std::vector<std::string> UIManager::classNames() const {
    std::vector<std::string> names;
    for (const auto& [name, panel] : classes_) names.push_back(name);
    return names;
}

UIManager::CtrlPtr UIManager::GetCtrl(const std::string& className, bool create) {
    if (const auto known = dict_ctrl.find(className); known != dict_ctrl.end()) return known->second;
    if (!create) return nullptr;
    const auto panel = classes_.find(className);
    if (panel == classes_.end()) {
        Loger::Warning("no panel is called " + className);
        return nullptr;
    }
    Loger::Debug("创建======= " + className);
    CtrlPtr ctrl = panel->second.make();
    // Points into classes_, which is a map: its entries stay where they are when more classes are
    // registered.
    ctrl->info_ = &panel->second.info;
    dict_ctrl[className] = ctrl;
    // The layer's address is the key; CloseOtherPanel() and the checks for covered panels rely on
    // this list.
    dict_layer_ctrl[&ctrl->Layer()].push_back(ctrl);
    return ctrl;
}

UIManager::CtrlPtr UIManager::Open(const std::string& className, Callback func) {
    const CtrlPtr t = GetCtrl(className, true);
    if (!t) return nullptr;
    Loger::Debug("Open:" + className + " " + std::string(stateName(t->State)));
    // Decided before the state changes below. A panel that is open with its view bound is already
    // in sight and has nothing to wait for.
    if (!t->isOpen || t->State != UIState::InitOver) comeWithPictures(t);
    // The view is on its way, so setting isOpen is enough: show() reads it on arrival and opens
    // the panel.
    if (t->State == UIState::Loading) {
        t->isOpen = true;
        return t;
    }
    if (t->State == UIState::None) {
        Loger::Debug("===============加载UI");
        t->isOpen = true;
        LoadUI(t, std::move(func), false);
    } else if (!t->isOpen) {
        // The view was kept from an earlier opening or a pre-load, so nothing is loaded again and
        // the waiting messages can go out now.
        t->Open();
        if (func) func(true);
        SendMessage(t);
    }
    CloseOtherPanel(t);
    return t;
}

UIManager::CtrlPtr UIManager::PreLoad(const std::string& className, Callback fun) {
    const CtrlPtr t = GetCtrl(className, true);
    if (t && (t->State == UIState::None || t->State == UIState::Loading)) {
        // show() reads this on arrival: the view is bound but stays hidden, until an Open() sets
        // it to true.
        t->isOpen = false;
        LoadUI(t, std::move(fun), true);
    }
    return t;
}

void UIManager::Fetch(const std::string& className) const {
    const auto panel = classes_.find(className);
    if (panel == classes_.end()) return;
    ::Manager::ResourceManager::LoadUI(panel->second.info.bundle, panel->second.info.asset,
                                       [](const engine::Ref<engine::Node>& view) {
                                           // Needs the nodes of the view, so it comes before the
                                           // view is thrown away. No controller is made, and the
                                           // states stay as they are.
                                           engine::preparePictures(*view);
                                           view->destroy();
                                       });
}

void UIManager::Close(const std::string& className) {
    // Asks without creating: closing a panel that was never made must not make it.
    Close(GetCtrl(className, false));
}

void UIManager::Close(const CtrlPtr& ctrl) {
    if (ctrl && ctrl->isOpen) ctrl->Close();
}

bool UIManager::CheckOpen(const std::string& className) const {
    const auto known = dict_ctrl.find(className);
    return known != dict_ctrl.end() && known->second->isOpen;
}

void UIManager::CloseOtherPanel(const CtrlPtr& t) {
    // A copy, because Close() runs the panel's own code, which may create another panel on this
    // layer and so change the list.
    const std::vector<CtrlPtr> neighbours = dict_layer_ctrl[&t->Layer()];
    for (const CtrlPtr& other : neighbours)
        if (other != t && other->isOpen) other->Close();
}

// --- loading ---------------------------------------------------------------------------------------------------------

void UIManager::LoadUI(const CtrlPtr& t, Callback func, bool preload) {
    // A pre-load that has to wait ends here, and LoadFinish() takes it up later. Its State stays
    // None until then, so an Open() in between loads the panel without queueing.
    if (preload && !CanLoad(t, func)) return;
    if (t->State == UIState::None) t->State = UIState::Loading;
    ::Manager::ResourceManager::LoadUI(t->ABName(), t->AssetName(),
                                       [this, t, func](engine::Ref<engine::Node> view) { arrive(t, *view, func); });
}

// Compares the controller and not just the name: after Clear() a new one of the same class may
// have taken its place.
bool UIManager::knows(const CtrlPtr& t) const {
    const auto known = dict_ctrl.find(t->info().className);
    return known != dict_ctrl.end() && known->second == t;
}

void UIManager::arrive(const CtrlPtr& t, engine::Node& view, const Callback& func) {
    // The lobby was left meanwhile: nobody could ever close this panel.
    if (!knows(t)) return view.destroy();

    // A panel that fails to find what it binds must not keep the others waiting.
    guarded("panel", t->info().className, [&] { show(t, view, func); });
    // Skipped by the return above: Clear() has emptied the old queue, and what is loading now may
    // belong to the next lobby.
    LoadFinish();
}

void UIManager::show(const CtrlPtr& t, engine::Node& view, const Callback& func) {
    Loger::Debug("===============================");
    Loger::Debug("加载完成: " + t->info().className + std::string(stateName(t->State)));
    if (t->State == UIState::Loading) {
        // While the view is being bound the state is not yet InitOver, so messages that arrive
        // meanwhile are queued and go out at the end of this method.
        t->State = UIState::Loaded;
        engine::Node* layer = _GetPanelRoot(t->Layer());
        // Without a canvas for its layer the view lands directly under the scene's root.
        view.setParent(layer ? layer : &engine::World::instance().sceneRoot());
        const engine::Node::Frame own = view.frame();
        // Keeps the view's own anchors and pivot and puts the rest of the frame back to its
        // defaults.
        view.setFrame({.anchorMin = own.anchorMin, .anchorMax = own.anchorMax, .pivot = own.pivot});
        view.setScale(1);
        view.setTurn(0);
        t->OnLoadDown(view);
        t->State = UIState::InitOver;
        // What counts is isOpen now, not when the load began: a pre-load that was opened meanwhile
        // appears here.
        view.setActive(t->isOpen);
        if (t->isOpen) t->Open();
    } else {
        // It was loaded twice. The panel may be in the middle of something, which a second opening would undo.
        view.destroy();
    }
    if (func) func(true);
    SendMessage(t);
}

// Grants the turn if no pre-load holds it or if the same panel asks again; the second view is then
// destroyed in show(). For another panel the request goes to the end of the queue, together with
// its callback.
bool UIManager::CanLoad(const CtrlPtr& ctrl, const Callback& callback) {
    if (!ctrl_loading || ctrl_loading == ctrl) {
        if (ctrl_loading) Loger::Debug(ctrl->info().className + " == " + ctrl->info().className);
        ctrl_loading = ctrl;
        return true;
    }
    ctrl_waiting.push_back({ctrl, callback});
    return false;
}

void UIManager::LoadFinish() {
    ctrl_loading = nullptr;
    if (ctrl_waiting.empty()) return;
    // Copied, since pop_front() destroys the entry.
    const UILoadInfo next = ctrl_waiting.front();
    ctrl_waiting.pop_front();
    LoadUI(next.ctrl, next.callback, false);
}

// --- messages --------------------------------------------------------------------------------------------------------

void UIManager::OnMessage(const std::string& className, int msgId, const engine::Data& msg) {
    if (!InitStatus) return;
    const CtrlPtr t = GetCtrl(className, false);
    if (t && t->State == UIState::InitOver)
        t->OnMessage(msgId, msg);
    else
        MessageList[className].push_back({msgId, msg});
}

void UIManager::SendMessage(const CtrlPtr& t) {
    // Takes the messages out of the map first: a handler may send new ones without disturbing this
    // loop, and none is delivered twice.
    const auto waiting = MessageList.extract(t->info().className);
    if (waiting.empty()) return;
    for (const MessageInfo& message : waiting.mapped()) {
        Loger::Debug("UIMessage:" + t->info().className + ":" + std::to_string(message.msgId));
        // Looked up afresh for each message, because a handler may cause a Clear(); the rest then
        // finds no panel and is dropped.
        if (const CtrlPtr now = GetCtrl(t->info().className, false)) now->OnMessage(message.msgId, message.msg);
    }
}

// --- what lies above -------------------------------------------------------------------------------------------------

bool UIManager::CheckMaskCtrl(const Ctrl& ctrl, const Layers& ignore) const {
    return isBelow(ctrl, ignore, [](const Ctrl&) { return true; });
}

bool UIManager::CheckMaskCtrl1(const Ctrl& ctrl, const Layers& ignore) const {
    return isBelow(ctrl, ignore, [](const Ctrl& above) { return above.info().className != "MainCtrl"; });
}

// Looks at layers with a strictly higher number: seen from a panel on Layer2 (30), an open one on
// Layer3 (40) counts, another on Layer2 does not. Layers in `ignore` are recognised by address.
bool UIManager::isBelow(const Ctrl& ctrl, const Layers& ignore, bool (*counts)(const Ctrl&)) const {
    return std::any_of(dict_layer_ctrl.begin(), dict_layer_ctrl.end(), [&](const auto& entry) {
        const auto& [layer, panels] = entry;
        if (layer->lLayer <= ctrl.Layer().lLayer || std::find(ignore.begin(), ignore.end(), layer) != ignore.end())
            return false;
        return std::any_of(panels.begin(), panels.end(),
                           [&](const CtrlPtr& panel) { return panel->isOpen && counts(*panel); });
    });
}

bool UIManager::CheckCtrl(const UIRootManager::LayerObj& layer) const {
    const auto panels = dict_layer_ctrl.find(&layer);
    return panels != dict_layer_ctrl.end() && std::any_of(panels->second.begin(), panels->second.end(),
                                                          [](const CtrlPtr& panel) { return panel->isOpen; });
}

bool UIManager::keysEndAbove(int order) const {
    return std::ranges::any_of(dict_ctrl, [order](const auto& entry) {
        const Ctrl& panel = *entry.second;
        const int layer = panel.Layer().lLayer;
        // For order 30 an open dialog at 40 ends the keys, a screen at 30 does not. The guide at
        // 200 and the layers above it fall outside the upper bound. A panel without a view does
        // not count yet.
        return panel.isOpen && panel.gameObject && layer > order && layer < UILayers::LayerGuide.lLayer;
    });
}

bool UIManager::allShown() const {
    bool any = false;
    for (const auto& [name, panel] : dict_ctrl) {
        if (!panel->isOpen) continue;
        if (panel->State != UIState::InitOver) return false;
        any = true;
    }
    // With nothing open the answer is false, although no panel is waiting for its view.
    return any;
}

engine::Node* UIManager::_GetPanelRoot(const UIRootManager::LayerObj& layer) const {
    return UIRootManager::Instance().GetLayer(layer);
}

// --- the lobby comes and goes ----------------------------------------------------------------------------------------

void UIManager::Init() {
    Clear();
    // When the canvas goes with its scene, the controllers are dropped too and do not outlive
    // their views.
    if (engine::Node* canvas = engine::World::instance().findByName("UIRootCanvas"))
        nyFramework::destroyListener::AddListener(*canvas, [this] { Clear(); });
    UIRootManager::Instance().CreateLayers(UILayers::allLayer());
    PopManager::ins().Init();
    // Set before onInit() runs, so that messages sent from there are kept.
    InitStatus = true;
    onInit();
}

void UIManager::Clear() {
    // Comes first, so that messages sent while the panels are taken down are dropped.
    InitStatus = false;
    // Walks a copy, which keeps each panel alive and the loop valid whatever Destroy() does to the
    // map. Panels whose views are not bound yet are passed over; arrive() destroys those views
    // when they come.
    const std::map<std::string, CtrlPtr> panels = dict_ctrl;
    for (const auto& [name, panel] : panels)
        if (panel->State == UIState::InitOver) guarded("panel", name, [&panel = panel] { panel->Destroy(); });
    // Rewards that a popup still holds count now, and no panel hears of it any more.
    PopManager::ins().Clear();
    dict_ctrl.clear();
    dict_layer_ctrl.clear();
    ClearMessage();
    ctrl_loading = nullptr;
    ctrl_waiting.clear();
}

}  // namespace HotFixProject::Manager
