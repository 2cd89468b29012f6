/*
 * Tests what a player wears and earns. Looks sets up a girl with some clothes and follows a piece
 * from the wardrobe's request through the server's answer to the picture on the figure;
 * AvatarStorePart holds what is worn, while avatars load their pictures in their own time. Wool
 * tests the invitation currency: binding an inviter, fetching a reward, cashing out and paging
 * through the history. Both change the server's world directly under its mutex, after which the
 * client has to ask again before it knows.
 */
#include "economy/avatar/avatar_manage.h"
#include "economy/avatar/avatar_store_ctrl.h"
#include "economy/avatar/avatar_store_part.h"
#include "economy/invite/x_coin_part.h"
#include "engine/elements/controls.h"
#include "engine/elements/skeleton.h"
#include "localserver/players/items.h"
#include "net/rpc/reply_head.h"
#include "tests/support/signed_in_player.h"
#include "ui/touch/util_button.h"

namespace {

using localserver::Currency;

constexpr int Beanie = 14001, Headphones = 14002, Sweater = 14036, Dress = 14044, Jeans = 14051, Fox = 13001;
constexpr int Girl = 2;

class Looks : public SignedInPlayer {
  protected:
    Looks() {
        {
            // The block ends the lock before the requests below, which the server has to answer.
            const std::lock_guard lock(server->world().mutex);
            server->world().database.run("UPDATE accounts SET gender = ? WHERE uid = ?", Girl, UserPart::Uid);
            // He came with them, as a boy.
            localserver::changeDress(server->world(), UserPart::Uid, Headphones, false);
            // Taken away, so that one piece is left that has to be bought before it can be worn.
            localserver::takeItems(server->world(), UserPart::Uid, Headphones, 1);
        }
        for (const int item : {Beanie, Sweater, Dress, Jeans, Fox}) own(item);
        run("SignIn");
        for (const char* step : {"GetAvatarStore", "AvatarStorePart::UpdateAvatarList"}) run(step);
    }

