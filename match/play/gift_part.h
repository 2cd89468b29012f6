#pragma once

#include <cstdint>
#include <memory>

#include "core/hub/part_base.h"
#include "match_view/gifts/game_gift.h"
#include "protocol/match/vex_match3.pb.h"

/// Gifts between the players of a match. They are paid when the server says that they were given.
class GiftPart final : public PartBase {
  public:
    static GiftPart& ins();
    /// Hears the server from now on.
    void Init();
    void OnPartEvent(PartEvent e, const engine::Data& data) override;

    static void SendGift(std::int64_t to, int gift);
    void ReceieGift(const VexMatch3::InGameGameGiftRsp& message);
    /// Takes over what a gift has cost and brought the player, if it was his. False when there is no such gift.
    static bool settle(std::int64_t from, std::int64_t to, int gift, std::uint64_t amount);

    /// Of the scene that shows; none between two.
    std::weak_ptr<Game::game_gift> giftpanel;

  private:
    void PlayGift(const VexMatch3::InGameGameGiftRsp& message) const;
};
