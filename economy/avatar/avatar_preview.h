#pragma once

#include "core/content/config_rows.h"
#include "economy/avatar/game_avatar.h"
#include "economy/avatar/worn_parts.h"

/// The doll in the wardrobe, on which the player tries things on. It changes nothing of what he really wears.
class AvatarPreview {
  public:
    /// `sparkle` plays whenever something is put on.
    AvatarPreview(engine::Node& stand, engine::Node& sparkle);

    /// As the player is dressed.
    void SetAvatarUI();
    /// Puts on or takes off a piece, or a whole doll.
    void SetAvatar(bool isavatar, int id, bool wear);

  private:
    void show(engine::Ref<Game::game_avatar> doll);
    void undressWholeDoll();
    void glitter();

    engine::Ref<engine::Node> stand_;
    ny_spineer sp;
    engine::Ref<Game::game_avatar> avatar_;
    /// The pieces on the plain figure, also while a whole doll stands in its place.
    WornParts avatarList;
    /// The whole doll that is seen; 0 for none.
    int doll_ = 0;
};
