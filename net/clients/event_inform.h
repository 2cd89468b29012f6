/*
 * Describes the calls for event messages: fetching the history, marking it read and sending.
 */
#pragma once

#include "net/rpc/rpc.h"
#include "protocol/social/event.pb.h"

struct GClientEventInform {
    static constexpr RpcService service{"event.EventsOuterService", "Event"};

    /* The messages are named with Event, the method with Events; the text follows the method. */
    static constexpr Rpc<Event::GetHistoryEventMsgReq, Event::GetHistoryEventMsgRsp> GetHistoryEventsMsg{
        service, "GetHistoryEventsMsg"};
    static constexpr Rpc<Event::SetHistoryEventsMsgReadReq, Event::SetHistoryEventsMsgReadRsp> SetHistoryEventsMsgRead{
        service, "SetHistoryEventsMsgRead"};
    static constexpr Rpc<Event::SendEventsMsgReq, Event::SendEventsMsgRsp> SendEventsMsg{service, "SendEventsMsg"};
};
