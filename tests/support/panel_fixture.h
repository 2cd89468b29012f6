/*
 * Builds the scene that panels need: the real bundles with their manifest, the root manager, a
 * canvas, and last the panel manager's Init. That manager is one shared instance, so the
 * destructor clears what a test has left open in it.
 */
#pragma once

#include "engine/scene/canvas.h"
#include "tests/support/content_fixture.h"
#include "ui/panels/pop_manager.h"
#include "ui/panels/ui_manager.h"

/// A lobby's canvas with its layers, and the game's own bundles.
class PanelTest : public ContentTest {
  protected:
    PanelTest() {
        useRealBundles();
        Manager::ResourceManager::InitABManifestData();
        add("entrance").add<UIRootManager>();
        makeCanvas();
        panels.Init();
    }
    ~PanelTest() override { panels.Clear(); }

    void makeCanvas() {
        canvas = add("UIRootCanvas");
        canvas->setFrame({.anchorMin = {0, 0}, .anchorMax = {1, 1}});
        canvas->add<engine::Canvas>();
    }

    HotFixProject::Manager::UIManager& panels = HotFixProject::Manager::UIManager::Instance();
    engine::Ref<engine::Node> canvas;
};
