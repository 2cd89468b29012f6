#include "net/endpoint.h"

#include <stdexcept>

#include "core/content/data_manager.h"
#include "core/resources/build_info.h"
#include "core/tools/guard.h"
#include "core/tools/loger.h"
#include "core/tools/strings.h"
#include "core/tools/util_json.h"
#include "net/clients/config_manager.h"
#include "net/rpc/ask_until.h"
#include "net/rpc/reply_head.h"
#include "net/socket/socket_client.h"

namespace {

using nlohmann::json;

struct Address {
    std::string ip;
    int port = 0;
};

/// Of several addresses only the first one counts.
Address addressOf(const json& configuration, const char* name) {
    const json& first = configuration.at(name).at(0);
    Address address{first.at("ip").get<std::string>()};
    if (address.ip.empty()) throw std::invalid_argument(std::string(name) + " has no address");
    address.port = toNumber<int>(Util_Json::toText(first.at("port"))).value_or(0);
    if (address.port < 1 || address.port > 65535) throw std::invalid_argument(std::string(name) + " has no port");
    return address;
}

}  // namespace

void Endpoint::apply(const std::string& configJson) {
    const json configuration = json::parse(configJson);
    const Address lobby = addressOf(configuration, "endpoint");
    const Address game = addressOf(configuration, "tcpserver");
    const std::string payHost = Util_Json::toText(configuration.at("paysap"));
    const json& withdrawal = configuration.at("withdrawal_switch");
    if (!withdrawal.is_number_integer()) throw std::invalid_argument("withdrawal_switch is no whole number");
    const auto fileHost = configuration.at("file_host").get<std::string>();

    GrpcClient::IP = lobby.ip;
    GrpcClient::Port = lobby.port;
    SocketClient::IP = game.ip;
    SocketClient::Port = game.port;
    GrpcClient::pay_host = payHost;
    withdrawal_switch = withdrawal.get<int>();
    DataManager::config_url = fileHost;
    GrpcClient::openChannel(GrpcClient::URL(), true);
}

void Endpoint::GetConfig(const StartupSteps::Report& report) {
    Loger::Debug("========== 获取服务器配置 =========");
    ConfigManager::GetConfigRequest request;
    request.set_config_name("endpoint");
    request.set_version(std::to_string(AConst::pVersion));
    const auto applied = [](const auto& reply) {
        return succeeded(reply, NoHead::IsFailure) && guarded("configuration", "endpoint", [&] {
                   Loger::Debug(reply->config_json());
                   apply(reply->config_json());
               });
    };
    askUntil(GClientConfigManager::GetConfig, std::move(request), {"GameInit", 2}, applied,
             [report](const auto&) { report(true); });
}
