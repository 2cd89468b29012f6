/*
 * Checks that Endpoint::GetConfig keeps asking until a usable configuration arrives and takes over
 * its values just then. A local server answers successive requests with the successive entries of
 * texts, of which the last is whole.
 */
#include "net/endpoint.h"

#include <gtest/gtest.h>

#include "core/content/data_manager.h"
#include "net/clients/config_manager.h"
#include "net/socket/socket_client.h"
#include "tests/support/client.h"
#include "tests/support/recording_server.h"

namespace {

std::string configuration(const std::string& ports, const std::string& withdrawal = "1",
                          const std::string& ip = "\"127.0.0.1\"") {
    // The empty second endpoint and the unknown key "more" are there to be ignored. The arguments
    // are raw JSON, so the caller decides whether a port is a number or a text.
    return R"({"endpoint":[{"ip":)" + ip + R"(,"port":)" + ports +
           R"(},{}],"tcpserver":[{"ip":"game","port":"17112"}],)" + R"("paysap":"pay","withdrawal_switch":)" +
           withdrawal + R"(,"file_host":"http://files/","more":0})";
}

TEST(Endpoint, AsksUntilTheConfigurationIsWhole) {
    const Client client;
    // After the two that fail by their head come broken JSON, no endpoint, a port that is no
    // number, a switch given as text, an address of null and an empty one.
    const std::string texts[] = {configuration("1"),
                                 configuration("1"),
                                 "{",
                                 R"({"endpoint":[]})",
                                 configuration("\"x1\""),
                                 configuration("1", "\"1\""),
                                 configuration("1", "1", "null"),
                                 configuration("1", "1", R"("")"),
                                 configuration("\"17111\"")};
    std::atomic<int> asked = 0;
    RecordingServer server([&](const RecordingServer::Call&) {
        const int number = asked++;
        ConfigManager::GetConfigResponse reply;
        // Refused, then without a head, then well but broken in several ways.
        if (number != 1) reply.mutable_resp_head()->set_code(number == 0 ? 138 : 0);
        reply.set_config_json(texts[number]);
        return RecordingServer::Answer{reply.SerializeAsString(), {}};
    });
    askServer(server.port());
    SocketClient::IP = "untouched";

    bool done = false;
    Endpoint::GetConfig([&](bool) { done = true; });
    ASSERT_TRUE(Client::until([&] {
        if (!done) {
            // A rejected answer must not leave part of its settings behind, although most of these
            // texts name a valid tcpserver.
            EXPECT_EQ(SocketClient::IP, "untouched") << asked;
        }
        nyFramework::ny_update::Step(0.1f);
        return done;
    }));
    // One request for each text, so asking neither stopped early nor went on after success.
    EXPECT_EQ(asked, std::ssize(texts));
    EXPECT_EQ(GrpcClient::grpcChannel.target, "127.0.0.1:17111");
    EXPECT_EQ(SocketClient::IP, "game");
    EXPECT_EQ(SocketClient::Port, 17112);
    EXPECT_EQ(GrpcClient::pay_host, "pay");
    EXPECT_EQ(DataManager::config_url, "http://files/");
    EXPECT_EQ(Endpoint::withdrawal_switch, 1);

    ConfigManager::GetConfigRequest request;
    ASSERT_TRUE(request.ParseFromString(server.calls()[0].request));
    EXPECT_EQ(request.config_name(), "endpoint");
    EXPECT_EQ(request.version(), "202208171107");
}

}  // namespace
