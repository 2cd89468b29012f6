/*
 * Drives the friend, search, recent-opponent and chat screens from the touch of a button down to
 * the local server, and checks both ends. A test arranges the server's world under its mutex or
 * runs a reading step, opens a panel, presses nodes found by their path, and then steps the engine
 * until the expected state shows. Answers arrive only while the engine is stepped, so what depends
 * on one is waited for with stepUntil before it is compared. Refusals are ordered from the server
 * by the name of the call, before the action that is to fail.
 */
#include "engine/elements/controls.h"
#include "engine/elements/input_field.h"
#include "engine/elements/text.h"
#include "lobby/panels.h"
#include "localserver/players/accounts.h"
#include "localserver/players/friends.h"
#include "protocol/socket/sys_classify_user_friends.pb.h"
#include "social/chat/chat_room_ctrl.h"
#include "social/friends/social_ctrl.h"
#include "tests/social/befriended_player.h"
#include "ui/touch/util_button.h"

namespace {

using engine::Node;
using HotFixProject::Controller::ChatRoomCtrl;
using HotFixProject::Controller::SocialCtrl;

class SocialScreens : public BefriendedPlayer {
  protected:
    // Panels are opened by their controller type, so they have to be registered before a test
    // calls open.
    SocialScreens() { registerLobbyPanels(); }

