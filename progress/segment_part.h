#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "core/hub/part_base.h"
#include "protocol/account/task.pb.h"

/// The ladder of ranked tiers. Within a season each tier that was reached gives its reward once.
class SegmentPart final : public PartBase {
  public:
    /// A tier of the ladder. The first tier of all gives nothing and has no entry.
    struct SegmentReworadData {
        /// Its row in the table of rewards; 0 for none.
        int Reworadid = 0;
        int Exp = 0, Segmentid = 0;
        /// What the server says of its reward; none before the first answer.
        std::shared_ptr<Task::LevelReward> levelReward;

        bool received() const { return levelReward && levelReward->receive_status() == Task::RaReceived; }
        void setStatus(Task::ReceiveStatus status);
    };
    using Tier = std::shared_ptr<SegmentReworadData>;

    static SegmentPart& ins();

    /// From the second tier on, upwards.
    std::vector<Tier> SegmentReworadList;
    /// A reward waits for the player. A change raises CHANGE_SEGMENTREWORD.
    bool NotReceive() const { return notReceive_; }
    /// The tier reached with the season's highest experience.
    int HeightSegment() const;

    /// Builds the ladder and listens from now on.
    void InitSegmentInfo();
    /// Asks what has been taken until the server answers.
    void LoadSegmentInfo(std::function<void()> func = {});
    /// The same, and has the ladder drawn anew.
    void RegainSementInfo(std::function<void()> finish = {});
    void OnPartEvent(PartEvent e, const engine::Data& data) override;

    /// Takes the tier's reward. When that fails the player is told, and everything is shown as it really is.
    void GetSegmentReword(const Tier& tier);

    /// Shows the popups that wait for the lobby.
    void ManagePopPanelOpen();

  private:
    void LoadSegmentData();
    void take(const std::shared_ptr<Task::GetLevelRewardListRsp>& reply);
    void RefreshInfo();
    void NotReceive(bool value);

    bool notReceive_ = false;
};