    /// The reply's code; -1 for none.
    static int wear(int part, bool on = true) {
        // Stays empty until the callback has run, which tells a missing reply, -1, from no answer
        // yet.
        std::optional<int> code;
        const auto answered = [&](const std::shared_ptr<Props::DressUpAvatarDressRsp>& reply) {
            code = reply ? codeOf(*reply, NoHead::IsFailure) : -1;
        };
        on ? wardrobe().ChangePart(part, answered) : wardrobe().CancelPart(part, answered);
        EXPECT_TRUE(stepUntil([&] { return code.has_value(); }));
        return code.value_or(-1);
    }
    /// The file that a doll has on its head.
    static std::string hatOf(const Game::game_avatar& doll) {
        const engine::SpritePtr picture = doll.node().at("spine").need<engine::SkeletonGraphic>().slotPicture("head");
        // Without a slash rfind gives npos, and npos + 1 is 0, so the whole name is returned.
        return picture ? picture->name.substr(picture->name.rfind('/') + 1) : "";
    }
    static AvatarManage::Avatar standing() {
        const AvatarManage::Avatar avatar = AvatarManage::CraeteAvatarGen(Girl, {});
        avatar->PutInto(add("stand"));
        // The skeleton loads later, and hatOf needs its node to exist.
        EXPECT_TRUE(stepUntil([&] { return avatar->node().find("spine"); }));
        return avatar;
    }
    static AvatarStorePart& wardrobe() { return AvatarStorePart::ins(); }
    /// What the client believes is what the server knows.
    static void expectServerAgrees() {
        // Copied, because the request below may replace avatarInfo. Only the places that the
        // client knew are compared.
        const auto before =
            std::map(wardrobe().avatarInfo->avatar_info().begin(), wardrobe().avatarInfo->avatar_info().end());
        run("GetAvatarStore");
        for (const auto& [place, part] : before) EXPECT_EQ(wardrobe().GetSlotPart(place), part) << place;
    }
};

TEST_F(Looks, APieceReplacesWhateverSitsInItsPlaces) {
    EXPECT_EQ(wear(Sweater), 0);
    EXPECT_EQ(wear(Jeans), 0);
    // The dress takes the places of both sweater and jeans. Putting the jeans on again therefore
    // has to clear the top as well, though jeans do not sit there.
    EXPECT_EQ(wear(Dress), 0);
    EXPECT_FALSE(wardrobe().isWear(Sweater));
    EXPECT_FALSE(wardrobe().isWear(Jeans));
    EXPECT_EQ(wear(Jeans), 0);
    EXPECT_EQ(wardrobe().GetSlotPart("top"), 0) << "the dress goes off everywhere";
    EXPECT_EQ(wear(Fox), 0);
    EXPECT_TRUE(wardrobe().isWear(Fox));
    EXPECT_FALSE(wardrobe().isWear(Jeans)) << "a whole doll hides all clothes";
    expectServerAgrees();
    EXPECT_EQ(wear(Beanie), 0);
    EXPECT_FALSE(wardrobe().isWear(Fox));
    expectServerAgrees();

    // A positive code is the server's refusal; -1 below is a lost reply. In either case what the
    // client believes must stay as it was.
    EXPECT_GT(wear(Headphones), 0) << "not his own";
    server->faults().order({.on = "DressUpAvatarDress", .how = localserver::Fault::How::drop});
    EXPECT_EQ(wear(Sweater), -1);
    EXPECT_TRUE(wardrobe().isWear(Beanie));
    EXPECT_FALSE(wardrobe().isWear(Sweater));
}

TEST_F(Looks, OfTwoQuickChoicesTheLastOneStays) {
    const AvatarManage::Avatar avatar = standing();
    // No frame is stepped between the choices, so their pictures may still be loading together and
    // finish in any order.
    avatar->ChangePart(Beanie);
    avatar->ChangePart(Headphones);
    avatar->ChangePart(Beanie);
    settle();
    EXPECT_EQ(hatOf(*avatar), "slot-head-01.png");
    avatar->ChangePart(Headphones);
    // The picture of the headphones may still be loading and must not arrive after the slot was
    // cleared.
    avatar->CancelPart("head");
    settle();
    EXPECT_NE(hatOf(*avatar), "slot-head-01.png");
    EXPECT_NE(hatOf(*avatar), "slot-head-02.png");

    const auto top = [&] { return avatar->node().at("spine").need<engine::SkeletonGraphic>().slotPicture("top"); };
    avatar->ChangePart(Sweater);
    settle();
    const engine::SpritePtr sweater = top();
    // The jeans push out the dress, which had pushed out the sweater; the sweater must not come
    // back with that.
    avatar->ChangePart(Dress);
    avatar->ChangePart(Jeans);
    settle();
    EXPECT_NE(top(), sweater) << "the dress had replaced it";
}

TEST_F(Looks, ClothesThatWereLostWithTheLineComeWhenItIsBack) {
    const AvatarManage::Avatar avatar = standing();
    server.stop();
    avatar->ChangePart(Beanie);
    // isDressed has to turn true although the hat is missing. After the restart the hat appears
    // without another call.
    ASSERT_TRUE(stepUntil([&] { return avatar->isDressed(); })) << "nobody waits for what may never come";
    EXPECT_NE(hatOf(*avatar), "slot-head-01.png");
    server.start();
    EXPECT_TRUE(stepUntil([&] { return hatOf(*avatar) == "slot-head-01.png"; }));
}

TEST_F(Looks, TheWardrobeSellsAndDresses) {
    using namespace HotFixProject::Controller;
    {
        const std::lock_guard lock(server->world().mutex);
        localserver::give(server->world(), UserPart::Uid, Currency::diamonds, 1000);
    }
    // The client learns of the new diamonds only by signing in again.
    run("SignIn");
    const auto panel = panels.Open<AvatarStoreCtrl>();
    ASSERT_TRUE(stepUntil([&] { return panel->State == HotFixProject::Manager::UIState::InitOver; }));
    const auto press = [](const engine::Node& cell, const char* button) {
        ASSERT_TRUE(cell.at(button).active()) << button;
        Util_Button::onClick(cell.at(button).need<engine::Button>());
    };
    // The second row of the table.
    const engine::Node& cell = *panel->gameObject->at("StoreMenu/list/Content").children().at(1);
    const int before = UserPart::Diamond();
    // The same cell is used throughout, so buying must update the row in place and not build a new
    // one.
    press(cell, "btn_buy");
    ASSERT_TRUE(stepUntil([&] { return cell.at("btn_put").active(); }));
    EXPECT_LT(UserPart::Diamond(), before);
    EXPECT_TRUE(cell.at("time/tx_per").active());
    press(cell, "btn_put");
    ASSERT_TRUE(stepUntil([&] { return cell.at("btn_off").active(); }));
    EXPECT_TRUE(wardrobe().isWear(Headphones));
    press(cell, "btn_off");
    ASSERT_TRUE(stepUntil([&] { return cell.at("btn_put").active(); }));
}

TEST_F(Looks, WhatIsTakenOffElsewhereStaysOnTheFigureThatTriesSomethingElse) {
    engine::Ref<engine::Node> screen;
    Manager::ResourceManager::LoadUI("ui/avatarstore.ab", "AvatarStorePanel", [&](auto loaded) { screen = loaded; });
    ASSERT_TRUE(stepUntil([&] { return screen; }));
    engine::Node& stand = screen->at("AvatarMenu/avatar");
    AvatarPreview preview(stand, screen->at("AvatarMenu/anmition"));
    // Looked up on each use, as the preview may put a new figure on the stand.
    const auto figure = [&]() -> const Game::game_avatar& {
        return stand.children().back()->need<Game::game_avatar>();
    };
    EXPECT_EQ(wear(Beanie), 0);
    preview.SetAvatarUI();
    ASSERT_TRUE(stepUntil([&] { return figure().isDressed(); }));
    preview.SetAvatar(false, Headphones, true);
    ASSERT_TRUE(stepUntil([&] { return hatOf(figure()) == "slot-head-02.png"; }));
    // The headphones have replaced the beanie on the figure, so taking the beanie off must not
    // touch them. The same goes for the fox, which was never on.
    preview.SetAvatar(false, Beanie, false);
    EXPECT_EQ(hatOf(figure()), "slot-head-02.png");
    preview.SetAvatar(true, Fox, false);
    settle();
    EXPECT_EQ(hatOf(figure()), "slot-head-02.png");
    preview.SetAvatar(false, Headphones, false);
    EXPECT_NE(hatOf(figure()), "slot-head-02.png");
}

TEST(TimeLeft, IsToldInDaysHoursAndMinutes) {
    // 90061 is 86400 + 3600 + 60 + 1: one day, one hour, one minute, and the last second is
    // dropped. Nothing left has a form of its own, with double zeros.
    EXPECT_EQ(AvatarStoreItem::timeLeft(90061), "1d:1:1");
    EXPECT_EQ(AvatarStoreItem::timeLeft(59), "0d:0:0");
    EXPECT_EQ(AvatarStoreItem::timeLeft(0), "0d:00:00");
}

class Wool : public SignedInPlayer {
  protected:
    Wool() { run("XCoinPart::Init"); }
    static XCoinPart& wool() { return XCoinPart::ins(); }

