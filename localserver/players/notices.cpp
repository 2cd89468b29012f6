#include "localserver/players/notices.h"

namespace localserver {

void notify(World& world, std::int64_t uid, Proto::SysNotify::Biz business, int classify,
            const google::protobuf::Message& content) {
    Proto::SysNotify::S2CSysNotify notification;
    Proto::SysNotify::SingleSysNotify& item = *notification.add_notify_list();
    item.set_timestamp(static_cast<std::uint64_t>(world.clock()));
    item.set_biz(business);
    item.set_classify(static_cast<std::uint32_t>(classify));
    item.set_content(content.SerializeAsString());
    world.push(uid, Common::KSysNotify, notification);
}

}  // namespace localserver
