/*
 * Plays a guest in a robot's voice room and checks that screen, client state and server agree,
 * above all when answers are lost, late or refused. The fixture opens the room on the server,
 * enter joins it and shows its panel, and tell passes the client a broadcast as if the server had
 * sent it. Such a broadcast changes nothing in the server's world, so tests that need both sides
 * changed do so separately. The parts are singletons shared by the tests, which is why the fixture
 * clears them at its end. The world is touched under its mutex, which is released before the
 * engine is stepped.
 */
#include <gtest/gtest.h>

#include <mutex>
#include <set>

#include "account/account_link.h"
#include "account/timer_part.h"
#include "economy/owned/package_part.h"
#include "engine/elements/controls.h"
#include "engine/elements/input_field.h"
#include "engine/elements/text.h"
#include "lobby/panels.h"
#include "localserver/game/halls.h"
#include "localserver/players/accounts.h"
#include "localserver/players/days.h"
#include "match/panels.h"
#include "match/rooms/room_part.h"
#include "protocol/socket/sys_classify_game_nty.pb.h"
#include "protocol/socket/sys_classify_social_nty.pb.h"
#include "social/models/held_room.h"
#include "social/models/invite_room_part.h"
#include "social/models/voice_chat_part.h"
#include "social/panels.h"
#include "social/rooms/gift_menu.h"
#include "social/rooms/voice_chat_ctrl.h"
#include "social/rooms/voice_room_ctrl.h"
#include "social/steps.h"
#include "tests/support/hall_notice.h"
#include "tests/support/signed_in_player.h"
#include "ui/touch/ny_toucher.h"
#include "ui/touch/util_button.h"

namespace {

using HotFixProject::Controller::VoiceRoomCtrl;
using namespace Proto::SysClassifyGameNty;

/// Robots who keep no room of their own.
constexpr std::int64_t Owner = 102, Speaker = 103, Guest = 105;
constexpr int PaintPiece = 2103;

VoiceChatPart& room() {
    return VoiceChatPart::ins();
}

/// A player in the lobby, and a robot's voice room with another robot on its first seat.
class VoiceRooms : public SignedInPlayer {
  protected:
    // Both kinds of toast go into one list, a text by its number and an error code by its
    // negative, so a test can tell them apart.
    VoiceRooms() {
        registerMatchPanels();
        registerLobbyPanels();
        registerSocialPanels();
        registerSocialSteps();
        AccountLink::instance().toast = [this](int text) { toasts.push_back(text); };
        AccountLink::instance().toastOfCode = [this](int code) { toasts.push_back(-code); };
        const std::lock_guard lock(server->world().mutex);
        localserver::Halls& halls = *server->world().halls;
        // The hall is made directly in the server's world, and the speaker is put on seat 0 by
        // hand after joining. The card is taken last and is what the tests hand to JoinRoom.
        localserver::Hall& hall = halls.open(Owner, Common::GptChat, Common::GrmEightPlayers, "Yarn corner");
        halls.join(hall, Speaker);
        hall.speakers[0] = Speaker;
        card = hall.info;
    }
    // The parts outlive the test. A room left in them would still be held in the next one, and the
    // toast handlers point to this fixture, so they have to go with it.
    ~VoiceRooms() override {
        room().Clear();
        room().GetPropTime = 0;
        RoomPart::ins().update_roomInfo(nullptr);
        AccountLink::instance() = {};
    }

    /// What a call reports.
    template <class Call>
    static bool did(Call call) {
        // Empty means that no answer has come, which is not the same as an answer of false. A call
        // that never answers is reported as a failure and then counts as false.
        std::optional<bool> answer;
        call([&](bool well) { answer = well; });
        EXPECT_TRUE(stepUntil([&] { return answer.has_value(); }));
        return answer.value_or(false);
    }
    // Fills view, which is empty until then, so a test that looks at the screen has to enter
    // first.
    void enter() {
        run("GetVoiceChat");
        ASSERT_TRUE(did([&](auto answered) { room().JoinRoom(card, answered); }));
        show();
    }
    void show() {
        const auto panel = panels.Open<VoiceRoomCtrl>();
        ASSERT_TRUE(stepUntil([&] { return panel->State == HotFixProject::Manager::UIState::InitOver; }));
        view = panel->gameObject;
        settle();
    }
    // What the client believes, not what the server holds. No entry in the package counts as none.
    static int pieces() {
        const auto entry = PackagePart::ins().LookPackgeInfo(PaintPiece);
        return entry ? entry->pkg_content().amount() : 0;
    }
    // The server still does what it was asked and only its answer is lost, unlike a drop, after
    // which the tests expect nothing done.
    void lose(const char* rpc) { server->faults().order({.on = rpc, .how = localserver::Fault::How::cut}); }
    bool isOpen() const { return panels.CheckOpen<VoiceRoomCtrl>(); }

