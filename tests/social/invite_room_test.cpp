/*
 * Tests the client's room for duels against a server in the same process. An action of the room
 * part goes to the server and reports through a callback, for which tried waits; atServer changes
 * the server's rooms behind the client's back, and notice hands over what the socket would bring.
 * The room card in RoomPart, the members in RoomData and the server's hall have to agree. The
 * tests disturb this with lost answers, closed rooms and running matches, and expect the client to
 * find back.
 */
#include <gtest/gtest.h>

#include <cstring>
#include <map>

#include "account/account_link.h"
#include "account/timer_part.h"
#include "account/user_part.h"
#include "economy/owned/prop_part.h"
#include "engine/elements/controls.h"
#include "engine/elements/text.h"
#include "localserver/game/halls.h"
#include "localserver/game/matches.h"
#include "localserver/players/items.h"
#include "localserver/players/robots.h"
#include "match/rooms/room_part.h"
#include "match/search/match_part.h"
#include "protocol/socket/sys_classify_game_nty.pb.h"
#include "social/invite/invite_room_ctrl.h"
#include "social/models/chat_room_part.h"
#include "social/models/held_room.h"
#include "social/models/invite_room_part.h"
#include "social/panels.h"
#include "social/steps.h"
#include "tests/support/signed_in_player.h"
#include "ui/touch/util_button.h"

namespace {

namespace Notices = Proto::SysClassifyGameNty;

constexpr std::int64_t Friend = localserver::first_robot;
/// Robots who keep no room of their own.
constexpr std::int64_t Host = 102, Third = 103;

/// A player who opens a room for duels with his friend.
class InviteRoom : public SignedInPlayer {
  protected:
    InviteRoom() {
        registerSocialSteps();
        registerSocialPanels();
        // Nobody stands in the room while he looks at a match or its result.
        engine::World::instance().addScene("scene_main", [](engine::Node&) {});
        engine::World::instance().addScene("scene_game", [](engine::Node&) {});
        // The chats and props have to be loaded first, because invitations are filed in the chats
        // and the tests look up the props.
        enterLobby();
        for (const char* step : {"ChatRoomInfo", "PropInfo"}) run(step);
        AccountLink::instance().toast = [this](int text) { toasts.push_back(text); };
        // Codes are stored negated, which tells them from the texts in the same list: code 5
        // becomes -5.
        AccountLink::instance().toastOfCode = [this](int code) { toasts.push_back(-code); };
    }
    // These parts are shared by the whole process and the toast callbacks refer to this fixture,
    // so both are reset before it goes.
    ~InviteRoom() override {
        AccountLink::instance() = {};
        RoomPart::ins().update_roomInfo(nullptr);
        room.RoomData = nullptr;
    }

    // Also the way back from a match: the scene is opened first, then it gets a canvas, and the
    // panels are set up after that.
    void enterLobby() {
        engine::World::instance().openScene("scene_main");
        makeCanvas();
        panels.Init();
    }
    /// Does something that tells whether it went well.
    template <class Action, class... Arguments>
    bool tried(Action action, const Arguments&... arguments) {
        // Empty as long as no answer has come, which is not the same as a failure. When none comes
        // at all the test fails and the result counts as false.
        std::optional<bool> result;
        (room.*action)(arguments..., [&](bool well) { result = well; });
        EXPECT_TRUE(stepUntil([&] { return result.has_value(); }));
        return result.value_or(false);
    }
    /// As the game server's socket brings it.
    void notice(int classify, const google::protobuf::Message& content = Notices::RoomReleaseNty()) {
        PushRoutes::Notice told;
        told.set_classify(static_cast<std::uint32_t>(classify));
        told.set_content(content.SerializeAsString());
        room.OnServiceBrd(told);
    }
    static InviteRoomPart::Member member(std::int64_t uid) {
        InviteRoomPart::Member member;
        member.mutable_user_basic_info()->set_uid(uid);
        return member;
    }

