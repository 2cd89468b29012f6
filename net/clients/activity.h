/*
 * Lists the calls of the activity service as compile-time constants, each tying a request type and
 * a reply type to the service and a method name. Nothing here sends anything or holds state; a
 * caller picks a constant and hands it on with its request.
 */
#pragma once

#include "net/rpc/rpc.h"
#include "protocol/economy/activity.pb.h"

struct GClientActivity {
    /* Has to stay first, because the constants below use it in their own initializers. */
    static constexpr RpcService service{"activity.ActivityService", "Activity"};

    static constexpr Rpc<Activity::GetDailyCheckInListReq, Activity::GetDailyCheckInListRsp> GetDailyCheckInList{
        service, "GetDailyCheckInList"};
    static constexpr Rpc<Activity::DailyCheckInReq, Activity::DailyCheckInRsp> DailyCheckIn{service, "DailyCheckIn"};
    static constexpr Rpc<Activity::NoviceRecordGetReq, Activity::NoviceRecordGetRsp> NoviceRecordGet{service,
                                                                                                     "NoviceRecordGet"};
    static constexpr Rpc<Activity::NoviceRecordUpdateReq, Activity::NoviceRecordUpdateRsp> NoviceRecordUpdate{
        service, "NoviceRecordUpdate"};
    /* The turntable has three calls with messages of their own: its status for a user, a new
       event, and the list of records. */
    static constexpr Rpc<Activity::GetUserTurntableStatusReq, Activity::GetUserTurntableStatusRsp>
        GetUserTurntableStatus{service, "GetUserTurntableStatus"};
    static constexpr Rpc<Activity::CreateTurntableEventReq, Activity::CreateTurntableEventRsp> CreateTurntableEvent{
        service, "CreateTurntableEvent"};
    static constexpr Rpc<Activity::ListTurntableRecordReq, Activity::ListTurntableRecordRsp> ListTurntableRecord{
        service, "ListTurntableRecord"};
    static constexpr Rpc<Activity::GetFirstOrderActivityReq, Activity::GetFirstOrderActivityRsp> GetFirstOrderActivity{
        service, "GetFirstOrderActivity"};
};
