#pragma once

#include "net/rpc/rpc.h"
#include "protocol/economy/props.pb.h"

struct GClientProps {
    static constexpr RpcService service{"props.PropsService", "Props"};

    static constexpr Rpc<Props::GetUserPropsListReq, Props::GetUserPropsListRsp> GetUserPropsList{service,
                                                                                                  "GetUserPropsList"};
    static constexpr Rpc<Props::GetUserUsePropsReq, Props::GetUserUsePropsRsp> GetUserUseProps{service,
                                                                                               "GetUserUseProps"};
    static constexpr Rpc<Props::SetGamePropsReq, Props::SetGamePropsRsp> SetGameProps{service, "SetGameProps"};
    static constexpr Rpc<Props::BuyPropsReq, Props::BuyPropsRsp> BuyProps{service, "BuyProps"};
    static constexpr Rpc<Props::StoreBuyReq, Props::StoreBuyRsp> StoreBuy{service, "StoreBuy"};
    static constexpr Rpc<Props::GetPersonalPackageReq, Props::GetPersonalPackageRsp> GetPersonalPackage{
        service, "GetPersonalPackage"};
    static constexpr Rpc<Props::GetPersonalPackageByIdsReq, Props::GetPersonalPackageByIdsRsp> GetPersonalPackageByIds{
        service, "GetPersonalPackageByIds"};
    static constexpr Rpc<Props::GetPropsFromPiecesReq, Props::GetPropsFromPiecesRsp> GetPropsFromPieces{
        service, "GetPropsFromPieces"};
    static constexpr Rpc<Props::GetUserAvatarFrameListReq, Props::GetUserAvatarFrameListRsp> GetUserAvatarFrameList{
        service, "GetUserAvatarFrameList"};
    static constexpr Rpc<Props::GetUserMedalListReq, Props::GetUserMedalListRsp> GetUserMedalList{service,
                                                                                                  "GetUserMedalList"};
    static constexpr Rpc<Props::GetUserMapListReq, Props::GetUserMapListRsp> GetUserMapList{service, "GetUserMapList"};
    static constexpr Rpc<Props::PieceMapReq, Props::PieceMapRsp> PieceMap{service, "PieceMap"};
    static constexpr Rpc<Props::SetUserBattleBackgroundReq, Props::SetUserBattleBackgroundRsp> SetUserBattleBackground{
        service, "SetUserBattleBackground"};
    static constexpr Rpc<Props::GetUserBattleBackgroundReq, Props::GetUserBattleBackgroundRsp> GetUserBattleBackground{
        service, "GetUserBattleBackground"};
    static constexpr Rpc<Props::GetStoreExtReq, Props::GetStoreExtRsp> GetStoreExt{service, "GetStoreExt"};
    static constexpr Rpc<Props::GetMyAvatarDressListReq, Props::GetMyAvatarDressListRsp> GetMyAvatarDressList{
        service, "GetMyAvatarDressList"};
    static constexpr Rpc<Props::DressUpAvatarDressReq, Props::DressUpAvatarDressRsp> DressUpAvatarDress{
        service, "DressUpAvatarDress"};
};
