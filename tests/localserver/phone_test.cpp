/*
 * Drives a test server through its RPC and HTTP interfaces as phones would, and checks purchases,
 * advertising films, the binding of accounts, pictures and invitation pages. The fixture owns one
 * server and two signed-in clients, and its helpers each wrap one call, often handing back just
 * the response code, where 0 means accepted. What an account owns lives on the server, so the
 * tests read a balance first, send valid, repeated or foreign requests, and compare the balance
 * again afterwards.
 */
#include "protocol/phone/phone.pb.h"

#include <gtest/gtest.h>
#include <httplib.h>

#include "localserver/players/accounts.h"
#include "protocol/account/userinfo.pb.h"
#include "protocol/economy/activity.pb.h"
#include "protocol/match/tessel.pb.h"
#include "protocol/socket/sys_notify.pb.h"
#include "tests/localserver/raw_client.h"

namespace localserver {
namespace {

// The id of an article and not an amount: an accepted order for it adds 60 to user_diamond, and
// its delivery notice gives a price of .99.
constexpr int sixty_diamonds = 311;

/// Two phones whose players are signed in.
struct PhoneServices : testing::Test {
    PhoneServices() {
        // The members are built before this body runs, although they are declared at the end, so
        // both clients already have their server.
        for (RawClient* phone : {&mine, &other}) phone->signIn();
    }

    // Reply stands first because it cannot be deduced and must be named by the caller, while
    // Request follows from the argument.
    template <class Reply, class Request>
    static Reply ask(RawClient& who, const char* rpc, const Request& request) {
        return who.call<Reply>(std::string("/phone.PhoneService/") + rpc, request);
    }
    // Signs in afresh on each call, so the figures are what the server holds now and not what an
    // earlier reply said.
    static Common::BalanceInfo balance(RawClient& who) {
        return who.signIn().user_info().extend_info().balance_status();
    }

    // The token counts only for the player who asked for it; an order by the other phone with it
    // is refused.
    static std::string credential(RawClient& who) {
        Tessel::GetPayAuthReq request;
        request.set_bid(Tessel::Pay);
        request.set_appid("0123456789abcdef");
        return who.call<Tessel::GetPayAuthRsp>("/tessel.PayAuthService/GetPayAuth", request).token();
    }
    // The number identifies the order: sent again by the same player it is accepted but credits
    // nothing more.
    static int order(RawClient& who, const std::string& token, int goods, const std::string& number) {
        Phone::OrderReq request;
        request.set_pay_token(token);
        request.set_goods_id(goods);
        request.set_number(number);
        return ask<Phone::OrderRsp>(who, "Order", request).rsp_head().code();
    }

    // This alone ties nothing to the player. It yields a token and a picture, and the token has to
    // go through bind first.
    static Phone::LogInRsp logIn(RawClient& who, Sso::LoginMethodType network, const std::string& name) {
        Phone::LogInReq request;
        request.set_network(network);
        request.set_name(name);
        return ask<Phone::LogInRsp>(who, "LogIn", request);
    }
    // The device is passed apart from the caller, so that a test can name one that is not the
    // caller's own.
    static Sso::BindAccountRsp bind(RawClient& who, const std::string& device, Sso::LoginMethodType network,
                                    const std::string& token) {
        Sso::BindAccountReq request;
        request.set_login_method(network);
        request.set_token(token);
        request.mutable_terminal_info()->set_did(device);
        return who.call<Sso::BindAccountRsp>("/sso.SsoService/BindAccount", request);
    }

