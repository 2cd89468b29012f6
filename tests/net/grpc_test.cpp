/*
 * Checks the wrapped calls from allRpcs() first against the protocol descriptions, then over a
 * real connection to a local server. The second test sends filled messages and compares what
 * arrives on both sides, the third mixes failing calls with good ones. Callbacks run while
 * Client::until waits, so what they capture has to live until then.
 */
#include <google/protobuf/util/message_differencer.h>
#include <gtest/gtest.h>

#include <set>

#include "tests/net/all_rpcs.h"
#include "tests/net/filled_message.h"
#include "tests/support/client.h"
#include "tests/support/log_lines.h"
#include "tests/support/protocol_files.h"
#include "tests/support/recording_server.h"

namespace {

using google::protobuf::Message;
using google::protobuf::util::MessageDifferencer;

// New() gives an empty message of the same type as kind, whose shared default instance stays
// untouched.
std::unique_ptr<Message> filled(const Message& kind) {
    std::unique_ptr<Message> message(kind.New());
    fill(*message);
    return message;
}

std::string pathOf(const RpcCase& rpc) {
    return std::string("/") + rpc.service.name + "/" + rpc.name;
}

/// The server's stubs are generated from the same descriptions, so a name or type that differs from them is a call that
/// no server knows.
TEST(Rpcs, AreThoseOfTheServices) {
    const ProtocolFiles protocol;
    std::set<std::string> wrapped, offered;
    for (const RpcCase& rpc : allRpcs()) {
        EXPECT_STREQ(rpc.name, rpc.wrapper);
        const auto* service = protocol.pool.FindServiceByName(rpc.service.name);
        ASSERT_TRUE(service) << rpc.service.name;
        const auto* method = service->FindMethodByName(rpc.name);
        ASSERT_TRUE(method) << pathOf(rpc);
        EXPECT_EQ(method->input_type()->full_name(), rpc.request.GetTypeName()) << pathOf(rpc);
        EXPECT_EQ(method->output_type()->full_name(), rpc.reply.GetTypeName()) << pathOf(rpc);
        EXPECT_EQ(rpc.service.tag, rpc.request.GetDescriptor()->file()->package()) << pathOf(rpc);
        wrapped.insert(method->full_name());
        // Collects what the service has, so that a method without a wrapper is found too. Methods
        // that stream from the client are left out, because the wrappers send a single request.
        for (int i = 0; i < service->method_count(); i++)
            if (!service->method(i)->client_streaming()) offered.insert(service->method(i)->full_name());
    }
    EXPECT_EQ(wrapped, offered);
}

TEST(Rpcs, CarryRequestHeadAndReply) {
    const Client client;
    // Kept in a variable because the callbacks refer to its elements after the loop has ended.
    const std::vector<RpcCase> rpcs = allRpcs();
    std::map<std::string, std::string> replies;
    // Keyed by path, so a call with a wrong path finds no reply.
    for (const RpcCase& rpc : rpcs) replies[pathOf(rpc)] = filled(rpc.reply)->SerializeAsString();
    RecordingServer server([&](const RecordingServer::Call& call) {
        return RecordingServer::Answer{replies.at(call.path), {}};
    });

    askServer(server.port());
    GrpcClient::head_os = "Zoë's\tphone";
    GrpcClient::head_pkg = "com.example";
    std::vector<std::string> arrived;
    for (const RpcCase& rpc : rpcs)
        callService(rpc.service, rpc.name, filled(rpc.request), GrpcClient::Message(rpc.reply.New()),
                    [&](const GrpcClient::Message& reply) {
                        // Noted before the checks, as a failed ASSERT leaves the callback and the
                        // wait below would then run out of time.
                        arrived.push_back(pathOf(rpc));
                        ASSERT_TRUE(reply) << pathOf(rpc);
                        EXPECT_TRUE(MessageDifferencer::Equals(*reply, *filled(rpc.reply))) << pathOf(rpc);
                    });
    // The worker takes these when it runs a call, so nearly all calls carry them.
    GrpcClient::head_uid = 10001;
    GrpcClient::head_token = "access";
    ASSERT_TRUE(Client::until([&] { return arrived.size() == rpcs.size(); }, 60000));

    const std::vector<RecordingServer::Call> calls = server.calls();
    ASSERT_EQ(calls.size(), rpcs.size());
    // The same index on both sides: calls reach the server, and replies the callers, in the order
    // of the list.
    for (std::size_t i = 0; i < rpcs.size(); i++) {
        EXPECT_EQ(calls[i].path, pathOf(rpcs[i]));
        EXPECT_EQ(arrived[i], pathOf(rpcs[i]));
        const std::unique_ptr<Message> request(rpcs[i].request.New());
        ASSERT_TRUE(request->ParseFromString(calls[i].request)) << pathOf(rpcs[i]);
        EXPECT_TRUE(MessageDifferencer::Equals(*request, *filled(rpcs[i].request))) << pathOf(rpcs[i]);
    }
    // The last call is the one most certain to have left after the user and token were set.
    const auto& head = calls.back().head;
    const std::pair<const char*, const char*> expected[] = {
        {"region", ""},       {"os", "Zo\?\?'s\?phone"},
        {"uid", "10001"},     {"tz", "8"},
        {"did", ""},          {"lang", ""},
        {"version", ""},      {"x-auth-token", "access"},
        {"idfa", ""},         {"pkg", "com.example"},
        {"appsflyer-id", ""},
    };
    // Empty values are sent as well, so a key must be there exactly once. Header values are plain
    // ASCII: the two bytes of ë become two question marks and the tab becomes one.
    for (const auto& [name, value] : expected) {
        ASSERT_EQ(head.count(name), 1u) << name;
        EXPECT_EQ(head.find(name)->second, value) << name;
    }
}

TEST(Rpcs, FailEndsOnlyItsOwnCall) {
    const Client client;
    int number = 0;
    // The first call fails by its status, the second by bytes that are no message. The others
    // carry field 2 with {} in four bytes, then the unknown field 100 in four more.
    RecordingServer server([&](const RecordingServer::Call&) -> RecordingServer::Answer {
        switch (number++) {
            case 0:
                return {"", grpc::Status(grpc::StatusCode::INTERNAL, "out of wool")};
            case 1:
                return {"\xff\xff", {}};
            default:
                return {"\x12\x02{}\xa2\x06\x01x", {}};
        }
    });
    askServer(server.port());
    LogLines log;
    std::vector<std::string> results;
    const auto note = [&](const auto& reply) {
        // Noted before the throw, so the third call counts as well.
        results.push_back(reply ? reply->config_json() : "none");
        if (results.size() == 3) {
            EXPECT_EQ(reply->ByteSizeLong(), 4u) << "an unknown field must not travel on";
            // Thrown inside a callback, this must end up in the log and not keep the fourth reply
            // from arriving.
            throw std::runtime_error("the caller's own mistake");
        }
    };
    for (int i = 0; i < 4; i++) GClientConfigManager::GetConfig({}, note);
    ASSERT_TRUE(Client::until([&] { return results.size() == 4; }));
    EXPECT_EQ(results, (std::vector<std::string>{"none", "none", "{}", "{}"}));
    EXPECT_EQ(log.count("the caller's own mistake"), 1);
    // The request line is logged for failed calls too.
    EXPECT_EQ(log.count("[GRPC] " + server.target() + " >>>>>> ConfigManager.GetConfig"), 4);
}

}  // namespace
