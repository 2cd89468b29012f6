#include "ui/touch/follow_button.h"

#include "account/social_part.h"
#include "engine/elements/controls.h"
#include "engine/scene/node.h"
#include "ui/look/ny_spineer.h"
#include "ui/touch/util_button.h"

namespace {

constexpr const char *Invite = "1", *Celebrate = "2";

bool follows(Common::FollowRelation relation) {
    return relation == Common::FollowActionFollow || relation == Common::FollowActionMutualFollow;
}

}  // namespace

FollowButton& FollowButton::of(engine::Node& button) {
    if (FollowButton* known = button.get<FollowButton>()) return *known;
    return button.add<FollowButton>();
}

void FollowButton::show(std::int64_t uid, Common::FollowRelation relation) {
    uid_ = uid;
    if (const SocialPart::Friend known = SocialPart::ins().findFriend(uid)) relation = known->info->follow_action();
    // The animation draws the button too.
    node().at("icon").setActive(follows(relation));
    node().at("icon/2").setActive(relation == Common::FollowActionFollow);
    node().at("icon/3").setActive(relation == Common::FollowActionMutualFollow);
    node().need<engine::Button>().setInteractable(!follows(relation));
    engine::Node& spin = node().at("spin");
    spin.setActive(!follows(relation));
    if (spin.active()) ny_spineer(spin).Play(Invite, {}, true, true);
    Util_Button::Register(node().need<engine::Button>(), [this] { follow(); });
}

void FollowButton::follow() {
    node().need<engine::Button>().setInteractable(false);
    SocialPart::ins().FollowFriend(uid_, [self = engine::Ref(*this), uid = uid_](Common::FollowRelation relation) {
        // By now it may be another player's.
        if (!self || self->uid_ != uid) return;
        follows(relation) ? self->celebrate(uid, relation) : self->show(uid, relation);
    });
}

void FollowButton::celebrate(std::int64_t uid, Common::FollowRelation relation) {
    ny_spineer(node().at("spin")).Play(Celebrate, [self = engine::Ref(*this), uid, relation] {
        if (self && self->uid_ == uid) self->show(uid, relation);
    });
}
