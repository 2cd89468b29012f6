/*
 * Opens each registered panel and shows its dialogs one by one to see that they obey the escape
 * key, their panel and their scene. The fixture registers the panels and gives GamePart a link,
 * since panels of a match ask it for data. Dialogs are switched on directly through their nodes
 * instead of by the buttons that lead to them. A change of scene destroys the canvas, so no
 * pointer to a panel's nodes may be used across it.
 */
#include "board/session/game_part.h"
#include "core/content/text_manage.h"
#include "core/hub/input_manage.h"
#include "engine/scene/graphic.h"
#include "lobby/panels.h"
#include "match/panels.h"
#include "match/play/client_match_link.h"
#include "social/panels.h"
#include "tests/support/signed_in_player.h"
#include "ui/panels/dialog.h"

namespace {

using HotFixProject::Controller::BasePanelCtrl;
using Panel = std::shared_ptr<BasePanelCtrl>;

/// Without Facebook the panel has nothing else to show: it opens with this question and closes with it.
constexpr const char* WholePanel = "InvitationRewardCtrl/HintMenu";

/// Every panel of the game, each with all dialogs in it.
class Dialogs : public SignedInPlayer {
  protected:
    Dialogs() {
        // The tests loop over panels.classNames(), so a group that is not registered here would
        // simply go unchecked.
        registerMatchPanels();
        registerLobbyPanels();
        registerSocialPanels();
        TextManaage::InitSetLanguage();
        Settings::current().buildTagDigits = "0123456789";
        // A match's panels ask it what the player may use.
        GamePart::LINK = std::make_shared<ClientMatchLink>();
    }
    // The link is static and would outlive the fixture, so it is let go here.
    ~Dialogs() override { GamePart::LINK = nullptr; }

    Panel open(const std::string& name) {
        const Panel panel = panels.Open(name);
        EXPECT_TRUE(stepUntil([&] { return panel->State == HotFixProject::Manager::UIState::InitOver; }));
        // Some have nothing to show here and close at once.
        if (!panel->isOpen) panel->BasePanelCtrl::Open();
        return panel;
    }
    static std::vector<Dialog*> dialogsOf(const Panel& panel) { return panel->gameObject->collect<Dialog>(true); }
    static void show(const engine::Node& dialog) {
        // A node is shown only when its ancestors are active as well, so each one up to the root
        // is switched on. The cast is needed because the walk goes through const pointers.
        for (const engine::Node* node = &dialog; node; node = node->parent())
            const_cast<engine::Node*>(node)->setActive(true);
        ASSERT_TRUE(dialog.shown());
    }
    /// The next scene has panels of its own.
    void changeScene() {
        // The old canvas goes first, and Init then starts the panels anew on the one that has just
        // been made.
        canvas->destroy();
        makeCanvas();
        panels.Init();
    }
    static void pressEscape() {
        InputManage::pressed(true, false);
        // The key is noted above and takes effect with a step of the world, so callers can check
        // the result at once.
        engine::World::instance().step(.02f);
    }
};

TEST_F(Dialogs, EndWithTheirSceneAndTheKeysWithThem) {
    for (const std::string& name : panels.classNames()) {
        SCOPED_TRACE(name);
        const std::size_t count = dialogsOf(open(name)).size();
        changeScene();
        // Pressed after the scene has gone: a dialog or panel that was still listening would be
        // reached through a destroyed node.
        pressEscape();
        // Goes by index, because each change of scene destroys the dialogs and the reopened panel
        // has new ones in the same places.
        for (std::size_t i = 0; i < count; ++i) {
            show(dialogsOf(open(name)).at(i)->node());
            changeScene();
            pressEscape();
        }
    }
}

TEST_F(Dialogs, CloseAloneOnEscapeAndWithTheirPanel) {
    for (const std::string& name : panels.classNames()) {
        const Panel panel = open(name);
        for (const Dialog* dialog : dialogsOf(panel)) {
            engine::Node& node = dialog->node();
            const std::string path = name + "/" + node.name();
            SCOPED_TRACE(path);
            show(node);
            pressEscape();
            EXPECT_FALSE(node.shown());
            // One press closes only the dialog and leaves its panel open, except for the one
            // dialog that is all its panel has.
            EXPECT_EQ(panel->isOpen, path != WholePanel);
            if (path == WholePanel) continue;
            // The second half shows the dialog again and closes the panel over it; on reopening,
            // the dialog must not still be there. The loop goes on with the same pointers, so a
            // panel has to keep its nodes while it is closed.
            show(node);
            panels.Close(name);
            open(name);
            EXPECT_FALSE(node.active());
        }
        changeScene();
    }
}

TEST_F(Dialogs, HearNoKeyBelowAPopup) {
    // The panels are stacked on purpose: rules at the bottom, the profile with its rename dialog
    // above them, and a popup on top.
    const engine::Node& rules = open("SegmentCtrl")->gameObject->at("rulesmenum");
    show(rules);
    const Panel profile = open("UserCenterCtrl");
    const engine::Node& rename = profile->gameObject->at("RenamerMenu");
    show(rename);
    open("EvaluateCtrl");
    // Several presses, because a single one that was swallowed would not show whether the next
    // reaches the dialog under the popup.
    for (int i = 0; i < 3; ++i) pressEscape();
    EXPECT_TRUE(rename.shown());
    panels.Close("EvaluateCtrl");
    // With the popup gone, each press takes away one layer: the rename dialog, then the profile,
    // then the rules.
    pressEscape();
    EXPECT_FALSE(rename.active());
    EXPECT_TRUE(profile->isOpen);
    pressEscape();
    EXPECT_FALSE(profile->isOpen);
    EXPECT_TRUE(rules.shown());
    pressEscape();
    EXPECT_FALSE(rules.active());
}

/// What is hidden at first and then takes every touch of its panel.
void expectDialogs(const engine::Node& node) {
    const engine::Vec2 screen = engine::World::instance().canvasSize();
    // A child covers everything when its graphic takes hits and it is at least as large as the
    // canvas in both directions; one narrower side is enough to let touches through.
    const auto coversAll = [&](const auto& child) {
        return child->graphic() && child->graphic()->takesHits() && child->size().x >= screen.x &&
               child->size().y >= screen.y;
    };
    for (const auto& child : node.children()) {
        // A node passes if it is active, if it has a Dialog, or if none of its direct children
        // covers the screen. What fails is a hidden cover without a Dialog, which would block the
        // panel and ignore the escape key.
        EXPECT_TRUE(child->active() || child->get<Dialog>() || std::ranges::none_of(child->children(), coversAll))
            << child->name();
        // Goes down into hidden nodes as well, so covers nested deeper are found too.
        expectDialogs(*child);
    }
}

TEST_F(Dialogs, AreAllThatCoverAPanel) {
    for (const std::string& name : panels.classNames()) {
        SCOPED_TRACE(name);
        expectDialogs(*open(name)->gameObject);
    }
}

}  // namespace
