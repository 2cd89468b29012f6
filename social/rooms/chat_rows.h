/*
 * Declares the three kinds of chat row. Chat lines and requests share a base that shows the sender
 * and passes presses to the handler; the row about a given piece stands apart, as it names two
 * players and has nothing to press. Rows keep their message, so they can be filled again each time
 * they get a view.
 */
#pragma once

#include <memory>

#include "social/models/player_lookup.h"
#include "social/rooms/chat_menu.h"
#include "ui/look/manage_text_size.h"

/// A row that shows who it comes from.
class SenderRow : public ny_ScrollviewItem {
  public:
    void OnRecycle() override { lookup_.forget(); }

  protected:
    SenderRow(std::int64_t sender, VoiceRoom_ChatMenu::Handler handler)
        : sender_(sender), SendEvent(std::move(handler)) {}

    void showSender(engine::Node& view);

    // Fixed for the row's life, since the row belongs to one message.
    const std::int64_t sender_;
    VoiceRoom_ChatMenu::Handler SendEvent;

  private:
    PlayerLookup lookup_;
};

class ChatItem final : public SenderRow {
  public:
    // The base is built before data, so text->uid is read while text still holds the message.
    ChatItem(std::shared_ptr<VoiceChatText> text, VoiceRoom_ChatMenu::Handler handler)
        : SenderRow(text->uid, std::move(handler)), data(std::move(text)) {}

    void RefreshData(engine::Node& view) override;
    void OnRecycle() override;

  private:
    void fit(engine::Node& view);

    std::shared_ptr<VoiceChatText> data;
    // Has a callback pending until the text is measured; OnRecycle clears it.
    ManageTextSize mManageTextSize;
};

class GiftItem final : public SenderRow {
  public:
    // As in ChatItem, the uid is read before the request is moved into chatdata.
    GiftItem(std::shared_ptr<GiftChatText> request, VoiceRoom_ChatMenu::Handler handler)
        : SenderRow(request->uid, std::move(handler)), chatdata(std::move(request)) {}

    void RefreshData(engine::Node& view) override;
    void OnReceiveMsg(const std::string& msg, const engine::Data& data) override;

  private:
    /// Only who has such a piece can give one.
    void showButton();

    std::shared_ptr<GiftChatText> chatdata;
    /// The request is over.
    bool give = false;
};

class InfoItem final : public ny_ScrollviewItem {
  public:
    explicit InfoItem(std::shared_ptr<InfoChatText> told) : data(std::move(told)) {}

    void RefreshData(engine::Node& view) override;
    void OnRecycle() override;

  private:
    std::shared_ptr<InfoChatText> data;
    // One lookup for each name, so that both can be under way at once.
    PlayerLookup from_, to_;
};
