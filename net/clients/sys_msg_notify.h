#pragma once

#include "net/rpc/rpc.h"
#include "protocol/social/sys_msg_notify.pb.h"

struct GClientSysMsgNotify {
    static constexpr RpcService service{"sys_msg_notify.SysMsgNotifyService", "SysMsgNotify"};

    static constexpr Rpc<SysMsgNotify::MsgNotifyThroughReq, SysMsgNotify::MsgNotifyThroughRsp> MsgNotifyThroughToRoter{
        service, "MsgNotifyThroughToRoter"};
    static constexpr Rpc<SysMsgNotify::FullServerOnlineBroadcastReq, SysMsgNotify::FullServerOnlineBroadcastRsp>
        FullServerOnlineBroadcast{service, "FullServerOnlineBroadcast"};
    static constexpr Rpc<SysMsgNotify::FriendRoomChatBroadcastReq, SysMsgNotify::FriendRoomChatBroadcastRsp>
        FriendRoomChatBroadcast{service, "FriendRoomChatBroadcast"};
    static constexpr Rpc<SysMsgNotify::GetOnlineUidsReq, SysMsgNotify::GetOnlineUidsRsp> GetOnlineUids{service,
                                                                                                       "GetOnlineUids"};
    static constexpr Rpc<SysMsgNotify::GetOnlineUserReq, SysMsgNotify::GetOnlineUserRsp> GetOnlineUser{service,
                                                                                                       "GetOnlineUser"};
};
