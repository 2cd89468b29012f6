/*
 * Checks how the client enters, keeps and loses a hall room, against a local server whose answers
 * a test can set in advance. The fixture puts the player into a room before each test and resets
 * the shared state of UserPart, RoomPart, RoomMatchPart and sdk_Zego afterwards. update_roomInfo
 * is the way in and out: a room enters, nullptr leaves, and the voice room follows. Tests reach it
 * directly, through CheckInRoom or through broadcast notices.
 */
#include <gtest/gtest.h>

#include "account/user_part.h"
#include "core/tools/util_hex.h"
#include "match/rooms/room_match_part.h"
#include "match/rooms/room_part.h"
#include "protocol/common/common_rsp.pb.h"
#include "protocol/socket/sys_classify_game_nty.pb.h"
#include "tests/support/answers.h"
#include "tests/support/hall_notice.h"
#include "tests/support/recording_service.h"
#include "tests/support/told_server.h"
#include "voice/sdk_zego.h"

namespace {

constexpr std::int64_t Own = 7, Friend = 8;

/// A client in a room for ranked duels, and a server that says what the test wants.
class Rooms : public testing::Test {
  protected:
    Rooms() {
        UserPart::Uid = Own;
        askServer(server.port());
        room.set_room_id("hall-1");
        room.set_owner_id(Friend);
        room.set_game_play_type(Common::GptIntegral);
        room.set_game_room_mode(Common::GrmTwoPlayers);
        RoomPart::ins().update_roomInfo(&room);
    }
    // The body runs before the members are destroyed, so the voice engine goes while the calls it
    // records into still exist. What is reset here is static and would otherwise carry the room,
    // the factory and the uid into the next test.
    ~Rooms() override {
        RoomPart::ins().update_roomInfo(nullptr);
        SDK::sdk_Zego::Destroy();
        SDK::sdk_Zego::makeEngine = nullptr;
        RoomMatchPart::ins().RoomData = nullptr;
        UserPart::Uid = 0;
    }

    // Without members the loop never touches room_data, so the reply then has no room data at all,
    // not an empty match.
    void answerData(int code, int members) {
        GameHall::GetRoomDataResp reply;
        reply.mutable_rsp_head()->set_code(code);
        for (int i = 0; i < members; ++i) reply.mutable_room_data()->mutable_normal_match()->add_room_user_info();
        server.put("GetRoomData", reply);
    }
    static void notice(int biz, int classify, const std::string& content) {
        RoomPart::ins().on_broadcast(std::to_string(Friend), hallNotice(biz, classify, content));
    }

