#pragma once

#include <memory>

#include "social/friends/friends_menu.h"
#include "social/friends/look_uid_menu.h"
#include "social/friends/message_menu.h"
#include "social/friends/recent_menu.h"
#include "ui/panels/base_panel_ctrl.h"

namespace HotFixProject::Controller {

/// The lobby's screen about others: friends, private chats and the latest opponents.
class SocialCtrl final : public BasePanelCtrl {
  public:
    static constexpr const char* ClassName = "SocialCtrl";

    void Init() override;
    void Open() override;
    void Destroy() override;
    void OnPartEvent(PartEvent e, const engine::Data& data) override;

  private:
    void bindTabs();
    void bindQuestion(const char* menu, std::function<void()> confirmed);
    void unfollow();
    void removeChat();
    /// Whoever has unread messages sees them first.
    void showUnread();

    std::unique_ptr<FriendsMenu> friends_;
    std::unique_ptr<MessageMenu> messages_;
    std::unique_ptr<RecentMenu> recent_;
    std::unique_ptr<LookUidMenu> lookUid_;
    /// Whom the open question is about.
    SocialPart::Friend unfollowing_;
    std::int64_t removedChat_ = 0;
};

}  // namespace HotFixProject::Controller
