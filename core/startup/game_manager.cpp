/*
 * Keeps one GameManager per process as the fixed point from which the start-up is begun through
 * AppLink.
 */
#include "core/startup/game_manager.h"

#include <stdexcept>

#include "core/startup/app_link.h"
#include "engine/files/preferences.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"

namespace Manager {

GameManager& GameManager::Instance() {
    if (!_instance) throw std::runtime_error("GameManager no instance !!!");
    return *_instance;
}

void GameManager::Init() {
    AppLink::instance().GameStart();
}

std::string GameManager::CurServer() {
    // The stored choice counts only in test builds; an empty or unknown one falls through to
    // "main".
    const std::string chosen = TEST ? engine::Preferences::text("SelectIPName") : "";
    if (chosen == "测试服") return "test";
    if (chosen == "开发服") return "dev";
    return "main";
}

void GameManager::created() {
    // A later copy removes only itself, leaving its object and the first instance in place.
    if (_instance) return node().removeComponent(*this);
    _instance = this;
    engine::World::instance().keepAlive(node());
}

}  // namespace Manager

void CheckTest::update(float) {
    if (!Manager::GameManager::TEST) node().destroy();
}
