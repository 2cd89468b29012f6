#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/base/data.h"
#include "engine/base/identity.h"
#include "ui/panels/ui_manager.h"

/// Shows popups one at a time. One that is asked for while another is up waits, once per class with its latest message,
/// and loads meanwhile.
class PopManager {
  public:
    static PopManager& ins();

    /// Registers the popups that the lobby knows.
    void Init();
    void Register(const std::string& className) { pops.insert(className); }
    bool isPop(const std::string& className) const { return pops.contains(className); }

    template <class T>
    void ShowPop(int msgid, const engine::Data& data = {}) {
        ShowPop(T::ClassName, msgid, data);
    }
    template <class T>
    void ShowPopNow(int msgid, const engine::Data& data = {}) {
        ShowPopNow(T::ClassName, msgid, data);
    }
    void ShowPop(const std::string& className, int msgid, const engine::Data& data = {});
    /// Closes the popup that is up, and leaves the queue alone.
    void ShowPopNow(const std::string& className, int msgid, const engine::Data& data = {});
    /// The player is done with the popup: the next one's turn.
    void ClosePop();
    void Clear();

    const engine::Identity& identity() const { return identity_; }

  private:
    struct pop_msg {
        HotFixProject::Manager::UIManager::CtrlPtr pop;
        int id = 0;
        engine::Data data;

        void Show();
    };
    using PopPtr = std::shared_ptr<pop_msg>;

    void open(const std::string& className, int msgid, const engine::Data& data);
    void check_pop();
    bool showing() const { return cur_pop && cur_pop->pop && cur_pop->pop->isOpen; }

    engine::Identity identity_;
    std::set<std::string> pops;
    std::map<std::string, PopPtr> pop_data;
    std::vector<std::string> pop_queue;
    PopPtr cur_pop;
};
