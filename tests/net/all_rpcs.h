/*
 * Lists the wrapped calls of the net clients as plain data, so that a test can go through them in
 * one loop. The RPC macro in allRpcs() hands a wrapper and its spelling to rpcCase(), which drops
 * the request and reply types in favour of references to their common base. The cases own nothing
 * and refer to objects that live elsewhere. The tests hold the list against the protocol
 * descriptions and also send the calls in the order in which they stand here.
 */
#pragma once

#include <google/protobuf/message.h>

#include <vector>

#include "net/clients/activity.h"
#include "net/clients/ad_report.h"
#include "net/clients/buddy.h"
#include "net/clients/config_manager.h"
#include "net/clients/event_inform.h"
#include "net/clients/exp_level.h"
#include "net/clients/game_api.h"
#include "net/clients/game_hall.h"
#include "net/clients/game_match3.h"
#include "net/clients/game_match_service.h"
#include "net/clients/game_season.h"
#include "net/clients/gift.h"
#include "net/clients/live_room.h"
#include "net/clients/pay_auth.h"
#include "net/clients/phone.h"
#include "net/clients/platform_token.h"
#include "net/clients/props.h"
#include "net/clients/rank.h"
#include "net/clients/reward.h"
#include "net/clients/robot.h"
#include "net/clients/sso.h"
#include "net/clients/sys_msg_notify.h"
#include "net/clients/sysbiz.h"
#include "net/clients/task.h"
#include "net/clients/user_coin.h"
#include "net/clients/user_status.h"
#include "net/clients/userinfo.h"

/// One wrapped call, whatever its types. To call each of them by its own types would take minutes to compile.
struct RpcCase {
    // The C++ name of the wrapper as spelled in allRpcs(). It stands beside name because the two
    // come from different places, this one from the source text and the other from the string
    // inside the Rpc. A typing error in that string would compile, and comparing both shows it.
    const char* wrapper;
    // Gives the service name that leads the path and by which a descriptor pool finds the service,
    // and the tag, which has to equal the package of the request's proto file. Being a reference,
    // it also makes a case impossible to assign: a vector of cases can be built, copied and read,
    // but sorting it or erasing from its middle does not compile.
    const RpcService& service;
    // The method name that goes out. A service named a.B and the name Order make the path
    // /a.B/Order.
    const char* name;
    // Default instances that serve as prototypes. The whole program shares them, so they must stay
    // as they are: ask them for their type name or descriptor, and call New() for a message to
    // fill or to parse into. The caller owns what New() returns.
    const google::protobuf::Message &request, &reply;
};

// Request and Reply are deduced from the Rpc, so an entry in the list need not repeat them and
// cannot name the wrong ones. Pass an Rpc that outlives the result and not a temporary, since the
// case goes on referring to its service and pointing to its name.
template <class Request, class Reply>
RpcCase rpcCase(const char* wrapper, const Rpc<Request, Reply>& rpc) {
    // The values go by the order of the members in RpcCase. request and reply share one type here,
    // and so do wrapper and name, so swapping the two of a pair would still compile. Protobuf
    // keeps default instances alive for the whole run, which is why references to them are enough.
    return {wrapper, rpc.service, rpc.name, Request::default_instance(), Reply::default_instance()};
}