    // The panel is ready only at InitOver. The node is returned by reference and belongs to the
    // panel, so it is good as long as the panel keeps it.
    template <class T>
    Node& open() {
        const auto panel = panels.Open<T>();
        EXPECT_TRUE(stepUntil([&] { return panel->State == HotFixProject::Manager::UIState::InitOver; }));
        settle();
        return *panel->gameObject;
    }
    static void press(const Node& root, const std::string& path) {
        Util_Button::onClick(root.at(path).need<engine::Button>());
        settle();
    }
    // The change runs with the world's mutex held. It should do its work and return, without
    // waiting for the server or locking the world again.
    void inWorld(const std::function<void(localserver::World&)>& change) {
        const std::lock_guard lock(server->world().mutex);
        change(server->world());
    }
    // Waits for the friend to turn up in the client's own list, so that several calls in a row
    // have a fixed order.
    static void follow(std::int64_t uid) {
        SocialPart::ins().FollowFriend(uid);
        ASSERT_TRUE(stepUntil([&] { return SocialPart::ins().findFriend(uid) != nullptr; }));
        settle();
    }
    /// What the label of each row in a list says, from above.
    static std::string column(const Node& list, const std::string& label) {
        // Keyed by height with the greatest first, so the order is that on the screen and not that
        // of the children. Rows at x of 1000 or more are passed over, and of two rows at the same
        // height only the later one is kept.
        std::map<float, std::string, std::greater<>> rows;
        for (const auto& row : list.at("Content").children())
            if (row->shown() && row->localPosition().x < 1000)
                rows[row->localPosition().y] = row->at(label).need<engine::Text>().text();
        std::string all;
        for (const auto& [y, text] : rows) all += "|" + text;
        // Drops the leading bar: "|Ben|Ann" becomes "Ben|Ann". With no rows the start is min(0, 1)
        // = 0, since substr(1) of an empty string would throw. A first row with an empty label
        // still leaves its bar: "||Ben" becomes "|Ben".
        return all.substr(std::min<std::size_t>(all.size(), 1));
    }
    // The callback writes into a local variable, hence the wait before returning. An empty name
    // counts as no answer yet.
    static std::string nameOf(std::int64_t uid) {
        std::string name;
        SocialPart::ins().LookFriend(uid, [&](const auto& info) { name = info->user_info().basic_info().nick_name(); });
        EXPECT_TRUE(stepUntil([&] { return !name.empty(); }));
        return name;
    }
};

TEST_F(SocialScreens, FriendsComeAndGo) {
    run("SocialInfo");
    const Node& view = open<SocialCtrl>();
    const Node& list = view.at("FriendsMenu/ScrollView");
    EXPECT_TRUE(view.at("FriendsMenu/notfrined").active());
    // Ann is in the list before Ben is asked for, which is what makes Ben the latest below.
    for (const std::int64_t uid : {Ann, Ben}) follow(uid);
    EXPECT_FALSE(view.at("FriendsMenu/notfrined").active());
    EXPECT_EQ(column(list, "name"), nameOf(Ben) + "|" + nameOf(Ann)) << "the latest first";

    Node& lowest = *list.at("Content").children().back();
    // Either friend would do here, because the checks that follow only count: two followed, one
    // removed, one left.
    press(lowest, "unfollow");
    EXPECT_TRUE(view.at("UnfollowMenu").active());
    press(view, "UnfollowMenu/bg/remove");
    EXPECT_TRUE(stepUntil([&] { return !view.at("UnfollowMenu").active(); }));
    EXPECT_EQ(SocialPart::ins().Friends.size(), 1u);
    // The client's list alone could be right by itself, so the server's count is compared too.
    inWorld([](localserver::World& world) { EXPECT_EQ(localserver::countFollowed(world, UserPart::Uid), 1); });
}

TEST_F(SocialScreens, ManyFriendsAreAllThere) {
    constexpr int Many = 120;
    std::vector<std::int64_t> followed;
    // The follows are made on the server before SocialInfo runs, so the client can know of them
    // only by reading them. A device name of its own gives each of the 120 an account of its own.
    inWorld([&](localserver::World& world) {
        for (int i = 0; i < Many; ++i) {
            followed.push_back(localserver::accountOf(world, "device " + std::to_string(i), "US"));
            localserver::follow(world, UserPart::Uid, followed.back());
        }
    });
    run("SocialInfo");
    std::vector<std::int64_t> known;
    for (const auto& entry : SocialPart::ins().Friends) known.push_back(entry->uid());
    // Compares the order as well as the number: the part holds friends in the order they were
    // followed, though the screen shows the latest first.
    EXPECT_EQ(known, followed);
}

TEST_F(SocialScreens, TheHeartComesAndGoesWithTheFriend) {
    run("SocialInfo");
    const Node& view = open<SocialCtrl>();
    follow(Ann);
    // The same node is watched through both rounds, so a notice has to change the row in place and
    // not build it anew.
    const Node& heart = view.at("FriendsMenu/ScrollView/Content").children().back()->at("relation");
    Proto::SysClassifyUserFriends::FriendUserInfo player;
    player.set_uid(Ann);
    PushRoutes::Notice notice;
    notice.set_content(player.SerializeAsString());
    // Going comes before coming, so whatever the heart shows at first, the second round has to see
    // it change.
    for (const bool follows : {false, true}) {
        // Here Ann is the one who follows and the player is followed, the reverse of follow(Ann).
        // The world changes before the notice is raised, because the notice carries only her uid
        // and not the new relation.
        inWorld([&](localserver::World& world) {
            (follows ? localserver::follow : localserver::unfollow)(world, Ann, UserPart::Uid);
        });
        (*PushRoutes::instance().noticeHandler(Proto::SysNotify::UserFriends, 0))(notice);
        EXPECT_TRUE(stepUntil([&] { return heart.active() == follows; }));
    }
}

TEST_F(SocialScreens, FindsAPlayerByHisNumber) {
    std::vector<int> refusals;
    AccountLink::instance().toastOfCode = [&](int code) { refusals.push_back(code); };
    const Node& view = open<SocialCtrl>();
    auto& input = view.at("LookUidMenu/InputField").need<engine::InputField>();
    // What is typed, what the field holds afterwards, and whether a player's panel opens. Twenty
    // digits exceed the largest 64-bit number, 9223372036854775807, and stay in the field like
    // letters do. 999 is a number that nobody has, so the server is asked and the field is
    // emptied. Blanks around 101 do no harm. The case that is found stands last, since nothing in
    // the loop closes the panel it opens.
    const struct {
        const char *text, *left;
        bool found;
    } cases[] = {{"", "", false},
                 {"Ann", "Ann", false},
                 {"12345678901234567890", "12345678901234567890", false},
                 {"999", "", false},
                 {" 101 ", " 101 ", true}};
    for (const auto& each : cases) {
        press(view, "FriendsMenu/AddFriend");
        input.setText(each.text);
        input.submitted.raise(each.text);
        settle();
        EXPECT_TRUE(stepUntil([&] { return input.text() == each.left; })) << each.text;
        EXPECT_TRUE(stepUntil([&] { return panels.CheckOpen("UserInfoCtrl") == each.found; })) << each.text;
        EXPECT_EQ(view.at("LookUidMenu").active(), !each.found) << each.text;
    }
    // Exactly one refusal: only 999 gets as far as being looked for in vain. The empty text, the
    // letters and the number that is too long are stopped without this code.
    EXPECT_EQ(refusals, std::vector<int>{CommonRsp::CommonErrorSearchRoomUserIdNotExist});
}

TEST_F(SocialScreens, UnreadMessagesAreSeenFirst) {
    constexpr std::int64_t Nobody = 999;
    // Ann's hundred messages are written before ChatRoomInfo runs and are read as history, while
    // the two after it arrive as real-time chat.
    for (int i = 0; i < 100; ++i) write(Ann, std::to_string(i));
    run("ChatRoomInfo");
    Proto::Msg::Msg ghost = write(Ben, "hi");
    chats.ReceiveRealTimeChat(ghost);
    // The same message is delivered again under a sender without an account, which gives a row
    // whose name stays empty.
    ghost.set_from_uin(Nobody);
    chats.ReceiveRealTimeChat(ghost);
    const Node& view = open<SocialCtrl>();
    EXPECT_TRUE(view.at("MessageMenu").active());
    const Node& list = view.at("MessageMenu/ScrollView");
    // The leading bar stands for the nameless row on top: "", Ben and Ann join to "||Ben|Ann", and
    // column takes off the first bar.
    const std::string names = "|" + nameOf(Ben) + "|" + nameOf(Ann);
    EXPECT_TRUE(stepUntil([&] { return column(list, "name") == names; })) << "a deleted account hides nobody";
    // One message each from the nameless sender and from Ben. Ann's hundred are shown as dots and
    // not as a number.
    EXPECT_EQ(column(list, "number/Text"), "1|1|...");
}

TEST_F(SocialScreens, TheLastTenOpponents) {
    std::vector<std::int64_t> players;
    for (std::int64_t uid = 101; uid <= 113; ++uid) players.push_back(uid);
    std::string expected;
    for (const std::int64_t uid : players) {
        // The clock moves on before each game, so that the thirteen opponents have distinct times
        // to be sorted by.
        server.wind(1000);
        inWorld([&](localserver::World& world) { localserver::rememberOpponents(world, {UserPart::Uid, uid}); });
        // Of 101 to 113 the first three fall out, which leaves the ten from 104 to 113. Each name
        // goes in front of the earlier ones, so 113 ends up first.
        if (uid > 103) expected = nameOf(uid) + (expected.empty() ? "" : "|") + expected;
    }
    follow(players.back());
    const Node& view = open<SocialCtrl>();
    // The request for the list is lost once, so the list must be empty at first and be asked for
    // again when the connection returns.
    server->faults().order({.on = "GetRecentGameResultPlayerList", .how = localserver::Fault::How::drop});
    view.at("TgMenu/tg_recent").need<engine::Toggle>().press();
    settle();
    const Node& list = view.at("RecentMenu/ScrollView");
    EXPECT_EQ(column(list, "name"), "");
    // The line is back.
    PartMgr::Event(PartEvent::NET_RECONNECT);
    EXPECT_TRUE(stepUntil([&] { return column(list, "name") == expected; }));
    // Rows that are not shown are left out, so index 0 is 113, followed above, and index 1 is 112,
    // whom the player does not follow yet.
    std::vector<Node*> rows;
    for (const auto& row : list.at("Content").children())
        if (row->shown()) rows.push_back(row.get());
    EXPECT_FALSE(rows.at(0)->at("btn_atten").active()) << "he is followed already";
    press(*rows.at(1), "btn_atten");
    EXPECT_TRUE(stepUntil([&] { return !rows[1]->at("btn_atten").active(); })) << "he is followed now";
}

TEST_F(SocialScreens, AChatKeepsWhatWasNotSent) {
    run("ChatRoomInfo");
    // Opens the chat with one player after another in the same panel. The view and input taken
    // after the first call are used to the end, so changing the partner must not rebuild them.
    const auto chatWith = [&](std::int64_t uid) -> Node& {
        SocialPart::ins().LookFriend(uid, [&](const auto& info) { chats.Open(info); });
        EXPECT_TRUE(stepUntil([&] { return chats.Chating && chats.chatPartner() == uid; }));
        settle();
        return *panels.GetCtrl<ChatRoomCtrl>(false)->gameObject;
    };
    Node& view = chatWith(Ann);
    auto& input = view.at("LowMenu/view/InputField").need<engine::InputField>();
    const auto& button = view.at("LowMenu/view/btn_send").need<engine::Button>();
    EXPECT_FALSE(button.interactable());
    for (const char* blank : {" ", ""}) {
        input.setText(blank);
        EXPECT_FALSE(button.interactable());
        input.submitted.raise(blank);
        EXPECT_EQ(input.text(), blank) << "Enter sends nothing";
    }
    input.setText("see you 😀");
    // The field holds an emoji as its code in brackets. The bubble checked further down turns the
    // code back into the emoji.
    EXPECT_EQ(input.text(), "see you [1f600]");
    EXPECT_TRUE(button.interactable());
    chatWith(Ben);
    // An unsent text belongs to its partner: Ben's field is empty, and Ann's comes back with her.
    EXPECT_EQ(input.text(), "");
    chatWith(Ann);
    EXPECT_EQ(input.text(), "see you [1f600]");

    press(view, "LowMenu/view/btn_send");
    EXPECT_EQ(input.text(), "");
    EXPECT_TRUE(stepUntil([&] { return chats.GetChatInfoList(Ann).size() == 1; }));

    // What the server does not take is not lost, wherever the player is by then.
    const auto refuse = [&](const std::string& text) {
        server->faults().order({.on = "SendEventsMsg", .how = localserver::Fault::How::drop});
        input.setText(text);
        input.submitted.raise(text);
    };
    refuse("one");
    input.setText("two");
    // The refused text goes in front of what was typed meanwhile, with a blank between them, so
    // neither is lost.
    EXPECT_TRUE(stepUntil([&] { return input.text() == "one two"; }));
    refuse("three");
    chatWith(Ben);
    // The refusal arrives while Ben's chat is open. The text has to go to Ann's draft and leave
    // Ben's field alone.
    EXPECT_TRUE(stepUntil([&] { return chats.InputInfo[Ann] == "three"; }));
    EXPECT_EQ(input.text(), "");
    chatWith(Ann);
    EXPECT_EQ(input.text(), "three");

    chats.ReceiveRealTimeChat(write(Ann, std::string(90, 'm') + " [hello]"));
    settle();
    EXPECT_FALSE(chats.GetHaveNReadMessage());
    const auto& bubbles = view.at("ChatMenu/Content").children();
    // The sent message and the received one. The refused "one" and "three" leave no bubbles
    // behind.
    ASSERT_EQ(bubbles.size(), 2u);
    EXPECT_EQ(bubbles[0]->at("chat/chatfram/Text").need<engine::Text>().text(), "see you 😀");
    EXPECT_FLOAT_EQ(bubbles[0]->size().y, 125);
    // Ninety letters do not fit on one line, so the text stops at its full width of 395 and the
    // bubble grows in height beyond the 125 of a single line.
    EXPECT_GT(bubbles[1]->size().y, 150);
    EXPECT_FLOAT_EQ(bubbles[1]->at("chat/chatfram/Text").size().x, 395);

    panels.Close<ChatRoomCtrl>();
    EXPECT_FALSE(chats.Chating);
}

TEST_F(SocialScreens, WhatFitsIntoAChatsFieldCanBeSent) {
    run("ChatRoomInfo");
    SocialPart::ins().LookFriend(Ann, [](const auto& info) { chats.Open(info); });
    ASSERT_TRUE(stepUntil([] { return chats.Chating; }));
    Node& view = *panels.GetCtrl<ChatRoomCtrl>(false)->gameObject;
    auto& input = view.at("LowMenu/view/InputField").need<engine::InputField>();
    const auto many = [](int count, const std::string& piece) {
        std::string text;
        for (int i = 0; i < count; ++i) text += piece;
        return text;
    };
    // The field keeps at most 2000 bytes and cuts only between whole characters or codes.
    // Three-byte letters: 666 * 3 = 1998, and one more would make 2001. Emoji codes have seven
    // bytes: 285 * 7 = 1995, and one more would make 2002. After 1998 letters a code would end at
    // 2005, so it is left out whole.
    const struct {
        const char* what;
        std::string written, kept;
    } cases[] = {{"letters", many(3000, "m"), many(2000, "m")},
                 {"letters of three bytes", many(1000, "糸"), many(666, "糸")},
                 {"emoji, which are sent as codes", many(500, "😀"), many(285, "[1f600]")},
                 {"a code that is half beyond the end", many(1998, "m") + "😀", many(1998, "m")}};
    // The list of messages grows from case to case. Each must add exactly one, so a text that
    // fitted the field but was refused would leave the count behind.
    std::size_t sent = 0;
    for (const auto& each : cases) {
        input.setText(each.written);
        EXPECT_EQ(input.text(), each.kept) << each.what;
        press(view, "LowMenu/view/btn_send");
        ++sent;
        EXPECT_TRUE(stepUntil([&] { return chats.GetChatInfoList(Ann).size() == sent; })) << each.what;
    }
}

}  // namespace
