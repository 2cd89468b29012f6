/*
 * Shows one player's doll on its holder node and switches its looping and one-off animations. Load
 * asks for the body, the callback passes it to SetAvatar, and that builds the skeleton on which
 * the play calls work. Before a doll has come, play does nothing and SetRound just stores its
 * flag, which SetAvatar applies later.
 */
#include "match_view/game_avatar.h"

#include "core/hub/frame_hub.h"
#include "core/resources/resource_manager.h"

using nyFramework::ny_update;

namespace Game {

game_avatar::~game_avatar() {
    // The call that PlayTurn has queued captures this object, so it must not outlive it.
    ny_update::ClearLater(*this);
}

void game_avatar::Load(int gender) {
    constexpr int Boy = 1;
    const std::string body = gender == Boy ? "boy" : "girl";
    if (body_ == body) return PlayNormal();
    body_ = body;
    Manager::ResourceManager::LoadUI("prefabs/avatar/" + body, "avatar_" + body,
                                     [this, body, alive = std::weak_ptr(alive_)](engine::Ref<engine::Node> doll) {
                                         // alive_ is tested first, because the other members can
                                         // be read only while this object exists. A doll that
                                         // comes after another gender was asked for is destroyed.
                                         if (alive.expired() || !sceneObject || body_ != body) return doll->destroy();
                                         SetAvatar(*doll);
                                     });
}

void game_avatar::SetAvatar(engine::Node& doll) {
    while (!sceneObject->children().empty()) sceneObject->children().back()->destroy();
    doll.setParent(sceneObject.get());
    doll.setLocalPosition({});
    skeleton = std::make_unique<ny_spineer>(doll.at("spine"));
    SetRound(isActive);
    PlayNormal();
}

void game_avatar::SetRound(bool active) {
    isActive = active;
    if (!skeleton || !skeleton->gameObject) return;
    skeleton->gameObject->setScale(active ? 1 : .8f);
    skeleton->setColor(active ? engine::Color::hex(0xFFFFFF) : engine::Color::hex(0x808080));
}

void game_avatar::PlayTurn() {
    play("03", false);
    ny_update::doLater(
        *this, [this] { PlayNormal(); }, 1);
}

void game_avatar::play(const char* animation, bool loop) {
    if (skeleton) skeleton->Play(animation, {}, false, loop);
}

}  // namespace Game
