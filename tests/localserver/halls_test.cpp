/*
 * Checks which notices the server sends about a hall room, on which road and in which order. The
 * fixture stands in for the voice channels as world.voices and for the socket as world.push, and
 * both write short entries into the shared string heard. A test makes a call through after(),
 * which clears heard first and returns what was added, so an expected string fixes the notices and
 * their order at once. The room number from a reply is kept in room for the requests that follow.
 */
#include <gtest/gtest.h>

#include "localserver/base/voices.h"
#include "localserver/game/halls.h"
#include "localserver/players/accounts.h"
#include "localserver/players/rewards.h"
#include "localserver/players/robots.h"
#include "protocol/match/game_hall.pb.h"
#include "protocol/social/buddy.pb.h"
#include "protocol/socket/sys_notify.pb.h"
#include "tests/localserver/raw_client.h"

namespace localserver {
namespace {

// Two hex digits make one byte, so "0d11" gives 13 and 17. A single digit left over at the end is
// ignored, and a pair such as "zz" makes stoi throw.
std::string fromHex(const std::string& text) {
    std::string bytes;
    for (std::size_t i = 0; i + 1 < text.size(); i += 2)
        bytes += static_cast<char>(std::stoi(text.substr(i, 2), nullptr, 16));
    return bytes;
}

/// Ann opens a room and Bob comes in; the test hears what the server says about it on both roads.
class HallRooms : public testing::Test, public Voices {
  protected:
    HallRooms() {
        for (RawClient* each : {&ann, &bob}) each->signIn();
        ann.connect();
        bob.connect();
        EXPECT_TRUE(ann.await(Common::KHandshakeRsp) && bob.await(Common::KHandshakeRsp));
        world([this](World& world) {
            world.voices = this;
            // Takes the place of the server's own push. The message arrives as its base type, so
            // it is serialized and parsed again to reach the list of notices; other commands are
            // dropped here.
            world.push = [this](std::int64_t uid, Common::Cmd command, const google::protobuf::Message& message) {
                if (command != Common::KSysNotify) return;
                Proto::SysNotify::S2CSysNotify notices;
                notices.ParseFromString(message.SerializeAsString());
                for (const auto& notice : notices.notify_list()) note("socket", notice, uid);
            };
            RewardList list;
            // An owner needs stars: the VoiceRoom fixture of the lobby tests shows that a player
            // without them is refused a room.
            reward(world, ann.uid(), Item::stars, 30, list);
            giveItems(world, ann.uid(), 2102, 1);
        });
    }
    // Stops the server before the members go. They are destroyed in reverse order, heard first and
    // server last, so a late notice could otherwise write into a string that is gone.
    ~HallRooms() override { server.stop(); }

    // Voice notices come as hex text, so they are decoded first and then noted in the same form as
    // those from the socket.
    void tell(const std::string&, std::int64_t uid, const std::string& text) override {
        Proto::SysNotify::SingleSysNotify notice;
        EXPECT_TRUE(notice.ParseFromString(fromHex(text)));
        note("voice", notice, uid);
    }
    void seat(const std::string&, std::int64_t, const std::string&) override { heard += "robot "; }
    void remove(const std::string&, std::int64_t uid) override { heard += "-" + name(uid) + " "; }

    void note(const std::string& road, const Proto::SysNotify::SingleSysNotify& notice, std::int64_t uid) {
        // A notice with biz 13 and classify 11 that comes by voice with bob's number becomes
        // "voice13/11:bob ". The space at the end parts the entries and belongs to the expected
        // strings.
        heard += road + std::to_string(notice.biz()) + "/" + std::to_string(notice.classify()) + ":" + name(uid) + " ";
    }
    std::string name(std::int64_t uid) const { return uid == ann.uid() ? "ann" : uid == bob.uid() ? "bob" : "robot"; }
    void world(const std::function<void(World&)>& action) {
        const std::lock_guard lock(server->world().mutex);
        action(server->world());
    }

    /// What was said while the call was answered.
    template <class Reply, class Request>
    std::string after(RawClient& who, const char* rpc, const Request& request, int code = 0) {
        // heard is cleared and copied with the world's mutex held, but the call between the two
        // runs without it, so that the server can work on the world meanwhile.
        world([this](World&) { heard.clear(); });
        const auto reply = who.call<Reply>("/game_hall.GameHallService/" + std::string(rpc), request);
        EXPECT_EQ(reply.rsp_head().code(), code) << rpc;
        // Replies without room_basic_info leave room as it is, because this assignment is not
        // compiled for them. That is how the number from open() lasts until join().
        if constexpr (requires { reply.room_basic_info(); }) room = reply.room_basic_info().room_id();
        std::string all;
        world([&](World&) { all = heard; });
        return all;
    }
    void open(Common::GamePlayType type) {
        GameHall::CreateHallRoomReq create;
        create.set_game_play_mode(type);
        create.set_game_room_mode(type == Common::GptChat ? Common::GrmEightPlayers : Common::GrmTwoPlayers);
        create.set_title("Knitting");
        after<GameHall::CreateHallRoomResp>(ann, "CreateHallRoom", create);
    }
    std::string join() {
        GameHall::JoinHallRoomReq request;
        request.set_room_id(room);
        return after<GameHall::JoinHallRoomResp>(bob, "JoinHallRoom", request);
    }
    std::string leave(RawClient& who) {
        return after<GameHall::UserLeaveHallRoomResp>(who, "UserLeaveHallRoom", GameHall::UserLeaveHallRoomReq());
    }
    std::string kick() {
        GameHall::OwnerKickPlayerReq request;
        request.set_player_id(bob.uid());
        return after<GameHall::OwnerKickPlayerResp>(ann, "OwnerKickPlayer", request);
    }

