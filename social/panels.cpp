#include "social/panels.h"

#include "social/friends/social_ctrl.h"
#include "ui/panels/ui_manager.h"

using namespace HotFixProject;

void registerSocialPanels() {
    Manager::UIManager& panels = Manager::UIManager::Instance();
    panels.Register<Controller::SocialCtrl>(UILayers::Layer0, "ui/social.ab", "SocialPanel");
}
