/*
 * Describes the calls of the report service: push tokens are reported, deleted and fetched, and
 * online time is reported.
 */
#pragma once

#include "net/rpc/rpc.h"
#include "protocol/account/report.pb.h"

struct GClientAdReport {
    static constexpr RpcService service{"report.ReportService", "Report"};

    /* The message types say only Token where the method says PushToken; the text is the method's
       name. */
    static constexpr Rpc<Report::ReportTokenReq, Report::ReportTokenRsp> ReportPushToken{service, "ReportPushToken"};
    static constexpr Rpc<Report::ReportOnlineTimeReq, Report::ReportOnlineTimeRsp> ReportOnlineTime{service,
                                                                                                    "ReportOnlineTime"};
    static constexpr Rpc<Report::DelTokenReq, Report::DelTokenRsp> DelPushToken{service, "DelPushToken"};
    static constexpr Rpc<Report::PushTokensReq, Report::PushTokensRsp> FetchPushTokens{service, "FetchPushTokens"};
    /* Takes a request of its own but shares its reply type with FetchPushTokens, so one handler
       can read both. */
    static constexpr Rpc<Report::FetchPushTokensByPeriodReq, Report::PushTokensRsp> FetchPushTokensByPeriod{
        service, "FetchPushTokensByPeriod"};
};