    /// With the server's room of the player.
    template <class Action>
    void atServer(Action action) {
        // The lock is held while the action runs, so waiting for the client belongs after it. The
        // hall passed on is null when the player is in none.
        const std::lock_guard lock(server->world().mutex);
        action(*server->world().halls, server->world().halls->of(UserPart::Uid));
    }
    void friendComes() {
        atServer([](localserver::Halls& halls, localserver::Hall* hall) { halls.join(*hall, Friend); });
        // Joining directly at the server tells the client nothing. The notice names nobody, so the
        // client has to fetch the members itself, hence the wait.
        notice(Notices::GncGameUserRejoinRoom);
        ASSERT_TRUE(stepUntil([this] { return members() == 2; }));
    }
    int members() const { return room.RoomData ? room.RoomData->room_user_info_size() : 0; }
    bool readyAtServer() {
        bool ready = false;
        atServer([&](auto&, localserver::Hall* hall) { ready = hall->find(UserPart::Uid)->ready; });
        return ready;
    }
    /// As it is when a duel begins.
    void nobodyIsReady() {
        // The start is taken back together with the readiness, or a countdown already begun would
        // still be set.
        atServer([](auto&, localserver::Hall* hall) {
            for (localserver::HallMember& member : hall->members) member.ready = false;
            hall->starts = 0;
        });
    }
    // The server carries the call out and only its answer is lost, so the client believes in a
    // failure that was none.
    void lose(const char* rpc) { server->faults().order({.on = rpc, .how = localserver::Fault::How::cut}); }

