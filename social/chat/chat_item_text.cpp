/*
 * Shows a text message and fits its bubble and row to the words. RefreshData() has the words
 * measured, and fitBubble() runs as the callback that sets the sizes.
 */
#include "social/chat/chat_item_text.h"

#include <algorithm>
#include <utility>

#include "ui/look/head_panel.h"

namespace {

constexpr const char *Bubble = "chat/chatfram", *Words = "chat/chatfram/Text";
/// Of the words at most, and of the row when they fit on one line.
constexpr engine::Vec2 WordsSize{395, 50}, RowSize{750, 125};
constexpr engine::Vec2 BubbleEdge{72, 28}, SmallestBubble{90, 80};

}  // namespace

ChatItem_Text::ChatItem_Text(ChatMessage data, Sender sender) : data_(std::move(data)), sender_(std::move(sender)) {
    item_idx = data_->isOwn() ? Own : Friends;
}

void ChatItem_Text::RefreshData(engine::Node& view) {
    HeadPanel(view.at("Head")).LoadInterface(&sender_->basic_info());
    mManageTextSize_.Calculateout(data_->content.value_or(""), view.at(Words).need<engine::Text>(), WordsSize,
                                  [this] { fitBubble(); });
}

void ChatItem_Text::fitBubble() {
    const engine::Vec2 words = gameObject->at(Words).size();
    // Words of 395 by 100 give a bubble of 467 by 128 and a row 175 high; words of 10 by 50 get
    // the smallest bubble, 90 by 80.
    gameObject->at(Bubble).setSize(
        {std::max(words.x + BubbleEdge.x, SmallestBubble.x), std::max(words.y + BubbleEdge.y, SmallestBubble.y)});
    gameObject->setSize({RowSize.x, RowSize.y + words.y - WordsSize.y});
    // Called here and not in RefreshData(), because the row's height is settled only now.
    RefreshFinish();
}
