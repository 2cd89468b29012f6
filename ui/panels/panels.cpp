/*
 * Registers this module's panels with their layer, bundle and asset, and its template parts with
 * functions that build a component from a template's attributes. Optional attributes are tested
 * for first and have a default, while those read by at alone, such as mType and atlas, must be
 * given. Nothing is built here: each function runs when its part is asked for.
 */
#include "ui/panels/panels.h"

#include <sstream>

#include "core/hub/behaviour.h"
#include "core/resources/load_scenes_manage.h"
#include "core/settings/settings.h"
#include "core/tools/strings.h"
#include "engine/files/template.h"
#include "ui/look/arrival.h"
#include "ui/look/ny_number.h"
#include "ui/look/ny_spineer.h"
#include "ui/panels/dialog.h"
#include "ui/panels/forbid_ctrl.h"
#include "ui/panels/hint_ctrl.h"
#include "ui/panels/loading_ctrl.h"
#include "ui/panels/select_ip.h"
#include "ui/panels/test_scroll_view.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/ny_input.h"
#include "ui/touch/scroll_view.h"

void registerUiPanels() {
    using namespace HotFixProject;
    Manager::UIManager& panels = Manager::UIManager::Instance();
    panels.Register<Controller::HintCtrl>(UILayers::LayerHint, "ui/hint.ab", "HintPanel");
    panels.Register<Controller::ForbidCtrl>(UILayers::LayerHint, "ui/forbid.ab", "ForbidPanel");
    panels.Register<Controller::testScrollView>(UILayers::Layer2, "ui/testscrollview.ab", "testScrollViewPanel");
    panels.Register<Controller::LoadingCtrl>(UILayers::LayerLoad, "ui/loading.ab", "LoadingPanel");
    // In other builds the class stays unregistered, so nothing may count on selectIPCtrl being
    // there.
    if (Settings::current().testBuild)
        panels.Register<Controller::selectIPCtrl>(UILayers::Layer3, "ui/selectip.ab", "selectIPPanel");
}

void registerUiParts() {
    engine::registerPart("arrival", [](const engine::Attributes& values) {
        // A value for "from" has to begin with a number, since std::stof throws otherwise.
        return std::make_unique<Arrival>(values.contains("from") ? std::stof(values.at("from")) : Arrival::Dialog);
    });
    engine::registerPart("dialog", [](const engine::Attributes& values) {
        // Only the exact value "no" keeps the dialog unlifted; a missing attribute or any other
        // value, even "false", lifts it.
        return std::make_unique<Dialog>(!values.contains("lifted") || values.at("lifted") != "no");
    });
    engine::registerPart("ScrollView", [](const engine::Attributes&) { return std::make_unique<ScrollView>(); });
    engine::registerPart("CanvasManage", [](const engine::Attributes&) { return std::make_unique<CanvasManage>(); });
    engine::registerPart("ny_Behaviour", [](const engine::Attributes& values) {
        // The value may be left out. When given, it is cut at each '|' and handed over as a list.
        const std::string value = values.contains("value") ? values.at("value") : "";
        return std::make_unique<nyFramework::ny_Behaviour>(values.at("mType"), split(value, '|'));
    });
    engine::registerPart("ny_input", [](const engine::Attributes&) { return std::make_unique<ny_input>(); });
    engine::registerPart("ny_number", [](const engine::Attributes& values) {
        return std::make_unique<nyFramework::ny_number>(values.at("atlas"));
    });
    engine::registerPart("spine_runer", [](const engine::Attributes& values) {
        std::istringstream names(values.contains("Anis") ? values.at("Anis") : "");
        std::vector<std::string> animations;
        // Names are divided by white space of any length, so "idle  walk" gives two names. Without
        // Anis the loop does not run and the list stays empty.
        for (std::string name; names >> name;) animations.push_back(name);
        const auto ending = values.find("sp_type");
        // A missing sp_type means "loop_end"; one that is present is passed on as written, without
        // a check.
        return std::make_unique<spine_runer>(std::move(animations),
                                             ending == values.end() ? "loop_end" : ending->second);
    });
}
