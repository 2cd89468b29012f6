#pragma once

#include <memory>
#include <string>

#include "economy/owned/back_pack_panel.h"
#include "social/models/chat_room_part.h"
#include "ui/lists/ny_scrollview.h"
#include "ui/panels/closable_ctrl.h"

namespace HotFixProject::Controller {

/// The private chat with ChatRoomPart's partner: what the two have written, an invitation to play, and the backpack for
/// giving pieces away.
class ChatRoomCtrl final : public ClosableCtrl {
  public:
    static constexpr const char* ClassName = ChatRoomPart::Screen;

    void Init() override;
    void Open() override;
    void Close() override;
    void Destroy() override;
    void OnMessage(int msgId, const engine::Data& msg) override;

  private:
    void bindInput();
    void typed(const std::string& text);
    /// What was begun earlier, or came back.
    void showUnsent();
    void showSendButton(const std::string& text);
    void send(const std::string& text);

    void showFriend();
    void showMessages();
    static ny_Scrollview::ItemPtr rowOf(const ChatMessage& message);

    void invite();
    void showBackpack(bool open);
    void give(const PackagePart::Entry& piece);

    void fitKeyboard();
    void leaveChat();

    engine::Vec2 barSize_;
    std::unique_ptr<ny_Scrollview> list_;
    std::unique_ptr<BackPackPanel> backpack_;
};

}  // namespace HotFixProject::Controller
