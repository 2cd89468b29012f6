/*
 * Tests the client's list of conversations, with its order, unread counts and stored form, against
 * a server in the same process. A test writes as a robot and then either hands the message over as
 * a live one or calls load, which runs the loading step again and so stands for a restart. The
 * list is compared as one string made by all, and the listener's words tell which events the
 * screens would have heard. Messages once taken over must also be marked as read at the server, or
 * they would come again.
 */
#include <gtest/gtest.h>

#include <random>

#include "account/account_link.h"
#include "account/timer_part.h"
#include "economy/owned/package_part.h"
#include "tests/social/befriended_player.h"

namespace {

using Proto::Msg::InviteRoom;
using Proto::Msg::PlainText;
using Proto::Msg::SendPkgGift;

class Chats : public BefriendedPlayer {
  protected:
    Chats() {
        // The listener is there before the first load, and what it heard is dropped afterwards, so
        // that a test starts with an empty record.
        for (const PartEvent event : {PartEvent::UPDATA_CHATLIST, PartEvent::CHANGE_CHATLIST})
            PartMgr::AddListener(events, event);
        load();
        events.heard.clear();
    }

    struct Events final : IPartListener {
        void OnPartEvent(PartEvent event, const engine::Data& data) override {
            // A changed list carries a number: 1 is noted as "new", any other as "counts". Each
            // word ends with a blank, so two events in a row read "order counts ".
            heard += event == PartEvent::UPDATA_CHATLIST ? "order " : data.integer() == 1 ? "new " : "counts ";
        }
        std::string heard;
    };

    void load() const { run("ChatRoomInfo"); }
    // Both the partner and the flag are needed for a chat to count as open; messages from him then
    // leave his unread number at 0.
    static void open(std::int64_t uid) {
        chats.ChatUser = std::make_shared<Buddy::GameBuddyInfo>();
        chats.ChatUser->mutable_user_info()->mutable_basic_info()->set_uid(uid);
        chats.Chating = true;
    }
    /// As the game server tells it.
    static void invite(std::int64_t owner, const std::string& roomId) {
        GameHallCommon::HallRoomInfo room;
        room.set_owner_id(owner);
        room.set_room_id(roomId);
        chats.ReciveRealInviteRoom(room);
    }
    // The player is the sender here, but the conversation is filed under the receiver.
    static void answer(std::int64_t uid, const std::string& text) {
        chats.AddChatRoomInfo(uid, std::make_shared<EventInformData>(EventInformData{.senduid = UserPart::Uid,
                                                                                     .receiveuid = uid,
                                                                                     .id = -1,
                                                                                     .time = TimerPart::SERVICE_TIME(),
                                                                                     .contenttype = PlainText,
                                                                                     .content = text}));
    }
    std::int64_t unreadAtServer() {
        const std::lock_guard lock(server->world().mutex);
        return localserver::countUnread(server->world(), UserPart::Uid);
    }
    /// "101:2 hello|bye; 102:0 hi" for two conversations with their unread messages.
    static std::string all() {
        std::string text;
        for (const auto& user : chats.ChatRoomInfo.UserList) {
            text += (text.empty() ? "" : "; ") + std::to_string(user.UID) + ":" + std::to_string(user.unreadnumber);
            // A blank stands before the first message and a bar before the others. A conversation
            // without messages ends after its number, as in "101:1", and a message without content
            // shows as "-".
            char before = ' ';
            for (const ChatMessage& message : chats.GetChatInfoList(user.UID)) {
                text += before + message->content.value_or("-");
                before = '|';
            }
        }
        return text;
    }

