#pragma once

#include "net/rpc/rpc.h"
#include "protocol/match/robot.pb.h"

struct GClientRobot {
    static constexpr RpcService service{"robot.RobotService", "Robot"};

    static constexpr Rpc<Robot::GetRobtReq, Robot::GetRobtRsp> GetRobot{service, "GetRobot"};
    static constexpr Rpc<Robot::ReturnRobotReq, Robot::ReturnRobotRsp> ReturnRobot{service, "ReturnRobot"};
    static constexpr Rpc<Robot::CreateRobotReq, Robot::CreateRobotRsp> CreateRobot{service, "CreateRobot"};
    static constexpr Rpc<Robot::IsRobotReq, Robot::IsRobotResp> IsRobot{service, "IsRobot"};
};