    InviteRoomPart& room = InviteRoomPart::ins();
    std::vector<int> toasts;
};

TEST_F(InviteRoom, AFriendIsInvitedComesAndIsSentOut) {
    ASSERT_TRUE(tried(&InviteRoomPart::BuildRoom));
    EXPECT_EQ(members(), 1);
    EXPECT_FALSE(tried(&InviteRoomPart::KickPlayer)) << "nobody else is here";
    EXPECT_TRUE(tried(&InviteRoomPart::InvitePlayer, Friend));
    const auto& chat = ChatRoomPart::ins().GetChatInfoList(Friend);
    ASSERT_EQ(chat.size(), 1u);
    // The invitation is filed in the friend's chat with the room's number as its content.
    EXPECT_EQ(chat.back()->content, RoomPart::ins().RoomID());

    friendComes();
    ASSERT_TRUE(room.GetOther());
    EXPECT_EQ(room.GetOther()->user_basic_info().uid(), Friend);
    const int free = PropPart::ins().IdlePropId;
    EXPECT_TRUE(tried(&InviteRoomPart::SetProp, free));
    EXPECT_EQ(MatchPart::ins().propsKind, free);
    EXPECT_TRUE(tried(&InviteRoomPart::KickPlayer));
    EXPECT_EQ(members(), 1);
    // Up to here nothing was announced, not even for the attempt to send somebody out of an empty
    // room.
    EXPECT_TRUE(toasts.empty());
    EXPECT_FALSE(tried(&InviteRoomPart::SetProp, -1));
    EXPECT_EQ(toasts.size(), 1u);
}

TEST_F(InviteRoom, WhoIsInOneGetsBackIntoIt) {
    ASSERT_TRUE(tried(&InviteRoomPart::BuildRoom));
    const std::string own = RoomPart::ins().RoomID();
    // The members are forgotten but the card is kept. Accepting an invitation elsewhere then leads
    // back into his own room, because he is still in it.
    room.RoomData = nullptr;
    EXPECT_TRUE(tried(&InviteRoomPart::AcceptInvite, std::string("another")));
    EXPECT_EQ(RoomPart::ins().RoomID(), own);
    EXPECT_EQ(members(), 1);
    // Only the client has forgotten it.
    RoomPart::ins().update_roomInfo(nullptr);
    // Now the card is gone as well, and only the server knows of the room. Building one must end
    // in the same room and not in a second.
    EXPECT_TRUE(tried(&InviteRoomPart::BuildRoom));
    EXPECT_EQ(RoomPart::ins().RoomID(), own);
    RoomPart::ins().update_roomInfo(nullptr);
    EXPECT_TRUE(tried(&InviteRoomPart::AcceptInvite, own));
    EXPECT_EQ(RoomPart::ins().RoomID(), own);
    EXPECT_TRUE(tried(&InviteRoomPart::ChatInvite, Friend)) << "into his own";
    const auto& chat = ChatRoomPart::ins();
    ASSERT_TRUE(stepUntil([&] { return !chat.GetChatInfoList(Friend).empty(); }));
    EXPECT_EQ(chat.GetChatInfoList(Friend).back()->content, own);
}

TEST_F(InviteRoom, WhoseRoomIsGoneGetsIntoAnother) {
    ASSERT_TRUE(tried(&InviteRoomPart::BuildRoom));
    const std::string first = RoomPart::ins().RoomID();
    const auto loseIt = [this] {
        // He is taken out without a notice, so the client goes on believing in a room that he is
        // no longer in.
        atServer([](localserver::Halls& halls, localserver::Hall* hall) { halls.leave(*hall, UserPart::Uid); });
    };
    loseIt();
    EXPECT_TRUE(tried(&InviteRoomPart::BuildRoom));
    EXPECT_NE(RoomPart::ins().RoomID(), first);

    loseIt();
    std::string invitation;
    atServer([&](localserver::Halls& halls, localserver::Hall*) {
        localserver::Hall& hall = halls.open(Friend, Common::GptInvitation, Common::GrmTwoPlayers, "");
        // He has to be among the invited of the friend's room before he accepts, as if the friend
        // had called him.
        hall.invited.insert(UserPart::Uid);
        invitation = hall.info.room_id();
    });
    EXPECT_TRUE(tried(&InviteRoomPart::AcceptInvite, invitation));
    EXPECT_EQ(RoomPart::ins().RoomID(), invitation);

    loseIt();
    bool elsewhere = false;
    // The card still names the lost room. The fallback must run once this is found out, and the
    // card must be cleared too.
    returnToHeldRoomOr([&] { elsewhere = true; });
    EXPECT_TRUE(stepUntil([&] { return elsewhere; }));
    EXPECT_FALSE(RoomPart::ins().isInRoom()) << "he wanted into a room of another kind";

    // A card of another kind, for a room that the server does not know, must not stand in the way
    // of a new one.
    RoomPart::Info unknown;
    unknown.set_room_id("1");
    unknown.set_game_play_type(Common::GptChampion);
    RoomPart::ins().update_roomInfo(&unknown);
    EXPECT_TRUE(tried(&InviteRoomPart::BuildRoom)) << "nobody can lead him into a room of that kind";
}

TEST_F(InviteRoom, LeavingAlwaysLeadsOut) {
    ASSERT_TRUE(tried(&InviteRoomPart::BuildRoom));
    // The server has let him go already and can only refuse the request. The client has to drop
    // its room all the same, or he would be stuck in it.
    atServer([](localserver::Halls& halls, localserver::Hall* hall) { halls.leave(*hall, UserPart::Uid); });
    EXPECT_TRUE(tried(&InviteRoomPart::LeaveRoom)) << "he was out already";
    EXPECT_FALSE(room.RoomData);
    ASSERT_TRUE(tried(&InviteRoomPart::BuildRoom));
    // The reverse case: the server still has him in the room while the client has lost the card.
    RoomPart::ins().update_roomInfo(nullptr);
    EXPECT_TRUE(tried(&InviteRoomPart::LeaveRoom)) << "after one that was refused";
    EXPECT_FALSE(room.RoomData);
}

TEST_F(InviteRoom, HearsWhatOthersDo) {
    const auto released = [](const std::string& id) {
        Notices::RoomReleaseNty release;
        release.set_room_id(id);
        return release;
    };
    struct Case {
        const char* what;
        std::function<void()> happens;
        // The number of members that the client shows afterwards; 0 means that it has left the
        // room altogether.
        int stay;
    };
    // The cases are functions because each of them runs in a room built just before it, whose
    // number is not known when the table is made.
    const Case cases[] = {
        {"the friend leaves", [&] { notice(Notices::GncGameUserLeaveRoom, member(Friend)); }, 1},
        {"a stranger leaves", [&] { notice(Notices::GncGameUserLeaveRoom, member(Friend + 1)); }, 2},
        {"the player is sent out", [&] { notice(Notices::GncGameUserLeaveRoom, member(UserPart::Uid)); }, 0},
        {"another room closes", [&] { notice(Notices::GncGameHallReleaseNty, released("another")); }, 2},
        {"the room closes", [&] { notice(Notices::GncGameHallReleaseNty, released(RoomPart::ins().RoomID())); }, 0},
    };
    for (const Case& c : cases) {
        ASSERT_TRUE(tried(&InviteRoomPart::BuildRoom)) << c.what;
        friendComes();
        c.happens();
        EXPECT_EQ(members(), c.stay) << c.what;
        EXPECT_EQ(RoomPart::ins().isInRoom(), c.stay > 0) << c.what << ": or he could never enter another one";
        // The notices were made up, so the server still has him in the room. Without leaving it,
        // the next BuildRoom would lead back into the old one.
        atServer([](localserver::Halls& halls, localserver::Hall* hall) { halls.leave(*hall, UserPart::Uid); });
        RoomPart::ins().update_roomInfo(nullptr);
    }
}

TEST_F(InviteRoom, AfterAMatchHeIsReadyForTheNext) {
    ASSERT_TRUE(tried(&InviteRoomPart::BuildRoom));
    friendComes();
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"after a match", [this] { room.ReturnRoom(); }},
        {"a duel has passed without him", [] { PartMgr::Event(PartEvent::NET_RECONNECT); }},
        {"the same, in another application", [] { PartMgr::Event(PartEvent::APP_ACTIVE); }},
        {"the line is lost before he is ready", [this] {
             room.ReturnRoom();
             settle();
             PartMgr::Event(PartEvent::NET_RECONNECT);
         }}};
    for (const auto& [what, comesBack] : ways) {
        // Each way starts from scratch; otherwise the readiness won by the way before would let
        // this one pass without doing anything.
        nobodyIsReady();
        // The first try is lost.
        server->faults().order({.on = "KeepPlayingGame", .how = localserver::Fault::How::drop});
        comesBack();
        // Since the first request was dropped, this comes true only if the client tries again. The
        // server is asked first, then what the client shows.
        EXPECT_TRUE(stepUntil([this] { return readyAtServer(); })) << what;
        EXPECT_TRUE(stepUntil([this] { return room.GetUserInfo(UserPart::Uid)->is_ready(); })) << what;
    }

    // The restarted server has forgotten its rooms. Returning must fail and clear both the members
    // and the card.
    server.restart();
    EXPECT_FALSE(tried(&InviteRoomPart::ReturnRoom)) << "the room is gone";
    EXPECT_FALSE(room.RoomData);
    EXPECT_FALSE(RoomPart::ins().isInRoom());
}

