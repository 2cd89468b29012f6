#pragma once

#include <cstdint>
#include <functional>

#include "engine/scene/component.h"
#include "protocol/common/common.pb.h"

/// The player whom a button stands for can be followed: its child "spin" says so.
void inviteToFollow(engine::Node& button);
/// It celebrates that he is followed now, once, and runs `then` unless the button is gone.
void celebrateFollowing(engine::Node& button, std::function<void()> then);

/// On a button with the children "icon" and "spin": invites to follow a player, and shows the friendship once there is
/// one.
class FollowButton final : public engine::Component {
  public:
    static FollowButton& of(engine::Node& button);

    /// `relation` may be as old as the record that it comes from: of friends the button knows better.
    void show(std::int64_t uid, Common::FollowRelation relation);

    std::unique_ptr<engine::Component> copy() const override { return std::make_unique<FollowButton>(); }

  private:
    void follow();
    void celebrate(std::int64_t uid, Common::FollowRelation relation);

    std::int64_t uid_ = 0;
};
