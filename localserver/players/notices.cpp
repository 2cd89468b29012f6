/*
 * Wraps a message of some business in a system notice and sends it, either to one player over his
 * connection or to a room over its voice channel. Both ways share noticeOf, so the notice itself
 * is built alike.
 */
#include "localserver/players/notices.h"

#include "localserver/base/hex.h"
#include "localserver/base/voices.h"

namespace localserver {
namespace {

Proto::SysNotify::SingleSysNotify noticeOf(const World& world, Proto::SysNotify::Biz business, int classify,
                                           const google::protobuf::Message& content) {
    Proto::SysNotify::SingleSysNotify notice;
    // In milliseconds, as the clock gives them, unlike the nanoseconds of chat messages.
    notice.set_timestamp(static_cast<std::uint64_t>(world.clock()));
    notice.set_biz(business);
    notice.set_classify(static_cast<std::uint32_t>(classify));
    notice.set_content(content.SerializeAsString());
    return notice;
}

}  // namespace

void notify(World& world, std::int64_t uid, Proto::SysNotify::Biz business, int classify,
            const google::protobuf::Message& content) {
    Proto::SysNotify::S2CSysNotify notification;
    *notification.add_notify_list() = noticeOf(world, business, classify, content);
    world.push(uid, Common::KSysNotify, notification);
}

void tellRoom(World& world, const std::string& room, std::int64_t uid, Proto::SysNotify::Biz business, int classify,
              const google::protobuf::Message& content) {
    // The channel gets a single notice as hex text, whereas notify sends a list with one notice in
    // it as a protocol message.
    world.voices->tell(room, uid, hexOf(noticeOf(world, business, classify, content).SerializeAsString()));
}

}  // namespace localserver