    Events events;
};

TEST_F(Chats, WhatOthersWroteIsThereAfterARestart) {
    write(Ann, "hello");
    write(Ben, "hi");
    // Quotes, a line break and a character outside the basic plane have to survive being stored
    // and read again.
    write(Ann, "are you \"there\"?\n😀");
    load();
    EXPECT_EQ(all(), "101:2 hello|are you \"there\"?\n😀; 102:1 hi");
    EXPECT_EQ(unreadAtServer(), 0);
    EXPECT_TRUE(chats.GetHaveNReadMessage());

    chats.ReadMessage(Ann);
    const std::string before = all();
    // An empty list is the state before the stored chats are loaded. A live message must not be
    // filed then, or it would stand in a list that lacks the older ones.
    chats.ChatRoomInfo = {};
    chats.ReceiveRealTimeChat(write(Ben, "early"));
    EXPECT_EQ(all(), "") << "it waits until the stored chats are there";
    for (int restart = 0; restart < 2; ++restart) {
        load();
        // Ben's second message puts him in front, and Ann's part is what stood before the first
        // semicolon. The second round shows that nothing is filed twice.
        EXPECT_EQ(all(), "102:2 hi|early; " + before.substr(0, before.find(';')));
    }

    chats.RemoveChatRecord(Ann);
    chats.RemoveChatRecord(Ben);
    load();
    EXPECT_EQ(all(), "");
}

TEST_F(Chats, AnEarlyInvitationWaitsForItsReceiver) {
    const std::int64_t own = UserPart::Uid;
    chats.ChatRoomInfo = {};
    invite(Ann, "7");
    // Another account on the same device gets an invitation too. It must not turn up in the first
    // account's list after the switch back.
    UserPart::Uid = own + 1;
    invite(Ann, "8");
    EXPECT_EQ(all(), "");
    UserPart::Uid = own;
    for (int restart = 0; restart < 2; ++restart) {
        load();
        EXPECT_EQ(all(), "101:1 7");
    }
}

TEST_F(Chats, LiveMessagesChangeTheList) {
    const auto hello = write(Ann, "hello");
    const struct {
        const char* what;
        Proto::Msg::Msg message;
        const char *events, *after;
    } cases[] = {
        {"a first one", hello, "new ", "101:1 hello"},
        {"the same again", hello, "", "101:1 hello"},
        {"of somebody else", write(Ben, "hi"), "new ", "102:1 hi; 101:1 hello"},
        {"of one further down", write(Ann, R"({"room_id": "7"})", InviteRoom), "order ", "101:2 hello|7; 102:1 hi"},
        {"another invitation", write(Ann, R"({"room_id": "8"})", InviteRoom), "counts ", "101:3 hello|8; 102:1 hi"},
        {"an empty one", write(Ben, ""), "", "101:3 hello|8; 102:1 hi"},
        {"a room without a name", write(Ben, R"({"room_id": 7})", InviteRoom), "", "101:3 hello|8; 102:1 hi"},
        {"no room at all", write(Ben, "[", InviteRoom), "", "101:3 hello|8; 102:1 hi"},
        {"a piece without a number", write(Ben, R"({"pkg_content": {}})", SendPkgGift), "", "101:3 hello|8; 102:1 hi"},
        {"of an unknown kind", write(Ann, "x", Proto::Msg::Sticker), "counts ", "101:4 hello|8|-; 102:1 hi"},
    };
    // The cases build on each other, each starting from the list that the one before has left. An
    // invitation right after another replaces it but still counts: "101:2 hello|7" becomes "101:3
    // hello|8".
    for (const auto& each : cases) {
        events.heard.clear();
        chats.ReceiveRealTimeChat(each.message);
        EXPECT_EQ(events.heard, each.events) << each.what;
        EXPECT_EQ(all(), each.after) << each.what;
    }
    // Messages that could not be shown must be marked as read as well, or each load would fetch
    // them again.
    EXPECT_TRUE(stepUntil([&] { return unreadAtServer() == 0; })) << "also those that were left out";
    open(Ben);
    chats.ReceiveRealTimeChat(write(Ben, "seen"));
    const std::string after = "102:0 hi|seen; 101:4 hello|8|-";
    EXPECT_EQ(all(), after);
    load();
    EXPECT_EQ(all(), after) << "stored as it was shown";
}

TEST_F(Chats, InvitationsAreSeenLikeOtherMessages) {
    const struct {
        const char* what;
        std::function<void()> happens;
        const char *events, *after;
    } cases[] = {
        {"the first of all", [] { invite(Ann, "7"); }, "new ", "101:1 7"},
        {"a repeated one", [] { invite(Ann, "8"); }, "counts ", "101:2 8"},
        {"of somebody else", [] { invite(Ben, "9"); }, "new ", "102:1 9; 101:2 8"},
        {"a repeated one from further down", [] { invite(Ann, "10"); }, "order ", "101:3 10; 102:1 9"},
        {"one that he missed", [this] { write(Ben, R"({"room_id": "11"})", InviteRoom), load(); }, "",
         "102:2 11; 101:3 10"},
        {"after an answer", [] { answer(Ann, "later"), invite(Ann, "12"); }, "order counts ",
         "101:1 10|later|12; 102:2 11"},
        {"in the open chat", [] { open(Ben), invite(Ben, "13"); }, "order ", "102:0 13; 101:1 10|later|12"},
    };
    // These cases go on from one another too. Answering sets the unread number to 0 and keeps the
    // older invitation: after "10" and "later" the new "12" is added instead of replacing "10",
    // and the count is 1.
    for (const auto& each : cases) {
        events.heard.clear();
        each.happens();
        // An empty string here means that the events are not checked, because that case runs a
        // load of its own.
        if (*each.events) {
            EXPECT_EQ(events.heard, each.events) << each.what;
        }
        EXPECT_EQ(all(), each.after) << each.what;
        load();
        EXPECT_EQ(all(), each.after) << each.what << ", after a restart";
    }
}

TEST_F(Chats, AllThatWasMissedComes) {
    // More than the 100 that one batch brings, so that the client has to ask again for the other
    // 30.
    constexpr std::size_t Missed = 130;
    for (std::size_t i = 0; i < Missed; ++i) write(Ann, std::to_string(i));
    load();
    EXPECT_EQ(chats.GetChatInfoList(Ann).size(), Missed);
    EXPECT_EQ(unreadAtServer(), 0);

    for (std::size_t i = 0; i < Missed; ++i) write(Ben, std::to_string(i));
    // When marking the first batch fails, the client must stop there: asking again would bring the
    // same messages without end.
    server->faults().order({.on = "SetHistoryEventsMsgRead", .how = localserver::Fault::How::drop});
    load();
    EXPECT_EQ(chats.GetChatInfoList(Ben).size(), 100u) << "what is not marked would come for ever";
    load();
    // 130 and not 230: those already filed by the load before are not added again.
    EXPECT_EQ(chats.GetChatInfoList(Ben).size(), Missed);
}

TEST_F(Chats, APieceIsCountedOnce) {
    constexpr int Piece = 2001;
    own(Piece);
    run("PropFragment");
    const auto amount = [] {
        const auto entry = PackagePart::ins().LookPackgeInfo(Piece);
        return entry ? entry->pkg_content().amount() : 0;
    };
    ASSERT_EQ(amount(), 1);
    const auto gift = write(Ann, R"({"pkg_content": {"kind": 2001, "amount": 1}})", SendPkgGift);
    chats.ReceiveRealTimeChat(gift);
    // The same message a second time must change neither the backpack, which went from 1 to 2 with
    // the first, nor the unread count.
    chats.ReceiveRealTimeChat(gift);
    EXPECT_EQ(amount(), 2);
    write(Ben, R"({"pkg_content": {"kind": 2001, "amount": 1}})", SendPkgGift);
    // A gift that was missed is only filed in the chat. Adding it to the backpack as well would
    // count it twice, since the server's backpack contains it already.
    load();
    EXPECT_EQ(amount(), 2) << "the backpack was told of it by the server";
    EXPECT_EQ(all(), "102:1 2001; 101:1 2001");
}

TEST_F(Chats, SentTextsAreFiledWhenTheServerHasTakenThem) {
    const auto send = [](const std::string& text) {
        chats.SendChatToNet(std::make_shared<EventInformData>(EventInformData{
            .senduid = UserPart::Uid, .receiveuid = Ann, .id = -1, .contenttype = PlainText, .content = text}));
    };
    int refusals = 0;
    AccountLink::instance().toastOfCode = [&](int) { ++refusals; };
    // The server refuses an empty text. Waiting for the toast makes sure that the answer is in
    // before the list is checked.
    send("");
    EXPECT_TRUE(stepUntil([&] { return refusals == 1; }));
    EXPECT_EQ(all(), "");
    send("hello");
    EXPECT_TRUE(stepUntil([] { return all() == "101:0 hello"; }));
    const std::lock_guard lock(server->world().mutex);
    EXPECT_EQ(localserver::unreadOf(server->world(), Ann, {0, 1}).at(0).content(), "hello");
}

TEST_F(Chats, DamagedOnesAreForgotten) {
    chats.ReceiveRealTimeChat(write(Ann, "hello"));
    chats.ReceiveRealTimeChat(write(Ben, "hi"));
    const std::string own = std::to_string(UserPart::Uid);
    // The sender is text where a number belongs. Only this conversation's messages are lost; its
    // place in the list and its unread count are kept elsewhere.
    engine::Preferences::set(own + "ChatTo101", R"({"UID":101,"MsgList":[{"senduid":"x"}]})");
    load();
    EXPECT_EQ(all(), "102:1 hi; 101:1");
    // Without a readable index no conversation is shown, and Ben's old "hi" does not return when
    // he writes again.
    engine::Preferences::set(own + "ChatInfo", "{");
    load();
    EXPECT_EQ(all(), "");
    chats.ReceiveRealTimeChat(write(Ben, "again"));
    load();
    EXPECT_EQ(all(), "102:1 again");
}

TEST_F(Chats, MessagesStandWhereExchangingThemPutsThem) {
    std::mt19937 chance(1);
    std::vector<std::pair<std::int64_t, std::string>> expected;
    for (int i = 0; i < 60; ++i) {
        // Only 20 different times for 60 messages, so that many are equal and the order among
        // those is tested too.
        const auto data = std::make_shared<EventInformData>(
            EventInformData{.time = static_cast<std::int64_t>(chance() % 20), .content = std::to_string(i)});
        chats.AddChatRoomInfo(Ann, data);
        expected.emplace_back(data->time, *data->content);
        // This exchange sort is the model and is not stable. Times 5, 5, 3 of the messages a, b, c
        // become c, b, a: c changes places with a, and b stays. A stable sort would give c, a, b
        // and fail here.
        for (std::size_t a = 0; a < expected.size(); ++a)
            for (std::size_t b = a + 1; b < expected.size(); ++b)
                if (expected[b].first < expected[a].first) std::swap(expected[a], expected[b]);
        std::vector<std::pair<std::int64_t, std::string>> now;
        for (const ChatMessage& message : chats.GetChatInfoList(Ann))
            now.emplace_back(message->time, *message->content);
        ASSERT_EQ(now, expected);
    }
    const std::string before = all();
    load();
    EXPECT_EQ(all(), before);
}

}  // namespace