TEST_F(InviteRoom, NobodyIsReadyDuringAMatch) {
    ASSERT_TRUE(tried(&InviteRoomPart::BuildRoom));
    friendComes();
    nobodyIsReady();
    // The notice of it was lost.
    atServer([this](auto&, auto*) {
        // The match starts at the server alone, so the client still looks at the room and has to
        // learn from the refresh that it must not report him ready.
        server->world().matches->start({UserPart::Uid, Friend}, {Common::GrmTwoPlayers, Common::GptInvitation});
    });
    EXPECT_TRUE(tried(&InviteRoomPart::RefreshRoom));
    // A wrong report would need some time to arrive, so checking at once would prove nothing.
    settle();
    EXPECT_FALSE(readyAtServer()) << "the next duel would begin under its result";
    engine::World::instance().openScene("scene_game");
    // The friend gives up and the duel ends, but the player is still in the game's scene. A
    // refresh from there must not make him ready either.
    atServer([this](auto&, auto*) { server->world().matches->matchOf(UserPart::Uid)->leave(Friend); });
    EXPECT_TRUE(tried(&InviteRoomPart::RefreshRoom));
    settle();
    EXPECT_FALSE(readyAtServer()) << "he looks at the result";
    // Only back in the lobby does returning to the room make him ready.
    enterLobby();
    room.ReturnRoom();
    EXPECT_TRUE(stepUntil([this] { return readyAtServer(); }));
}

