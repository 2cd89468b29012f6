/*
 * Checks that a tutorial step which the server fails to confirm is sent again, and that SignIn is
 * asked only after the step has been answered.
 */
#include <gtest/gtest.h>

#include "match/guide/guide_part.h"
#include "protocol/economy/activity.pb.h"
#include "tests/support/client.h"
#include "tests/support/told_server.h"

namespace {

TEST(Tutorial, StepThatTheServerMissesIsToldAgainAndThenTheBalancesAreRead) {
    const Client client;
    ToldServer server;
    askServer(server.port());
    // No guide object is made here. create and GuideStep are static, so the end puts both back.
    GuidePart::create = [](int) { return nullptr; };
    GuidePart::GuideStep = 8;

    GuidePart::Guide(9);
    // The second time it knows that the first one has failed.
    ASSERT_TRUE(Client::until([&] { return server.asked("NoviceRecordUpdate") > 1; }));
    EXPECT_EQ(server.asked("SignIn"), 0);
    server.put("NoviceRecordUpdate", Activity::NoviceRecordUpdateRsp());
    EXPECT_TRUE(Client::until([&] { return server.asked("SignIn") > 0; }));

    GuidePart::create = nullptr;
    GuidePart::GuideStep = 0;
}

}  // namespace
