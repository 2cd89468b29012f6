/*
 * Plays gifts, emotes and the end of a match on the real match scene, without a server: the
 * messages are built here and handed straight to the parts that would receive them. The fixture
 * signs in a player with 1000 coins and 10 diamonds, opens a match of two and hooks its panels
 * into ChatPart and GiftPart. Those parts, like UserPart and MatchPart, are shared by the whole
 * program, so the destructor puts their state back. Time moves on only through pass().
 */
#include "account/user_part.h"
#include "core/content/content_ids.h"
#include "match/play/chat_part.h"
#include "match/play/gift_part.h"
#include "match/play/hud_panels.h"
#include "match/result/result_screen.h"
#include "match/search/match_part.h"
#include "tests/support/game_tables.h"
#include "tests/support/screen_fixture.h"

namespace {

constexpr std::int64_t Own = QuietLink::own, Rival = 2, Stranger = 99;

/// Emotes and gifts in a match of two, and what the player has after it.
class Company : public ScreenTest {
  protected:
    Company() {
        UserPart::Uid = Own;
        UserPart::userinfo = std::make_shared<Common::UserInfo>();
        UserPart::userinfo->mutable_basic_info()->set_uid(Own);
        UserPart::Coin(1000);
        UserPart::Diamond(10);
        // The scene has to be open before the panels are made, because they are built on nodes of
        // its canvas.
        open(2);
        std::vector<Common::UserBasicInfo> cards(2);
        cards[0].set_uid(Own);
        cards[1].set_uid(Rival);
        emotes = std::make_shared<ExpressionPenel>(canvas->at("ExpressionPenel"), [](int) {});
        gifts = std::make_shared<Game::game_gift>(canvas->at("game_gift"), canvas->at("playerbtn"),
                                                  [this](std::int64_t uid, int gift) {
                                                      sent = {uid, gift};
                                                  });
        // Both panels learn who plays before a message comes. The order of the cards gives the
        // seats: the player is 1, the rival 2.
        emotes->LoadPlayerInfo(cards);
        gifts->LoadPlayerInfo(cards);
        // The parts must know their panels first, since the messages of the tests go to the parts
        // and not to the panels.
        ChatPart::ins().expressionPanel = emotes;
        GiftPart::ins().giftpanel = gifts;
        GiftPart::ins().Init();
    }
    // What the tests change in the shared parts would otherwise reach the next test, such as a bet
    // or the type of play left by the last result.
    ~Company() override {
        ChatPart::ins().Clear();
        MatchPart::ins().coinCount = 0;
        MatchPart::ins().gamePlayType = Common::GptIntegral;
        UserPart::Uid = 0;
        UserPart::userinfo = nullptr;
    }

    static void give(std::int64_t from, std::int64_t to, int gift, std::uint64_t amount) {
        VexMatch3::InGameGameGiftRsp message;
        message.set_from_uid(from);
        message.set_to_uid(to);
        message.set_gift_id(gift);
        message.set_amount(amount);
        GiftPart::ins().ReceieGift(message);
    }
    // Counts the nodes a pool has ever been given, resting ones included, while seen() counts
    // those that are active now. A pool that reuses its nodes grows in the second number but not
    // in the first.
    std::size_t made(const char* pool) const { return canvas->at(pool).children().size(); }
    std::size_t seen(const char* pool) const {
        return static_cast<std::size_t>(
            std::ranges::count_if(canvas->at(pool).children(), [](const auto& node) { return node->active(); }));
    }

