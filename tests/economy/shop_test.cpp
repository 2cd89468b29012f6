/*
 * Buys from the store as a signed-in player and checks the toasts, the answers and the shelves on
 * the screen. A balance is written into the server's database and reaches the client by signing in
 * again; purchases then go through StorePart, and the screen is the one StoreCtrl opens. Counts of
 * what was bought are set on the client, and the open shelves follow them when CHANGE_STORELIMIT
 * is sent. Answers from the server need stepUntil, while refusals by the client come at once.
 */
#include "account/account_link.h"
#include "account/timer_part.h"
#include "core/content/content_ids.h"
#include "core/hub/native_bridge.h"
#include "economy/avatar/avatar_part.h"
#include "economy/rewards/goods_ctrl.h"
#include "economy/shop/store_ctrl.h"
#include "engine/elements/controls.h"
#include "engine/elements/text.h"
#include "tests/support/signed_in_player.h"

namespace {

using HotFixProject::Controller::StoreCtrl;

class Shop : public SignedInPlayer {
  protected:
    Shop() {
        AccountLink::instance().toast = [this](int text) { toasts.push_back(text); };
        run("GetStorBuyAmout");
    }
    // The toast handlers refer to this fixture and to locals of the tests, so the shared link is
    // emptied before they are gone.
    ~Shop() override { AccountLink::instance() = {}; }

    void setBalance(int coins, int diamonds) {
        {
            // The inner block lets go of the mutex before the sign-in below, which needs the
            // server to answer.
            const std::lock_guard lock(server->world().mutex);
            server->world().database.run("UPDATE accounts SET coins = ?, diamonds = ? WHERE uid = ?", coins, diamonds,
                                         UserPart::Uid);
        }
        run("SignIn");
    }
    /// In the store's screen, which it opens.
    const engine::Node& shelfOf(int row) {
        const auto panel = panels.Open<StoreCtrl>();
        // The shelves can be counted only when the panel has finished its set-up.
        EXPECT_TRUE(stepUntil([&] { return panel->State == HotFixProject::Manager::UIState::InitOver; }));
        const auto offered = StorePart::GetStoreData();
        // Shelves are counted from the end: of 5 offers, the one at index 3 is 2 from the end, and
        // so is its shelf. This needs one shelf for each offer, in the same order, and a row that
        // is on offer.
        const auto place = std::ranges::find(offered, row, [](const StorePart::Row& offer) { return offer->ID; });
        // The shelves come after the ribbon.
        return **(panel->gameObject->at("ScrollView/Content/ContentProp").children().end() - (offered.end() - place));
    }
    static StorePart::Row row(int id) { return DataManager::GetConfig<Config::data_04_Store>(id); }

