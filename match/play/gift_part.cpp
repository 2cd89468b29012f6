/*
 * Sends gifts and carries out those the server reports. Init hooks one handler to the gift
 * response; it passes each good answer to ReceieGift, which first settles the balances and then
 * lets the gift fly over the match. Sending changes no balance, since SendGift only asks. The gift
 * panel is held weakly, so a gift that arrives while no scene shows is still settled but not
 * played.
 */
#include "match/play/gift_part.h"

#include <algorithm>

#include "account/user_part.h"
#include "board/session/game_part.h"
#include "core/content/config_rows.h"
#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/tools/loger.h"
#include "match_view/match_screen.h"
#include "net/socket/network_manager.h"
#include "net/socket/push_routes.h"
#include "progress/season_part.h"

namespace {

/// What a balance is after something has been paid from it.
int after(int balance, std::int64_t paid) {
    // The difference is taken in 64 bits and stops at zero: 30 minus 50 gives 0, not -20.
    return static_cast<int>(std::max<std::int64_t>(balance - paid, 0));
}

}  // namespace

GiftPart& GiftPart::ins() {
    static GiftPart part;
    return part;
}

void GiftPart::Init() {
    for (const PartEvent event : {PartEvent::CHANGE_COIN, PartEvent::CHANGE_DIAMOND, PartEvent::UPDATE_USERINFO})
        AddPartListner(event);
    // A refusal opens the error on the panel, if there is one, and settles nothing. A success
    // whose message has another type is dropped.
    PushRoutes::instance().onGame(GameCommon::MsInGameGiftRsp, [this](auto, const auto& message, int code) {
        const auto panel = giftpanel.lock();
        const auto gift = std::dynamic_pointer_cast<VexMatch3::InGameGameGiftRsp>(message);
        if (code != 0 && panel) panel->OpenError(code);
        if (code == 0 && gift) ReceieGift(*gift);
    });
}

void GiftPart::OnPartEvent(PartEvent, const engine::Data&) {
    if (const auto panel = giftpanel.lock()) panel->UpdataCost();
}

void GiftPart::SendGift(std::int64_t to, int gift) {
    Loger::Debug("送礼物！！！！");
    const auto request = std::make_shared<VexMatch3::InGameGameGiftReq>();
    request->set_to_uid(to);
    request->set_gift_id(gift);
    request->set_amount(1);
    HotFixProject::Manager::NetworkManager::SendGameMsg(GameCommon::MsInGameGiftReq, request);
}

void GiftPart::ReceieGift(const VexMatch3::InGameGameGiftRsp& message) {
    if (settle(message.from_uid(), message.to_uid(), static_cast<int>(message.gift_id()), message.amount()))
        PlayGift(message);
}

bool GiftPart::settle(std::int64_t from, std::int64_t to, int id, std::uint64_t amount) {
    constexpr std::uint64_t Most = 1'000'000;
    const auto gift = DataManager::GetConfig<Config::data_14_gamegift>(id);
    if (!gift) return false;
    // The cap comes before the cast, so an amount beyond the signed range can't turn negative and
    // add coins instead of taking them.
    const auto count = static_cast<std::int64_t>(std::min(amount, Most));
    // This test and the one for the receiver are separate, so a gift to oneself both costs and
    // brings.
    if (from == UserPart::Uid) {
        // A Cost is an item and a price per piece. With a list of any other length nothing is
        // charged, though the wealth still grows. At a price of 10, three pieces take 30.
        const bool priced = gift->Cost.size() == 2;
        if (priced && gift->Cost[0] == 1_item) UserPart::Coin(after(UserPart::Coin(), count * gift->Cost[1]));
        if (priced && gift->Cost[0] == 5_item) UserPart::Diamond(after(UserPart::Diamond(), count * gift->Cost[1]));
        UserPart::Wealth(UserPart::Wealth() + count * gift->wealth);
        SeasonPart::ins().LatestWealth += count * gift->wealth;
    }
    if (to == UserPart::Uid) {
        UserPart::Charm(UserPart::Charm() + count * gift->charm);
        SeasonPart::ins().LatestCharm += count * gift->charm;
    }
    return true;
}

void GiftPart::PlayGift(const VexMatch3::InGameGameGiftRsp& message) const {
    /// Nobody can tell more than these apart, and a client that claims thousands must not stop the others.
    constexpr std::uint64_t MostShown = 10;
    const auto panel = giftpanel.lock();
    const auto screen = std::dynamic_pointer_cast<Game::match_screen>(GamePart::view());
    if (!panel || !screen) return;
    const Game::game_avatar *from = screen->avatarOf(message.from_uid()), *to = screen->avatarOf(message.to_uid());
    if (!from) return Loger::Error("from id error:" + std::to_string(message.from_uid()));
    if (!to) return Loger::Error("to id error:" + std::to_string(message.to_uid()));
    // The scene may be gone when this is called, so it keeps a weak screen and a uid and looks the
    // doll up again.
    const auto cheer = [shown = std::weak_ptr(screen), uid = message.to_uid()] {
        const auto match = shown.lock();
        if (Game::game_avatar* glad = match ? match->avatarOf(uid) : nullptr) glad->PlayTurn();
    };
    for (std::uint64_t i = 0; i < std::min(message.amount(), MostShown); ++i)
        panel->pool.PlayGift(static_cast<int>(message.gift_id()), &from->node(), to->node(), cheer);
}
