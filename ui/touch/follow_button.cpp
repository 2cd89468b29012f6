/*
 * Shows on a button how the player stands to another one and lets him follow that one. show() sets
 * the pictures and ties the click to follow(), which sends the request; the answer leads back to
 * show(), by way of an animation if he is followed now. A button may be given another uid at any
 * time, so late answers and animations compare theirs with uid_ first.
 */
#include "ui/touch/follow_button.h"

#include <utility>

#include "account/follow_relation.h"
#include "account/social_part.h"
#include "core/tools/loger.h"
#include "engine/elements/controls.h"
#include "engine/scene/node.h"
#include "ui/look/ny_spineer.h"
#include "ui/touch/util_button.h"

void inviteToFollow(engine::Node& button) {
    button.need<engine::Button>().setInteractable(true);
    button.at("spin").setActive(true);
    ny_spineer(button.at("spin")).Play("1", {}, true, true);
}

void celebrateFollowing(engine::Node& button, std::function<void()> then) {
    ny_spineer(button.at("spin")).Play("2", [button = engine::Ref(button), then = std::move(then)] {
        if (button) then();
    });
}

FollowButton& FollowButton::of(engine::Node& button) {
    if (FollowButton* known = button.get<FollowButton>()) return *known;
    return button.add<FollowButton>();
}

void FollowButton::show(std::int64_t uid, Common::FollowRelation relation) {
    uid_ = uid;
    // A friend's own record overrules the relation that was passed in.
    if (const SocialPart::Friend known = SocialPart::ins().findFriend(uid)) relation = known->info->follow_action();
    Loger::Debug("关系：" + Common::FollowRelation_Name(relation));
    // The animation draws the button too.
    node().at("icon").setActive(follows(relation));
    node().at("icon/2").setActive(relation == Common::FollowActionFollow);
    node().at("icon/3").setActive(relation == Common::FollowActionMutualFollow);
    // Start from the resting state; inviteToFollow() turns both back on where following is still
    // possible.
    node().at("spin").setActive(false);
    node().need<engine::Button>().setInteractable(false);
    if (!follows(relation)) inviteToFollow(node());
    Util_Button::Register(node().need<engine::Button>(), [this] { follow(); });
}

void FollowButton::follow() {
    // Blocks a second request while the first is under way.
    node().need<engine::Button>().setInteractable(false);
    SocialPart::ins().FollowFriend(uid_, [self = engine::Ref(*this), uid = uid_](Common::FollowRelation relation) {
        // By now it may be another player's.
        if (!self || self->uid_ != uid) return;
        follows(relation) ? self->celebrate(uid, relation) : self->show(uid, relation);
    });
}

void FollowButton::celebrate(std::int64_t uid, Common::FollowRelation relation) {
    celebrateFollowing(node(), [this, uid, relation] {
        // The button may have changed to another player during the animation.
        if (uid_ == uid) show(uid, relation);
    });
}