    /// The names under the nine places.
    std::string board() const {
        // The owner's place comes first and then the eight seats. Each place adds a name or a dash
        // and a blank, so the text ends with a blank: "Owner Speaker - - - - - - - ".
        std::string names;
        for (const auto& place : view->at("MicrophoneMenu/NameContent").children())
            names += (place->at("name").active() ? text(*place, "name/Text") : "-") + " ";
        return names;
    }
    static std::string text(const engine::Node& root, const std::string& path) {
        return root.at(path).need<engine::Text>().text();
    }
    /// The names come with the players' cards, which the server is asked for.
    testing::AssertionResult boardShows(const std::string& names) const {
        if (stepUntil([&] { return board() == names; })) return testing::AssertionSuccess();
        return testing::AssertionFailure() << "it shows " << board() << "instead of " << names;
    }
    std::string nameOf(std::int64_t uid) {
        const std::lock_guard lock(server->world().mutex);
        return localserver::cardOf(server->world(), uid)->nick_name();
    }
    /// The server tells everybody in the room.
    static void tell(std::int64_t about, int classify, const google::protobuf::Message& content = KickNty(),
                     int biz = Proto::SysNotify::GameNty) {
        RoomPart::ins().on_broadcast(std::to_string(about), hallNotice(biz, classify, content.SerializeAsString()));
        settle();
    }
    // Seats are counted here as the server does, from 0 to 7. The client's seatNumber is higher by
    // two, as the owner has number 1: seat 7 is number 9.
    static SpeakerNty seat(std::int64_t uid, int number) {
        SpeakerNty told;
        told.set_speaker_id(uid);
        told.set_speaker_seat(number);
        return told;
    }
    static KickNty kick(std::int64_t uid) {
        KickNty told;
        told.set_to_uid(uid);
        return told;
    }

