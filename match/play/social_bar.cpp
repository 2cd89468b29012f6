/*
 * Builds one GameSocialPanel on a scene's root, sends what is picked there through ChatPart and
 * GiftPart, and lends both parts its halves until the root is destroyed.
 */
#include "match/play/social_bar.h"

#include "match/play/chat_part.h"
#include "match/play/gift_part.h"
#include "match_view/game_social_panel.h"

void bindSocialBar(engine::Node& root) {
    auto panel = std::make_shared<GameSocialPanel>(
        root, [](int emote) { ChatPart::ins().SendExpressionInfo(emote); }, GiftPart::SendGift);
    // These aliasing pointers point at a member but count as owners of the whole panel.
    ChatPart::ins().expressionPanel = std::shared_ptr<ExpressionPenel>(panel, &panel->mExpressionPenel);
    GiftPart::ins().giftpanel = std::shared_ptr<Game::game_gift>(panel, &panel->mGameGiftPanel);
    root.onDestroy([panel]() mutable {
        ChatPart::ins().Clear();
        panel.reset();
    });
}
