/*
 * Builds advert buttons and keeps them in step with the film. CreateAds gives back an empty
 * holder; when the template has loaded, initButton sizes the button, writes its label and enters
 * it in buttons_. A single listener, set up with the manager, goes through that map at each change
 * of readiness, and a button leaves the map through the callback given at its registration.
 */
#include "economy/sdk/ads_manager.h"

#include <algorithm>
#include <array>

#include "core/content/data_manager.h"
#include "core/content/text_manage.h"
#include "core/resources/resource_manager.h"
#include "economy/sdk/app_lovin.h"
#include "engine/elements/text.h"
#include "ui/touch/util_button.h"

namespace {

constexpr std::array<const char*, 3> looks{"btn_ads", "btn_ads1", "btn_ads2"};
constexpr float ClickSeconds = 1;
/// What the button has beside its label, when the label or the place decides its width.
constexpr float LongestLabel = 400, BesideLabel = 168, BesideFixedLabel = 158;

void setWidth(engine::Node& node, float width) {
    node.setSize({width, node.size().y});
}

}  // namespace

AdsManager& AdsManager::ins() {
    static AdsManager manager;
    return manager;
}

AdsManager::AdsManager() {
    SDK::AppLovin::ADListener("AdsManager", [this](bool ready) {
        for (const auto& [key, button] : buttons_) Util_Button::ActiveButton(*button, ready);
    });
}

engine::Ref<engine::Node> AdsManager::CreateAds(int ad, int idx, float width, std::function<void()> onClick) {
    const char* look = looks.at(static_cast<std::size_t>(idx));
    const engine::Ref<engine::Node> holder = engine::Node::make(look);
    Manager::ResourceManager::LoadUI("prefabs/button/btn_ads.ab", look, [=, this](engine::Ref<engine::Node> view) {
        // The holder may be gone by the time the template arrives; the view then has no place and
        // is destroyed.
        if (!holder) return view->destroy();
        view->setParent(holder.get());
        view->setLocalPosition({});
        initButton(view->at("btn").need<engine::Button>(), ad, width, onClick);
    });
    return holder;
}

void AdsManager::initButton(engine::Button& button, int ad, float width, std::function<void()> onClick) {
    const auto row = DataManager::GetConfig<Config::data_16_AdsReward>(ad);
    if (!row) return;
    buttons_[button] = button;

    engine::Text& label = button.node().at("Text").need<engine::Text>();
    const auto fitLabel = [&button, &label](const std::string& text) {
        // A label of 300 gives a button of 468; one of 500 is held at 400 and gives 568.
        setWidth(button.node(), std::min(label.preferredWidth(text), LongestLabel) + BesideLabel);
    };
    if (width > 0) {
        setWidth(button.node(), width);
        setWidth(label.node(), width - BesideFixedLabel);
        TextManaage::SetTextInfo(row->tipsID, label);
    } else {
        TextManaage::SetTextInfo(row->tipsID, label, fitLabel);
    }
    // The listener hears changes only, so a new button has to ask for the present state itself.
    Util_Button::ActiveButton(button, SDK::AppLovin::IsReady());
    Util_Button::Register(
        button,
        [ad, onClick = std::move(onClick)] {
            // With a film ready, ShowAD calls the listeners before it returns, so the buttons are
            // already inactive when onClick runs.
            SDK::AppLovin::ShowAD(ad);
            if (onClick) onClick();
        },
        ClickSeconds, [this](engine::Button& gone) { buttons_.erase(gone); });
}
