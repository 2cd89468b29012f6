/*
 * Puts a signed-in client in front of a recording server and turns what the client does into one
 * string. A test stores replies under rpc names, makes its calls, then compares the words that
 * part events, toasts and result callbacks have added to `heard`. expectHeard steps the frames
 * while it waits and empties the record, so each check covers only what came since the last.
 */
#pragma once

#include <gtest/gtest.h>

#include <map>
#include <memory>
#include <string>

#include "account/account_link.h"
#include "account/timer_part.h"
#include "account/user_part.h"
#include "core/hub/part_mgr.h"
#include "core/startup/app_link.h"
#include "protocol/account/season.pb.h"
#include "protocol/account/sso.pb.h"
#include "tests/support/client.h"
#include "tests/support/recording_server.h"

inline std::shared_ptr<Sso::SignInResponse> signInReply(std::int64_t uid = 10001) {
    auto reply = std::make_shared<Sso::SignInResponse>();
    reply->set_uid(uid);
    reply->set_login_method(Sso::LmtGuest);
    reply->mutable_access_token()->set_token("access");
    reply->mutable_tcp_token()->set_token("tcp");
    Common::UserInfo& user = *reply->mutable_user_info();
    user.mutable_basic_info()->set_nick_name("Mia");
    user.mutable_basic_info()->set_gender(1);
    user.mutable_extend_info()->mutable_balance_status()->set_user_diamond(100);
    return reply;
}

/// Signed in, with a server that says what the local one never would: by rpc, or a failure when the test has no answer.
class Answers : public testing::Test, public IPartListener {
  protected:
    Answers() {
        // Covers the events numbered 0 to GAME_LOADPALYER, both included; one numbered higher goes
        // unheard.
        for (int e = 0; e <= static_cast<int>(PartEvent::GAME_LOADPALYER); e++)
            PartMgr::AddListener(*this, static_cast<PartEvent>(e));
        AccountLink& link = AccountLink::instance();
        link.toast = [this](int text) { note("toast" + std::to_string(text)); };
        link.toastOfCode = [this](int code) { note("code" + std::to_string(code)); };
        link.showBindingReward = [this](const auto&, int) { note("reward"); };
        UserPart::InitUser(signInReply());
        askServer(server.port());
        // Whatever the sign-in above has noted is dropped, so a test starts from an empty record.
        heard.clear();
    }
    ~Answers() override {
        // The callbacks set on the link hold `this`, so they must not outlive the fixture.
        AccountLink::instance() = {};
        AppLink::instance() = {};
    }
    void OnPartEvent(PartEvent e, const engine::Data& data) override {
        // An event carrying the integer 5 is noted as its name and "=5", one without an integer as
        // the name alone.
        const auto number = data.integer();
        note(std::string(eventName(e)) + (number ? "=" + std::to_string(*number) : ""));
    }
    void note(const std::string& what) { heard += what + " "; }
    std::function<void(bool)> noteResult() {
        return [this](bool success) { note(success ? "yes" : "no"); };
    }

    void answer(const std::string& rpc, const google::protobuf::Message& reply) {
        answers.change([&](auto& all) { all[rpc] = reply.SerializeAsString(); });
    }
    template <class Reply>
    void refuse(const std::string& rpc, int code) {
        // The call itself ends with status OK and the failure sits in the reply's head, unlike an
        // rpc without an answer, which ends as UNAVAILABLE.
        Reply reply;
        reply.mutable_resp_head()->set_code(code);
        answer(rpc, reply);
    }
    /// Waits for all of it, and a moment longer for what must not come.
    void expectHeard(const std::string& all) {
        // Only lengths are compared here, so wrong text of equal length also ends the wait. Every
        // note ends in a space, so `all` must too, as in "yes code5 ".
        Client::until([&] { return heard.size() >= all.size(); });
        Client::until([] { return false; }, 50);
        EXPECT_EQ(std::exchange(heard, ""), all);
    }

    const Client client;
    std::string heard;
    // Declared before the server, whose handler reads it, so that it is built first and destroyed
    // after it.
    Locked<std::map<std::string, std::string>> answers;
    RecordingServer server{[this](const RecordingServer::Call& call) -> RecordingServer::Answer {
        const auto all = answers.get();
        // A path ending in "/GetSeverTime" is looked up as "GetSeverTime"; the service's name
        // plays no part.
        const auto found = all.find(call.path.substr(call.path.rfind('/') + 1));
        if (found == all.end()) return {"", grpc::Status(grpc::StatusCode::UNAVAILABLE, "no answer")};
        return {found->second, grpc::Status::OK};
    }};
};

/// The server's clock as the test wants it.
class ServerClock : public Answers {
  protected:
    void setClock(std::int64_t second) {
        Season::GetSeverTimeRsp reply;
        // The reply counts in nanoseconds: second 5 is sent as 5,000,000,000.
        reply.set_timestamp(second * 1'000'000'000);
        answer("GetSeverTime", reply);
        bool done = false;
        TimerPart::update_time([&] { done = true; });
        ASSERT_TRUE(Client::until([&] { return done; }));
    }
};
