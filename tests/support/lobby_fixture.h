/*
 * Puts a player into the client's static user data, registers the panels and gives tests short
 * ways to open a panel, read a text and press a button. The base class has set up canvas and panel
 * manager, and the `tables` member has loaded, before the constructor's body runs.
 */
#pragma once

#include "account/user_part.h"
#include "core/content/data_manager.h"
#include "engine/elements/controls.h"
#include "engine/elements/text.h"
#include "lobby/panels.h"
#include "match/panels.h"
#include "match/search/match_part.h"
#include "tests/support/game_tables.h"
#include "tests/support/panel_fixture.h"
#include "ui/panels/panels.h"
#include "ui/touch/util_button.h"

constexpr std::int64_t Own = 7;

/// The lobby's panels with the game's own tables, for a player with 1200 coins.
class Lobby : public PanelTest {
  protected:
    Lobby() {
        UserPart::Uid = Own;
        UserPart::userinfo = std::make_shared<Common::UserInfo>();
        UserPart::userinfo->mutable_basic_info()->set_uid(Own);
        UserPart::Coin(1200);
        registerUiParts();
        registerMatchPanels();
        registerLobbyPanels();
    }
    // The players sit in MatchPart's shared instance and would otherwise be there for the next
    // test in this process.
    ~Lobby() override { MatchPart::ins().Players.Clear(); }

    template <class T>
    engine::Node& open() {
        const auto panel = panels.Open<T>();
        // Open may return before the panel is set up, so frames run until its state says InitOver.
        EXPECT_TRUE(stepUntil([&] { return panel->State == HotFixProject::Manager::UIState::InitOver; }));
        return *panel->gameObject;
    }
    static std::string text(const engine::Node& root, const std::string& path) {
        return root.at(path).need<engine::Text>().text();
    }
    static void press(const engine::Node& root, const std::string& path) {
        // Calls the click handler directly, without a touch, then runs one frame for what it set
        // off.
        Util_Button::onClick(root.at(path).need<engine::Button>());
        engine::World::instance().step(.02f);
    }

    GameTables tables;
};
