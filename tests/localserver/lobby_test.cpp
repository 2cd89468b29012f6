/*
 * Runs a real server inside the test and checks its lobby services through the calls that a client
 * makes: rewards, purchases, outfits, seasons, friends, messages and voice rooms. Most tests ask
 * for something over RPC, then read the result back with a second call or a new sign-in, so that
 * they see what the server has kept and not just what it replied. What cannot be had by a call is
 * put into the world directly, with its mutex held. Time does not pass by waiting: server.wind()
 * moves the server's clock forward in milliseconds, while expiry and season times are in seconds.
 */
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "localserver/players/accounts.h"
#include "localserver/players/chat.h"
#include "localserver/players/friends.h"
#include "localserver/players/rewards.h"
#include "localserver/players/robots.h"
#include "localserver/players/seasons.h"
#include "localserver/services/services.h"
#include "protocol/account/rank.pb.h"
#include "protocol/account/season.pb.h"
#include "protocol/account/task.pb.h"
#include "protocol/account/userinfo.pb.h"
#include "protocol/economy/activity.pb.h"
#include "protocol/economy/props.pb.h"
#include "protocol/economy/user_coin.pb.h"
#include "protocol/match/game_hall.pb.h"
#include "protocol/match/tessel.pb.h"
#include "protocol/social/buddy.pb.h"
#include "protocol/social/event.pb.h"
#include "protocol/socket/sys_notify.pb.h"
#include "tests/localserver/raw_client.h"
#include "tests/support/protocol_files.h"

namespace localserver {
namespace {

// In milliseconds, 86,400,000, as server.wind() takes it.
constexpr std::int64_t day = 24 * 3600 * 1000;

// A player at the server, with what he may be given to begin with.
struct Lobby : testing::Test {
    Lobby() { client.signIn(); }

    template <class Reply, class Request>
    Reply ask(const std::string& path, const Request& request) {
        return client.call<Reply>(path, request);
    }
    // Puts items into the world without a purchase or a reward, so nothing is paid for them. The
    // mutex is needed because the server may be working on the same world.
    void own(int item, int count) {
        const std::lock_guard lock(server->world().mutex);
        giveItems(server->world(), client.uid(), item, count);
    }
    // The balances come with the reply to a sign-in, so each call signs in once more and shows
    // what the server holds at that moment.
    Common::BalanceInfo balance() { return client.signIn().user_info().extend_info().balance_status(); }