TEST_F(InviteRoom, WhatBecameOfALostAnswerShows) {
    const int free = PropPart::ins().IdlePropId;
    const std::vector<PropData>& common = PropPart::ins().propInfo.prop_tong_list;
    // A prop other than the free one: the second of the list if the free one stands first,
    // otherwise the first. He has to own it and the client has to know that, hence the next two
    // lines.
    const int another = common.at(0).id == free ? common.at(1).id : common.at(0).id;
    own(another);
    run("PropInfo");
    // He is let in, and does not hear of it: the next try leads him there, whatever it was for.
    const std::string before = "another";
    for (const bool accepts : {false, true}) {
        // The room exists at the server but the client has no card of it. The first round tries to
        // build again, the second accepts an invitation to a room that does not exist, and both
        // must end in the room he is in.
        lose("CreateHallRoom");
        EXPECT_FALSE(tried(&InviteRoomPart::BuildRoom));
        EXPECT_FALSE(RoomPart::ins().isInRoom());
        EXPECT_TRUE(accepts ? tried(&InviteRoomPart::AcceptInvite, before) : tried(&InviteRoomPart::BuildRoom));
        EXPECT_EQ(members(), 1);
        // The second round needs him outside again, so that creating a room is lost once more.
        // After it he stays, for what follows.
        if (!accepts) {
            ASSERT_TRUE(tried(&InviteRoomPart::LeaveRoom));
        }
    }
    lose("SetRoomProps");
    EXPECT_FALSE(tried(&InviteRoomPart::SetProp, another));
    // The action reported a failure, yet the prop was set at the server. The client must ask for
    // the state of the room and show it.
    EXPECT_TRUE(stepUntil([&] { return room.GetUserInfo(UserPart::Uid)->props() == another; }));
    friendComes();
    lose("OwnerKickPlayer");
    EXPECT_FALSE(tried(&InviteRoomPart::KickPlayer));
    EXPECT_TRUE(stepUntil([this] { return members() == 1; }));
}

