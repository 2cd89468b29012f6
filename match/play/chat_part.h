#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "core/hub/frame_hub.h"
#include "match_view/expression_penel.h"
#include "protocol/match/vex_match3.pb.h"

/// The emotes of a match: the players' own go by the server, those of robots are seen on this screen only.
class ChatPart {
  public:
    static ChatPart& ins();
    /// Hears the server from now on.
    void Init();

    void SendExpressionInfo(int emote);
    void ReceiveChatInfo(const VexMatch3::InGameChatRsp& message);

    /// Learns who of the players is a robot, and asks until it knows. Until then robots are quiet.
    void CheckRobot();
    /// They may greet when a match begins,
    void matchStarted();
    /// react to a move that has cleared much,
    void bigMove(std::int64_t mover);
    /// and comment on their own last move.
    void lastMove(std::int64_t mover);
    /// The match's scene is gone.
    void Clear();

    /// The emote that somebody else sends; none when it is the player's own, or no emote.
    static std::optional<int> emoteOf(const VexMatch3::InGameChatRsp& message);

    /// A robot's emote.
    struct expressiondata {
        std::int64_t uid;
        int expid;
    };

    /// Of the scene that shows; none between two.
    std::weak_ptr<ExpressionPenel> expressionPanel;

  private:
    using Choose = std::function<int(std::int64_t robot)>;

    /// After a while each robot shows the emote that is chosen for him; 0 is none.
    void react(float delay, Choose emote);
    void show(std::int64_t uid, int emote) const;
    void showRobot(std::int64_t uid, int emote) const;
    bool isRobot(std::int64_t uid) const;

    std::vector<std::int64_t> robot_list;
    nyFramework::Timers reactions_, asking_;
};
