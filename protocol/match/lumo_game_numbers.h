#pragma once

// Numbers of the platform's game channel. No message carries them, and `None` stands in all three, which
// one package cannot hold: hence scoped enumerations beside the messages.
namespace Lumo::Game {

enum class GameCMD {
    None = 0,
    HeartbeatReq = 257,
    HeartbeatRsp = 258,
    ChannelReq = 259,
    ChannelRsp = 260,
    ChannelNty = 262,
    EnterRoomReq = 263,
    EnterRoomRsp = 264,
    ExitRoomReq = 265,
    ExitRoomRsp = 266,
};

enum class GameID {
    None = 0,
    Quillon = 99,
};

enum class CommonError {
    None = 0,
    RoomNotExist = 1,
    QuitKickOut = 2,
    RpcError = 3,
    SitFail = 4,
    NotInRoom = 5,
    NotEnoughMoney = 6,
    TargetNotExist = 7,
    WrongAction = 10,
    WrongTurn = 11,
};

}  // namespace Lumo::Game
