/*
 * Describes two ways to fetch configuration, each with its own request and reply.
 */
#pragma once

#include "net/rpc/rpc.h"
#include "protocol/common/config_manager.pb.h"

struct GClientConfigManager {
    static constexpr RpcService service{"config_manager.ConfigManagerService", "ConfigManager"};

    /* These messages end in Request and Response, those of GetConfigById in Req and Rsp. */
    static constexpr Rpc<ConfigManager::GetConfigRequest, ConfigManager::GetConfigResponse> GetConfig{service,
                                                                                                      "GetConfig"};
    static constexpr Rpc<ConfigManager::GetConfigByIdReq, ConfigManager::GetConfigByIdRsp> GetConfigById{
        service, "GetConfigById"};
};
