/*
 * Opens the panel by its name and then hands it the uid; a uid of 0 or an unregistered panel ends
 * the call with nothing opened.
 */
#include "match_view/player_card.h"

#include "ui/panels/ui_manager.h"

void openPlayerCard(std::int64_t uid) {
    constexpr const char* Card = "UserInfoCtrl";
    constexpr int OfPlayer = 0;
    HotFixProject::Manager::UIManager& panels = HotFixProject::Manager::UIManager::Instance();
    if (uid == 0 || !panels.isRegistered(Card)) return;
    panels.Open(Card);
    panels.OnMessage(Card, OfPlayer, uid);
}