TEST_F(InviteRoom, GoesOverToTheFriendWhoInvitesHimToo) {
    // Where he is at the end: still in his own room, in that of the friend, or in a new one of his
    // own because the friend's was gone.
    enum Place { Own, Friends, NewOwn };
    const auto invites = [this] { EXPECT_TRUE(tried(&InviteRoomPart::InvitePlayer, Host)); };
    struct Case {
        const char* what;
        std::function<void()> before;
        // Whether the friend is still in his room when the invitation arrives.
        bool waits;
        Place ends;
    };
    const Case cases[] = {
        {"both wait", invites, true, Friends},
        {"he has not invited him", [] {}, true, Own},
        {"somebody else has just come",
         [&] {
             invites();
             // Somebody else joins at the server without a notice, so the client cannot go by its
             // own list of members: leaving would desert the newcomer.
             atServer([](localserver::Halls& halls, localserver::Hall* hall) { halls.join(*hall, Third); });
         },
         true, Own},
        {"the friend has gone meanwhile", invites, false, NewOwn},
        {"he is in a match",
         [&] {
             invites();
             // The screen is closed before the scene changes, as he would have left it for a
             // match. The invitation must not pull him out of that.
             panels.Close(InviteRoomPart::Screen);
             engine::World::instance().openScene("scene_game");
         },
         true, Own},
    };
    for (const Case& c : cases) {
        enterLobby();
        ASSERT_TRUE(tried(&InviteRoomPart::BuildRoom)) << c.what;
        const std::string own = RoomPart::ins().RoomID();
        c.before();
        GameHallCommon::HallRoomInfo invitation;
        atServer([&](localserver::Halls& halls, auto*) {
            localserver::Hall& hall = halls.open(Host, Common::GptInvitation, Common::GrmTwoPlayers, "");
            hall.invited.insert(UserPart::Uid);
            // Copied before the friend leaves, because the notice has to carry the room's number
            // even when the room is given up.
            invitation = hall.info;
            if (!c.waits) halls.leave(hall, Host);
        });
        notice(Notices::GncGameInvitationInformNty, invitation);
        const auto ended = [&] {
            const std::string& now = RoomPart::ins().RoomID();
            if (c.ends == Own) return now == own;
            // In the friend's room both must be seen. A new room must differ from the old one and
            // hold him alone.
            return c.ends == Friends ? now == invitation.room_id() && members() == 2 : now != own && members() == 1;
        };
        // When he is to stay, the condition is true from the start. The invitation has to be dealt
        // with first, or the check would pass too early.
        settle();
        EXPECT_TRUE(stepUntil(ended)) << c.what;
        // Depending on the case any of the three may still be in a room, and the next case needs
        // them free.
        atServer([](localserver::Halls& halls, auto*) {
            for (const std::int64_t uid : {UserPart::Uid, Host, Third})
                if (localserver::Hall* hall = halls.of(uid)) halls.leave(*hall, uid);
        });
        RoomPart::ins().update_roomInfo(nullptr);
        room.RoomData = nullptr;
    }
}

TEST_F(InviteRoom, ShowsWhoIsHereAndWhenItStarts) {
    struct Case {
        const char* what;
        bool friendHere, friendReady, own;
        int secondsLeft;
        const char* middle;
    };
    const Case cases[] = {{"alone", false, false, true, 0, "VS"},
                          {"he is waited for", true, false, true, 0, "VS"},
                          {"both are ready", true, true, true, 150, "1"},
                          {"the match comes any moment", true, true, true, -3, "0"},
                          {"in the friend's room", true, false, false, 0, "VS"}};
    for (const Case& c : cases) {
        RoomPart::Info card;
        card.set_game_play_type(Common::GptInvitation);
        // Owner 0 stands for somebody else, which takes away his right to send the other out.
        card.set_owner_id(c.own ? UserPart::Uid : 0);
        RoomPart::ins().update_roomInfo(&card);
        room.RoomData = std::make_shared<GameHallCommon::InviteRoomData>();
        *room.RoomData->add_room_user_info() = member(UserPart::Uid);
        if (c.friendHere) *room.RoomData->add_room_user_info() = member(Friend);
        // The last member is the friend if he is here, and the player himself when he is alone.
        room.RoomData->mutable_room_user_info()->rbegin()->set_is_ready(c.friendReady);
        // The start is given in seconds of the server's clock. 150 ahead shows a number that
        // begins with 1, and one 3 seconds past must show 0 and nothing negative.
        room.RoomData->set_countdown_tms(TimerPart::SERVICE_TIME_SECOND() + c.secondsLeft);

        const auto screen = panels.Open<HotFixProject::Controller::InviteRoomCtrl>();
        ASSERT_TRUE(stepUntil([&] { return screen->State == HotFixProject::Manager::UIState::InitOver; }));
        stepFrame(.02f);
        const engine::Node& players = screen->gameObject->at("UserPanelMenu");
        const auto shown = [&](const char* part) { return players.at(part).active(); };
        // Only the beginning is compared, because the countdown may have gone on by a second
        // meanwhile.
        EXPECT_EQ(players.at("time").need<engine::Text>().text().substr(0, std::strlen(c.middle)), c.middle) << c.what;
        EXPECT_EQ(shown("invite"), !c.friendHere) << c.what;
        EXPECT_EQ(shown("player_r"), c.friendHere) << c.what;
        EXPECT_EQ(shown("btn_quit_r"), c.friendHere && c.own) << c.what << ": only the owner sends anybody out";
        EXPECT_EQ(shown("player_l/mark"), c.own) << c.what;
        if (c.friendHere) {
            EXPECT_EQ(shown("player_r/load"), !c.friendReady) << c.what;
        }
        panels.Close<HotFixProject::Controller::InviteRoomCtrl>();
    }
}

