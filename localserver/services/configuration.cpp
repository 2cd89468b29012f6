/*
 * Looks up a configuration by the name in the request and returns its stored JSON text unchanged,
 * or CommonErrorTargetNotExist for an unknown name; the answer does not depend on the player.
 */
#include "localserver/services/services.h"
#include "protocol/common/config_manager.pb.h"

namespace localserver {
namespace {

RetCode getConfig(World& world, std::int64_t, const ConfigManager::GetConfigRequest& request,
                  ConfigManager::GetConfigResponse& reply) {
    const auto found = world.configurations.find(request.config_name());
    if (found == world.configurations.end()) return CommonRsp::CommonErrorTargetNotExist;
    reply.set_config_json(found->second);
    return CommonRsp::Success;
}

}  // namespace

void addConfiguration(Rpcs& rpcs) {
    rpcs.service("config_manager.ConfigManagerService").open("GetConfig", getConfig);
}

}  // namespace localserver
