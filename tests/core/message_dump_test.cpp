/*
 * Checks the exact text that AUtils::PrintInfo makes of protocol messages. Messages are filled
 * field by field and compared with the full output, so changes in tabs, line breaks or field names
 * show up at once.
 */
#include "core/tools/message_dump.h"

#include <gtest/gtest.h>

#include "protocol/account/report.pb.h"
#include "protocol/account/season.pb.h"
#include "protocol/account/sso.pb.h"
#include "tests/support/log_lines.h"

namespace {

TEST(MessageDump, PrintsFieldsAndTheHeadOnOneLine) {
    Season::GetSeverTimeRsp reply;
    EXPECT_EQ(AUtils::PrintInfo(reply), "GetSeverTimeRsp:{\n\tRspHead=\n\tTimestamp=0\n}");
    // Touching the head creates it. An unset head prints as nothing, a set one on a single line
    // with its fields run together.
    reply.mutable_rsp_head();
    reply.set_timestamp(5);
    EXPECT_EQ(AUtils::PrintInfo(reply), "GetSeverTimeRsp:{\n\tRspHead=RspHead:{Code=0Desc=}\n\tTimestamp=5\n}");
    // The second argument is the depth: each field gets one more tab and so does the closing
    // brace, while the first line stays unindented for the caller to place.
    EXPECT_EQ(AUtils::PrintInfo(reply, 1),
              "GetSeverTimeRsp:{\n\t\tRspHead=RspHead:{Code=0Desc=}\n\t\tTimestamp=5\n\t}");
    // A null pointer is accepted and printed as a word.
    EXPECT_EQ(AUtils::PrintInfo(nullptr), "null");
    EXPECT_EQ(AUtils::PrintInfo(Report::OnlineTime()),
              "OnlineTime:{\n\tOnlineTimeType=UnknownType\n\tOnlineTime_=0\n}");
}

TEST(MessageDump, ShowsNestedTypesAndMasksSecrets) {
    Sso::SignInRequest request;
    request.set_account("me");
    request.set_password("hunter2");
    request.mutable_terminal_info();
    const std::string text = AUtils::PrintInfo(request);
    // The password is replaced by a fixed mask that does not show its length. A nested message
    // other than the head appears only as its full type name, without its fields.
    EXPECT_EQ(text, "SignInRequest:{\n\tAccount=me\n\tPassword=***\n\tToken=\n\tLoginMethod=" +
                        Sso::LoginMethodType_Name(request.login_method()) + "\n\tTerminalInfo=" +
                        request.terminal_info().GetDescriptor()->full_name() + "\n\tPushToken=\n}");

    Sso::BindAccountRsp reply;
    for (int i = 0; i < 3; i++) reply.add_reward_list();
    // A repeated field prints its element type and the number of elements, here 3, not the
    // elements.
    EXPECT_NE(AUtils::PrintInfo(reply).find("RewardList=RepeatedField<Common.RewardItem>3\n"), std::string::npos);
}

TEST(MessageDump, ShowsAnUnknownEnumeratorAsItsNumber) {
    Sso::RemoveAccountReq request;
    request.set_login_method(Sso::LmtGoogle);
    EXPECT_EQ(AUtils::PrintInfo(request), "RemoveAccountReq:{\n\tUid=0\n\tLoginMethod=LmtGoogle\n}");
    // 300 is outside the named enumerators, so there is no name to print and the number has to
    // stand in for it.
    request.set_login_method(static_cast<Sso::LoginMethodType>(300));
    EXPECT_EQ(AUtils::PrintInfo(request), "RemoveAccountReq:{\n\tUid=0\n\tLoginMethod=300\n}");
}

}  // namespace
