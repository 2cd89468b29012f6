#pragma once

#include <memory>

#include "protocol/common/common.pb.h"
#include "social/models/chat_records.h"
#include "ui/lists/ny_scrollview.h"
#include "ui/look/manage_text_size.h"

/// Somebody's words in a bubble, with his head beside it.
class ChatItem_Text final : public ny_ScrollviewItem {
  public:
    /// The list's templates.
    enum Kind { Friends = 2, Own = 3 };
    using Sender = std::shared_ptr<const Common::UserInfo>;

    ChatItem_Text(ChatMessage data, Sender sender);

    void RefreshData(engine::Node& view) override;
    void OnRecycle() override { mManageTextSize_.Clear(); }

  private:
    void fitBubble();

    ChatMessage data_;
    Sender sender_;
    ManageTextSize mManageTextSize_;
};
