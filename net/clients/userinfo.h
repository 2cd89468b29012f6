#pragma once

#include "net/rpc/rpc.h"
#include "protocol/account/userinfo.pb.h"

struct GClientUserinfo {
    static constexpr RpcService service{"userinfo.AccountSystemService", "Userinfo"};

    static constexpr Rpc<Userinfo::AccountBasicInfoRequest, Userinfo::AccountBasicInfoResponse> CreateAccountBasicInfo{
        service, "CreateAccountBasicInfo"};
    static constexpr Rpc<Userinfo::AccountBasicInfoRequest, Userinfo::AccountBasicInfoResponse> UpdateAccountBasicInfo{
        service, "UpdateAccountBasicInfo"};
    static constexpr Rpc<Userinfo::GetUpdateDisplayNameCountReq, Userinfo::GetUpdateDisplayNameCountRsp>
        GetUpdateDisplayNameCount{service, "GetUpdateDisplayNameCount"};
    static constexpr Rpc<Userinfo::UpdateDisplayNameReq, Userinfo::UpdateDisplayNameRsp> UpdateDisplayName{
        service, "UpdateDisplayName"};
    static constexpr Rpc<Userinfo::GetAccountBasicInfoRequest, Userinfo::AccountBasicInfoResponse> GetAccountBasicInfo{
        service, "GetAccountBasicInfo"};
    static constexpr Rpc<Userinfo::GetAccountBasicInfoListReq, Userinfo::GetAccountBasicInfoListRsp>
        GetAccountBasicInfoList{service, "GetAccountBasicInfoList"};
    static constexpr Rpc<Userinfo::SearchUserReq, Userinfo::AccountBasicInfoResponse> SearchUser{service, "SearchUser"};
    static constexpr Rpc<Userinfo::GetAccountInfoRequest, Userinfo::GetAccountInfoResponse> GetAccountInfo{
        service, "GetAccountInfo"};
    static constexpr Rpc<Userinfo::GetBatchAccountInfoRequest, Userinfo::GetBatchAccountInfoResponse>
        GetBatchAccountInfo{service, "GetBatchAccountInfo"};
    static constexpr Rpc<Userinfo::GetRobotsReq, Userinfo::GetRobotsResp> GetRobots{service, "GetRobots"};
    static constexpr Rpc<Userinfo::GetUserGameDollReq, Userinfo::GetUserGameDollRsp> GetUserGameDoll{service,
                                                                                                     "GetUserGameDoll"};
    static constexpr Rpc<Userinfo::GetBatchUserAvatarDressReq, Userinfo::GetBatchUserAvatarDressRsp>
        GetBatchUserAvatarDress{service, "GetBatchUserAvatarDress"};
    static constexpr Rpc<Userinfo::GetUserInvtDetailReq, Userinfo::GetUserInvtDetailRsp> GetUserInvtDetail{
        service, "GetUserInvtDetail"};
    static constexpr Rpc<Userinfo::BindUserInvtCodeReq, Userinfo::BindUserInvtCodeRsp> BindUserInvtCode{
        service, "BindUserInvtCode"};
    static constexpr Rpc<Userinfo::UpdateGameDollReq, Userinfo::UpdateGameDollRsp> UpdateGameDoll{service,
                                                                                                  "UpdateGameDoll"};
};
