#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "account/social_part.h"
#include "account/user_part.h"

/// Asks who a player is, for something that may be gone, or show somebody else, when the answer comes: only the answer
/// to its last question reaches it.
class PlayerLookup {
  public:
    PlayerLookup() = default;
    PlayerLookup(const PlayerLookup&) = delete;
    PlayerLookup& operator=(const PlayerLookup&) = delete;

    /// The player's own card is there at once.
    void card(std::int64_t uid, std::function<void(const Common::UserBasicInfo&)> show) {
        forget();
        if (uid == UserPart::Uid) return show(UserPart::userinfo->basic_info());
        account(uid, [show = std::move(show)](const SocialPart::PlayerInfo& player) {
            show(player->user_info().basic_info());
        });
    }
    void account(std::int64_t uid, SocialPart::Looked show) {
        question_ = std::make_shared<SocialPart::Looked>(std::move(show));
        SocialPart::ins().LookAccountUserInfo(
            uid, [question = std::weak_ptr(question_)](const SocialPart::PlayerInfo& player) {
                // Kept alive: it may ask again.
                if (const auto asked = question.lock()) (*asked)(player);
            });
    }
    void forget() { question_ = nullptr; }

  private:
    std::shared_ptr<SocialPart::Looked> question_;
};
