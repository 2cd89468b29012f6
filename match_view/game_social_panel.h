#pragma once

#include <functional>
#include <vector>

#include "core/hub/frame_hub.h"
#include "engine/elements/prepared_pictures.h"
#include "match_view/expression_penel.h"
#include "match_view/gifts/game_gift.h"

/// What players do to each other beside the board: emotes and gifts.
struct GameSocialPanel {
    /// Below the root: "ExpressionPenel", "game_gift", and in "playerbtn" a button for each seat.
    GameSocialPanel(engine::Node& root, std::function<void(int emote)> sendEmote, Game::game_gift::Send sendGift)
        : mExpressionPenel(root.at("ExpressionPenel"), std::move(sendEmote)),
          mGameGiftPanel(root.at("game_gift"), root.at("playerbtn"), std::move(sendGift)) {
        // One sheet would cover half of the other.
        mExpressionPenel.opening = [this] { mGameGiftPanel.CloseSheet(); };
        mGameGiftPanel.opening = [this] { mExpressionPenel.CloseSheet(); };
        keepReady({root.at("ExpressionPenel"), root.at("game_gift")});
    }
    GameSocialPanel(const GameSocialPanel&) = delete;
    GameSocialPanel& operator=(const GameSocialPanel&) = delete;

    /// Those who sit there now, in the order of their seats.
    void LoadPlayerInfo(const std::vector<Common::UserBasicInfo>& players) {
        mExpressionPenel.LoadPlayerInfo(players);
        mGameGiftPanel.LoadPlayerInfo(players);
    }

    ExpressionPenel mExpressionPenel;
    Game::game_gift mGameGiftPanel;

  private:
    /// What others send comes without notice, and pictures that nobody has seen for a minute are given back.
    void keepReady(const std::vector<engine::Ref<engine::Node>>& views) {
        constexpr float HalfAMinute = 30;
        const auto prepare = [views](int) {
            for (const engine::Ref<engine::Node>& view : views)
                if (view) engine::preparePictures(*view);
        };
        nyFramework::ny_update::doInterval(timers_, prepare, HalfAMinute);
    }

    nyFramework::Timers timers_;
};
