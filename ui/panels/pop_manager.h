#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/base/data.h"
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

  private:
    using Popup = HotFixProject::Manager::UIManager::CtrlPtr;
    struct Waiting {
        Popup pop;
        int message = 0;
        engine::Data data;
    };

    void open(const std::string& className, int msgid, const engine::Data& data);
    bool showing() const { return cur_pop && cur_pop->isOpen; }

    std::set<std::string> pops;
    /// In the order of their turns.
    std::vector<Waiting> queue_;
    /// The last one that was shown.
    Popup cur_pop;
};
