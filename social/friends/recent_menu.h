#pragma once

#include <memory>

#include "protocol/social/buddy.pb.h"
#include "ui/lists/scroll_view_multi.h"

/// Against whom the player has played lately, the latest first.
class RecentMenu {
  public:
    explicit RecentMenu(engine::Node& root);

    /// Asks the server; the list stays as it is when it does not answer.
    void LoadInterface();
    /// Somebody has become a friend.
    void update(const engine::Data& changed) { list_.ToItemEvent(Changed, changed); }

  private:
    class RecentItem final : public BaseItem {
      public:
        void Awake() override;
        void Init(const Common::UserInfo& player);
        void ReceiveEvent(const std::string& event, const engine::Data& data) override;

      private:
        void follow();
        void showFollowed();

        std::shared_ptr<Buddy::GameBuddyInfo> info_;
    };
    static constexpr const char* Changed = "updata";

    engine::Ref<engine::Node> root_;
    ScrollView_Multi<RecentItem> list_;
};
