/*
 * Sets up the follow button beside a player and handles its press. offerToFollow starts with a
 * disabled button and asks for the relation; only when the answer says that he isn't followed yet
 * does the button invite, and a press then sends the request through follow.
 */
#include "match/result/follow_offer.h"

#include <memory>

#include "account/social_part.h"
#include "account/user_part.h"
#include "core/tools/loger.h"
#include "engine/elements/controls.h"
#include "engine/host/window.h"
#include "ui/touch/follow_button.h"
#include "ui/touch/util_button.h"

namespace {

void follow(engine::Node& node, std::int64_t uid) {
    // Disabled at once, so that a second press can't send another request. It is enabled again
    // here only if the answer says that he is still not followed.
    node.need<engine::Button>().setInteractable(false);
    const auto answered = [button = engine::Ref(node)](Common::FollowRelation relation) {
        Loger::Debug("关注：" + Common::FollowRelation_Name(relation));
        if (!button) return;
        if (relation == Common::FollowActionUnKnown) return button->need<engine::Button>().setInteractable(true);
        celebrateFollowing(*button, [button] { button->at("spin").setActive(false); });
    };
    SocialPart::ins().FollowFriend(uid, answered, true);
}

}  // namespace

void offerToFollow(engine::Node& node, std::int64_t uid) {
    // The tutorial's rival is nobody who could be followed, but his heart looks like everybody's.
    constexpr std::int64_t Scripted = 0;
    node.setActive(uid != UserPart::Uid);
    node.at("spin").setActive(uid == Scripted);
    node.need<engine::Button>().setInteractable(false);
    if (!node.active() || uid == Scripted) return;
    Util_Button::Register(node.need<engine::Button>(), [&node, uid] { follow(node, uid); });
    // Shared, because the answer may come after this function has returned. It is set even if the
    // button has gone or he is followed already, so any answer ends the wait below.
    const auto known = std::make_shared<bool>();
    SocialPart::ins().LookAccountUserInfo(uid,
                                          [button = engine::Ref(node), known](const SocialPart::PlayerInfo& player) {
                                              *known = true;
                                              if (button && player->relation() == Common::FollowActionUnKnown)
                                                  inviteToFollow(*button);
                                          });
    // Until then his heart looks like a friend's.
    constexpr double Moment = .4;
    engine::keepPicture([known] { return *known; }, Moment);
}
