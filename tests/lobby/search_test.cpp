/*
 * Plays the server's side of a match search over a local socket and checks when the search panel
 * closes. The fixture points the client at its own RawPeer, waits for the connection and opens the
 * panel; a test then lets the client send a request, and answer() replies to it with a chosen
 * code. The client's address, session and connection are shared state, so the fixture sets them
 * before a test and clears them after it.
 */
#include <optional>

#include "account/account_link.h"
#include "match/search/matching_ctrl.h"
#include "net/socket/network_manager.h"
#include "net/socket/session_link.h"
#include "protocol/common/common_rsp.pb.h"
#include "tests/support/lobby_fixture.h"
#include "tests/support/raw_peer.h"

namespace {

using HotFixProject::Controller::Match2Ctrl;
using HotFixProject::Manager::NetworkManager;

/// A player who looks for a match, on a server that answers as a test likes.
class Search : public Lobby {
  protected:
    Search() {
        SocketClient::IP = "127.0.0.1";
        SocketClient::Port = server.port();
        SessionLink::instance().user = {Own, "session", "access"};
        NetworkManager::Init();
        EXPECT_TRUE(stepUntil([this] { return server.accept(); }));
        open<Match2Ctrl>();
    }
    ~Search() override {
        NetworkManager::OnDestroy();
        SessionLink::instance() = {};
    }

    /// Waits for this request and answers it: with a code, or without a head.
    template <class Reply>
    void answer(std::uint32_t request, std::uint32_t command, std::optional<int> code) {
        // Reads four bytes, the highest first, so 0, 0, 1, 2 give 258. Without the cast to
        // unsigned char, a byte above 127 would be sign-extended over the others.
        const auto number = [](const std::string& frame, std::size_t at) {
            std::uint32_t value = 0;
            for (std::size_t i = 0; i < 4; ++i) value = value << 8 | static_cast<unsigned char>(frame[at + i]);
            return value;
        };
        constexpr std::size_t Command = 4, Sequence = 16;
        std::optional<std::string> asked;
        // Frames with other commands are read and dropped until the awaited one comes. It stays in
        // asked, so that its sequence can go back in the reply.
        ASSERT_TRUE(stepUntil([&] { return (asked = server.frame()) && number(*asked, Command) == request; }));
        const auto reply = std::make_shared<Reply>();
        if (code) reply->mutable_rsp_head()->set_code(*code);
        SocketPackger frame(command, reply);
        frame.seq = number(*asked, Sequence);
        server.send(frame.encode());
        settle();
    }

    RawPeer server;
};

TEST_F(Search, EndsWhenTheServerHasEndedIt) {
    struct Case {
        std::optional<int> code;
        bool searching;
    };
    for (const Case& c : {Case{std::nullopt, true},
                          {CommonRsp::RequestReject, true},
                          {CommonRsp::CommonErrorNotInRoom, false},
                          {CommonRsp::Success, false}}) {
        // The case before may have closed the panel, so it is opened again.
        panels.Open<Match2Ctrl>();
        MatchPart::ins().CancelMatch();
        answer<GameMatchCommon::GameUnmatchRsp>(Common::KRoomUnmatchReq, Common::KRoomUnmatchRsp, c.code);
        EXPECT_EQ(panels.CheckOpen<Match2Ctrl>(), c.searching) << c.code.value_or(-1);
    }
}

TEST_F(Search, ARefusalSaysWhy) {
    int refusal = 0;
    AccountLink::instance().toastOfCode = [&](int code) { refusal = code; };
    MatchPart::ins().MatchSegment();
    answer<GameMatchCommon::GameMatchRsp>(Common::KRoomMatchReq, Common::KRoomMatchRsp,
                                          CommonRsp::CommonErrorNotEnoughMoney);
    EXPECT_EQ(refusal, CommonRsp::CommonErrorNotEnoughMoney);
    EXPECT_FALSE(panels.CheckOpen<Match2Ctrl>());
    // The callback refers to the local variable refusal, so it must not outlive this test.
    AccountLink::instance() = {};
}

}  // namespace
