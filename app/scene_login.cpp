#include "app/scene_login.h"

#include <algorithm>
#include <optional>

#include "app/pop_up_panel.h"
#include "core/content_ids.h"
#include "core/frame_hub.h"
#include "core/native_bridge.h"
#include "core/settings.h"
#include "core/text_manage.h"
#include "engine/image.h"
#include "engine/text.h"
#include "engine/world.h"
#include "ui/util_button.h"

using nyFramework::ny_update;

namespace {

constexpr const char* ProcessKey = "login_process";
constexpr float GlideSeconds = .5f;
constexpr int UpdateText = 122_text, UpdateLabel = 123_text;

/// The progress bar. Its scene may be gone already when somebody reports.
struct l_slider {
    engine::Ref<engine::Node> gameObject;
    float process = 0;

    void SetProcess(float value) {
        process = std::clamp(value, 0.f, 1.f);
        gameObject->at("img_process").need<engine::Image>().setFillAmount(process);
        const int percent = static_cast<int>(process * 100);
        gameObject->at("tx_process").need<engine::Text>().setText(std::to_string(percent) + "%");
    }
    void SetLoading(const std::string& text) { gameObject->at("tx_loading").need<engine::Text>().setText(text); }
};

l_slider slider;
std::optional<PopUpPanel> SLoadVersions;

}  // namespace

void scene_login::init() {
    engine::Node* canvas = engine::World::instance().findByName("Canvas");
    if (!canvas) throw std::runtime_error("the login scene has no canvas");
    slider = {canvas->at("login/loading"), 0};
    slider.SetProcess(0);
    slider.gameObject->setActive(false);
    SLoadVersions.emplace(canvas->at("PopUpPanel"), UpdateText, UpdateLabel, true);

    // The client signs in as a guest by itself, so the buttons for it stay hidden.
    for (const auto& [path, id] :
         {std::pair{"login/btn_guest/Text_001", 1_text}, {"login/btn_facebook/Text_002", 2_text}}) {
        engine::Node& label = canvas->at(path);
        label.parent()->setActive(false);
        TextManaage::SetTextInfo(id, label.need<engine::Text>());
    }
}

void scene_login::setProcess(float p, float n) {
    ny_update::ClearTweener(ProcessKey);
    if (!slider.gameObject) return;
    if (p >= 1) return slider.SetProcess(1);
    slider.gameObject->setActive(true);
    slider.SetLoading("Loading...");
    ny_update::Tweener(
        ProcessKey,
        [from = slider.process, n](float v) {
            if (slider.gameObject) slider.SetProcess(from + (n - from) * v);
        },
        GlideSeconds);
}

void scene_login::OpenLoadVersions() {
    if (!SLoadVersions) return;
    Util_Button::Register(SLoadVersions->btn_yes,
                          [] { nyFramework::nyNative::SendToNative("openurl", Settings::current().storePage); });
    SLoadVersions->Open();
}
