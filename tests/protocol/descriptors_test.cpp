/*
 * Holds the protocol's descriptors against two rules that no compiler checks: the names under
 * which services are reached, and the mark on fields that must not be printed. Both tests walk
 * through the files that ProtocolFiles has loaded, the first by service and method, the second by
 * message and field.
 */
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "protocol/options.pb.h"
#include "tests/support/protocol_files.h"

namespace pb = google::protobuf;

// The server finds a call by this path: a renamed package or a corrected spelling would end in "unimplemented".
TEST(Descriptors, ServicesStandUnderTheirRegisteredNames) {
    // Full service name and the number of its methods. A new service or call has to be entered
    // here as well, since the whole maps are compared: one too many fails like one too few.
    const std::map<std::string, int> expected{
        {"activity.ActivityInternalService", 2},
        {"activity.ActivityService", 8},
        {"buddy.GameBuddyService", 4},
        {"config_manager.ConfigManagerService", 2},
        {"event.ChatInternalService", 2},
        {"event.EventsMsgInformService", 1},
        {"event.EventsOuterService", 3},
        {"exp_level.ExpLevelService", 5},
        {"gameAPI.GameAPIService", 16},
        {"game_hall.GameHallService", 18},
        {"game_match.GameMatchService", 6},
        {"game_match3.Match3Service", 3},
        {"gift.SendGameGiftInterService", 4},
        {"gift.SendGiftService", 2},
        {"live_room.LiveRoomService", 11},
        {"phone.PhoneService", 5},
        {"props.PropsInternalService", 14},
        {"props.PropsService", 17},
        {"proto.platform_token.proto.PlatformTokenService", 1},
        {"proto.sysbiz.SysBizService", 3},
        {"rank.RankListService", 2},
        {"report.ReportService", 5},
        {"reward.RewardService", 2},
        {"robot.RobotService", 4},
        {"season.GameSeasonInterService", 3},
        {"season.GameSeasonService", 4},
        {"sso.SsoService", 5},
        {"sys_msg_notify.SysMsgNotifyService", 6},
        {"task.TaskService", 2},
        {"tessel.PayAuthService", 1},
        {"tessel.UserStatusService", 7},
        {"user_coin.UserBalanceOuterService", 5},
        {"user_coin.UserCoinService", 11},
        {"userinfo.AccountSystemService", 15},
        {"userinfo.UserGameInfoService", 4},
    };
    const ProtocolFiles all;
    std::map<std::string, int> found;
    std::set<std::string> paths;
    for (const pb::FileDescriptor* file : all.files)
        for (int s = 0; s < file->service_count(); ++s) {
            found[file->service(s)->full_name()] = file->service(s)->method_count();
            for (int m = 0; m < file->service(s)->method_count(); ++m)
                paths.insert(file->service(s)->method(m)->full_name());
        }
    EXPECT_EQ(found, expected);
    // These spellings are part of the path, so they must stay wrong. The counts above would not
    // notice a corrected one, as the service would have as many methods as before.
    for (const char* misspelt :
         {"season.GameSeasonService.GetSeverTime", "userinfo.UserGameInfoService.UpdateUserGighestRank",
          "game_match.GameMatchService.QuickMatchGameSever",
          "sys_msg_notify.SysMsgNotifyService.MsgNotifyThroughToRoter"})
        EXPECT_TRUE(paths.count(misspelt)) << misspelt;
}

// Whatever prints a message masks by this mark alone, so a token without it would end up in the log. Guests sign in
// with their device's number.
TEST(Descriptors, EverySecretIsMarked) {
    // These names end in token, so the rule below would ask for a mark; listed here, they must
    // have none.
    const std::set<std::string> open{"LiveRoom.FetchLiveRoomListReq.page_token",
                                     "LiveRoom.FetchLiveRoomListResp.next_page_token"};
    const ProtocolFiles all;
    int marked = 0;
    // The name decides, and in both directions: a secret without the mark fails, and so does a
    // mark on a field that the rule does not know.
    const auto check = [&](const pb::FieldDescriptor& field) {
        const std::string& name = field.name();
        // Protobuf counts bytes fields as CPPTYPE_STRING too; a number called key is left out.
        const bool text = field.cpp_type() == pb::FieldDescriptor::CPPTYPE_STRING;
        // key must be the whole name or follow an underscore, so room_key would count and monkey
        // would not.
        const bool secret = text && (name == "did" || name == "device_id" || name.ends_with("token") ||
                                     name.ends_with("password") || name == "key" || name.ends_with("_key"));
        const bool isMarked = field.options().GetExtension(protocol::secret);
        marked += isMarked;
        EXPECT_EQ(isMarked, secret && !open.count(field.full_name())) << field.full_name();
    };
    for (const pb::FileDescriptor* file : all.files)
        for (int m = 0; m < file->message_type_count(); ++m)
            for (int f = 0; f < file->message_type(m)->field_count(); ++f) check(*file->message_type(m)->field(f));
    // With no fields to look at, all the checks above would pass; this one would not.
    EXPECT_GT(marked, 0);
}
