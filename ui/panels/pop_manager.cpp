#include "ui/panels/pop_manager.h"

#include <utility>

#include "core/hub/frame_hub.h"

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

    const auto message = std::make_shared<pop_msg>(pop_msg{nullptr, msgid, data});
    std::erase(pop_queue, className);
    pop_queue.push_back(className);
    pop_data[className] = message;
    UIManager& panels = UIManager::Instance();
    message->pop = panels.GetCtrl(className, true);
    if (!message->pop) return;
    // A panel that is being loaded to be shown must not be turned into a hidden one.
    const bool onItsWay =
        message->pop == cur_pop->pop || (message->pop->State == UIState::Loading && message->pop->isOpen);
    if (!onItsWay) panels.PreLoad(className);
}

void PopManager::ShowPopNow(const std::string& className, int msgid, const engine::Data& data) {
    if (!isPop(className)) return;
    if (showing()) UIManager::Instance().Close(cur_pop->pop);
    open(className, msgid, data);
}

void PopManager::open(const std::string& className, int msgid, const engine::Data& data) {
    // The panel may close itself, and with it this entry, while it opens.
    UIManager& panels = UIManager::Instance();
    cur_pop = std::make_shared<pop_msg>(pop_msg{panels.GetCtrl(className, true), msgid, data});
    panels.Open(className);
    panels.OnMessage(className, msgid, data);
}

void PopManager::ClosePop() {
    if (const PopPtr closed = std::exchange(cur_pop, nullptr)) UIManager::Instance().Close(closed->pop);
    check_pop();
}

void PopManager::check_pop() {
    while (!cur_pop && !pop_queue.empty()) {
        const std::string next = pop_queue.front();
        pop_queue.erase(pop_queue.begin());
        const auto message = pop_data.find(next);
        if (message == pop_data.end() || !message->second->pop) continue;
        cur_pop = message->second;
        PopPtr(cur_pop)->Show();
    }
}

void PopManager::pop_msg::Show() {
    // Not by the manager, which would close the others of the layer. A view that is on its way opens when it comes, and
    // the message waits for it.
    if (pop->State == UIState::InitOver)
        pop->Open();
    else
        pop->isOpen = true;
    UIManager::Instance().OnMessage(pop->info().className, id, data);
}

void PopManager::Clear() {
    if (showing()) UIManager::Instance().Close(cur_pop->pop);
    pop_data.clear();
    pop_queue.clear();
    cur_pop = nullptr;
    nyFramework::ny_update::ClearLater(*this);
}
