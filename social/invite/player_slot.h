#pragma once

#include "core/hub/frame_hub.h"
#include "economy/avatar/avatar_manage.h"
#include "match_view/user_tack.h"
#include "protocol/match/game_hall_common.pb.h"
#include "ui/look/head_panel.h"

/// One of the two players in the room: his doll, his name, his microphone, and dots while he is waited for.
class PlayerSlot {
  public:
    using Member = GameHallCommon::RoomUserInfo;

    /// `place` is that of his microphone.
    PlayerSlot(engine::Node& root, int place);

    /// None: nobody is here.
    void Init(const Member* member);
    /// Nobody is waited for to get his body and his clothes.
    bool isComplete() const { return !avatar || avatar->isDressed(); }
    /// The room is out of sight; whoever is shown next comes in anew.
    void Clear();

  private:
    void showAvatar(std::int64_t uid);
    void showWaiting(bool waits);

    engine::Ref<engine::Node> gameObject;
    HeadPanel mHeadPanel;
    UserTack mtack;
    AvatarManage::Avatar avatar;
    /// 0 for nobody.
    std::int64_t uid_ = 0;
    /// Frames of the dots.
    int time = 0;
    nyFramework::Timers timers_;
};