    GameTables tables;
    std::shared_ptr<ExpressionPenel> emotes;
    std::shared_ptr<Game::game_gift> gifts;
    std::pair<std::int64_t, int> sent;
};

TEST_F(Company, AGiftIsPaidWhenItIsGivenAndReturnsToItsPool) {
    constexpr const char *Flying = "game_gift/giftpool", *Values = "game_gift/valuepool";
    struct Case {
        std::int64_t from, to;
        int gift;
        std::uint64_t amount;
        int coins, diamonds, wealth, charm;
        std::size_t shown;
    };
    // A gift 5002 costs 300 coins, so three take 900 and bring 9 wealth. Who receives pays nothing
    // and gains charm: 12 for one 5004, which costs its giver 10 diamonds. Of 999 gifts only ten
    // are shown, though all count. A gift to a stranger is paid but has nowhere to fly, and an
    // amount of zero or an unknown gift changes nothing.
    const Case cases[] = {
        {Own, Rival, 5002, 3, -900, 0, 9, 0, 3},    {Rival, Own, 5004, 1, 0, 0, 0, 12, 1},
        {Own, Rival, 5004, 1, 0, -10, 12, 0, 1},    {Rival, Own, 5001, 999, 0, 0, 0, 999, 10},
        {Own, Stranger, 5003, 1, -200, 0, 2, 0, 0}, {Own, Rival, 5002, 0, 0, 0, 0, 0, 0},
        {Own, Rival, 4711, 1, 0, 0, 0, 0, 0},
    };
    for (const Case& c : cases) {
        UserPart::Coin(1000);
        UserPart::Diamond(10);
        // Coins and diamonds are set anew for each case, but wealth and charm add up over the
        // cases, so they are compared by their difference.
        const std::int64_t wealth = UserPart::Wealth(), charm = UserPart::Charm();
        give(c.from, c.to, c.gift, c.amount);
        EXPECT_EQ(UserPart::Coin(), 1000 + c.coins) << c.gift;
        EXPECT_EQ(UserPart::Diamond(), 10 + c.diamonds) << c.gift;
        EXPECT_EQ(UserPart::Wealth() - wealth, c.wealth) << c.gift;
        EXPECT_EQ(UserPart::Charm() - charm, c.charm) << c.gift;
        EXPECT_EQ(seen(Flying), c.shown) << c.gift;
        // Long enough for every flight to end, so the next case starts with an empty sky.
        pass(7);
        EXPECT_EQ(seen(Flying), 0u) << c.gift;
    }
    // The cases have already had ten gifts in the air at once, so six more in two groups of three
    // must find enough resting nodes and make none.
    const std::size_t flown = made(Flying), risen = made(Values);
    for (const int gift : {5002, 5001}) {
        give(Rival, Own, gift, 3);
        pass(7);
    }
    EXPECT_EQ(made(Flying), flown) << "they are used again";
    EXPECT_EQ(made(Values), risen);
}

TEST_F(Company, AGiftMayOutliveItsMatch) {
    give(Own, Rival, 5002, 1);
    // The gift is still under way when the test lets go of its panel.
    pass(.8f);
    gifts.reset();
    pass(7);
    give(Own, Rival, 5002, 1);
    // Two gifts of 300 from 1000 leave 400: the one under way and the one given after the panel
    // went are both paid.
    EXPECT_EQ(UserPart::Coin(), 400) << "paid all the same";
    // The coins alone would not show an animation that reached for a node that is gone, so the log
    // is searched for that error.
    for (const LogLines::Line& line : log.lines())
        EXPECT_EQ(line.text.find(engine::GoneError().what()), line.text.npos) << line.text;
}

TEST_F(Company, EmotesPlayOverTheirSender) {
    const auto playing = [this](int seat) {
        return shown("ExpressionPenel/user/" + std::to_string(seat) + "/GetExpression");
    };
    const auto hear = [](std::int64_t uid, const std::string& data, VexMatch3::InGameChatType type) {
        VexMatch3::InGameChatRsp message;
        message.set_uid(uid);
        message.set_data(data);
        message.set_type(type);
        ChatPart::ins().ReceiveChatInfo(message);
    };
    hear(Own, "4", VexMatch3::IgctExpression);
    EXPECT_FALSE(playing(1)) << "the own one has played when it was chosen";
    // Empty, no number, a number with a tail, and a number that belongs to no emote. The barrage
    // and the stranger after them carry a valid 4, so there it must be the type or the sender that
    // is refused.
    for (const char* nonsense : {"", "x", "4x", "4711"}) hear(Rival, nonsense, VexMatch3::IgctExpression);
    hear(Rival, "4", VexMatch3::IgctBarrage);
    hear(Stranger, "4", VexMatch3::IgctExpression);
    EXPECT_FALSE(playing(2));
    hear(Rival, "4", VexMatch3::IgctExpression);
    EXPECT_TRUE(playing(2));
    EXPECT_FALSE(playing(1));
    // The second emote starts one second after the first. At 2.5 seconds it has run for 1.5 and
    // must still be seen, so the end of the first may not hide it; at 4 seconds it has run for 3
    // and is over.
    pass(1);
    hear(Rival, "8", VexMatch3::IgctExpression);
    pass(1.5f);
    EXPECT_TRUE(playing(2)) << "the newer one takes its time";
    pass(1.5f);
    EXPECT_FALSE(playing(2));
}

TEST_F(Company, TheSocialPanelShowsWhatItIsTold) {
    using HotFixProject::Controller::GameSocialCtrl;
    // This controller loads its own panels on the same canvas and is driven by messages, where the
    // tests above go through the parts.
    GameSocialCtrl panel;
    panel.OnLoadDown(*canvas);
    const auto players = std::make_shared<std::vector<VexMatch3::PlayerInfo>>(2);
    for (int i = 0; i < 2; ++i) (*players)[static_cast<std::size_t>(i)].mutable_usr_basic_info()->set_uid(i + 1);
    // The players have to be known before a chat message can find the seat of its sender.
    panel.OnPartEvent(PartEvent::GAME_LOADPALYER, players);
    const auto plays = [this](int seat) {
        return shown("ExpressionPenel/user/" + std::to_string(seat) + "/GetExpression");
    };
    panel.OnMessage(GameSocialCtrl::ShowEmote, std::make_shared<ChatPart::expressiondata>(1, 4));
    EXPECT_TRUE(plays(1));
    EXPECT_FALSE(plays(2));
    const auto chat = std::make_shared<VexMatch3::InGameChatRsp>();
    chat->set_uid(2);
    chat->set_data("4");
    chat->set_type(VexMatch3::IgctExpression);
    panel.OnMessage(GameSocialCtrl::ShowChat, chat);
    EXPECT_TRUE(plays(2));
    engine::Node &from = canvas->at("gameUI/topUI/player1"), &to = canvas->at("gameUI/topUI/player2");
    panel.OnMessage(GameSocialCtrl::ShowGift, std::make_shared<GameSocialCtrl::Gift>(from, to, 5002));
    // One gift makes one node. The pool's resting nodes count here too, so it must have been empty
    // before.
    EXPECT_EQ(canvas->at("game_gift/giftpool").children().size(), 1U);
}

TEST_F(Company, AMatchRewardsOnceAndLeadsOn) {
    VexMatch3::GameOverRsp result;
    // The rival comes first, so the player's own entry must be found by its uid and not by its
    // place. It is also the last one, which the end of this test relies on.
    for (const std::int64_t uid : {Rival, Own}) {
        VexMatch3::GameOverReward& entry = *result.add_rank_reward();
        entry.mutable_player_info()->mutable_usr_basic_info()->set_uid(uid);
        entry.mutable_player_info()->set_won_status(uid == Own ? VexMatch3::WsWon : VexMatch3::WsLose);
        Common::RewardItem& coins = *entry.add_reward_list();
        coins.set_type(Common::KCoin);
        coins.set_count(160);
        // The wool comes without a count, which stands for none today; a countdown is then shown
        // in its place.
        entry.add_reward_list()->set_type(Common::KWool);
    }
    MatchPart& match = MatchPart::ins();
    struct Case {
        Common::GamePlayType type;
        int bet, coins, betAfter;
        bool ok, again;
        VexMatch3::WonStatus status = VexMatch3::WsWon;
    };
    // The prize is 160 in each case. With a bet of 500, starting from 0 leaves 160 and no second
    // match, while 340 makes exactly 500 and is enough. A bet of 0 in a coin match is worked out
    // from the prize: 100 after a win, 160 after a draw. After an invitation the OK button is
    // hidden.
    const Case cases[] = {{Common::GptIntegral, 0, 0, 0, true, true},
                          {Common::GptCoin, 500, 0, 500, true, false},
                          {Common::GptCoin, 500, 340, 500, true, true},
                          {Common::GptCoin, 0, 0, 100, true, true},
                          {Common::GptCoin, 0, 0, 160, true, true, VexMatch3::WsDraw},
                          {Common::GptInvitation, 0, 0, 0, false, true}};
    for (const Case& c : cases) {
        match.gamePlayType = c.type;
        match.coinCount = c.bet;
        UserPart::Coin(c.coins);
        // The same result is used for all cases, so the player's status has to be written again
        // each time.
        for (VexMatch3::GameOverReward& entry : *result.mutable_rank_reward())
            if (entry.player_info().usr_basic_info().uid() == Own)
                entry.mutable_player_info()->set_won_status(c.status);
        showResult(result, [](bool) {});
        EXPECT_EQ(UserPart::Coin(), c.coins + 160);
        EXPECT_EQ(match.coinCount, c.betAfter) << "who came back into his match finds its bet in the prize";
        // std::size counts the closing zero of the literal, so one is taken off to get the eight
        // characters. The digits themselves depend on the time of day.
        EXPECT_EQ(canvas->at("game_end/reward/6/time").need<engine::Text>().text().size(), std::size("00:00:00") - 1)
            << "no wool until tomorrow";
        EXPECT_EQ(canvas->at("game_end/btn_ok").active(), c.ok);
        EXPECT_EQ(canvas->at("game_end/btn_play").need<engine::Button>().interactable(), c.again);
        EXPECT_TRUE(canvas->at("game_end/basket/label").active());
    }

    match.gamePlayType = Common::GptIntegral;
    // The player's entry was added last. Now it holds no reward but a lost match and a booster at
    // stake, which appears among the rewards as minus one.
    VexMatch3::GameOverReward& own = *result.mutable_rank_reward()->rbegin();
    own.clear_reward_list();
    own.mutable_player_info()->set_won_status(VexMatch3::WsLose);
    own.mutable_player_info()->mutable_props()->set_props_kind(GameCommon::PkSrDeng);
    showResult(result, [](bool) {});
    EXPECT_EQ(canvas->at("game_end/reward/207/tx_segment").need<engine::Text>().text(), "- 1");
    EXPECT_FALSE(canvas->at("game_end/basket/label").active()) << "a booster that is lost is no reward";
}

}  // namespace
