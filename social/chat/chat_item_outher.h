#pragma once

#include <memory>

#include "protocol/common/common.pb.h"
#include "social/models/chat_records.h"
#include "ui/lists/ny_scrollview.h"

/// An invitation into a room for two, or a piece of a prop or a map that was given away.
class ChatItem_Outher final : public ny_ScrollviewItem {
  public:
    /// The list's templates.
    enum Kind { Friends = 0, Own = 1 };
    /// Told with an invitation that has replaced the last one.
    static constexpr const char* Changed = "updata";
    using Sender = std::shared_ptr<const Common::UserInfo>;

    ChatItem_Outher(ChatMessage data, Sender sender);

    void RefreshData(engine::Node& view) override;
    void OnReceiveMsg(const std::string& msg, const engine::Data& data) override;

  private:
    void showInvitation() const;
    void showPiece(engine::Node& view) const;
    void showTitle(int text) const;

    ChatMessage e_data_;
    Sender sender_;
};