    TestServer server;
    RawClient ann{server, "ann"}, bob{server, "bob"};
    std::string room, heard;
};

TEST_F(HallRooms, AVoiceRoomHearsEverythingOnItsChannel) {
    open(Common::GptChat);
    EXPECT_EQ(join(), "voice13/11:bob ");
    GameHall::ChangeSpeakerReq seat;
    seat.set_seat(2);
    seat.set_status(Common::SsOn);
    EXPECT_EQ(after<GameHall::ChangeSpeakerResp>(bob, "ChangeSpeaker", seat), "voice13/15:bob ");
    seat.set_status(Common::SsOff);
    EXPECT_EQ(after<GameHall::ChangeSpeakerResp>(bob, "ChangeSpeaker", seat), "voice13/16:bob ");
    EXPECT_EQ(after<GameHall::ChangeSpeakerResp>(bob, "ChangeSpeaker", seat), "") << "he stood already";
    EXPECT_EQ(after<GameHall::SetRoomBackGroundResp>(ann, "SetRoomBackGround", GameHall::SetRoomBackGroundReq()),
              "voice13/17:ann ");
    GameHall::SendGiftsInRoomReq gift;
    gift.set_to_uid(bob.uid());
    gift.set_gift_id(5001);
    gift.set_amount(1);
    EXPECT_EQ(after<GameHall::SendGiftsInRoomResp>(ann, "SendGiftsInRoom", gift), "voice12/1:ann ");
    EXPECT_EQ(kick(), "voice13/7:ann -bob ") << "he still hears it";
    join();
    EXPECT_EQ(leave(bob), "voice13/12:bob -bob ");
    // Bob has just left, so he has to come in again before ann goes. When she, the owner, leaves,
    // he is taken off the channel as well, after the notice.
    join();
    EXPECT_EQ(leave(ann), "voice13/5:ann -ann -bob ");
}

TEST_F(HallRooms, ARoomForTwoIsToldOnTheSocketToo) {
    open(Common::GptInvitation);
    GameHall::InvitePlayerReq invitation;
    invitation.set_to_id(bob.uid());
    after<GameHall::InvitePlayerRsp>(ann, "InvitePlayer", invitation);
    EXPECT_EQ(join(), "voice13/11:bob socket13/13:ann ");
    GameHall::SetRoomPropsReq prop;
    prop.set_props(GameCommon::PkBomb);
    // A choice of props goes to the other player alone and not over the voice channel, whereas the
    // wish to play on, below, is told to both.
    EXPECT_EQ(after<GameHall::SetRoomPropsResp>(bob, "SetRoomProps", prop), "socket13/14:ann ");
    GameHall::KeepPlayingGameReq again;
    again.set_room_id(room);
    EXPECT_EQ(after<GameHall::KeepPlayingGameResp>(bob, "KeepPlayingGame", again), "socket13/13:ann socket13/13:bob ");
    EXPECT_EQ(kick(), "voice13/7:ann socket13/12:ann -bob ");
    join();
    EXPECT_EQ(leave(bob), "voice13/12:bob socket13/12:ann -bob ");
    join();
    // Here bob gets the socket notice, since ann is the one who goes; when he left or was kicked,
    // it went to her.
    EXPECT_EQ(leave(ann), "voice13/5:ann socket13/5:bob -ann -bob ");
}

TEST_F(HallRooms, RobotsKeepCompany) {
    GameHall::GetHallRoomsReq list;
    list.set_page(1);
    list.set_page_size(10);
    list.set_game_play_type(Common::GptChat);
    const auto rooms = ann.call<GameHall::GetHallRoomsResp>("/game_hall.GameHallService/GetHallRooms", list);
    // No test player has opened a room, so those in the list are the server's own, at least three
    // of them on a page of ten.
    EXPECT_GE(rooms.rooms_size(), 3);

    Buddy::GameBuddyOptReq follow;
    follow.set_from_uid(ann.uid());
    follow.set_to_uid(first_robot);
    follow.set_action(Buddy::KAdd);
    const auto friends = ann.call<Buddy::GameBuddyOptRsp>("/buddy.GameBuddyService/GameBuddyOpt", follow);
    // One request from ann is enough for a mutual follow: the robot has followed back by the time
    // the reply is written.
    EXPECT_EQ(friends.game_buddy_info().follow_action(), Common::FollowActionMutualFollow);
}

}  // namespace
}  // namespace localserver
