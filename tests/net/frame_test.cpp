/*
 * Pins down the socket frames byte by byte, in both directions. A sent frame has a header of 20
 * bytes: two for the whole length, one for the header's, one more, then four for the command,
 * eight for the user and four for the sequence number.
 */
#include <gtest/gtest.h>

#include "core/resources/build_info.h"
#include "core/tools/util_hex.h"
#include "net/socket/network_manager.h"
#include "net/socket/session_link.h"
#include "protocol/match/game_match_common.pb.h"

namespace {

using HotFixProject::Manager::NetworkManager;

// The length 004f is 79, 20 for the header and 59 for the body. The time 1649999999.5 goes out as
// 1650000000000, so it is rounded to seconds before it becomes milliseconds. The zone -3 is
// written zigzag as 5.
TEST(Frames, HaveTheBytesThatTheServerKnows) {
    SessionLink::instance().user = {10001, "tk", "ax"};
    AConst::Locale = "en";
    AConst::TZ = -3;
    auto handshake = std::make_shared<Proto::Handshake::C2SHandshakeReq>(NetworkManager::handshake(1649999999.5, 7));
    handshake->set_device_id("d1");
    handshake->set_app_version("1.0");
    handshake->set_lang("English");
    handshake->set_os("pc");

    SocketPackger::SEQ = 0;
    EXPECT_EQ(SocketPackger(Common::KHandshakeReq, handshake).encode(),
              Util_Hex::UnHex("004f140100000101000000000000271100000000"
                              "1202746b1d070000002100f4a92b800100002a0264313a0261784203312e304a07456e676c6973685202706"
                              "35a02656e6005699d2b6d142f000000"));
    EXPECT_EQ(SocketPackger(Common::KHeartbeatReport, nullptr).encode(),
              Util_Hex::UnHex("0014140100000103000000000000271100000001"));

    GameMatchCommon::GameMatchReq ranked;
    ranked.set_gear(1500);
    ranked.set_game_room_mode(Common::GrmFourPlayers);
    ranked.set_game_play_type(Common::GptIntegral);
    // encodeMsg gives the bare message without a header; 1500 is the varint dc0b.
    EXPECT_EQ(SocketPackger::encodeMsg(&ranked), Util_Hex::UnHex("08dc0b18022001"));
}

TEST(Frames, AMessageThatIsTooLongTakesNoNumber) {
    const auto message = std::make_shared<GameCommon::GameSrvMessage>();
    const std::uint32_t next = SocketPackger::SEQ;
    // Tag and length take four bytes.
    message->set_data(std::string(65535 - 20 - 4, 'x'));
    EXPECT_EQ(SocketPackger(Common::KRoomSrvReq, message).encode().size(), 65535u);
    // One byte more makes 65536, which two bytes of length cannot hold.
    message->set_data(std::string(65535 - 20 - 3, 'x'));
    EXPECT_THROW(SocketPackger(Common::KRoomSrvReq, message), std::overflow_error);
    EXPECT_EQ(SocketPackger::SEQ, next + 1);
}

TEST(Frames, TheBodyStartsBehindTwentyBytesWhateverTheHeaderSays) {
    // Received bytes come without the two of the length, so the body starts at 18 here, although
    // the header claims 0x17.
    const std::string bytes = Util_Hex::UnHex("1701000001020000000000002711000000050a020805");
    const SocketPackger frame{std::string_view(bytes)};
    EXPECT_EQ(frame.headLen, 0x17);
    EXPECT_EQ(frame.seq, 5u);
    EXPECT_EQ(frame.pkgLen, 4 + 0x17);
    EXPECT_EQ(dynamic_cast<const Proto::Handshake::S2CHandshakeRsp&>(*frame.proto).rsp_head().code(), 5);
}

}  // namespace