    std::vector<int> toasts;
    VoiceChatPart::Room card;
    engine::Ref<engine::Node> view;
};

TEST_F(VoiceRooms, TheBoardFollowsWhoSitsDownGetsUpAndLeaves) {
    enter();
    const std::string owner = nameOf(Owner), speaker = nameOf(Speaker), guest = nameOf(Guest);
    EXPECT_EQ(text(*view, "title"), "Yarn corner");
    // The speaker sat down before the player came, so this place is known from reading the room
    // and not from a broadcast.
    EXPECT_TRUE(boardShows(owner + " " + speaker + " - - - - - - - "));

    tell(Guest, GncGameUserJoinRoom);
    EXPECT_EQ(text(*view, "btn_playerlist/number/Text"), "2")
        << "the owner and the guest; nobody else is known to be here";
    tell(Guest, GncGameUserBecomeSpeaker, seat(Guest, 7));
    // The speaker moves from seat 0 to seat 2, which is the fourth place on the board. The second
    // place has to become a dash, or he would be seen twice.
    tell(Speaker, GncGameUserBecomeSpeaker, seat(Speaker, 2));
    EXPECT_TRUE(boardShows(owner + " - - " + speaker + " - - - - " + guest + " "))
        << "who changes his seat leaves the old one";
    EXPECT_EQ(room().seatNumber(Owner), 1);
    EXPECT_EQ(room().seatNumber(Guest), 9);
    // Eight is one past the last seat and -1 one before the first. Both are ignored, and the guest
    // keeps the seat he had.
    tell(Guest, GncGameUserBecomeSpeaker, seat(Guest, 8));
    tell(Guest, GncGameUserBecomeSpeaker, seat(Guest, -1));
    EXPECT_EQ(room().seatNumber(Guest), 9) << "there are eight seats";
    tell(Speaker, GncGameUserLeaveRoom);
    // The broadcast is about the owner, who sends out, while its content names the guest, who has
    // to go. Taking the wrong one would clear the owner's place.
    tell(Owner, GncGameKickNty, kick(Guest));
    EXPECT_TRUE(boardShows(owner + " - - - - - - - - "));
    EXPECT_EQ(text(*view, "btn_playerlist/number/Text"), "1");

    // Three ways to count the same place: seat4 on the screen, where seat0 is the owner's, is
    // number 5 in the client and index 3 among the server's speakers.
    Util_Button::onClick(view->at("MicrophoneMenu/UserContent/seat4/no/btn_up").need<engine::Button>());
    ASSERT_TRUE(stepUntil([] { return room().seatNumber(UserPart::Uid).has_value(); }));
    EXPECT_EQ(room().seatNumber(UserPart::Uid), 5);
    const std::lock_guard lock(server->world().mutex);
    EXPECT_EQ(server->world().halls->of(UserPart::Uid)->speakers[3], UserPart::Uid);
}

TEST_F(VoiceRooms, WhoMovesWhileTheRoomIsReadIsSeenWhereHeSits) {
    enter();
    constexpr int Long = 10'000;
    // Holds back the answer that describes the room, so that a broadcast can overtake it.
    server->faults().order({.on = "GetRoomData", .how = localserver::Fault::How::late, .amount = Long});
    PartMgr::Event(PartEvent::NET_RECONNECT);
    // The client drops its room information when it begins to read anew, so a null here shows that
    // the request is under way.
    ASSERT_TRUE(stepUntil([] { return !room().roomInfo; }));
    // By then the server has looked, and its answer is on its way.
    settle();
    {
        const std::lock_guard lock(server->world().mutex);
        // The server's world changes after it has looked, so the answer on its way still has the
        // speaker on seat 0, while the broadcast already puts him on seat 2.
        server->world().halls->of(Speaker)->speakers = {0, 0, Speaker};
    }
    tell(Speaker, GncGameUserBecomeSpeaker, seat(Speaker, 2));
    // Now the older answer arrives, after the newer broadcast. It must not put the speaker back:
    // seat 2 is the fourth place on the board.
    server.wind(Long);
    ASSERT_TRUE(stepUntil([] { return room().roomInfo != nullptr; }));
    EXPECT_TRUE(boardShows(nameOf(Owner) + " - - " + nameOf(Speaker) + " - - - - - "));
}

TEST_F(VoiceRooms, EveryEndClosesTheScreenAndFreesThePlayer) {
    struct Case {
        const char* what;
        std::function<void()> end;
        std::set<int> toasts;
    };
    // Each case ends the stay in another way and names the toasts it may show. The first two are
    // only told to the client. In the last the server forgets the player first, so one leave is
    // refused with a code and keeps the screen open, and the next one succeeds.
    const Case cases[] = {
        {"sent out", [] { tell(Owner, GncGameKickNty, kick(UserPart::Uid)); }, {197}},
        {"the room closes", [] { tell(Owner, GncGameHallReleaseNty); }, {198}},
        {"he leaves", [] { EXPECT_TRUE(did([](auto answered) { room().LeaveRoom(answered); })); }, {}},
        {"a leave that was refused, and another try",
         [this] {
             {
                 const std::lock_guard lock(server->world().mutex);
                 localserver::Halls& halls = *server->world().halls;
                 halls.leave(*halls.of(UserPart::Uid), UserPart::Uid);
             }
             EXPECT_FALSE(did([](auto answered) { room().LeaveRoom(answered); }));
             EXPECT_TRUE(isOpen());
             EXPECT_TRUE(did([](auto answered) { room().LeaveRoom(answered); }));
         },
         {-CommonRsp::CommonErrorNotInRoom}},
    };
    for (const Case& c : cases) {
        {
            // After the cases that were only broadcast, the server still counts the player as
            // inside. He is taken out here so that the next case can enter afresh; of gives null
            // when he is nowhere.
            const std::lock_guard lock(server->world().mutex);
            localserver::Halls& halls = *server->world().halls;
            if (localserver::Hall* before = halls.of(UserPart::Uid)) halls.leave(*before, UserPart::Uid);
        }
        toasts.clear();
        enter();
        ASSERT_TRUE(isOpen()) << c.what;
        c.end();
        settle();
        EXPECT_FALSE(isOpen()) << c.what;
        EXPECT_FALSE(room().roomInfo) << c.what;
        EXPECT_FALSE(RoomPart::ins().isInRoom()) << c.what;
        // The other kind of room may tell of it as well.
        EXPECT_EQ(std::set(toasts.begin(), toasts.end()), c.toasts) << c.what;
    }
}

TEST_F(VoiceRooms, WhomOnlyTheServerKnowsToBeInsideIsLedThere) {
    const auto join = [this](auto answered) { room().JoinRoom(card, answered); };
    const auto build = [](auto answered) { room().CreateRoom("My own", answered); };
    // A copy of the card with a room id that was never opened. The call can succeed only by
    // leading the player to the room he is already in.
    const auto another = [this](auto answered) {
        VoiceChatPart::Room other = card;
        other.set_room_id("another");
        room().JoinRoom(other, answered);
    };
    // The first call loses its answer, so the server has the player inside while the client does
    // not know it. Whatever he tries second, the title must be that of the room the first call got
    // him into.
    const struct {
        const char* lost;
        std::function<void(VoiceChatPart::Finish)> first, second;
        const char* title;
    } cases[] = {{"JoinHallRoom", join, another, "Yarn corner"},
                 {"JoinHallRoom", join, build, "Yarn corner"},
                 {"JoinHallRoom", join, join, "Yarn corner"},
                 {"CreateHallRoom", build, build, "My own"},
                 {"CreateHallRoom", build, join, "My own"}};
    run("GetVoiceChat");
    {
        const std::lock_guard lock(server->world().mutex);
        server->world().database.run("UPDATE accounts SET stars = 1000 WHERE uid = ?", UserPart::Uid);
    }
    for (const auto& c : cases) {
        lose(c.lost);
        EXPECT_FALSE(did(c.first));
        EXPECT_FALSE(RoomPart::ins().isInRoom());
        EXPECT_TRUE(did(c.second)) << c.title;
        ASSERT_TRUE(room().roomInfo) << c.title;
        EXPECT_EQ(room().roomInfo->title(), c.title);
        // The one toast belongs to the lost answer. The second call, which finds the player
        // already inside, must add none.
        EXPECT_EQ(toasts, std::vector{48}) << "only the first time";
        toasts.clear();
        // Leaves on the server as well as in the client, so that the next case starts with the
        // player outside on both sides.
        EXPECT_TRUE(did([](auto answered) { room().LeaveRoom(answered); }));
        room().Clear();
    }
}

TEST_F(VoiceRooms, WhatBecameOfALostAnswerShows) {
    enter();
    // Asks for seat 3 each time, to sit down or to get up. The client shows it as number 5.
    const auto sit = [](Common::SpeakerStatus status) {
        return did([=](auto answered) { room().SetSpeakerState(status, 3, answered); });
    };
    // A reference that turns empty when its node is destroyed. It shows below whether the owner's
    // figure lasted through the room being read again.
    const engine::Ref doll(*view->at("MicrophoneMenu/UserContent/seat0/have/avatar").children().front());
    lose("ChangeSpeaker");
    // The caller hears of a failure, yet the server has seated him. The client has to find that
    // out by itself, without another press.
    EXPECT_FALSE(sit(Common::SsOn));
    EXPECT_TRUE(stepUntil([] { return room().seatNumber(UserPart::Uid) == 5; }));
    lose("ChangeSpeaker");
    EXPECT_FALSE(sit(Common::SsOff));
    // The room information is asked for as well, because a room that is just being read has no
    // seats either and would pass too early.
    EXPECT_TRUE(stepUntil([] { return room().roomInfo && !room().seatNumber(UserPart::Uid); }));
    EXPECT_TRUE(boardShows(nameOf(Owner) + " " + nameOf(Speaker) + " - - - - - - - "));
    EXPECT_TRUE(doll) << "who stays does not come in anew";

    {
        const std::lock_guard lock(server->world().mutex);
        localserver::give(server->world(), UserPart::Uid, localserver::Currency::diamonds, 500);
    }
    bool read = false;
    // The diamonds were given on the server only. Without this refresh the balance noted next
    // would be the old one, and the cost of the kick could not be told from it.
    UserPart::RefreshUserInfo([&](bool) { read = true; });
    ASSERT_TRUE(stepUntil([&] { return read; }));
    const int before = UserPart::Diamond();
    lose("OthersKickPlayer");
    EXPECT_FALSE(did([](auto answered) { room().KickPlayer(Speaker, answered); }));
    // The kick was carried out and paid for although its answer was lost, so both the lower
    // balance and the empty seat have to reach the client.
    EXPECT_TRUE(stepUntil([&] { return UserPart::Diamond() == before - room().KickCost; }));
    EXPECT_TRUE(boardShows(nameOf(Owner) + " - - - - - - - - "));

    lose("UserLeaveHallRoom");
    // The call reports a failure, but the player is out on the server. The screen must close all
    // the same, not keep him in a room he has left.
    EXPECT_FALSE(did([](auto answered) { room().LeaveRoom(answered); }));
    EXPECT_TRUE(stepUntil([this] { return !isOpen() && !RoomPart::ins().isInRoom(); })) << "he is out, as he wanted";
}

TEST_F(VoiceRooms, GuestsOfAFriendsRoomAreNobodyHere) {
    run("GetVoiceChat");
    ASSERT_TRUE(did([](auto built) { InviteRoomPart::ins().BuildRoom(built); }));
    // The two robots are known as guests of the friend's room only. Had they stayed in the list
    // after it was left, the voice room would count them besides its owner.
    for (const std::int64_t guest : {Speaker, Guest}) tell(guest, GncGameUserJoinRoom);
    ASSERT_TRUE(did([](auto left) { InviteRoomPart::ins().LeaveRoom(left); }));
    enter();
    EXPECT_EQ(text(*view, "btn_playerlist/number/Text"), "1");
    const auto& rows = view->at("PlayerListMenu/bg/list/Content").children();
    // Only active rows count, as rows that are not in use may remain among the children.
    EXPECT_EQ(std::ranges::count_if(rows, [](const auto& row) { return row->active(); }), 1);
}

TEST_F(VoiceRooms, WhoOnlyLeavesTheScreenIsLedBack) {
    bool otherwise = false;
    // Either outcome ends the wait: the screen is open, or the callback for having no room to
    // return to has run.
    const auto goBack = [&] {
        returnToHeldRoomOr([&] { otherwise = true; });
        EXPECT_TRUE(stepUntil([&] { return isOpen() || otherwise; }));
    };
    enter();
    panels.Close<VoiceRoomCtrl>();
    EXPECT_TRUE(RoomPart::ins().isInRoom());
    goBack();
    EXPECT_TRUE(isOpen());
    EXPECT_FALSE(otherwise);
    EXPECT_EQ(text(*view, "title"), "Yarn corner");

    // Moves the voice connection to another room and spoils the title in the client only. Going
    // back has to log in to the room's own voices again and read the room anew.
    SDK::sdk_Zego::LoginRoom("5", "game");
    room().roomInfo->set_title("as it was");
    goBack();
    // The screen is still open here, so goBack returns at once and the fresh title needs a wait of
    // its own.
    EXPECT_TRUE(stepUntil([] { return room().roomInfo && room().roomInfo->title() == "Yarn corner"; }));
    EXPECT_EQ(SDK::sdk_Zego::room_id, card.room_id()) << "a match had its own voices";

    panels.Close<VoiceRoomCtrl>();
    {
        const std::lock_guard lock(server->world().mutex);
        localserver::Halls& halls = *server->world().halls;
        // When its owner leaves, the room closes on the server. The client is not told and learns
        // of it only on trying to go back.
        halls.leave(*halls.of(Owner), Owner);
    }
    goBack();
    EXPECT_FALSE(isOpen());
    EXPECT_TRUE(otherwise) << "the room has closed meanwhile";
    EXPECT_FALSE(RoomPart::ins().isInRoom());
}

TEST_F(VoiceRooms, TheWayToAFriendsRoomLeadsPastOneThatHasClosed) {
    const auto build = [](auto built) { InviteRoomPart::ins().BuildRoom(built); };
    enter();
    panels.Close<VoiceRoomCtrl>();
    // While the voice room still exists, building another fails and opens the held one instead.
    EXPECT_FALSE(did(build)) << "he is led back";
    EXPECT_TRUE(isOpen());
    panels.Close<VoiceRoomCtrl>();
    {
        const std::lock_guard lock(server->world().mutex);
        localserver::Halls& halls = *server->world().halls;
        halls.leave(*halls.of(Owner), Owner);
    }
    // The held room is gone by now, so the same call may not stop at it and has to build the
    // friend's room.
    EXPECT_TRUE(did(build));
    EXPECT_EQ(RoomPart::ins().RoomType(), Common::GptInvitation);
}

TEST_F(VoiceRooms, TheListGrowsWhenItsEndIsPulled) {
    int rooms = 0;
    // The numbering runs on between calls: the first makes Room 1 to Room 20, the next one Room
    // 21.
    const auto build = [&](int count) {
        const std::lock_guard lock(server->world().mutex);
        for (int i = 0; i < count; ++i)
            server->world().halls->open(Guest, Common::GptChat, Common::GrmEightPlayers,
                                        "Room " + std::to_string(++rooms));
    };
    build(20);
    const auto panel = panels.Open<HotFixProject::Controller::VoiceChatCtrl>();
    ASSERT_TRUE(stepUntil([&] { return panel->State == HotFixProject::Manager::UIState::InitOver; }));
    settle();
    panel->gameObject->setFrame({.sizeDelta = {750, 1334}});
    const engine::Node& cards = panel->gameObject->at("list/Content");
    const auto titles = [&] {
        std::vector<std::string> seen;
        for (const auto& shown : cards.children())
            if (shown->active()) seen.push_back(text(*shown, "name"));
        return seen;
    };
    // Counts the cards with the title instead of only looking for one, so a room listed twice is
    // noticed.
    const auto shows = [&](int room) { return std::ranges::count(titles(), "Room " + std::to_string(room)); };
    // Plays a whole drag by raising the toucher's events in their order. Ten moves of 2000 go far
    // past the end of the list, however long it is.
    const auto pull = [&] {
        ny_toucher& finger = ny_toucher::of(panel->gameObject->at("list"));
        finger.event_down.raise({});
        finger.event_mBegin.raise({});
        for (int i = 0; i < 10; ++i) finger.event_move.raise({0, 2000});
        finger.event_up.raise({});
        // It swings back for more than a second.
        settle();
        settle();
    };
    // Pulls only as long as the card is missing and gives up after ten times. The card must then
    // be there exactly once.
    const auto comes = [&](int room) {
        for (int pulls = 0; pulls < 10 && shows(room) == 0; ++pulls) pull();
        return shows(room) == 1;
    };
    EXPECT_TRUE(comes(20));
    build(1);
    EXPECT_TRUE(comes(21)) << "the last page was short, and is read again";
    // Reading the short page again brings Room 20 a second time, which must not add a second card.
    EXPECT_EQ(shows(20), 1);
}

TEST_F(VoiceRooms, AGiftFindsWhomThePlayerHasChosen) {
    enter();
    tell(Guest, GncGameUserJoinRoom);
    VoiceRoom_GiftMenu picker(view->at("Giftmenu"));
    using Change = VoiceRoom_GiftMenu::Change;
    // Settles first, so that the choice is read after the picker has taken in the last change.
    const auto chosen = [&] {
        settle();
        return picker.uid;
    };
    picker.Open();
    EXPECT_EQ(chosen(), Owner) << "the first of those who sit";
    // Owner and speaker. The guest is in the room but has no seat, so he is not offered.
    EXPECT_EQ(picker.playerlist.items().size(), 2u);
    picker.choose(Speaker);
    // In each step the room is changed before the picker is told, so that it finds the new state
    // when it refreshes. A third player in the list must not move the choice away from the
    // speaker.
    room().ChangeSpreaks(true, 4, Guest);
    picker.RefreshPlayer(Guest, Change::SatDown);
    EXPECT_EQ(picker.playerlist.items().size(), 3u);
    EXPECT_EQ(chosen(), Speaker);
    room().ChangeSpreaks(false, 0, Speaker);
    picker.RefreshPlayer(Speaker, Change::GotUp);
    // The chosen one got up, so the choice falls back to the first who sits.
    EXPECT_EQ(chosen(), Owner);

    // The guest is opened by name. He stays the choice when he gets up and loses it only by
    // leaving the room.
    picker.Open(Guest, true);
    room().ChangeSpreaks(false, 0, Guest);
    picker.RefreshPlayer(Guest, Change::GotUp);
    EXPECT_EQ(chosen(), Guest) << "he is still in the room";
    room().ChangeUserList(false, Guest);
    picker.RefreshPlayer(Guest, Change::Left);
    EXPECT_EQ(chosen(), Owner);

    // Opened for one player alone, who has no seat any more. When he leaves, nobody takes his
    // place: the choice is 0 and the list is empty, and his coming back does not restore him.
    picker.Open(Speaker, false);
    EXPECT_EQ(chosen(), Speaker);
    EXPECT_EQ(picker.playerlist.items().size(), 1u);
    picker.RefreshPlayer(Speaker, Change::Left);
    picker.RefreshPlayer(Speaker, Change::Joined);
    EXPECT_EQ(chosen(), 0);
    EXPECT_TRUE(picker.playerlist.items().empty());
}

TEST_F(VoiceRooms, TheLowerBarCountsDownAndSendsNothingBlank) {
    enter();
    engine::Button& ask = view->at("InputMenu/view/btn_deman").need<engine::Button>();
    // Seconds left and what the button shows. Only minutes within the hour appear: 3600 gives
    // "0:00", and 3725, an hour, two minutes and five seconds, gives "2:05". At 0 no time is shown
    // and the button can be pressed.
    const std::pair<int, const char*> times[] = {{65, "1:05"}, {3600, "0:00"}, {3725, "2:05"}, {0, ""}};
    for (const auto& [seconds, shown] : times) {
        std::int64_t now = 0;
        // Starts over if the second changed between setting the time and drawing it, for then 65
        // would show as "1:04".
        do {
            now = TimerPart::SERVICE_TIME_SECOND();
            room().GetPropTime = now + seconds;
            engine::World::instance().step(.01f);
        } while (now != TimerPart::SERVICE_TIME_SECOND());
        EXPECT_EQ(ask.interactable(), seconds == 0) << seconds;
        EXPECT_EQ(ask.node().at("time").active() ? text(ask.node(), "time") : "", shown);
    }

    engine::InputField& input = view->at("InputMenu/view/InputField").need<engine::InputField>();
    const auto lines = [this] { return view->at("ChatMenu/Content").collect<engine::Button>().size(); };
    // Nothing and mere blanks add no line. The greeting comes last, so the single line counted
    // then is its own, and the field is empty after it.
    for (const char* written : {"", "  ", "hello"}) {
        input.setText(written);
        input.submitted.raise(written);
        settle();
        EXPECT_EQ(lines(), std::string(written) == "hello" ? 1u : 0u);
    }
    EXPECT_EQ(input.text(), "");
}

TEST_F(VoiceRooms, NobodySpeaksOrGivesInAnothersName) {
    enter();
    // The sender's uid travels beside the text, which may itself name a uid. The tests below let
    // the two differ.
    const auto hear = [](std::int64_t from, const char* type, const std::string& text) {
        room().ChatInfoManage({{"uid", std::to_string(from)}, {"type", type}, {"msg", text}});
        settle();
    };
    const auto lines = [this] { return view->at("ChatMenu/Content").collect<engine::Button>().size(); };
    // Names 103, the speaker, as its author, so it is good only when it comes from him.
    const std::string line = R"({"time": 1, "uid": 103, "info": "hello"})";
    // One line for each reason to be dropped: sent by the guest in the speaker's name, no JSON
    // object, fields missing, and a uid that is text and not a number.
    const std::pair<std::int64_t, std::string> dropped[] = {{Guest, line},
                                                            {Speaker, "no object"},
                                                            {Speaker, R"({"uid": 103})"},
                                                            {Speaker, R"({"time": 1, "uid": "103", "info": "a"})"}};
    for (const auto& [from, text] : dropped) hear(from, "txt", text);
    EXPECT_EQ(lines(), 0u);
    hear(Speaker, "txt", line);
    EXPECT_EQ(lines(), 1u);

    // Whoever says that he has given a piece, the server knows.
    const auto hearOfPiece = [&](std::int64_t from) {
        hear(from, "send_prop",
             writeBarrage(InfoChatText{.fromuid = Owner, .touid = UserPart::Uid, .seqId = 1, .giftid = PaintPiece}));
    };
    // The piece is on the server's side only; the client still counts none until a believable
    // message makes it look.
    own(PaintPiece);
    hearOfPiece(Guest);
    EXPECT_EQ(pieces(), 0) << "in the owner's name";
    // The same message twice still leaves one piece, as the amount is what the server holds and is
    // not added up from messages.
    for (const char* time : {"first", "second"}) {
        hearOfPiece(Owner);
        EXPECT_TRUE(stepUntil([] { return pieces() == 1; })) << time;
    }
}

TEST_F(VoiceRooms, ALostAnswerCostsNoPiece) {
    enter();
    own(PaintPiece, 2);
    std::vector<localserver::PieceRequest>& requests = server->world().halls->piece_requests;
    const auto lines = [this] {
        const auto& rows = view->at("ChatMenu/Content").children();
        return std::ranges::count_if(rows, [](const auto& row) { return row->active(); });
    };
    lose("SendPkgGiftsRequest");
    // Two presses in a row, the answer to the first being lost. The server must be left with a
    // single request, which is checked below.
    for (int presses = 0; presses < 2; ++presses) room().GetPropfragment(PaintPiece);
    EXPECT_TRUE(stepUntil([] { return room().GetPropTime > 0; }));
    EXPECT_EQ(lines(), 1) << "everybody sees what he asks for";
    std::int64_t other = 0;
    {
        const std::lock_guard lock(server->world().mutex);
        ASSERT_EQ(requests.size(), 1u);
        other = requests[0].id + 1;
        // A request by the speaker, with an id next to the player's own and the same end, so it is
        // still open when the player answers it.
        requests.push_back({other, Speaker, PaintPiece, requests[0].expires});
    }
    lose("SendPkgGiftsInRoom");
    // The callback is for a request that somebody else has already met. After a lost answer it
    // must not run, since it was the player's own gift that got through.
    room().SendPropfragment(other, Speaker, PaintPiece, [] { ADD_FAILURE() << "nobody else has given it"; });
    EXPECT_TRUE(stepUntil([&] { return lines() == 2; })) << "and what he gives";
    // Two pieces less the one given. The server is asked as well, so that a lost answer can
    // neither hide the gift nor take a second piece.
    EXPECT_TRUE(stepUntil([] { return pieces() == 1; }));
    EXPECT_TRUE(toasts.empty());
    const std::lock_guard lock(server->world().mutex);
    EXPECT_EQ(localserver::itemsOf(server->world(), UserPart::Uid, PaintPiece), 1);
}

TEST_F(VoiceRooms, ListsThatCouldNotBeReadComeWithTheLine) {
    // Loses one reading while its screen is opened and expects exactly one toast, 48. The list of
    // toasts is compared whole, so it is cleared for the next use.
    const auto fail = [this](const char* rpc, const std::function<void()>& open) {
        server->faults().order({.on = rpc, .how = localserver::Fault::How::drop});
        open();
        EXPECT_TRUE(stepUntil([&] { return toasts == std::vector{48}; })) << rpc;
        settle();
        toasts.clear();
    };
    using HotFixProject::Controller::VoiceChatCtrl;
    fail("GetHallRooms", [this] { panels.Open<VoiceChatCtrl>(); });
    const engine::Node& rooms = panels.GetCtrl<VoiceChatCtrl>(false)->gameObject->at("list/Content");
    const auto cards = [&] {
        return std::ranges::count_if(rooms.children(), [](auto& shown) { return shown->active(); });
    };
    // The panel opens in spite of the failed reading, only without cards. The same panel has to
    // fill once the connection is back.
    EXPECT_EQ(cards(), 0);
    PartMgr::Event(PartEvent::NET_RECONNECT);
    EXPECT_TRUE(stepUntil([&] { return cards() > 0; }));

    enter();
    {
        const std::lock_guard lock(server->world().mutex);
        localserver::World& world = server->world();
        // Without a gift of today the ranking would have no first place to show, and the check
        // after reconnecting could not succeed.
        world.halls->of(Owner)->gifts.push_back({Speaker, Owner, localserver::today(world), 1, 1});
    }
    fail("GetRankListInRoom", [this] { Util_Button::onClick(view->at("btn_rank").need<engine::Button>()); });
    const engine::Node& winner = view->at("RankingListMenu/Top3/Viewport/first");
    EXPECT_FALSE(winner.active());
    PartMgr::Event(PartEvent::NET_RECONNECT);
    EXPECT_TRUE(stepUntil([&] { return winner.active(); }));
}

TEST_F(VoiceRooms, GiftsShowWhatThePlayerCanPay) {
    enter();
    // One sign for each gift in the order of the list, plus for one that can be pressed. Other
    // buttons in the list are passed over by the name of their node.
    const auto payable = [this] {
        std::string gifts;
        for (const engine::Button* gift : view->at("Giftmenu/bg/giftlist/Content").collect<engine::Button>())
            if (gift->node().name() == "icon") gifts += gift->interactable() ? "+" : "-";
        return gifts;
    };
    // 100, 300 and 200 coins, and 10 diamonds.
    UserPart::Coin(0);
    UserPart::Diamond(0);
    EXPECT_EQ(payable(), "----");
    // Exactly the price is enough: ten diamonds pay for the last gift, while without coins the
    // other three stay closed.
    UserPart::Diamond(10);
    EXPECT_EQ(payable(), "---+");
    UserPart::Coin(250);
    // 250 coins pay for the gifts at 100 and 200 but not for the one at 300; the diamonds are
    // unchanged.
    EXPECT_EQ(payable(), "+-++");
    // Changes the balance behind the part's back, so the event has to be raised by hand. With the
    // coins gone only the gift for diamonds remains.
    UserPart::userinfo->mutable_extend_info()->mutable_balance_status()->clear_user_coin();
    PartMgr::Event(PartEvent::UPDATE_USERINFO);
    EXPECT_EQ(payable(), "---+");
}

}  // namespace
