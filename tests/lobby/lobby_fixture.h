/*
 * Gives lobby tests a loaded configuration, a signed-in player and registered panels, with helpers
 * to open a panel, read a text and click a button. The tables are served by a local file host and
 * loaded the way the client loads them, so construction steps the world until they are in.
 */
#pragma once

#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>

#include "account/user_part.h"
#include "core/content/data_manager.h"
#include "engine/elements/controls.h"
#include "engine/elements/text.h"
#include "lobby/panels.h"
#include "match/panels.h"
#include "match/search/match_part.h"
#include "tests/core/file_host.h"
#include "tests/ui/panel_fixture.h"
#include "ui/touch/util_button.h"

constexpr std::int64_t Own = 7;

/// The lobby's panels with the game's own tables, for a player with 1200 coins.
class Lobby : public PanelTest {
  protected:
    // The version list names each table that was put on the host, and the address is set before
    // loading begins. The player is made anew, because UserPart is static and would keep the one
    // of the test before.
    Lobby() {
        auto versions = nlohmann::json::array();
        for (const auto& table : std::filesystem::directory_iterator(std::string(BUNDLES) + "/host/Config")) {
            std::ifstream file(table.path());
            const std::string name = table.path().filename();
            host.put("/Config/" + name, {std::istreambuf_iterator<char>(file), {}});
            versions.push_back({{"name", name}, {"version", "1"}});
        }
        host.put("/Config/version.txt", nlohmann::json{{"files", versions}}.dump());
        DataManager::config_url = host.address();
        bool loaded = false;
        DataManager::Awake([&](float part) { loaded = part == 1; });
        EXPECT_TRUE(stepUntil([&] { return loaded; }));

        UserPart::Uid = Own;
        UserPart::userinfo = std::make_shared<Common::UserInfo>();
        UserPart::userinfo->mutable_basic_info()->set_uid(Own);
        UserPart::Coin(1200);
        registerMatchPanels();
        registerLobbyPanels();
    }
    // MatchPart is shared between tests, so found players would otherwise still be seated in the
    // next one.
    ~Lobby() override { MatchPart::ins().Players.Clear(); }

    template <class T>
    engine::Node& open() {
        // Loading takes several frames. Only after InitOver is the object there to be returned.
        const auto panel = panels.Open<T>();
        EXPECT_TRUE(stepUntil([&] { return panel->State == HotFixProject::Manager::UIState::InitOver; }));
        return *panel->gameObject;
    }
    static std::string text(const engine::Node& root, const std::string& path) {
        return root.at(path).need<engine::Text>().text();
    }
    static void press(const engine::Node& root, const std::string& path) {
        // Reaches the button without a pointer position, so a node lying over it does not matter,
        // then lets one frame pass.
        Util_Button::onClick(root.at(path).need<engine::Button>());
        engine::World::instance().step(.02f);
    }

    FileHost host;
};
