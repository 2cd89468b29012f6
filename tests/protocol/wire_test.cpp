#include <gtest/gtest.h>

#include "protocol/common/common.pb.h"
#include "protocol/economy/user_coin.pb.h"
#include "protocol/match/game_match_common.pb.h"
#include "protocol/social/buddy.pb.h"
#include "protocol/socket/handshake.pb.h"

namespace {

std::string hex(const google::protobuf::Message& message) {
    std::string text;
    for (unsigned char byte : message.SerializeAsString()) {
        text += "0123456789abcdef"[byte >> 4];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}

}  // namespace

// The bytes come from an independent encoder: a wrong field number or type here locks players out.
TEST(Wire, Handshake) {
    Proto::Handshake::C2SHandshakeReq request;
    request.set_token("tk");
    request.set_random(7);
    request.set_timestamp(1650000000000);
    request.set_device_id("d1");
    request.set_device_token("ax");
    request.set_app_version("1.0");
    request.set_lang("English");
    request.set_os("pc");
    request.set_locale("en");
    request.set_tz(-3);
    request.set_version_code(202206161821);
    EXPECT_EQ(hex(request),
              "1202746b1d070000002100f4a92b800100002a0264313a0261784203312e304a07456e676c697368520270635a"
              "02656e6005699d2b6d142f000000");
}

TEST(Wire, RankedRequestForFourPlayers) {
    GameMatchCommon::GameMatchReq request;
    request.set_gear(1500);
    request.set_game_room_mode(Common::GrmFourPlayers);
    request.set_game_play_type(Common::GptIntegral);
    EXPECT_EQ(hex(request), "08dc0b18022001");
}

TEST(Wire, AmountsInWoolAreDoubles) {
    UserCoin::DeductWoolReq wool;
    wool.set_amount(0.25);
    EXPECT_EQ(hex(wool), "19000000000000d03f");
    UserCoin::DeductCoinReq coins;
    coins.set_amount(1);
    EXPECT_EQ(hex(coins), "1801");
}

TEST(Wire, FriendMapStartsAtThree) {
    Buddy::GetGameBuddiesInfoForUserRsp reply;
    (*reply.mutable_game_buddy_map())[7].set_follow_action(Common::FollowActionMutualFollow);
    EXPECT_EQ(hex(reply), "1a06080712021002");
}
