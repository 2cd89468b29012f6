/*
 * Builds sample messages from protobuf text, using the descriptors that were read and no generated
 * classes, and compares their encoding byte for byte with the noted one. Each row of encodings
 * goes through the same steps: find the type, make an empty message, fill it from the text,
 * serialize it and write the bytes as hex.
 */
#include <google/protobuf/dynamic_message.h>
#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include <memory>

#include "tests/support/protocol_files.h"

namespace {

std::string hex(const std::string& bytes) {
    std::string text;
    for (const char byte : bytes) {
        // char may be signed: f4 is then -12, the shift gives -1, and & 15 makes 15 of it, the
        // digit f. The shift binds more tightly than the &.
        text += "0123456789abcdef"[byte >> 4 & 15];
        text += "0123456789abcdef"[byte & 15];
    }
    return text;
}

// The type's full name, its fields in protobuf text format, and the bytes as lower-case hex
// without gaps. In 08dc0b18022001 the 08 is field 1 as a varint, dc0b is 92 + 11 * 128 = 1500,
// 1802 is field 3 with 2 and 2001 is field 4 with 1. Fields at zero or false are not written, so
// seat: 0 leaves no trace in 0801, while a -1 takes ten bytes.
struct Encoding {
    const char *type, *fields, *bytes;
};

// The bytes come from an independent encoder: a wrong field number or type here locks players out. The messages with
// gaps, late first fields and unusual types are the ones that a tidy mind would get wrong.
constexpr Encoding encodings[] = {
    {"Proto.Handshake.C2SHandshakeReq",
     "token: 'tk' random: 7 timestamp: 1650000000000 device_id: 'd1' device_token: 'ax' app_version: '1.0' "
     "lang: 'English' os: 'pc' locale: 'en' tz: -3 version_code: 202206161821",
     "1202746b1d070000002100f4a92b800100002a0264313a0261784203312e304a07456e676c697368520270635a"
     "02656e6005699d2b6d142f000000"},
    {"GameMatchCommon.GameMatchReq", "gear: 1500 game_room_mode: GrmFourPlayers game_play_type: GptIntegral",
     "08dc0b18022001"},
    {"Common.UserBasicInfo", "level_info {}", "820100"},

    {"GameHall.ReBackToHallResp", "player_status: PsInHallRoom", "3801"},
    {"GameHall.SendGiftsInRoomReq", "to_uid: 5 gift_id: 3 amount: 1", "100518032001"},
    {"GameHall.SetRoomBackGroundReq", "map_id: 7", "4807"},
    {"GameHall.ChangeSpeakerReq", "status: SsOn seat: 0", "0801"},
    {"GameHall.SendPkgGiftsInRoomReq", "seq_id: 9", "1009"},
    {"GameHall.RankUserBase", "uid: 1 score: 300", "080110ac02"},
    {"Lumo.Game.GameChannel", "seq: 1 selector: 2 data: 'abc'", "080110021a03616263"},
    {"Lumo.Game.GameUser", "uid: 1", "090100000000000000"},

    {"Sso.SignInRequest", "login_method: LmtGuest terminal_info { app_version: '1.0' net_type: NtWifi }",
     "20022a073203312e304001"},
    {"Userinfo.GetRobotsReq", "players: 1 players: 300", "120301ac02"},
    {"Userinfo.GetUserInvtDetailRsp", "income_wool: 0.5", "29000000000000e03f"},

    {"Props.GetPersonalPackageByIdsReq", "uid: 7 ids: 1 ids: 300", "0807120301ac02"},
    {"Props.GetMyAvatarDressListReq", "is_wear: -1", "08ffffffffffffffffff01"},
    {"Props.DressUpAvatarDressReq", "dress_id: 3001 is_dress_up: false", "08b917"},
    {"Props.GetUserMapItem", "map_id: 1 user_fragment { id: 11 status: Bind }", "08011a04080b1002"},
    {"UserCoin.WoolExchangeMoneyOrderListReq", "review_status: -1 take: 10", "08ffffffffffffffffff01180a"},
    {"UserCoin.ExchangeReq", "amount: 100 category: Diamonds", "08641001"},
    {"UserCoin.DeductWoolReq", "amount: 0.25", "19000000000000d03f"},
    {"UserCoin.DeductCoinReq", "amount: 1", "1801"},
    {"UserCoin.DeliveryReq", "uid: 1", "1001"},
    {"Activity.CreateTurntableEventReq", "status: UtsNormal", "1802"},
    {"Gift.SendPkgGiftReq", "to_uid: 1001 id: 5 amount: 1", "08e90710051801"},
    {"Gift.GetPkgGiftRecordReq", "seq_id: 300", "18ac02"},
    {"Tessel.GetPayAuthReq", "bid: Pay appid: 'ab'", "080112026162"},

    {"Buddy.GameBuddyOptReq", "from_uid: 5 to_uid: 7 action: KCancel", "080510071802"},
    {"Buddy.GetGameBuddiesInfoForUserRsp",
     "game_buddy_map { key: 7 value { follow_action: FollowActionMutualFollow } }", "1a06080712021002"},
    {"Event.SendEventsMsgReq", "to_uid: 7 content_type: 12 content: 'hi'", "0807100c1a026869"},
    {"Proto.Msg.Msg", "avatar: 'a' is_vip: true sender_info {} biz_ext { show_type: 1 }", "62006a02680182010161880101"},
    {"Proto.Msg.SenderInfo", "lat: 1", "0d0000803f"},
    {"Proto.Msg.S2CMsgRsp", "from_uin: 1", "110100000000000000"},
    {"Proto.Msg.C2SOfflineMsgStatusReq", "chat_uin_list: 1", "0a080100000000000000"},
    {"SysMsgNotify.GetOnlineUserRsp", "is_online: true", "1001"},
    {"Proto.Sysbiz.SysPushReq", "src_uid: 5 uid_elem: 1 uid_elem: 300 nty { type: KCreatereviewpass }",
     "0805120301ac021a021801"},
};

}  // namespace

TEST(Wire, MessagesHaveTheServersBytes) {
    const ProtocolFiles protocol;
    // Messages depend on the factory and the factory on the pool, so they are declared in this
    // order and destroyed in the reverse one.
    google::protobuf::DynamicMessageFactory factory(&protocol.pool);
    for (const Encoding& expected : encodings) {
        SCOPED_TRACE(expected.type);
        const google::protobuf::Descriptor* type = protocol.pool.FindMessageTypeByName(expected.type);
        // An unknown name gives null, which the next line would follow, so the test ends here.
        ASSERT_TRUE(type);
        const std::unique_ptr<google::protobuf::Message> message(factory.GetPrototype(type)->New());
        // Also fails when a field or an enum value has been renamed, before any byte is compared.
        ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(expected.fields, message.get()));
        // A map has no fixed order of entries, so a row's bytes are predictable only while its map
        // holds a single one.
        EXPECT_EQ(hex(message->SerializeAsString()), expected.bytes);
    }
}
