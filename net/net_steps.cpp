#include "net/net_steps.h"

#include "core/settings/settings.h"
#include "core/startup/startup_steps.h"
#include "net/endpoint.h"
#include "net/rpc/grpc_client.h"

void registerNetSteps() {
    const Settings& settings = Settings::current();
    GrpcClient::def_IP = settings.startGateway;
    GrpcClient::def_Port = settings.startGatewayPort;
    GrpcClient::head_pkg = settings.packageId;
    StartupSteps::instance().fill("GetConfig", Endpoint::GetConfig);
}
