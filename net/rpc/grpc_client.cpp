#include "net/rpc/grpc_client.h"

#include <google/protobuf/message.h>
#include <grpcpp/create_channel.h>
#include <grpcpp/security/credentials.h>

#include <algorithm>
#include <nlohmann/json.hpp>
#include <optional>

#include "core/hub/frame_hub.h"
#include "core/hub/native_bridge.h"
#include "core/resources/app_const.h"
#include "core/startup/game_manager.h"
#include "core/tools/guard.h"
#include "core/tools/loger.h"
#include "engine/files/preferences.h"
#include "net/rpc/grpc_client_thread.h"

namespace {

constexpr const char* key = "GrpcClient";

std::string printable(std::string text) {
    std::ranges::replace_if(
        text, [](char sign) { return sign < ' ' || sign > '~'; }, '?');
    return text;
}

bool hasLetter(const std::string& text) {
    return std::ranges::any_of(text, [](char sign) { return (sign | 0x20) >= 'a' && (sign | 0x20) <= 'z'; });
}

}  // namespace

std::string GrpcClient::URL() {
    return IP + ":" + std::to_string(Port);
}

std::string GrpcClient::def_URL() {
    if (Manager::GameManager::TEST && engine::Preferences::has("SelectIP"))
        return engine::Preferences::text("SelectIP");
    return def_IP + ":" + std::to_string(def_Port);
}

std::vector<std::pair<std::string, std::string>> GrpcClient::grpcHead() {
    std::vector<std::pair<std::string, std::string>> head{
        {"region", head_region.get()},
        {"os", head_os.get()},
        {"uid", std::to_string(head_uid.get())},
        {"tz", head_tz.get()},
        {"did", head_did.get()},
        {"lang", head_lang.get()},
        {"x-auth-token", head_token.get()},
        {"appsflyer-id", head_appsflyerid.get()},
        {"version", head_version.get()},
        {"pkg", head_pkg.get()},
        {"idfa", head_idfa.get()},
    };
    for (auto& [name, value] : head) value = printable(std::move(value));
    return head;
}

void GrpcClient::Init() {
    head_os = AppConst::deviceName();
    head_did = AppConst::deviceID();
    head_lang = AppConst::lang();
    nyFramework::nyNative::AddListener("sysInfo", [](const nlohmann::json& answer) {
        head_region = answer.at("local").get<std::string>();
        head_tz = answer.at("timeZone").get<std::string>();
        Loger::Debug("head_region:" + head_region.get());
        Loger::Debug("head_tz:" + head_tz.get());
    });
    nyFramework::nyNative::SendToNative("sysInfo", "");

    const std::string target = def_URL();
    openChannel(target, hasLetter(target));
    GrpcClientThread::instance().doThread(key, thread_update);
    nyFramework::ny_update::doUpdate(
        key, [](float) { check_finish(); }, false);
}

void GrpcClient::openChannel(const std::string& target, bool tls) {
    const auto credentials = tls ? grpc::SslCredentials({}) : grpc::InsecureChannelCredentials();
    grpc::ChannelArguments arguments;
    // Left to itself the library looks for a lost server less and less often, up to minutes after it is back.
    arguments.SetInt(GRPC_ARG_INITIAL_RECONNECT_BACKOFF_MS, 500);
    arguments.SetInt(GRPC_ARG_MAX_RECONNECT_BACKOFF_MS, 500);
    arguments.SetInt(GRPC_ARG_DNS_MIN_TIME_BETWEEN_RESOLUTIONS_MS, 1000);
    // Gives a connection up whose peer acknowledges nothing for so long, as after a change of networks. The pings that
    // come with it are so rare that no server minds.
    arguments.SetInt(GRPC_ARG_KEEPALIVE_TIMEOUT_MS, 10'000);
    arguments.SetInt(GRPC_ARG_KEEPALIVE_TIME_MS, 600'000);
    grpcChannel = {grpc::CreateCustomChannel(target, credentials, arguments), target};
}

void GrpcClient::Add(std::function<Message()> action, std::function<void(const Message&)> result) {
    grpc_queue.change([&](auto& queue) { queue.push_back({std::move(action), std::move(result), nullptr}); });
}

void GrpcClient::thread_update() {
    std::optional<grpc_req> next;
    grpc_queue.change([&](auto& queue) {
        if (queue.empty()) return;
        next = std::move(queue.front());
        queue.erase(queue.begin());
    });
    if (!next) return;
    guarded("remote call", key, [&] { next->message = next->action(); });
    // The result may hold objects of the main thread, so it must die there.
    grpc_finish.change([&](auto& finished) { finished.push_back(std::move(*next)); });
}

void GrpcClient::check_finish() {
    for (const grpc_req& call : grpc_finish.take()) guarded("reply", key, [&] { call.result(call.message); });
}