    TestServer server;
    RawClient client{server, "player"};
};

// Compares the table of calls with the protocol files, so that a misspelt path or a wrong message
// type is found without calling anything.
TEST(Rpcs, StandInTheProtocol) {
    const ProtocolFiles protocol;
    const Rpcs rpcs = allRpcs();
    for (const auto& [path, rpc] : rpcs.all()) {
        // The last slash parts service from method: in "/props.PropsService/BuyProps" it is at 19,
        // so 18 characters from position 1 give "props.PropsService" and the rest after it gives
        // "BuyProps".
        const size_t end = path.rfind('/');
        const auto* service = protocol.pool.FindServiceByName(path.substr(1, end - 1));
        // These two must be ASSERTs, since the lines after them follow the pointers.
        ASSERT_TRUE(service) << path;
        const auto* method = service->FindMethodByName(path.substr(end + 1));
        ASSERT_TRUE(method) << path;
        EXPECT_EQ(method->input_type()->full_name(), rpc.request->full_name()) << path;
        EXPECT_EQ(method->output_type()->full_name(), rpc.reply->full_name()) << path;
    }
}

TEST_F(Lobby, AnswersAllThatStartingUpAsks) {
    const std::string mine = "\x08" + std::string("\x91\x4e");  // the first field of many: the own number, 10001
    // The prepared requests below contain the number 10001 as raw bytes. They fit only if the
    // first player of a new server gets just that number, so the test stops here if he does not.
    ASSERT_EQ(client.uid(), 10001);
    const std::pair<const char*, std::string> calls[] = {
        {"userinfo.AccountSystemService/GetUpdateDisplayNameCount", ""},
        {"season.GameSeasonService/GetSeverTime", ""},
        {"activity.ActivityService/NoviceRecordGet", ""},
        {"activity.ActivityService/GetDailyCheckInList", ""},
        {"activity.ActivityService/GetUserTurntableStatus", ""},
        {"props.PropsService/GetUserPropsList", ""},
        {"props.PropsService/GetPersonalPackage", ""},
        {"buddy.GameBuddyService/GetGameBuddyInfolist", "\x08\x01\x10\x32\x18\x91\x4e"},
        {"event.EventsOuterService/GetHistoryEventsMsg", ""},
        {"season.GameSeasonService/GetGameSeasonRcd", ""},
        {"season.GameSeasonService/UserGetLatestGameSeason", ""},
        {"userinfo.AccountSystemService/GetUserGameDoll", ""},
        {"activity.ActivityService/GetFirstOrderActivity", ""},
        {"props.PropsService/GetUserMapList", ""},
        {"props.PropsService/GetStoreExt", ""},
        {"props.PropsService/GetUserAvatarFrameList", ""},
        {"props.PropsService/GetUserMedalList", ""},
        {"userinfo.AccountSystemService/GetBatchUserAvatarDress", mine},
        {"props.PropsService/GetMyAvatarDressList", "\x08\xff\xff\xff\xff\xff\xff\xff\xff\xff\x01"},
        {"userinfo.AccountSystemService/GetUserInvtDetail", ""},
        {"game_hall.GameHallService/GetUserPkgGiftsTime", ""},
        {"tessel.UserStatusService/GetUserRoomInfo", mine},
        {"game_hall.GameHallService/ReBackToHall", mine},
        {"task.TaskService/GetLevelRewardList", ""},
    };
    // Requests go out as prepared bytes, and one reply type serves for all calls. The name of the
    // head differs between messages, rsp_head or resp_head, but protobuf sends field numbers and
    // not names, so this type can read it everywhere.
    for (const auto& [path, request] : calls) {
        // Every reply has its head as its first field.
        Userinfo::UpdateGameDollRsp reply;
        EXPECT_TRUE(client.callRaw(std::string("/") + path, request, reply).ok()) << path;
        EXPECT_TRUE(reply.has_resp_head()) << path;
        EXPECT_EQ(reply.resp_head().code(), 0) << path;
    }
    client.call<Userinfo::AccountBasicInfoResponse>("/userinfo.AccountSystemService/SearchUser",
                                                    Userinfo::SearchUserReq());
    // A call that the server does not offer fails with a gRPC status, not with a code in a reply's
    // head.
    EXPECT_EQ(client.last_status.error_code(), grpc::UNIMPLEMENTED);
}

TEST_F(Lobby, SignsInOncePerDay) {
    const auto checkIn = [&] {
        return ask<Activity::DailyCheckInRsp>("/activity.ActivityService/DailyCheckIn", Activity::DailyCheckInReq());
    };
    // Eight rounds go once past the end of the week: round 6 gives day 7, and round 7 gives day 1
    // again, as 7 % 7 + 1 is 1. In each round the second attempt comes before the clock is moved,
    // so it falls on the same day and must be refused.
    for (int round = 0; round < 8; ++round) {
        const auto reply = checkIn();
        EXPECT_EQ(reply.resp_head().code(), 0);
        EXPECT_EQ(reply.cur_checkin_day(), round % 7 + 1);
        EXPECT_GT(reply.reward_items_size(), 0);
        EXPECT_EQ(checkIn().resp_head().code(), CommonRsp::CommonErrorCheckinTodayReveiced);
        server.wind(day);
    }
}

TEST_F(Lobby, SpinsForFreeOnceThenForItsPrice) {
    const auto spin = [&](Activity::UserTurntableStatus status) {
        Activity::CreateTurntableEventReq request;
        request.set_status(status);
        return ask<Activity::CreateTurntableEventRsp>("/activity.ActivityService/CreateTurntableEvent", request);
    };
    own(4, 30);
    // Tickets may be won on the way. The client adds them itself, so they are not told twice.
    for (auto reply = spin(Activity::UtsFree); reply.rsp_head().code() == 0; reply = spin(Activity::UtsFree)) {
        ASSERT_EQ(reply.turntable_reward_list_size(), 1);
        // The reply counts the free spins without those just won, while the status asked for next
        // includes them. If a reply says 29 and the wheel gave 2 more, the status has to say 31.
        int left = reply.free_times();
        for (const auto& item : reply.turntable_reward_list(0).reward_list())
            if (item.type() == Common::KTurntable) left += item.count();
        EXPECT_EQ(ask<Activity::GetUserTurntableStatusRsp>("/activity.ActivityService/GetUserTurntableStatus",
                                                           Activity::GetUserTurntableStatusReq())
                      .free_times(),
                  left);
    }
    int before = balance().user_coin(), paid = 0;
    // A spin costs 400 coins, so from 1000 coins a win of 200 leaves 800. Winning could keep the
    // balance above the price for long, which is why the loop also ends after the spin made with
    // paid at 20. It breaks before the increment, so paid is then 20 although 21 spins were made.
    for (; before >= 400; ++paid) {
        const auto reply = spin(Activity::UtsNormal);
        ASSERT_EQ(reply.rsp_head().code(), 0);
        int won = 0;
        for (const auto& item : reply.turntable_reward_list(0).reward_list())
            if (item.type() == Common::KCoin) won += item.count();
        EXPECT_EQ(reply.current_gold(), before - 400 + won);
        before = static_cast<int>(reply.current_gold());
        if (paid == 20) break;
    }
    EXPECT_GT(paid, 0);
}

TEST_F(Lobby, SellsOnlyAtTheTablesPrices) {
    // The request carries what is wanted, how much of it and the currency, but no price. The price
    // has to come from the server's side.
    const auto buy = [&](int prop, int amount, int currency) {
        Props::BuyPropsReq request;
        request.mutable_props_info()->mutable_props_base()->set_props_kind(static_cast<GameCommon::PropsKind>(prop));
        request.mutable_props_info()->set_amount(amount);
        request.set_pay_way(currency);
        return ask<Props::BuyPropsRsp>("/props.PropsService/BuyProps", request);
    };
    const Common::BalanceInfo before = balance();
    const auto bought = buy(102, 3, 1);
    EXPECT_EQ(bought.resp_head().code(), 0);
    // Three pieces at 100 coins each. The balance was read before the purchase, so the difference
    // is exactly what was charged.
    EXPECT_EQ(bought.current_coin(), before.user_coin() - 300);
    EXPECT_EQ(buy(102, 3000, 1).resp_head().code(), CommonRsp::RequestReject);
    // A negative amount must be refused outright: multiplied by the price it would add coins
    // instead of taking them.
    EXPECT_EQ(buy(102, -3, 1).resp_head().code(), CommonRsp::RequestReject);
    EXPECT_EQ(buy(102, 3, 6).resp_head().code(), CommonRsp::RequestReject);
    // Spends diamonds until a purchase fails; the limit of 100 keeps the test from hanging if that
    // never happens. The next line makes sure that it was the diamonds that ran out, and the one
    // after it that fewer than 3 are left, so the server did not refuse too early.
    for (int i = 0; i < 100 && buy(102, 3, 5).resp_head().code() == 0; ++i) {
    }
    EXPECT_EQ(buy(102, 3, 5).resp_head().code(), CommonRsp::CommonErrorNotEnoughDiamond);
    EXPECT_LT(balance().user_diamond(), 3);

    Props::SetGamePropsReq choice;
    choice.mutable_props()->set_props_kind(GameCommon::PkLaser);
    const auto choose = [&] {
        return ask<Props::SetGamePropsRsp>("/props.PropsService/SetGameProps", choice).resp_head().code();
    };
    // The same choice is made twice with nothing changed between but the ownership, so the refusal
    // can have no other cause.
    EXPECT_EQ(choose(), CommonRsp::CommonErrorDoNotOwnThisProps);
    own(GameCommon::PkLaser, 1);
    EXPECT_EQ(choose(), 0);
}

TEST_F(Lobby, MakesPropsOfPieces) {
    Props::GetPropsFromPiecesReq request;
    request.set_id(2103);
    own(2103, 12);
    const auto make = [&](int count) {
        request.set_num(count);
        return ask<Props::GetPropsFromPiecesRsp>("/props.PropsService/GetPropsFromPieces", request);
    };
    // A prop takes five pieces: of the 12 given, two props use 10 and leave the 2 that pkg_info
    // reports below. Three would need 15 and are refused, and neither this refusal nor the one for
    // -1 may use up pieces, or the remainder would be wrong.
    EXPECT_NE(make(3).resp_head().code(), 0);
    EXPECT_NE(make(-1).resp_head().code(), 0);
    const auto made = make(2);
    EXPECT_EQ(made.resp_head().code(), 0);
    EXPECT_EQ(made.pkg_info().pkg_content().amount(), 2);
    EXPECT_EQ(made.props_info().amount(), 2);
}

TEST_F(Lobby, LetsPlayersChangeOnlyWhatIsTheirs) {
    Userinfo::AccountBasicInfoRequest request;
    // A reference into the request, so each change to card is sent with the next update().
    Common::UserBasicInfo& card = *request.mutable_user_info();
    const auto update = [&] {
        return ask<Userinfo::AccountBasicInfoResponse>("/userinfo.AccountSystemService/UpdateAccountBasicInfo",
                                                       request);
    };
    // Starts from the player's own card as the server sent it, and then changes several fields at
    // once. The update succeeds as a whole, but of these changes only the figure is taken over;
    // name, experience and picture are passed over without an error.
    card = client.signIn().user_info().basic_info();
    card.set_nick_name("free of charge");
    card.mutable_level_info()->set_exp(100000);
    card.set_avatar("http://127.0.0.1/tracks-whoever-looks.png");
    card.set_game_doll(10004);
    EXPECT_EQ(update().resp_head().code(), 0);
    const Common::UserBasicInfo after = client.signIn().user_info().basic_info();
    EXPECT_NE(after.nick_name(), "free of charge");
    EXPECT_EQ(after.level_info().exp(), 0);
    EXPECT_EQ(after.avatar(), "");
    EXPECT_EQ(after.game_doll(), 10004);
    // Unlike the fields above, a figure that the player does not own is refused with a code.
    card.set_game_doll(10012);
    EXPECT_EQ(update().resp_head().code(), CommonRsp::CommonErrorDoNotOwnThisProps);
    // Goes back to the figure that was accepted before, so that the refusal that follows can come
    // only from the foreign uid.
    card.set_game_doll(10004);
    card.set_uid(101);
    EXPECT_EQ(update().resp_head().code(), CommonRsp::RequestReject);

    // 0 is the player's own picture.
    EXPECT_EQ(
        ask<Userinfo::UpdateGameDollRsp>("/userinfo.AccountSystemService/UpdateGameDoll", Userinfo::UpdateGameDollReq())
            .resp_head()
            .code(),
        0);
    EXPECT_EQ(client.signIn().user_info().basic_info().game_doll(), 0);
}

TEST_F(Lobby, TellsStrangersNothingOfBalances) {
    Userinfo::GetAccountInfoRequest request;
    const auto extended = [&](std::int64_t uid) {
        request.set_uid(uid);
        return ask<Userinfo::GetAccountInfoResponse>("/userinfo.AccountSystemService/GetAccountInfo", request)
            .user_info()
            .extend_info();
    };
    EXPECT_TRUE(extended(client.signIn().uid()).has_balance_status());
    // Collects what is told about a robot by three different calls: the account itself, the reply
    // to a follow and the list of recent opponents. Each of them fills in the extended
    // information, and none may add the balances.
    std::vector<Common::UserExtendInfo> told{extended(first_robot)};
    Buddy::GameBuddyOptReq follow;
    follow.set_from_uid(client.uid());
    follow.set_to_uid(first_robot);
    follow.set_action(Buddy::KAdd);
    told.push_back(ask<Buddy::GameBuddyOptRsp>("/buddy.GameBuddyService/GameBuddyOpt", follow)
                       .game_buddy_info()
                       .user_info()
                       .extend_info());
    {
        const std::lock_guard lock(server->world().mutex);
        rememberOpponents(server->world(), {client.uid(), first_robot});
    }
    const auto met = ask<Buddy::GetRecentGameResultPlayerListRsp>(
        "/buddy.GameBuddyService/GetRecentGameResultPlayerList", Buddy::GetRecentGameResultPlayerListReq());
    // Both players were remembered, but the list leaves out the one who asks, so just the robot is
    // in it.
    ASSERT_EQ(met.user_info_size(), 1);
    told.push_back(met.user_info(0).extend_info());
    for (const Common::UserExtendInfo& robot : told) {
        // Shows that the extended information was filled in at all; otherwise an empty message
        // would pass the check for balances too.
        EXPECT_TRUE(robot.has_game_status());
        EXPECT_FALSE(robot.has_balance_status());
    }
}

TEST_F(Lobby, TakesBackWhatWasLent) {
    constexpr int WizardHat = 14008, Scarf = 14026;
    // Maps the number of each piece of clothing to the second at which it ends, with -1 for what
    // is kept for good. Setting is_wear to -1 asks for worn and unworn pieces alike.
    const auto owned = [&] {
        std::map<int, std::int64_t> ends;
        Props::GetMyAvatarDressListReq all;
        all.set_is_wear(-1);
        const auto reply = ask<Props::GetMyAvatarDressListRsp>("/props.PropsService/GetMyAvatarDressList", all);
        for (const auto& item : reply.list()) ends[item.dress_id()] = item.expire_unix();
        return ends;
    };
    const auto wear = [&](int item) {
        Props::DressUpAvatarDressReq request;
        request.set_dress_id(item);
        request.set_is_dress_up(true);
        return ask<Props::DressUpAvatarDressRsp>("/props.PropsService/DressUpAvatarDress", request).resp_head().code();
    };
    // Returns what the player wears now, by place, such as "head". A place without anything has
    // the value 0, and at() throws if a place is not in the reply.
    const auto dress = [&] {
        Userinfo::GetBatchUserAvatarDressReq request;
        request.add_uid_list(client.uid());
        return ask<Userinfo::GetBatchUserAvatarDressRsp>("/userinfo.AccountSystemService/GetBatchUserAvatarDress",
                                                         request)
            .avatar_dress()
            .at(client.uid())
            .avatar_info();
    };
    EXPECT_EQ(owned().at(dress().at("head")), -1) << "a newcomer wears what his portrait shows";
    own(Scarf, 1);
    EXPECT_EQ(owned().at(Scarf), -1);
    // The hat was not given by own(), yet it can be worn: a newcomer has it for a limited time,
    // whose end owned() shows.
    EXPECT_EQ(wear(WizardHat), 0);
    EXPECT_EQ(wear(Scarf), 0);
    // The end is in seconds and the clock in milliseconds, hence the factor 1000. Subtracting 2000
    // stops two seconds before the end; the 3000 wound on below then lead one second past it, so
    // both sides of the limit are tested.
    server.wind(owned().at(WizardHat) * 1000 - server->world().clock() - 2000);
    EXPECT_EQ(dress().at("head"), WizardHat);
    server.wind(3000);
    EXPECT_EQ(dress().at("head"), 0);
    // The scarf is there for good, so the end of the hat must not take it off too.
    EXPECT_EQ(dress().at("Necklace"), Scarf);
    EXPECT_FALSE(owned().contains(WizardHat));
    EXPECT_EQ(wear(WizardHat), CommonRsp::CommonErrorDoNotOwnThisProps);
    // Giving the hat after the loan has run out makes it the player's own, without an end.
    own(WizardHat, 1);
    EXPECT_EQ(owned().at(WizardHat), -1);
}

TEST_F(Lobby, LendsTheFrameOfASeasonUntilTheNextOneEnds) {
    {
        const std::lock_guard lock(server->world().mutex);
        RewardList list;
        reward(server->world(), client.uid(), Item::experience, 9000, list);  // the highest tier
    }
    const auto frameEnds = [&] {
        const auto reply = ask<Props::GetUserAvatarFrameListRsp>("/props.PropsService/GetUserAvatarFrameList",
                                                                 Props::GetUserAvatarFrameListReq());
        std::vector<std::int64_t> ends;
        for (const Props::UserAvatarFrame& frame : reply.frames()) ends.push_back(frame.expire_unix());
        return ends;
    };
    const auto nextSeason = [&] {
        // Winds to the moment at which the next season begins. next_start is in seconds and the
        // clock in milliseconds, so it is multiplied before the difference is taken.
        server.wind(currentSeason(server->world()).next_start * 1000 - server->world().clock());
        client.signIn();
    };
    nextSeason();
    ask<Season::ReceiveGameSeasonRewardRsp>("/season.GameSeasonService/ReceiveGameSeasonReward",
                                            Season::ReceiveGameSeasonRewardReq());
    // The reward is fetched in the season after the one in which it was earned. From there
    // next_start is the end of the season now running, and that is how long the frame lasts.
    EXPECT_EQ(frameEnds(), std::vector{currentSeason(server->world()).next_start});
    nextSeason();
    EXPECT_TRUE(frameEnds().empty());
}

TEST_F(Lobby, EndsRequestsForMoney) {
    {
        const std::lock_guard lock(server->world().mutex);
        // Enough for two requests of 5000 each. The balance is read after this gift, so it
        // contains it.
        give(server->world(), client.uid(), Currency::wool, 10000);
    }
    const double before = balance().user_wool();
    const auto cashOut = [&](const std::string& address) {
        UserCoin::ApplyWoolExchangeMoneyReq request;
        request.set_exchange_wool(5000);
        request.set_paypal_email(address);
        return ask<UserCoin::ApplyWoolExchangeMoneyResp>("/user_coin.UserBalanceOuterService/ApplyWoolExchangeMoney",
                                                         request)
            .resp_head()
            .code();
    };
    // The newest first.
    const auto states = [&] {
        UserCoin::WoolExchangeMoneyOrderListReq request;
        request.set_take(10);
        std::vector<int> found;
        const auto reply = ask<UserCoin::WoolExchangeMoneyOrderListResp>(
            "/user_coin.UserBalanceOuterService/WoolExchangeMoneyOrderList", request);
        for (const auto& order : reply.list()) found.push_back(order.review_status());
        return found;
    };
    EXPECT_EQ(cashOut("mia@wool.example"), 0);
    EXPECT_EQ(cashOut("mia@nowhere.invalid"), 0);
    // Both orders wait with state 0, yet their wool is already gone from the balance. It is taken
    // with the request, so the same wool cannot be requested twice.
    EXPECT_EQ(states(), (std::vector{0, 0}));
    EXPECT_EQ(balance().user_wool(), before - 10000);
    server.wind(61'000);
    // With the newest first, 3 belongs to the second request, which could not be paid, and 4 to
    // the first. That is why 5000 of the 10000 come back.
    EXPECT_EQ(states(), (std::vector{3, 4}));
    EXPECT_EQ(balance().user_wool(), before - 5000) << "what could not be paid comes back";
    // The same time passes again, so that an order which has been settled would show up here if it
    // were paid back a second time.
    server.wind(61'000);
    EXPECT_EQ(balance().user_wool(), before - 5000) << "but only once";
}

TEST_F(Lobby, DressesEveryRobotInHisOwnWay) {
    Userinfo::GetBatchUserAvatarDressReq request;
    for (std::int64_t uid = first_robot; uid <= last_robot; ++uid) request.add_uid_list(uid);
    const auto reply =
        ask<Userinfo::GetBatchUserAvatarDressRsp>("/userinfo.AccountSystemService/GetBatchUserAvatarDress", request);
    // A set of sorted maps keeps equal outfits just once, whatever order their entries came in.
    // Its size reaches the number of robots asked for only if no two look alike and none is left
    // out of the reply.
    std::set<std::map<std::string, int>> looks;
    for (const auto& [uid, dress] : reply.avatar_dress())
        looks.emplace(dress.avatar_info().begin(), dress.avatar_info().end());
    EXPECT_EQ(looks.size(), static_cast<size_t>(request.uid_list_size()));
}

TEST_F(Lobby, ChargesForNewNames) {
    const auto rename = [&](const std::string& name) {
        Userinfo::UpdateDisplayNameReq request;
        request.set_name(name);
        return ask<Userinfo::UpdateDisplayNameRsp>("/userinfo.AccountSystemService/UpdateDisplayName", request);
    };
    const int diamonds = balance().user_diamond();
    // The first change of name is free. The second costs 50 diamonds, and its reply already names
    // the price of the third, 100.
    EXPECT_EQ(rename("Mia").user_info().basic_info().nick_name(), "Mia");
    EXPECT_EQ(balance().user_diamond(), diamonds);
    EXPECT_EQ(rename("Mia'); DROP TABLE accounts; --").cost_next(), 100);
    EXPECT_EQ(balance().user_diamond(), diamonds - 50);
    // Ordinary spaces, wide spaces and a character without width: none of them shows anything. The
    // player could not pay for a new name by now, as the last line shows, and still the answer is
    // RequestReject, so the name is checked before the diamonds.
    for (const char* blank : {"  ", "\u3000\u3000", "\u200b"})
        EXPECT_EQ(rename(blank).resp_head().code(), CommonRsp::RequestReject);
    EXPECT_EQ(rename("Noah").resp_head().code(), CommonRsp::CommonErrorNotEnoughDiamond);
}

TEST_F(Lobby, FollowsAndUnfollows) {
    RawClient other(server, "other");
    other.signIn();
    const auto act = [](RawClient& from, std::int64_t to, Buddy::GameBuddyOptAction action) {
        Buddy::GameBuddyOptReq request;
        request.set_from_uid(from.uid());
        request.set_to_uid(to);
        request.set_action(action);
        return from.call<Buddy::GameBuddyOptRsp>("/buddy.GameBuddyService/GameBuddyOpt", request);
    };
    // Only the first player connects, because he is the one to be told when the other follows him
    // back.
    client.connect();
    ASSERT_TRUE(client.await(Common::KHandshakeRsp));
    EXPECT_EQ(act(client, other.uid(), Buddy::KAdd).game_buddy_info().follow_action(), Common::FollowActionFollow);
    EXPECT_EQ(act(other, client.uid(), Buddy::KAdd).game_buddy_info().follow_action(),
              Common::FollowActionMutualFollow);
    Proto::SysNotify::S2CSysNotify notices;
    ASSERT_TRUE(notices.ParseFromString(client.await(Common::KSysNotify).value().body));
    EXPECT_EQ(notices.notify_list(0).biz(), Proto::SysNotify::UserFriends) << "who followed first hears of it";
    // The other still follows him, so cancelling his own side does not end the relation but turns
    // it from mutual into one-sided.
    EXPECT_EQ(act(client, other.uid(), Buddy::KCancel).game_buddy_info().follow_action(),
              Common::FollowActionBeFollowed);
    EXPECT_EQ(act(client, 77, Buddy::KAdd).rsp_head().code(), CommonRsp::CommonErrorTargetNotExist);
}

TEST_F(Lobby, RemembersTheBestPlace) {
    // Changes the experience, then signs in and returns the best place so far. The lock is let go
    // before the sign-in, since the server needs the world to answer it.
    const auto highestRankAfter = [&](int experience) {
        {
            const std::lock_guard lock(server->world().mutex);
            addExperience(server->world(), client.uid(), experience);
        }
        return client.signIn().user_info().extend_info().game_status().highest_rank();
    };
    Rank::GetCurrentRankReq request;
    request.set_ranking_type(Rank::Exp);
    const auto place = [&] {
        return ask<Rank::GetCurrentRankRsp>("/rank.RankListService/GetCurrentRank", request).index();
    };
    const int first = highestRankAfter(100);
    // The first place must not be the top one already, or the next step could not improve on it.
    EXPECT_GT(first, 1);
    EXPECT_EQ(place(), first);
    const int best = highestRankAfter(500);
    EXPECT_LT(best, first);
    EXPECT_EQ(place(), best);
    // 100 and 500 were added, so taking off 600 brings the experience back to where it began. The
    // place may fall with it, but the best one stays.
    EXPECT_EQ(highestRankAfter(-600), best);
}

TEST_F(Lobby, PaysTiersAndSeasonsOnce) {
    {
        const std::lock_guard lock(server->world().mutex);
        RewardList list;
        reward(server->world(), client.uid(), Item::experience, 100, list);
    }
    const auto tiers =
        ask<Task::GetLevelRewardListRsp>("/task.TaskService/GetLevelRewardList", Task::GetLevelRewardListReq());
    // The list counts from 0 and the tiers from 1, so entry 1 is tier 2, which 100 experience have
    // reached and which waits to be claimed. Entry 2 is tier 3, not reached yet; claim(3) is
    // refused below for that reason.
    EXPECT_EQ(tiers.level_reward_list(1).receive_status(), Task::RaNotReceive);
    EXPECT_EQ(tiers.level_reward_list(2).receive_status(), Task::RaUndone);
    for (const Task::LevelReward& tier : tiers.level_reward_list()) EXPECT_GT(tier.reward_items_size(), 0);
    const auto claim = [&](int tier) {
        Task::ReceiveLevelRewardReq request;
        request.set_integral(tier);
        return ask<Task::ReceiveLevelRewardRsp>("/task.TaskService/ReceiveLevelReward", request).resp_head().code();
    };
    EXPECT_EQ(claim(2), 0);
    EXPECT_NE(claim(2), 0);
    EXPECT_NE(claim(3), 0);
    EXPECT_NE(claim(-1), 0);

    const auto settle = [&] {
        return ask<Season::ReceiveGameSeasonRewardRsp>("/season.GameSeasonService/ReceiveGameSeasonReward",
                                                       Season::ReceiveGameSeasonRewardReq());
    };
    // The first season is still running, so there is nothing to settle.
    EXPECT_NE(settle().rsp_head().code(), 0);
    const auto nextSeason = [&] {
        server.wind(currentSeason(server->world()).next_start * 1000 - server->world().clock());
        client.signIn();
    };
    nextSeason();
    EXPECT_GT(settle().reward_list_size(), 0);
    EXPECT_NE(settle().rsp_head().code(), 0);
    // This look at the season's record is what makes the player part of the second season. Signing
    // in and settling the one before do not count: he does both in the third season as well, and
    // gets nothing for it in the end.
    ask<Season::GetGameSeasonRcdRsp>("/season.GameSeasonService/GetGameSeasonRcd", Season::GetGameSeasonRcdReq());
    nextSeason();
    EXPECT_GT(settle().reward_list_size(), 0) << "for a season in which he only looked in";
    nextSeason();
    EXPECT_NE(settle().rsp_head().code(), 0) << "for one without him";
}

TEST_F(Lobby, AMedalNamesTheSeasonThatItWasWonIn) {
    {
        const std::lock_guard lock(server->world().mutex);
        RewardList list;
        reward(server->world(), client.uid(), Item::experience, 1'000'000, list);
    }
    // Taken before the clock moves, as currentSeason() answers for the time at which it is asked.
    const SeasonTimes won = currentSeason(server->world());
    // Goes on one season at a time, because the start of the next is known only from the current
    // one. With 0 it does nothing but sign in again.
    const auto passMonths = [&](int months) {
        for (; months > 0; --months)
            server.wind(currentSeason(server->world()).next_start * 1000 - server->world().clock());
        client.signIn();
    };
    const auto medals = [&] {
        return ask<Props::GetUserMedalListRsp>("/props.PropsService/GetUserMedalList", Props::GetUserMedalListReq());
    };
    passMonths(1);
    ask<Season::ReceiveGameSeasonRewardRsp>("/season.GameSeasonService/ReceiveGameSeasonReward",
                                            Season::ReceiveGameSeasonRewardReq());
    // One season has passed already, so the medal is looked at 1, 12 and 13 seasons after it was
    // won. It must name the same season each time, also when a year or more has gone by.
    for (const int later : {0, 11, 1}) {
        passMonths(later);
        ASSERT_EQ(medals().medals_size(), 1);
        EXPECT_EQ(medals().medals(0).season_start(), won.start) << later;
        EXPECT_EQ(medals().medals(0).next_season_start(), won.next_start) << later;
    }
}

TEST_F(Lobby, ReadsLongListsPageByPage) {
    constexpr int Friends = 55, Messages = 1010, Kept = 1000;
    {
        World& world = server->world();
        const std::lock_guard lock(world.mutex);
        // One transaction spans the 55 follows and the 1010 messages, and keep() closes it when
        // all of them are in. The mutex is held throughout, so the lock comes first.
        Database::Transaction transaction(world.database);
        for (int i = 0; i < Friends; ++i)
            follow(world, client.uid(), accountOf(world, "friend" + std::to_string(i), "de"));
        for (int i = 0; i < Messages; ++i)
            sendChat(world, first_robot, client.uid(), Proto::Msg::PlainText, std::to_string(i));
        transaction.keep();
    }
    std::set<std::int64_t> friends;
    // With 55 friends and pages of 50, the first page is full, the second has 5 and the third lies
    // past the end. An empty page is no error and still reports the true totals.
    for (const auto& [page, size] : {std::pair(1, 50), {2, 5}, {3, 0}}) {
        Buddy::GetGameBuddyInfolistReq request;
        request.set_page(page);
        request.set_page_size(50);
        const auto reply = ask<Buddy::GetGameBuddyInfolistRsp>("/buddy.GameBuddyService/GetGameBuddyInfolist", request);
        EXPECT_EQ(reply.total_count(), Friends);
        EXPECT_EQ(reply.total_page(), 2);
        EXPECT_EQ(reply.game_buddy_list_size(), size) << page;
        for (const auto& buddy : reply.game_buddy_list()) friends.insert(buddy.user_info().basic_info().uid());
    }
    // Counts different players over all pages. Had one been on two pages, the set would have fewer
    // than 55, although the sizes above were right.
    EXPECT_EQ(friends.size(), Friends);

    Event::GetHistoryEventMsgReq request;
    // The tenth page of 100 ends with the last of the 1000 messages kept. It must be the one sent
    // last, "1009", so the list runs from old to new, and the 10 dropped from 1010 are the oldest.
    request.set_page(10);
    request.set_page_size(100);
    const auto last = ask<Event::GetHistoryEventMsgRsp>("/event.EventsOuterService/GetHistoryEventsMsg", request);
    EXPECT_EQ(last.total_count(), Kept) << "the oldest of so many are gone";
    ASSERT_EQ(last.msg_list_size(), 100);
    EXPECT_EQ(last.msg_list(99).content(), std::to_string(Messages - 1));
}

TEST_F(Lobby, RobotsFillTheBoardsOfEverySeason) {
    // The first round looks at a server that has just started, where no season has ended in its
    // own time; the second looks after a change of season. The boards must be full in both.
    for (int season = 0; season < 2; ++season) {
        const auto ended = ask<Season::GetGameSeasonRcdRsp>("/season.GameSeasonService/GetGameSeasonRcd",
                                                            Season::GetGameSeasonRcdReq());
        ASSERT_EQ(ended.rank_list_size(), 3);
        EXPECT_GE(ended.rank_list(0).score(), ended.rank_list(2).score());
        for (const auto board : {Rank::Gold, Rank::Exp, Rank::Charm, Rank::Wealth}) {
            Rank::RankListReq request;
            request.set_ranking_type(board);
            EXPECT_GT(ask<Rank::RankListRsp>("/rank.RankListService/GetRankList", request).rank_list_size(), 20)
                << board;
        }
        server.wind(currentSeason(server->world()).next_start * 1000 - server->world().clock());
        client.signIn();
    }
}

TEST(Clocks, GoOnFromAnyMomentThatThereWas) {
    constexpr std::int64_t Moment = 1'769'903'400'000, Hour = 3'600'000;
    const std::int64_t now = clockFrom("2026-01-31 23:50:00")();
    // Moment is the given text read as UTC, in milliseconds. The clock runs on from there, so the
    // test accepts an hour more instead of an exact match.
    EXPECT_TRUE(now >= Moment && now < Moment + Hour) << now;
    // The whole text has to be a time that exists: refused are an empty one, a date alone, a
    // thirtieth of February, hour 24 and anything after the seconds.
    for (const char* text : {"", "2026-01-31", "2026-02-30 10:00:00", "2026-01-31 24:00:00", "2026-01-31 23:50:00 UTC"})
        EXPECT_THROW(clockFrom(text), std::invalid_argument) << text;
}

TEST_F(Lobby, IntroducesPlayersToThePaymentService) {
    const auto credential = [&](Tessel::PayAuthBid business, const char* application) {
        Tessel::GetPayAuthReq request;
        request.set_bid(business);
        request.set_appid(application);
        return ask<Tessel::GetPayAuthRsp>("/tessel.PayAuthService/GetPayAuth", request);
    };
    const std::string token = credential(Tessel::Pay, "0123456789abcdef").token();
    {
        const std::lock_guard lock(server->world().mutex);
        const World& world = server->world();
        // A credential is good for one purpose. The same token, player and second are checked
        // twice, so the kind alone makes the difference.
        EXPECT_TRUE(world.tokens.valid(token, TokenKind::payment, client.uid(), world.seconds()));
        EXPECT_FALSE(world.tokens.valid(token, TokenKind::access, client.uid(), world.seconds()));
    }
    // The reply has no head: a refusal must not look like an empty credential.
    credential(Tessel::None, "0123456789abcdef");
    EXPECT_FALSE(client.last_status.ok());
    credential(Tessel::Pay, "me");
    EXPECT_FALSE(client.last_status.ok());
}

TEST_F(Lobby, BindsOneInvitation) {
    RawClient inviter(server, "inviter");
    inviter.signIn();
    const auto detail = [](RawClient& who) {
        return who.call<Userinfo::GetUserInvtDetailRsp>("/userinfo.AccountSystemService/GetUserInvtDetail",
                                                        Userinfo::GetUserInvtDetailReq());
    };
    Userinfo::BindUserInvtCodeReq request;
    const auto bind = [&](const std::string& code) {
        request.set_invt_code(code);
        return ask<Userinfo::BindUserInvtCodeRsp>("/userinfo.AccountSystemService/BindUserInvtCode", request)
            .resp_head()
            .code();
    };
    // A player cannot invite himself: his own code gets the same answer as one that does not
    // exist.
    EXPECT_EQ(bind(detail(client).invt_code()), CommonRsp::CommonErrorInvalidInvtCode);
    EXPECT_EQ(bind("?"), CommonRsp::CommonErrorInvalidInvtCode);
    const double wool = balance().user_wool();
    EXPECT_EQ(bind(detail(inviter).invt_code()), 0);
    EXPECT_EQ(bind(detail(inviter).invt_code()), CommonRsp::CommonErrorAccountAlreadyBound);
    // Checked after the repeated attempt, so the 50 wool came once and the refusal added nothing.
    // The inviter's 100 are listed as waiting to be received.
    EXPECT_EQ(balance().user_wool(), wool + 50);
    EXPECT_EQ(detail(inviter).wait_receive_wool(), 100);
}

TEST_F(Lobby, KeepsMessagesUntilTheyAreTakenIn) {
    RawClient other(server, "other");
    other.signIn();
    const auto send = [&](std::uint32_t type, const std::string& text) {
        Event::SendEventsMsgReq request;
        request.set_to_uid(other.uid());
        request.set_content_type(type);
        request.set_content(text);
        return ask<Event::SendEventsMsgRsp>("/event.EventsOuterService/SendEventsMsg", request).rsp_head().code();
    };
    const auto history = [&] {
        Event::GetHistoryEventMsgReq request;
        request.set_page(1);
        request.set_page_size(100);
        return other.call<Event::GetHistoryEventMsgRsp>("/event.EventsOuterService/GetHistoryEventsMsg", request);
    };
    // Sent while the other player has no connection, so it can reach him only through the history.
    // The second one is sent after his handshake and has to arrive by both ways.
    EXPECT_EQ(send(Proto::Msg::PlainText, "first"), 0);
    EXPECT_NE(send(Proto::Msg::SendPkgGift, "{}"), 0);  // nobody writes gifts by hand
    other.connect();
    ASSERT_TRUE(other.await(Common::KHandshakeRsp));
    EXPECT_EQ(send(Proto::Msg::PlainText, "second"), 0);
    Proto::Msg::Msg live;
    ASSERT_TRUE(live.ParseFromString(other.await(Common::KEventsNotify).value().body));
    // The first notice on the new connection is the second message: connecting does not send the
    // older one again.
    EXPECT_EQ(live.content(), "second");
    ASSERT_EQ(history().msg_list_size(), 2);
    EXPECT_EQ(history().msg_list(0).content(), "first");

    Event::SetHistoryEventsMsgReadReq read;
    read.add_ids(live.id());
    // Sent by the one who wrote the message. The call must change nothing, for only the receiver
    // can take it in; when he sends the same request below, the message leaves his history.
    ask<Event::SetHistoryEventsMsgReadRsp>("/event.EventsOuterService/SetHistoryEventsMsgRead", read);
    EXPECT_EQ(history().msg_list_size(), 2);  // they are not this player's
    other.call<Event::SetHistoryEventsMsgReadRsp>("/event.EventsOuterService/SetHistoryEventsMsgRead", read);
    EXPECT_EQ(history().msg_list_size(), 1);
}

// A voice room with the client as owner and the guest as visitor. The constructor brings both into
// it, so each test begins with two players inside, and room holds what the server said about it.
struct VoiceRoom : Lobby {
    VoiceRoom() {
        guest.signIn();
        {
            const std::lock_guard lock(server->world().mutex);
            RewardList list;
            reward(server->world(), client.uid(), Item::stars, 30, list);
        }
        GameHall::CreateHallRoomReq create;
        create.set_game_play_mode(Common::GptChat);
        create.set_game_room_mode(Common::GrmEightPlayers);
        create.set_title("Knitting");
        // The guest asks for the same room as the client and is refused. What he lacks are the 30
        // stars given above, so they are what opening a room depends on.
        EXPECT_NE(call<GameHall::CreateHallRoomResp>(guest, "CreateHallRoom", create).rsp_head().code(), 0);
        room = call<GameHall::CreateHallRoomResp>(client, "CreateHallRoom", create).room_basic_info();
        GameHall::JoinHallRoomReq join;
        join.set_room_id(room.room_id());
        EXPECT_EQ(call<GameHall::JoinHallRoomResp>(guest, "JoinHallRoom", join).rsp_head().code(), 0);
    }

    template <class Reply, class Request>
    static Reply call(RawClient& who, const std::string& rpc, const Request& request) {
        return who.call<Reply>("/game_hall.GameHallService/" + rpc, request);
    }

    RawClient guest{server, "guest"};
    GameHallCommon::HallRoomInfo room;
};

TEST_F(VoiceRoom, NeedsATitleThatShows) {
    // The owner leaves the room of the fixture first, since the test has him open one of his own
    // again.
    call<GameHall::UserLeaveHallRoomResp>(client, "UserLeaveHallRoom", GameHall::UserLeaveHallRoomReq());
    GameHall::CreateHallRoomReq create;
    create.set_game_play_mode(Common::GptChat);
    create.set_game_room_mode(Common::GrmEightPlayers);
    // The title that shows nothing, a hard space and a character without width, comes first. It is
    // refused and leaves no room behind, so "Tea" can be tried by the same player straight after.
    for (const auto& [title, code] :
         {std::pair("\u00a0\u200b", CommonRsp::RequestReject), {"Tea", CommonRsp::Success}}) {
        create.set_title(title);
        EXPECT_EQ(call<GameHall::CreateHallRoomResp>(client, "CreateHallRoom", create).rsp_head().code(), code);
    }
}

TEST_F(VoiceRoom, SeatsOneOnEachChair) {
    GameHall::ChangeSpeakerReq seat;
    seat.set_status(Common::SsOn);
    const auto sit = [&](RawClient& who, int place) {
        seat.set_seat(place);
        return call<GameHall::ChangeSpeakerResp>(who, "ChangeSpeaker", seat).rsp_head().code();
    };
    EXPECT_EQ(sit(client, 3), 0);
    EXPECT_EQ(sit(guest, 3), CommonRsp::CommonErrorRoomSeatIsOccupied);
    // Taking seat 4 gives up seat 3, without a request to stand up between. The guest, refused a
    // moment ago, can then have it.
    EXPECT_EQ(sit(client, 4), 0);
    EXPECT_EQ(sit(guest, 3), 0);
    // The seats go from 0 to 7, so 8 and -1 are the nearest numbers outside. Neither attempt may
    // move the guest: he is still on seat 3 when the room is read below.
    EXPECT_EQ(sit(guest, 8), CommonRsp::RequestReject);
    EXPECT_EQ(sit(guest, -1), CommonRsp::RequestReject);
    GameHall::GetRoomDataReq request;
    request.set_room_id(room.room_id());
    const auto data = call<GameHall::GetRoomDataResp>(guest, "GetRoomData", request);
    ASSERT_EQ(data.room_data().chat().speakers_size(), 8);
    EXPECT_EQ(data.room_data().chat().speakers(3), guest.uid());
    EXPECT_EQ(data.room_data().chat().speakers(4), client.uid());
}

TEST_F(VoiceRoom, PassesPiecesOnceHoweverOftenItIsAsked) {
    const auto ask = [&](int piece) {
        GameHall::SendPkgGiftsRequestReq request;
        request.mutable_pkg_content()->set_kind(piece);
        request.mutable_pkg_content()->set_amount(1);
        return call<GameHall::SendPkgGiftsRequestResp>(guest, "SendPkgGiftsRequest", request);
    };
    const auto asked = ask(2103);
    EXPECT_EQ(asked.rsp_head().code(), 0);
    // Asking again for the same piece gives the same bytes, and so the same seq_id, as long as the
    // request is open. A different piece is refused, for one player can have one open request.
    EXPECT_EQ(ask(2103).SerializeAsString(), asked.SerializeAsString()) << "the first answer was lost";
    EXPECT_EQ(ask(2104).rsp_head().code(), CommonRsp::CommonErrorRateLimit);

    GameHall::SendPkgGiftsInRoomReq give;
    give.set_seq_id(asked.seq_id());
    const auto pass = [&](RawClient& giver) {
        return call<GameHall::SendPkgGiftsInRoomResp>(giver, "SendPkgGiftsInRoom", give).rsp_head().code();
    };
    // Counts the pieces in the world itself, so that the test does not depend on what the replies
    // say.
    const auto pieces = [&](const RawClient& player) {
        const std::lock_guard lock(server->world().mutex);
        return itemsOf(server->world(), player.uid(), 2103);
    };
    EXPECT_EQ(pass(client), CommonRsp::CommonErrorAmountIsNotEnough);
    own(2103, 2);
    // The giver sends the same request twice. Both are answered with success, but just the first
    // moves a piece: he goes from 2 to 1, the guest from 0 to 1, and the second round finds the
    // same numbers.
    for (const char* time : {"first", "second"}) {
        EXPECT_EQ(pass(client), 0) << time;
        EXPECT_EQ(pieces(client), 1) << time;
        EXPECT_EQ(pieces(guest), 1) << time;
    }
    RawClient third(server, "third");
    third.signIn();
    GameHall::JoinHallRoomReq join;
    join.set_room_id(room.room_id());
    EXPECT_EQ(call<GameHall::JoinHallRoomResp>(third, "JoinHallRoom", join).rsp_head().code(), 0);
    // A repeated request counts as a success only for the one who gave. Anybody else learns that
    // the piece has been given, even before it matters that he has none.
    EXPECT_EQ(pass(third), CommonRsp::CommonErrorItemHasBeenGiven);
    EXPECT_EQ(ask(2103).rsp_head().code(), CommonRsp::CommonErrorRateLimit) << "he has what he asked for";
}

TEST_F(VoiceRoom, PassesPresents) {
    GameHall::SendGiftsInRoomReq gift;
    gift.set_to_uid(guest.uid());
    gift.set_gift_id(5001);
    // The largest amount there is, which would overflow when multiplied by the price. It has to be
    // refused, and the balance is read after it.
    gift.set_amount(UINT64_MAX);
    EXPECT_NE(call<GameHall::SendGiftsInRoomResp>(client, "SendGiftsInRoom", gift).rsp_head().code(), 0);
    gift.set_amount(2);
    const int coins = balance().user_coin();
    EXPECT_EQ(call<GameHall::SendGiftsInRoomResp>(client, "SendGiftsInRoom", gift).rsp_head().code(), 0);
    // Two presents at 100 coins each. The receiver's charm, which was 0 for a new player, grows by
    // one for each of them.
    EXPECT_EQ(balance().user_coin(), coins - 200);
    EXPECT_EQ(guest.signIn().user_info().extend_info().game_status().charm(), 2);
}

}  // namespace
}  // namespace localserver
