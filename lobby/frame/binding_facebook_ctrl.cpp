/*
 * Logs the player in to a social service, ties the game's account to it and fills the panel that
 * offers this. Init wires the buttons and lays out the rewards. A press runs logInAndBind, which
 * binds after a successful login, and the panel is then closed through the UI manager.
 */
#include "lobby/frame/binding_facebook_ctrl.h"

#include <utility>

#include "account/login_part.h"
#include "account/social_login.h"
#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/content/number_cells.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "ui/look/sprite_manager.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/util_button.h"

namespace HotFixProject::Controller {

void logInAndBind(Sso::LoginMethodType type, std::function<void(bool)> finish) {
    SDK::socialLoginOf(type)->Login([type, finish = std::move(finish)](bool success) {
        // A failed login ends here without a call to finish, so a caller must not count on finish
        // to undo what it did before.
        if (success) LoginPart::ins().BindAccount(type, finish);
    });
}

void BindingFacebookCtrl::Init() {
    Util_Button::Register(control<engine::Button>("close"), [this] { Close(); });
    bindButton("facebook", Sso::LmtFacebook);
    bindButton("google", Sso::LmtGoogle);
    showRewards();
}

void BindingFacebookCtrl::bindButton(const char* name, Sso::LoginMethodType type) {
    // By its name: the lobby may be gone when the server answers.
    Util_Button::Register(control<engine::Button>(name), [type] {
        logInAndBind(type, [](bool) { Manager::UIManager::Instance().Close(ClassName); });
    });
}

void BindingFacebookCtrl::showRewards() {
    constexpr float Distance = 175;
    const auto row = DataManager::GetConfig<Config::data_00_define>(LoginPart::BindingRewardRow);
    const Config::Lists rewards = row ? DataManager::arrylist(row->Value) : Config::Lists();
    std::size_t place = 0;
    for (const auto& cell : child("rewordlist").children()) {
        const std::size_t i = place++;
        cell->setActive(Config::numberIn(rewards, i, 1) != 0);
        if (!cell->active()) continue;
        cell->at("number").need<engine::Text>().setText("+" + std::to_string(rewards[i][1]));
        SpriteManager::GetReword(rewards[i][0], cell->at("icon").need<engine::Image>());
        // Centres the row: three rewards stand at -175, 0 and 175, two at -87.5 and 87.5. An entry
        // with the amount 0 hides its cell but still takes up its place.
        const float fromMiddle = static_cast<float>(i) - static_cast<float>(rewards.size() - 1) / 2;
        cell->setLocalPosition({fromMiddle * Distance, 0});
    }
}

}  // namespace HotFixProject::Controller