    // The server must stay declared before the clients, which are built from it and have to be
    // destroyed before it.
    TestServer server;
    RawClient mine{server, "mine"}, other{server, "other"};
};

const std::string number = "an order's own number";

TEST_F(PhoneServices, CreditAnOrderOnce) {
    const std::string token = credential(mine);
    const int before = balance(mine).user_diamond(), coins = balance(mine).user_coin();
    // These refused tries carry the number that is accepted further down, so a refusal must not
    // use it up.
    EXPECT_NE(order(other, token, sixty_diamonds, number), 0) << "somebody else's credential";
    EXPECT_NE(order(mine, "", sixty_diamonds, number), 0);
    EXPECT_NE(order(mine, token, 301, number), 0) << "not sold for money";
    EXPECT_NE(order(mine, token, sixty_diamonds, "1"), 0);
    EXPECT_EQ(balance(mine).user_diamond(), before);

    // The answer is lost on its way, and later the whole server.
    server->faults().order({.on = "Order", .how = Fault::How::cut});
    // Three tries with one number: the answer to this one is cut off, the next repeats it at once,
    // the last comes after a restart. Together they add 60 diamonds, so the server must remember
    // the number beyond its own run.
    order(mine, token, sixty_diamonds, number);
    EXPECT_FALSE(mine.last_status.ok());
    EXPECT_EQ(order(mine, token, sixty_diamonds, number), 0);
    server.restart();
    EXPECT_EQ(order(mine, token, sixty_diamonds, number), 0);
    EXPECT_EQ(balance(mine).user_diamond(), before + 60);
    EXPECT_EQ(balance(mine).user_coin(), coins + 3000) << "the present of the first purchase";
    // The credential is fresh and the player's own, which leaves the number as the ground for
    // refusal. Numbers are thus unique across players.
    EXPECT_NE(order(other, credential(other), sixty_diamonds, number), 0) << "that number is taken";

    EXPECT_EQ(order(mine, token, sixty_diamonds, number + "2"), 0);
    // A new number is a new purchase, 60 + 60 = 120, while the coins stay at 3000 above the start.
    EXPECT_EQ(balance(mine).user_diamond(), before + 120);
    EXPECT_EQ(balance(mine).user_coin(), coins + 3000);
}

TEST_F(PhoneServices, TellOfDeliveriesAsSoonAsSomebodyHears) {
    // The order is placed before the socket is open, so the server has to keep its notices until
    // the player connects.
    ASSERT_EQ(order(mine, credential(mine), sixty_diamonds, number), 0);
    mine.connect();
    const auto notice = [&] {
        Proto::SysNotify::S2CSysNotify notification;
        notification.ParseFromString(mine.await(Common::KSysNotify).value().body);
        return notification.notify_list(0);
    };
    const auto delivery = notice();
    EXPECT_EQ(delivery.biz(), Proto::SysNotify::PayNty);
    Common::DeliveryMsg bought;
    ASSERT_TRUE(bought.ParseFromString(delivery.content()));
    EXPECT_EQ(bought.amount(), 60u);
    EXPECT_EQ(bought.price(), .99);
    const auto present = notice();
    EXPECT_EQ(present.biz(), Proto::SysNotify::ActivityNty);
    EXPECT_EQ(present.classify(), 2u);
    Activity::GetFirstOrderRewardRsp items;
    ASSERT_TRUE(items.ParseFromString(present.content()));
    EXPECT_EQ(items.reward_items_size(), 2);
    // The first order causes exactly two notices, the delivery and the present.
    EXPECT_FALSE(mine.await(Common::KSysNotify, 100));
    ASSERT_EQ(order(mine, credential(mine), sixty_diamonds, number + "2"), 0);
    EXPECT_EQ(notice().biz(), Proto::SysNotify::PayNty) << "he is there already";
}

TEST_F(PhoneServices, BookAFilmOnceAndNotBeforeItsEnd) {
    Phone::OpenFilmReq opening;
    opening.set_advert(7);
    const auto film = ask<Phone::OpenFilmRsp>(mine, "OpenFilm", opening);
    const auto end = [&](RawClient& who) {
        Phone::EndFilmReq request;
        request.set_showing(film.showing());
        return ask<Phone::EndFilmRsp>(who, "EndFilm", request).rsp_head().code();
    };
    const auto before = balance(mine);
    EXPECT_NE(end(mine), 0);
    // Time is wound in milliseconds, hence the factor. The early try above must not have spent the
    // showing, since it is accepted below.
    server.wind(film.seconds() * 1000);
    // The film has run its time by now, so the refusal can only come from the showing being
    // another player's.
    EXPECT_NE(end(other), 0);
    EXPECT_EQ(end(mine), 0);
    EXPECT_EQ(end(mine), 0) << "the first answer may have been lost";
    // Two accepted calls, but one payment of 300 coins and 5 wool.
    EXPECT_EQ(balance(mine).user_coin(), before.user_coin() + 300);
    EXPECT_EQ(balance(mine).user_wool(), before.user_wool() + 5);
    opening.set_advert(99);
    EXPECT_NE(ask<Phone::OpenFilmRsp>(mine, "OpenFilm", opening).rsp_head().code(), 0);
}

TEST_F(PhoneServices, PayForOneOfManyFilmsThatRunAtOnce) {
    Phone::OpenFilmReq opening;
    opening.set_advert(7);
    std::vector<Phone::OpenFilmRsp> films;
    for (int i = 0; i < 3; ++i) films.push_back(ask<Phone::OpenFilmRsp>(mine, "OpenFilm", opening));
    const int before = balance(mine).user_coin();
    server.wind(films.back().seconds() * 1000);
    for (const Phone::OpenFilmRsp& film : films) {
        Phone::EndFilmReq request;
        request.set_showing(film.showing());
        // The loop variable must remain a reference, because the showing opened last is recognised
        // by its address; a copy would never match.
        EXPECT_EQ(ask<Phone::EndFilmRsp>(mine, "EndFilm", request).rsp_head().code() == 0, &film == &films.back());
    }
    EXPECT_EQ(balance(mine).user_coin(), before + 300);
}

TEST_F(PhoneServices, TieOneAccountOfEachNetwork) {
    // Blanks around a name are accepted, but a name of nothing else is refused, the wide blank
    // U+3000 included.
    const auto mia = logIn(mine, Sso::LmtGoogle, " Mia ");
    for (const char* name : {"", "  ", "\u3000", "a\nb", "far too long for any name that somebody could have"})
        EXPECT_NE(logIn(mine, Sso::LmtGoogle, name).rsp_head().code(), 0) << name;
    EXPECT_EQ(bind(mine, "mine", Sso::LmtGoogle, "mia").resp_head().code(), CommonRsp::TokenInvalid);
    // A genuine token, but issued for the other network.
    EXPECT_EQ(bind(mine, "mine", Sso::LmtFacebook, mia.token()).resp_head().code(), CommonRsp::TokenInvalid);

    EXPECT_GT(bind(mine, "mine", Sso::LmtGoogle, mia.token()).reward_list_size(), 0);
    EXPECT_EQ(mine.signIn().user_info().basic_info().avatar(), mia.picture());
    const auto noah = logIn(mine, Sso::LmtGoogle, "Noah"), friends = logIn(mine, Sso::LmtFacebook, "Mia");
    // Noah's token is good; it fails because a Google account is already tied to this player.
    EXPECT_EQ(bind(mine, "mine", Sso::LmtGoogle, noah.token()).resp_head().code(),
              CommonRsp::CommonErrorAccountAlreadyBound);
    const auto second = bind(mine, "mine", Sso::LmtFacebook, friends.token());
    EXPECT_EQ(second.resp_head().code(), 0);
    // The reward belongs to the first binding, whichever network comes second.
    EXPECT_EQ(second.reward_list_size(), 0);
    EXPECT_EQ(mine.signIn().login_method(), Sso::LmtFacebook);
}

TEST_F(PhoneServices, BringAPlayerToHisOtherDevice) {
    const std::int64_t player = mine.uid();
    bind(mine, "mine", Sso::LmtGoogle, logIn(mine, Sso::LmtGoogle, "Mia").token());
    // Written in small letters on purpose: it must lead to the same account as "Mia".
    const std::string again = logIn(other, Sso::LmtGoogle, "mia").token();
    RawClient stranger(server, "stranger");
    const std::int64_t uid = stranger.signIn().uid();
    EXPECT_NE(bind(other, "stranger", Sso::LmtGoogle, again).resp_head().code(), 0) << "a device of somebody else";
    EXPECT_EQ(stranger.signIn().uid(), uid);
    EXPECT_EQ(bind(other, "other", Sso::LmtGoogle, again).migration(), 1);
    // The second device now signs in as the player of the first.
    EXPECT_EQ(other.signIn().uid(), player);
}

TEST_F(PhoneServices, RenewAPictureThatIsGone) {
    const auto mia = logIn(mine, Sso::LmtFacebook, "Mia");
    Sso::UserAvatarUpdateReq request;
    request.set_token(mia.token());
    const auto renew = [&] { return mine.call<Sso::UserAvatarUpdateRsp>("/sso.SsoService/UserAvatarUpdate", request); };
    // The same request is sent twice, so the binding in between is what turns the refusal into a
    // picture.
    EXPECT_EQ(renew().resp_head().code(), CommonRsp::TokenInvalid) << "not his";
    bind(mine, "mine", Sso::LmtFacebook, mia.token());
    EXPECT_EQ(renew().avatar(), mia.picture());
    httplib::Client files("127.0.0.1", server->settings().httpPort);
    // The picture is a full address, of which the client needs the path from "/Icon" on. Without
    // that part substr would throw.
    EXPECT_EQ(files.Get(mia.picture().substr(mia.picture().find("/Icon")))->status, 200);
}

TEST_F(PhoneServices, ShowAPageForEveryInvitation) {
    const auto detail = mine.call<Userinfo::GetUserInvtDetailRsp>("/userinfo.AccountSystemService/GetUserInvtDetail",
                                                                  Userinfo::GetUserInvtDetailReq());
    httplib::Client files("127.0.0.1", server->settings().httpPort);
    EXPECT_NE(files.Get("/i/" + detail.invt_code())->body.find("--invited " + detail.invt_code()), std::string::npos);
    // An unknown code, a malformed one and escaped markup are all answered alike.
    for (const char* nobody : {"/i/ZZZZ", "/i/1", "/i/%3Cb%3E"}) EXPECT_EQ(files.Get(nobody)->status, 404) << nobody;
}

}  // namespace
}  // namespace localserver