TEST_F(InviteRoom, TheBoosterOnTheCardIsMarkedInThePicker) {
    const int free = PropPart::ins().IdlePropId;
    const std::vector<PropData>& common = PropPart::ins().propInfo.prop_tong_list;
    const int another = common.at(0).id == free ? common.at(1).id : common.at(0).id;
    own(another);
    run("PropInfo");
    ASSERT_TRUE(tried(&InviteRoomPart::BuildRoom));
    const auto screen = panels.Open<HotFixProject::Controller::InviteRoomCtrl>();
    ASSERT_TRUE(stepUntil([&] { return screen->State == HotFixProject::Manager::UIState::InitOver; }));
    const engine::Node& content = screen->gameObject->at("LowMenu/PropPanel/PropMenu/ScrollView/Content/Content0");
    const auto cards = [&] {
        std::map<int, const engine::Node*> found;
        // They stand in the table's order.
        for (const auto& card : content.children())
            if (card->shown() && card->find("play")) found[common.at(found.size()).id] = card.get();
        return found;
    };
    const auto with = [&](const char* part) {
        std::vector<int> props;
        for (const auto& [prop, card] : cards())
            if (card->at(part).active()) props.push_back(prop);
        return props;
    };
    // As after a duel, when the server tells what he has now.
    for (const int prop : {free, another, free}) {
        // The choice is made at the server alone. The refresh has to bring it to the client, and
        // the message makes the open screen draw it.
        atServer([&](auto&, auto*) { localserver::chooseMatchProp(server->world(), UserPart::Uid, prop); });
        EXPECT_TRUE(tried(&InviteRoomPart::RefreshRoom));
        panels.OnMessage<HotFixProject::Controller::InviteRoomCtrl>(InviteRoomPart::RoomLoaded);
        EXPECT_EQ(MatchPart::ins().propsKind, prop);
        // Exactly one card carries the mark, so the one of the round before must have lost it.
        EXPECT_EQ(with("bg/details"), std::vector{prop});
        EXPECT_EQ(with("play"), std::vector<int>()) << "it is taken already";
    }
    for (const int prop : {another, free}) {
        const engine::Node& card = *cards()[prop];
        // The rounds above ended with the free prop, so both cards tapped here are not taken yet.
        // A tap offers "play" on that card alone; only the tap on "play" chooses the prop, and
        // then the button goes away.
        Util_Button::onClick(card.need<engine::Button>());
        EXPECT_EQ(with("play"), std::vector{prop});
        Util_Button::onClick(card.at("play").need<engine::Button>());
        EXPECT_TRUE(stepUntil([&] { return with("play").empty(); }));
        EXPECT_EQ(MatchPart::ins().propsKind, prop);
    }
    // Nor does it come back with new cards, or with a tap.
    PartMgr::Event(PartEvent::CHANGE_PROP);
    // The mark has to survive the change of props, and a tap on the card already taken must not
    // offer it again.
    EXPECT_EQ(with("bg/details"), std::vector{free});
    Util_Button::onClick(cards()[free]->need<engine::Button>());
    EXPECT_EQ(with("play"), std::vector<int>());
}

}  // namespace