    Client client;
    ToldServer server;
    RoomPart::Info room;
    RecordingService::Calls calls;
};

TEST_F(Rooms, StartUpAlwaysLearnsWhetherThePlayerIsInOne) {
    struct Case {
        const char* what;
        int code, members;
        // found is what the callback gets, held is whether RoomPart still has the room: an answer
        // without members keeps it, a refusal drops it.
        bool found, held;
    };
    const Case cases[] = {{"two members", 0, 2, true, true},
                          {"no members told", 0, 0, false, true},
                          {"refused", CommonRsp::CommonErrorRoomNotExist, 0, false, false}};
    server.put("UserLeaveHallRoom", GameHall::UserLeaveHallRoomResp());
    for (const Case& c : cases) {
        RoomPart::ins().update_roomInfo(&room);
        answerData(c.code, c.members);
        // Empty until the callback runs, which tells a missing answer from an answer of false.
        std::optional<bool> found;
        RoomMatchPart::ins().CheckInRoom([&](bool inside) { found = inside; });
        ASSERT_TRUE(Client::until([&] { return found && RoomPart::ins().isInRoom() == c.held; })) << c.what;
        EXPECT_EQ(*found, c.found) << c.what;
        // The first case sets RoomData, so the second also shows that an answer without members
        // clears it.
        EXPECT_EQ(RoomMatchPart::ins().RoomData != nullptr, c.found) << c.what;
    }
    // The room closes while nobody answers.
    RoomPart::ins().update_roomInfo(&room);
    server.take("GetRoomData");
    std::optional<bool> found;
    RoomMatchPart::ins().CheckInRoom([&](bool inside) { found = inside; });
    // Counted after the call, so one more question has to reach the server before the room closes.
    // The callback must then still come, with false.
    const long before = server.asked("GetRoomData");
    ASSERT_TRUE(Client::until([&] { return server.asked("GetRoomData") > before; }));
    RoomPart::ins().update_roomInfo(nullptr);
    EXPECT_TRUE(Client::until([&] { return found.has_value(); }));
    EXPECT_FALSE(*found);
}

TEST_F(Rooms, NoticesReachTheirListenersAndMayEndTheRoom) {
    using namespace Proto::SysClassifyGameNty;
    constexpr int Game = Proto::SysNotify::GameNty;
    const auto kick = [](std::int64_t uid) {
        KickNty told;
        told.set_to_uid(uid);
        return told.SerializeAsString();
    };
    struct Case {
        const char* what;
        RoomPart::EventType event;
        int classify;
        std::string content;
        /// While it is heard, and after it.
        bool held, stays;
    };
    // A kick of the player's own uid ends the room before the listeners hear of it, a release only
    // after they have. A kick of somebody else ends nothing.
    const Case cases[] = {{"somebody comes", RoomPart::UserJoinRoom, GncGameUserJoinRoom, "", true, true},
                          {"somebody is sent out", RoomPart::KickNty, GncGameKickNty, kick(Friend), true, true},
                          {"the player is sent out", RoomPart::KickNty, GncGameKickNty, kick(Own), false, false},
                          {"the room closes", RoomPart::RoomRelease, GncGameHallReleaseNty, "", true, false}};
    for (const Case& c : cases) {
        room.set_game_play_type(Common::GptChat);
        // The third case ends the room, so without this the fourth would start outside.
        RoomPart::ins().update_roomInfo(&room);
        int heard = 0;
        // The listener refers to heard and c of this pass, so the hearing must not outlive it.
        const engine::Hearing hearing =
            RoomPart::ins().EventListener(c.event, [&](const std::string& uid, const auto&) {
                ++heard;
                EXPECT_EQ(uid, std::to_string(Friend)) << c.what;
                EXPECT_EQ(RoomPart::ins().isInRoom(), c.held) << c.what;
            });
        notice(Game, c.classify, c.content);
        EXPECT_EQ(heard, 1) << c.what;
        EXPECT_EQ(RoomPart::ins().isInRoom(), c.stays) << c.what;
    }
    // The release has ended the room, so it is entered again. Neither an empty hall notice nor
    // content that throws may end it.
    RoomPart::ins().update_roomInfo(&room);
    notice(Game, GncGameHallNty, "");
    EXPECT_THROW(RoomPart::ins().on_broadcast("8", "zz"), std::exception);
    EXPECT_THROW(RoomPart::ins().on_broadcast("8", "ff ff"), std::exception);
    EXPECT_TRUE(RoomPart::ins().isInRoom());
}

TEST_F(Rooms, LeaveTheVoicesOfAMatchAlone) {
    using SDK::sdk_Zego;
    // A voice room is already set, so entering the hall room leaves the id at 5. Once the id is
    // empty, the same call takes that of the hall room.
    sdk_Zego::LoginRoom("5", "game");
    RoomPart::ins().update_roomInfo(&room);
    EXPECT_EQ(sdk_Zego::room_id, "5");
    sdk_Zego::room_id.clear();
    RoomPart::ins().update_roomInfo(&room);
    EXPECT_EQ(sdk_Zego::room_id, room.room_id());
}

/// After a reconnect the server is asked where he is, and by then his seats may be open again.
TEST_F(Rooms, KeepTheirVoicesWhenTheyAreReadAgain) {
    using SDK::sdk_Zego;
    UserPart::InitUser(signInReply(Own));
    sdk_Zego::makeEngine = [this](const voice::Profile&) { return std::make_unique<RecordingService>(calls); };
    sdk_Zego::Init();
    // The fixture entered the room before there was an engine. Leaving and entering again lets the
    // engine take part.
    RoomPart::ins().update_roomInfo(nullptr);
    RoomPart::ins().update_roomInfo(&room);
    sdk_Zego::StartPush();
    // take empties the record, so the next one shows only what the second reading of the same room
    // has caused.
    calls.take();
    RoomPart::ins().update_roomInfo(&room);
    EXPECT_EQ(calls.take(), "");
    RoomPart::ins().update_roomInfo(nullptr);
    // Publishing stops before the logout. Each call is recorded with a space after it, hence the
    // one at the end.
    EXPECT_EQ(calls.take(), "unpublish logout ");
}

}  // namespace
