/*
 * Lets players send each other texts and fetch those they have not read yet. A text is checked
 * here and then handed to sendChat(). Marking messages as read deletes their rows, so the history
 * a client gets holds only what is still unread.
 */
#include "localserver/lobby/pages.h"
#include "localserver/players/accounts.h"
#include "localserver/players/chat.h"
#include "localserver/services/services.h"
#include "protocol/social/event.pb.h"

namespace localserver {
namespace {

// Letters outside ASCII take several bytes in UTF-8: at three bytes each, 666 of them still fit.
constexpr size_t longest_text = 2000;  // in bytes

RetCode getHistory(World& world, std::int64_t uid, const Event::GetHistoryEventMsgReq& request,
                   Event::GetHistoryEventMsgRsp& reply) {
    const Part page = partOf(countUnread(world, uid), request, reply);
    for (const Proto::Msg::Msg& message : unreadOf(world, uid, page)) *reply.add_msg_list() = message;
    return CommonRsp::Success;
}

RetCode setRead(World& world, std::int64_t uid, const Event::SetHistoryEventsMsgReadReq& request,
                Event::SetHistoryEventsMsgReadRsp&) {
    // Everybody waits while one list is worked through.
    constexpr int longestList = 1000;
    if (request.ids_size() > longestList) return CommonRsp::RequestReject;
    // The receiver in the condition keeps players from deleting messages of others. An id that is
    // unknown, already deleted or not his matches no row, and the call still succeeds.
    for (const std::int64_t id : request.ids())
        world.database.run("DELETE FROM messages WHERE id = ? AND receiver = ?", id, uid);
    return CommonRsp::Success;
}

/// Other kinds of messages are written by the server itself.
RetCode send(World& world, std::int64_t uid, const Event::SendEventsMsgReq& request, Event::SendEventsMsgRsp&) {
    const std::string& text = request.content();
    // An empty text is refused as well as one that is too long; exactly 2000 bytes still pass.
    if (request.content_type() != Proto::Msg::PlainText || text.empty() || text.size() > longest_text)
        return CommonRsp::RequestReject;
    if (request.to_uid() == uid || !accountExists(world, request.to_uid())) return CommonRsp::CommonErrorTargetNotExist;
    sendChat(world, uid, request.to_uid(), Proto::Msg::PlainText, text);
    return CommonRsp::Success;
}

}  // namespace

void addChats(Rpcs& rpcs) {
    rpcs.service("event.EventsOuterService")
        .add("GetHistoryEventsMsg", getHistory)
        .add("SetHistoryEventsMsgRead", setRead)
        .add("SendEventsMsg", send);
}

}  // namespace localserver
