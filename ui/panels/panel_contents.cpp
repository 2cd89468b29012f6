/*
 * Opens a panel by a request string. An opening registered for the class gets the contents;
 * without one, PopManager or UIManager opens the panel and the contents are dropped.
 */
#include "ui/panels/panel_contents.h"

#include <map>

#include "ui/panels/pop_manager.h"
#include "ui/panels/ui_manager.h"

namespace {

std::map<std::string, PanelContents::Opening>& openings() {
    static std::map<std::string, PanelContents::Opening> all;
    return all;
}

}  // namespace

void PanelContents::add(const std::string& className, Opening opening) {
    // A later opening for the same class replaces the earlier one.
    openings()[className] = std::move(opening);
}

void PanelContents::open(const std::string& request) {
    // Only the first '=' divides: "A=b=c" gives the panel "A" and the contents "b=c".
    const std::size_t end = request.find('=');
    const std::string panel = request.substr(0, end);
    if (const auto opening = openings().find(panel); opening != openings().end())
        return opening->second(end == std::string::npos ? "" : request.substr(end + 1));
    // A popup is closed through its queue, so that is where it has to come from.
    if (PopManager::ins().isPop(panel))
        PopManager::ins().ShowPop(panel, 0);
    else
        HotFixProject::Manager::UIManager::Instance().Open(panel);
}