    /// Waits for the answer of a call.
    template <class Reply, class Call>
    static std::shared_ptr<Reply> ask(Call call) {
        std::shared_ptr<Reply> answer;
        bool answered = false;
        call([&](const std::shared_ptr<Reply>& reply) {
            answer = reply;
            answered = true;
        });
        EXPECT_TRUE(stepUntil([&] { return answered; }));
        return answer;
    }
};

TEST_F(Wool, ComesFromFriendsAndGoesForMoney) {
    {
        const std::lock_guard lock(server->world().mutex);
        // 7PU, bound below, is the friend's code, so his account has to get this number.
        ASSERT_EQ(localserver::accountOf(server->world(), "a friend", "us"), 10002);
        localserver::setNote(server->world(), UserPart::Uid, "invitation wool", 100);
    }
    ASSERT_EQ(wool().InviteCode(), "7PT");
    const double begun = UserPart::XCoin();
    ASSERT_TRUE(ask<Userinfo::BindUserInvtCodeRsp>([](auto answer) { wool().BindUserCode("7PU", answer); }));
    EXPECT_EQ(UserPart::XCoin(), begun + 50);
    EXPECT_EQ(wool().BindCode(), "7PU");
    wool().BindUserCode("7PU", [](const auto&) { ADD_FAILURE() << "there is only one inviter"; });

    // Init ran before the 100 was noted, so the client knows of no waiting wool until it runs
    // again. Then 50 for the inviter and 100 fetched make 150.
    EXPECT_FALSE(ask<UserCoin::ReceiveInvtRewardResp>([](auto answer) { wool().GetXCoin(answer); }))
        << "nothing is known to wait yet";
    run("XCoinPart::Init");
    ASSERT_TRUE(ask<UserCoin::ReceiveInvtRewardResp>([](auto answer) { wool().GetXCoin(answer); }));
    EXPECT_EQ(UserPart::XCoin(), begun + 150);
    EXPECT_EQ(wool().WaitReceiveWool(), 0);

    const auto cashOut = [](auto answer) { wool().ExchangeMoney(5000, "mia@wool.example", answer); };
    ASSERT_TRUE(ask<UserCoin::ApplyWoolExchangeMoneyResp>(cashOut));
    EXPECT_EQ(UserPart::XCoin(), begun + 150 - 5000);
    // Brings the balance from the server, to compare with the one the client worked out.
    run("SignIn");
    EXPECT_EQ(UserPart::XCoin(), begun + 150 - 5000) << "the server's books say the same";
}

TEST_F(Wool, ShowsTheHistoryPageByPage) {
    constexpr int Orders = 12;
    {
        const std::lock_guard lock(server->world().mutex);
        localserver::give(server->world(), UserPart::Uid, Currency::wool, Orders * 5000);
    }
    run("SignIn");
    for (int i = 0; i < Orders; ++i)
        ASSERT_TRUE(ask<UserCoin::ApplyWoolExchangeMoneyResp>(
            [](auto answer) { wool().ExchangeMoney(5000, "mia@wool.example", answer); }));
    const auto next = [] {
        std::optional<std::size_t> count;
        wool().NextHistory([&](const std::vector<XCoinPart::Order>* orders) { count = orders ? orders->size() : 0; });
        EXPECT_TRUE(stepUntil([&] { return count.has_value(); }));
        return count.value_or(0);
    };
    // Twelve orders in pages of ten: 10, then 2, then nothing.
    EXPECT_EQ(next(), 10u);
    EXPECT_EQ(next(), 2u);
    EXPECT_EQ(next(), 0u);
}

}  // namespace
