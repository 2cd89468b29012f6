#pragma once

#include <memory>
#include <string>

#include "engine/scene/node.h"
#include "ui/look/ny_spineer.h"

namespace Game {

/// A player's doll. It waits, cheers and mourns, and stands in the shade while others are on turn.
class game_avatar {
  public:
    /// A doll stands with its feet on its holder.
    explicit game_avatar(engine::Node& holder) : sceneObject(holder) {}
    ~game_avatar();
    game_avatar(const game_avatar&) = delete;
    game_avatar& operator=(const game_avatar&) = delete;

    /// What it stands on.
    engine::Node& holder() const { return *sceneObject; }

    /// Loads the body of this gender, unless it stands there already.
    void Load(int gender);
    void SetRound(bool active);
    void PlayNormal() { play("01", true); }
    void PlayTurn();
    void PlayWin() { play("03", true); }
    void PlayLose() { play("04", true); }

    const engine::Identity& identity() const { return identity_; }

  private:
    void SetAvatar(engine::Node& doll);
    void play(const char* animation, bool loop);

    engine::Identity identity_;
    engine::Ref<engine::Node> sceneObject;
    std::string body_;
    std::unique_ptr<ny_spineer> skeleton;
    bool isActive = false;
    /// A doll may come when nobody waits for it any more.
    std::shared_ptr<bool> alive_ = std::make_shared<bool>(true);
};

}  // namespace Game