// Builds the list anew at each call, so keep the result in a variable while callbacks refer to its
// elements. A call added to a client needs an entry here: the tests compare the entries of a
// listed service with those of its methods that do not stream from the client. A service without a
// single entry is never looked up, so its absence goes unnoticed.
inline std::vector<RpcCase> allRpcs() {
// Writes the name once for two uses: RPC(GClientPhone, Order) becomes rpcCase("Order",
// GClientPhone::Order). Turning a name into text needs the preprocessor, a function could not do
// it. Macros know no scope, so it is undefined right behind the list, or the short name would
// reach the files that include this header.
#define RPC(Client, name) rpcCase(#name, Client::name)
    // Grouped by client. The comparison with the protocol ignores the order, but the test that
    // sends the calls expects them to arrive in it and reads the request head from the last entry.
    // Names may repeat between clients, as GetUserRoomInfo does in GClientLiveRoom and
    // GClientUserStatus, since the service in the path tells them apart. The same entry given
    // twice would be sent twice, while the comparison of names would not show it.
    return {
        RPC(GClientActivity, GetDailyCheckInList),
        RPC(GClientActivity, DailyCheckIn),
        RPC(GClientActivity, NoviceRecordGet),
        RPC(GClientActivity, NoviceRecordUpdate),
        RPC(GClientActivity, GetUserTurntableStatus),
        RPC(GClientActivity, CreateTurntableEvent),
        RPC(GClientActivity, ListTurntableRecord),
        RPC(GClientActivity, GetFirstOrderActivity),
        RPC(GClientAdReport, ReportPushToken),
        RPC(GClientAdReport, ReportOnlineTime),
        RPC(GClientAdReport, DelPushToken),
        RPC(GClientAdReport, FetchPushTokens),
        RPC(GClientAdReport, FetchPushTokensByPeriod),
        RPC(GClientBuddy, GameBuddyOpt),
        RPC(GClientBuddy, GetGameBuddiesInfoForUser),
        RPC(GClientBuddy, GetGameBuddyInfolist),
        RPC(GClientBuddy, GetRecentGameResultPlayerList),
        RPC(GClientConfigManager, GetConfig),
        RPC(GClientConfigManager, GetConfigById),
        RPC(GClientEventInform, GetHistoryEventsMsg),
        RPC(GClientEventInform, SetHistoryEventsMsgRead),
        RPC(GClientEventInform, SendEventsMsg),
        RPC(GClientExpLevel, AddExp),
        RPC(GClientExpLevel, UpdateExp),
        RPC(GClientExpLevel, GetExpLevel),
        RPC(GClientExpLevel, GetUsersExp),
        RPC(GClientExpLevel, AddStar),
        RPC(GClientGameApi, GetGameServerStatus),
        RPC(GClientGameApi, GetGameRecordList),
        RPC(GClientGameApi, GetGameRecordListV2),
        RPC(GClientGameApi, AddGameRecord),
        RPC(GClientGameApi, GetRecentOnlineUserList),
        RPC(GClientGameApi, GetPlayerGameStatus),
        RPC(GClientGameApi, SetPlayerGameStatus),
        RPC(GClientGameApi, DeletePlayerGameStatus),
        RPC(GClientGameApi, SetUserOnlineTime),
        RPC(GClientGameApi, GetUserOnlineTime),
        RPC(GClientGameApi, DeleteUserOnlineTime),
        RPC(GClientGameApi, GetUserTotalOnlineGameTime),
        RPC(GClientGameApi, GetOtherGamesEntry),
        RPC(GClientGameApi, GetGameVersionUpgrade),
        RPC(GClientGameApi, SetGameVersionUpgrade),
        RPC(GClientGameApi, DeleteGameVersionUpgrade),
        RPC(GClientGameHall, CreateHallRoom),
        RPC(GClientGameHall, OwnerKickPlayer),
        RPC(GClientGameHall, UserLeaveHallRoom),
        RPC(GClientGameHall, ReBackToHall),
        RPC(GClientGameHall, GetRoomData),
        RPC(GClientGameHall, GetHallRooms),
        RPC(GClientGameHall, JoinHallRoom),
        RPC(GClientGameHall, InvitePlayer),
        RPC(GClientGameHall, SetRoomProps),
        RPC(GClientGameHall, KeepPlayingGame),
        RPC(GClientGameHall, SetRoomBackGround),
        RPC(GClientGameHall, ChangeSpeaker),
        RPC(GClientGameHall, OthersKickPlayer),
        RPC(GClientGameHall, SendGiftsInRoom),
        RPC(GClientGameHall, GetRankListInRoom),
        RPC(GClientGameHall, SendPkgGiftsRequest),
        RPC(GClientGameHall, SendPkgGiftsInRoom),
        RPC(GClientGameHall, GetUserPkgGiftsTime),
        RPC(GClientGameMatch3, SetupGame),
        RPC(GClientGameMatch3, Broadcast),
        RPC(GClientGameMatchService, FetchGameServer),
        RPC(GClientGameMatchService, ExitGameServer),
        RPC(GClientGameMatchService, RoomOver),
        RPC(GClientGameMatchService, QuickMatchGameSever),
        RPC(GClientGameMatchService, UserLeaveRoomInternal),
        RPC(GClientGameMatchService, UserSetInRoomInternal),
        RPC(GClientGameSeason, GetSeverTime),
        RPC(GClientGameSeason, UserGetLatestGameSeason),
        RPC(GClientGameSeason, GetGameSeasonRcd),
        RPC(GClientGameSeason, ReceiveGameSeasonReward),
        RPC(GClientGift, SendPkgGift),
        RPC(GClientGift, GetPkgGiftRecord),
        RPC(GClientLiveRoom, GetUserRoomInfo),
        RPC(GClientLiveRoom, CreateLiveRoom),
        RPC(GClientLiveRoom, EnterLiveRoom),
        RPC(GClientLiveRoom, FetchLiveRoomList),
        RPC(GClientLiveRoom, RefreshLiveRoomList),
        RPC(GClientLiveRoom, LeaveLiveRoom),
        RPC(GClientLiveRoom, LiveRoomSitdown),
        RPC(GClientLiveRoom, LiveRoomStandup),
        RPC(GClientLiveRoom, ReEnterLiveRoom),
        RPC(GClientLiveRoom, GetLiveRoomUserList),
        RPC(GClientLiveRoom, ClearLiveRoomUserInfo),
        RPC(GClientPayAuth, GetPayAuth),
        RPC(GClientPhone, ListGoods),
        RPC(GClientPhone, Order),
        RPC(GClientPhone, OpenFilm),
        RPC(GClientPhone, EndFilm),
        RPC(GClientPhone, LogIn),
        RPC(GClientPlatformToken, GetPlatformToken),
        RPC(GClientProps, GetUserPropsList),
        RPC(GClientProps, GetUserUseProps),
        RPC(GClientProps, SetGameProps),
        RPC(GClientProps, BuyProps),
        RPC(GClientProps, StoreBuy),
        RPC(GClientProps, GetPersonalPackage),
        RPC(GClientProps, GetPersonalPackageByIds),
        RPC(GClientProps, GetPropsFromPieces),
        RPC(GClientProps, GetUserAvatarFrameList),
        RPC(GClientProps, GetUserMedalList),
        RPC(GClientProps, GetUserMapList),
        RPC(GClientProps, PieceMap),
        RPC(GClientProps, SetUserBattleBackground),
        RPC(GClientProps, GetUserBattleBackground),
        RPC(GClientProps, GetStoreExt),
        RPC(GClientProps, GetMyAvatarDressList),
        RPC(GClientProps, DressUpAvatarDress),
        RPC(GClientRank, GetRankList),
        RPC(GClientRank, GetCurrentRank),
        RPC(GClientReward, GetReward),
        RPC(GClientReward, GetGameOverReward),
        RPC(GClientRobot, GetRobot),
        RPC(GClientRobot, ReturnRobot),
        RPC(GClientRobot, CreateRobot),
        RPC(GClientRobot, IsRobot),
        RPC(GClientSso, SignIn),
        RPC(GClientSso, RenewToken),
        RPC(GClientSso, BindAccount),
        RPC(GClientSso, UserAvatarUpdate),
        RPC(GClientSso, RemoveAccount),
        RPC(GClientSysMsgNotify, MsgNotifyThroughToRoter),
        RPC(GClientSysMsgNotify, FullServerOnlineBroadcast),
        RPC(GClientSysMsgNotify, FriendRoomChatBroadcast),
        RPC(GClientSysMsgNotify, GetOnlineUids),
        RPC(GClientSysMsgNotify, GetOnlineUser),
        RPC(GClientSysbiz, SysPush),
        RPC(GClientSysbiz, SysPushThrough),
        RPC(GClientSysbiz, SysPushBiz),
        RPC(GClientTask, GetLevelRewardList),
        RPC(GClientTask, ReceiveLevelReward),
        RPC(GClientUserCoin, Exchange),
        RPC(GClientUserCoin, ReceiveInvtReward),
        RPC(GClientUserCoin, ApplyWoolExchangeMoney),
        RPC(GClientUserCoin, WoolExchangeMoneyOrderList),
        RPC(GClientUserCoin, GetBalanceOuter),
        RPC(GClientUserStatus, GetUserRoomStatus),
        RPC(GClientUserStatus, SetUserRoomStatus),
        RPC(GClientUserStatus, DeleteUserRoomStatus),
        RPC(GClientUserStatus, GetUserInstanceId),
        RPC(GClientUserStatus, SetUserInstanceId),
        RPC(GClientUserStatus, DeleteUserInstanceId),
        RPC(GClientUserStatus, GetUserRoomInfo),
        RPC(GClientUserinfo, CreateAccountBasicInfo),
        RPC(GClientUserinfo, UpdateAccountBasicInfo),
        RPC(GClientUserinfo, GetUpdateDisplayNameCount),
        RPC(GClientUserinfo, UpdateDisplayName),
        RPC(GClientUserinfo, GetAccountBasicInfo),
        RPC(GClientUserinfo, GetAccountBasicInfoList),
        RPC(GClientUserinfo, SearchUser),
        RPC(GClientUserinfo, GetAccountInfo),
        RPC(GClientUserinfo, GetBatchAccountInfo),
        RPC(GClientUserinfo, GetRobots),
        RPC(GClientUserinfo, GetUserGameDoll),
        RPC(GClientUserinfo, GetBatchUserAvatarDress),
        RPC(GClientUserinfo, GetUserInvtDetail),
        RPC(GClientUserinfo, BindUserInvtCode),
        RPC(GClientUserinfo, UpdateGameDoll),
    };
#undef RPC
}
