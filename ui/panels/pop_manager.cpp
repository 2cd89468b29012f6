#include "ui/panels/pop_manager.h"

#include <algorithm>
#include <utility>

using HotFixProject::Manager::UIManager;
using HotFixProject::Manager::UIState;

PopManager& PopManager::ins() {
    static PopManager manager;
    return manager;
}

void PopManager::Init() {
    pops = {"EvaluateCtrl", "FirstPayCtrl", "GoodsCtrl", "SegmentUpCtrl", "SettleSeasonCtrl"};
}

void PopManager::ShowPop(const std::string& className, int msgid, const engine::Data& data) {
    if (!isPop(className)) return;
    if (!showing()) return open(className, msgid, data);

    UIManager& panels = UIManager::Instance();
    const auto pop = panels.GetCtrl(className, true);
    if (!pop) return;
    // Rewards in an older message count when it dies, and may ask for more popups: that comes last.
    Waiting replaced;
    if (const auto older = std::ranges::find(queue_, pop, &Waiting::pop); older != queue_.end()) {
        replaced = std::move(*older);
        queue_.erase(older);
    }
    queue_.push_back({pop, msgid, data});
    // A panel that is being loaded to be shown must not be turned into a hidden one.
    if (pop != cur_pop && (pop->State != UIState::Loading || !pop->isOpen)) panels.PreLoad(className);
}

void PopManager::ShowPopNow(const std::string& className, int msgid, const engine::Data& data) {
    if (!isPop(className)) return;
    if (showing()) UIManager::Instance().Close(cur_pop);
    open(className, msgid, data);
}

void PopManager::open(const std::string& className, int msgid, const engine::Data& data) {
    // The panel may close itself while it opens.
    UIManager& panels = UIManager::Instance();
    cur_pop = panels.GetCtrl(className, true);
    panels.Open(className);
    panels.OnMessage(className, msgid, data);
}

void PopManager::ClosePop() {
    UIManager::Instance().Close(std::exchange(cur_pop, nullptr));
    if (cur_pop || queue_.empty()) return;
    const Waiting next = std::move(queue_.front());
    queue_.erase(queue_.begin());
    cur_pop = next.pop;
    // Not by the manager, which would close the others of the layer. A view that is on its way opens when it comes, and
    // the message waits for it.
    if (next.pop->State == UIState::InitOver)
        next.pop->Open();
    else
        next.pop->isOpen = true;
    UIManager::Instance().OnMessage(next.pop->info().className, next.message, next.data);
}

void PopManager::Clear() {
    if (showing()) UIManager::Instance().Close(cur_pop);
    cur_pop = nullptr;
    const auto dropped = std::exchange(queue_, {});
}