    std::vector<int> toasts;
};

TEST_F(Shop, OffersOtherBoostersEachDay) {
    // The first booster goes by the day modulo 2, the other two by the day modulo 3. Day 5 leaves
    // 1 and 2, hence 103 with 108 and 109.
    const std::map<int, std::vector<int>> days{
        {0, {102, 104, 106}}, {1, {103, 105, 107}}, {2, {102, 108, 109}}, {5, {103, 108, 109}}};
    for (const auto& [day, boosters] : days) EXPECT_EQ(StorePart::boostersOf(day), boosters) << day;
}

TEST_F(Shop, TheLimitCountsBeforeTheBalance) {
    constexpr int Chest = 1025, LimitReached = 199_text, TooDear = 72_text;
    constexpr std::size_t Price = 0;
    // Price picks the first entry of Cost, whose second number is the amount, here in diamonds.
    const int price = row(Chest)->Cost[0][1], limit = row(Chest)->Limit;
    // The optional tells "no" from "no answer yet". Nothing is stepped in between, so a refusal
    // has to come before BuyStore returns.
    const auto refused = [&] {
        std::optional<bool> bought;
        StorePart::BuyStore(Price, row(Chest), [&](bool success) { bought = success; });
        return bought == false;
    };
    setBalance(0, price - 1);
    EXPECT_TRUE(refused());
    setBalance(0, price);
    // Leaves exactly one chest for today, which the purchase below uses up.
    StorePart::SetStoryAmout(Chest, limit - 1);
    bool bought = false;
    StorePart::BuyStore(Price, row(Chest), [&](bool success) { bought = success; });
    ASSERT_TRUE(stepUntil([&] { return bought; })) << "exactly enough is enough";
    // Now both reasons to refuse apply, and the last toast must be the one about the limit.
    setBalance(0, 0);
    EXPECT_TRUE(refused());
    EXPECT_EQ(toasts, (std::vector{TooDear, LimitReached}));
}

TEST_F(Shop, ASecondTapOnAHeadBuysNothing) {
    constexpr int Head = 10011, Bought = 106_text;
    setBalance(10'000, 0);
    int answers = 0;
    AccountLink::instance().toastOfCode = [](int code) { ADD_FAILURE() << "refused with " << code; };
    // Both taps come before any frame is stepped, so the second one meets a purchase that is still
    // unanswered.
    for (int tap = 0; tap < 2; ++tap) StorePart::BuyStore(0, row(Head), [&](bool) { ++answers; });
    ASSERT_TRUE(stepUntil([&] { return answers > 0; }));
    // Gives a second answer the time to arrive, if there were one.
    settle();
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(toasts, std::vector{Bought});
}

TEST_F(Shop, CountsDownWhatIsSoldOutForToday) {
    constexpr int Chest = 1025;
    setBalance(0, 1000);
    const engine::Node& tag = shelfOf(Chest).at("btn_Buy");
    EXPECT_TRUE(tag.need<engine::Button>().interactable());
    // Changes only the count; the tag, fetched while the chest could still be bought, is brought
    // up to date by the event.
    StorePart::SetStoryAmout(Chest, row(Chest)->Limit);
    PartMgr::Event(PartEvent::CHANGE_STORELIMIT);
    EXPECT_FALSE(tag.need<engine::Button>().interactable());
    EXPECT_TRUE(tag.at("no").active());
    // The colon at index 2 means two digits before it, as in "07:30".
    EXPECT_EQ(std::string(tag.at("Text").need<engine::Text>().text()).find(':'), 2u) << "hours and minutes";
    EXPECT_FALSE(tag.at("dia").active());
}

TEST_F(Shop, WhatCostsMoneyIsOfferedAsSoonAsThePhoneHasListedIt) {
    SDK::Coffer::Init();
    // The list is shared and may hold goods of an earlier test.
    SDK::Coffer::goodsList.clear();
    shelfOf(row(1025)->ID);  // opens it
    const engine::Node& shelf = panels.GetCtrl<StoreCtrl>(false)->gameObject->at("ScrollView/Content/ContentCion");
    // The screen is already open, so the new shelf has to appear in it without opening it again.
    const std::size_t before = shelf.children().size();
    nyFramework::nyNative::SendToGame(R"({"key": "coffer", "method": "init_goods", "channels": [1],
        "1": [{"name": "a", "goodsId": 1, "gPrice": "$1", "ticket": "10"}]})");
    EXPECT_EQ(shelf.children().size(), before + 1);
}

TEST_F(Shop, TheHeadThatHeHasKeepsItsPrice) {
    constexpr int Head = 10011;
    // Rich enough for the head, so the balance cannot be what locks the button.
    setBalance(10'000, 1000);
    const engine::Node& tag = shelfOf(Head).at("btn_Buy");
    AvatarPart::ins().AddGameDoll(Head);
    PartMgr::Event(PartEvent::CHANGE_STORELIMIT);
    EXPECT_FALSE(tag.need<engine::Button>().interactable());
    EXPECT_TRUE(tag.at("no").active());
    EXPECT_TRUE(tag.at("coin").active()) << "a number alone says nothing";
}

}  // namespace
