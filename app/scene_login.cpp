/*
 * Runs the login scene: its progress bar, the update dialog, the server chooser and the sign-in
 * buttons. init binds the scene's nodes to the variables below, which the other functions share.
 * During start-up setProcess moves the bar; onLoadFinish then swaps it for the buttons. A
 * successful sign-in opens the network connection and asks for the user's room, and the answer
 * decides between a match and the lobby.
 */
#include "app/scene_login.h"

#include <fmt/format.h>

#include <algorithm>
#include <optional>

#include "account/login_part.h"
#include "account/social_login.h"
#include "app/pop_up_panel.h"
#include "app/user_room.h"
#include "board/session/game_part.h"
#include "core/content/content_ids.h"
#include "core/content/text_manage.h"
#include "core/hub/frame_hub.h"
#include "core/hub/native_bridge.h"
#include "core/resources/scene_mgr.h"
#include "core/settings/settings.h"
#include "core/startup/app_link.h"
#include "core/startup/payment_link.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "engine/scene/world.h"
#include "match/guide/guide_part.h"
#include "match/search/match_part.h"
#include "net/socket/network_manager.h"
#include "ui/panels/select_ip.h"
#include "ui/touch/util_button.h"

using nyFramework::ny_update;

namespace {

constexpr const char* ProcessKey = "login_process";
constexpr float GlideSeconds = .5f;
constexpr int UpdateText = 122_text, UpdateLabel = 123_text, GuestLabel = 1_text, FacebookLabel = 2_text;

// Filled by init and empty until then, which is why functions called from outside test them before
// use.
scene_login::l_slider slider;
std::optional<PopUpPanel> SLoadVersions;
std::optional<SceneLogin::SelectIP> serverChooser;
std::optional<SceneLogin::SelectIPBtn> secretButtons;
engine::Ref<engine::Node> btn_guest, btn_facebook;

void showButtons(bool shown) {
    for (const engine::Ref<engine::Node>& button : {btn_guest, btn_facebook})
        if (button) button->setActive(shown);
}

engine::Ref<engine::Node> makeButton(engine::Node& button, const char* label, int text, void (*click)()) {
    TextManaage::SetTextInfo(text, button.at(label).need<engine::Text>());
    Util_Button::Register(button.need<engine::Button>(), click);
    return button;
}

}  // namespace

void scene_login::init() {
    engine::Node* canvas = engine::World::instance().findByName("Canvas");
    if (!canvas) throw std::runtime_error("the login scene has no canvas");
    // The recorded progress starts at 0 as well, since the first glide begins from it.
    slider = {canvas->at("login/loading"), 0};
    slider.SetProcess(0);
    slider.gameObject->setActive(false);
    SLoadVersions.emplace(canvas->at("PopUpPanel"), UpdateText, UpdateLabel, true);
    serverChooser.emplace(canvas->at("selectIPPanel"));
    // The chooser is looked up at the click, so the button opens whichever one init made last.
    secretButtons.emplace(canvas->at("btn"), [] { serverChooser->Open(); });

    btn_guest = makeButton(canvas->at("login/btn_guest"), "Text_001", GuestLabel, onClickGuest);
    btn_facebook = makeButton(canvas->at("login/btn_facebook"), "Text_002", FacebookLabel, onClickFacebook);
    showButtons(false);
}

// --- the bar ---------------------------------------------------------------------------------------------------------

void scene_login::l_slider::SetProcess(float value) {
    // The percentage is cut off, not rounded: 0.375 reads "37%". Clamping keeps it between 0 and
    // 100.
    SetProcess(value, std::to_string(static_cast<int>(std::clamp(value, 0.f, 1.f) * 100)) + "%");
}

void scene_login::l_slider::SetProcess(float value, const std::string& txt) {
    // Kept so that the next glide can start where the bar stands.
    process = std::clamp(value, 0.f, 1.f);
    gameObject->at("img_process").need<engine::Image>().setFillAmount(process);
    gameObject->at("tx_process").need<engine::Text>().setText(txt);
}

void scene_login::l_slider::SetLoading(const std::string& txt) {
    gameObject->at("tx_loading").need<engine::Text>().setText(txt);
}

void scene_login::setProcess(float p, float n) {
    // The old glide is stopped first, or it would pull the bar back after the final 1.
    ny_update::ClearTweener(ProcessKey);
    if (!slider.gameObject) return;
    if (p >= 1) return slider.SetProcess(1);
    slider.gameObject->setActive(true);
    slider.SetLoading("Loading...");
    ny_update::Tweener(
        ProcessKey,
        [from = slider.process, n](float v) {
            // The scene may be gone before the glide ends, so the node is tested at each step.
            if (slider.gameObject) slider.SetProcess(from + (n - from) * v);
        },
        GlideSeconds);
}

void scene_login::HotUpdate(float lSize, float tSize) {
    if (!slider.gameObject) return;
    slider.gameObject->setActive(true);
    slider.SetLoading(fmt::format("Update... ({:.1f}/{:.1f}) KB", lSize, tSize));
    // A total of 0 shows an empty bar instead of dividing by it; 512 of 2048 shows 25%.
    slider.SetProcess(tSize > 0 ? lSize / tSize : 0);
}

void scene_login::OpenLoadVersions() {
    if (!SLoadVersions) return;
    // The store page is read at the click, and the dialog stays open behind it.
    Util_Button::Register(*SLoadVersions->btn_yes,
                          [] { nyFramework::nyNative::SendToNative("openurl", Settings::current().storePage); });
    SLoadVersions->Open();
}

// --- signing in ------------------------------------------------------------------------------------------------------

void scene_login::onLoadFinish() {
    if (slider.gameObject) slider.gameObject->setActive(false);
    showButtons(true);
}

void scene_login::onClickGuest() {
    // Hidden while the answer is awaited, so no second sign-in can be started from them; a failure
    // brings them back.
    showButtons(false);
    LoginPart::ins().SignInGuest([](bool success) {
        if (!success) return showButtons(true);
        HotFixProject::Manager::NetworkManager::Init();
        // InitCoffer is optional and is skipped when nobody has filled it in.
        if (const auto& askForGoods = PaymentLink::instance().InitCoffer) askForGoods();
        onSignSuc();
    });
}

void scene_login::onClickFacebook() {
    // Success continues with the guest's path, which does the rest of the work. On failure the
    // buttons are still there, as nothing has hidden them yet.
    SDK::FaceBook.Login([](bool success) {
        if (success) onClickGuest();
    });
}

void scene_login::onSignSuc() {
    // The search is noted when the question is sent, so that the answer ends that one and not one
    // begun in the meantime.
    askForUserRoom("onSignSuc", [search = MatchPart::ins().search()](const RoomCommon::RoomSession* session) {
        MatchPart& match = MatchPart::ins();
        if (session) return match.UpdateRome(session);
        // A match that has ended is left when its result has been read.
        if (GuidePart::matchRuns() || GamePart::isOver) return;
        // Outside the lobby, openLobby leaves the match and loads the scene. Within it no scene is
        // loaded: the match is left and the noted search ended here.
        if (sceneLoader::scene_anme != "scene_main") return AppLink::instance().openLobby(false);
        match.leave();
        match.endSearch(search);
    });
}
