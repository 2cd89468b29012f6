#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "core/content/data_manager.h"
#include "economy/avatar/game_avatar.h"
#include "engine/drawing/sprite.h"
#include "protocol/account/userinfo.pb.h"

/// Builds all dressed dolls. They are there at once, for the caller to put somewhere; bodies and clothes come when they
/// have loaded.
struct AvatarManage {
    using Avatar = engine::Ref<Game::game_avatar>;

    /// Of the player himself, as he is dressed now.
    static Avatar CreateAvatar();
    /// Of any player. Of one whom the server doesn't know no body ever comes; 0 plays in the tutorial, and looks like
    /// the picture that she has there.
    static Avatar CreateAvatar(std::int64_t uid);
    /// The plain figure of that gender with these pieces on.
    static Avatar CraeteAvatarGen(int gender, const std::vector<int>& parts);
    /// A doll that is worn whole; 0 is the one that everybody begins with.
    static Avatar CreateAvatarID(int id);

    static void SetAvatarInfo(Game::game_avatar& avatar, const Userinfo::UserAvatarDressInfo& info);

    /// A piece with its pictures, in the order of its slots for that gender; what can't be had is none. When it comes
    /// after all, and the wearer is still there, all are told once more.
    using Part = DataManager::Row<Config::data_07_1_AvatarParts>;
    using PartLoaded = std::function<void(const Part& part, const std::vector<engine::SpritePtr>& pictures)>;
    static void LoadPart(int part, int gen, PartLoaded finish, engine::Ref<Game::game_avatar> wearer);
};
