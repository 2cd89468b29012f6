#pragma once

#include <functional>
#include <map>
#include <memory>
#include <utility>

#include "net/socket/decode.h"
#include "protocol/common/game_common.pb.h"
#include "protocol/socket/sys_notify.pb.h"

namespace Proto::Msg {
class Msg;
}

/// Who hears what the game server sends unasked. The modules above fill this in, one handler for each entry;
/// what nobody handles is dropped.
class PushRoutes {
  public:
    using Notice = Proto::SysNotify::SingleSysNotify;
    using NoticeHandler = std::function<void(const Notice& notice)>;
    /// `message` is none when `code` tells of a failure.
    using GameHandler = std::function<void(GameCommon::Match3SEL cmd,
                                           const std::shared_ptr<google::protobuf::Message>& message, int code)>;

    static PushRoutes& instance() {
        static PushRoutes routes;
        return routes;
    }

    /// One kind of a business. Decode its content with decode<...>(notice.content()).
    void onNotice(Proto::SysNotify::Biz biz, int classify, NoticeHandler handler) {
        notices_[{biz, classify}] = std::move(handler);
    }
    /// All kinds of a business that have no handler of their own.
    void onNotice(Proto::SysNotify::Biz biz, NoticeHandler handler) { onNotice(biz, anyKind, std::move(handler)); }
    void onGame(GameCommon::Match3SEL cmd, GameHandler handler) { game_[cmd] = std::move(handler); }
    /// Private chat.
    std::function<void(const std::shared_ptr<Proto::Msg::Msg>& message)> onChat;

    const NoticeHandler* noticeHandler(int biz, int classify) const {
        for (const int kind : {classify, anyKind})
            if (const auto found = notices_.find({biz, kind}); found != notices_.end()) return &found->second;
        return nullptr;
    }
    const GameHandler* gameHandler(int cmd) const {
        const auto found = game_.find(cmd);
        return found == game_.end() ? nullptr : &found->second;
    }

  private:
    static constexpr int anyKind = -1;

    std::map<std::pair<int, int>, NoticeHandler> notices_;
    std::map<int, GameHandler> game_;
};
