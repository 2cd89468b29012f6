#pragma once

#include <functional>
#include <vector>

#include "core/hub/frame_hub.h"
#include "core/hub/part_base.h"
#include "economy/owned/reward_list.h"
#include "protocol/economy/props.pb.h"

/// The frames and the seasons' medals that the player owns, in the server's order. What he shows stands on his card.
class AvatarFramePart final : public PartBase {
  public:
    using Done = std::function<void(bool)>;

    static AvatarFramePart& ins();

    void Init(const Done& value);
    /// Ask until the server has told.
    void LoadFramesInfo(Done finish = {});
    void LoadMedalsInfo(Done finish = {});
    /// A frame may have come or gone. Below 0, or for the one that he wears, his card is read again too.
    void Updata(int id);
    /// Looks again which medals there are, and tells.
    void readMedals();
    /// Look again when a reward holds one.
    void AddFrames(const RewardList& rewards);
    void AddMedals(const RewardList& rewards);

    void OnPartEvent(PartEvent e, const engine::Data& data) override;

    std::vector<Props::UserAvatarFrame> FrameList;
    std::vector<Props::UserMedal> MedalList;

  private:
    void TimeoutPart(const Props::UserAvatarFrame& item);

    nyFramework::Timers timers_;
};
