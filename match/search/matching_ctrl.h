#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "core/hub/frame_hub.h"
#include "match/search/match_seat.h"
#include "match/search/match_slides.h"
#include "protocol/match/game_hall_common.pb.h"
#include "ui/panels/base_panel_ctrl.h"

namespace HotFixProject::Controller {

/// Looking for players: who is there already, how long it has taken, pictures to look at, and the way out.
class MatchingCtrl : public BasePanelCtrl {
  public:
    /// The members of the room in which the player waits, and the server's answer to a search, whose players stand in
    /// the match part.
    enum Message { ShowRoom = 0, ShowPlayers = 101 };

    void Init() override;
    void Open() override;
    void Close() override;
    void Destroy() override;
    void OnMessage(int msgId, const engine::Data& msg) override;

  private:
    void showFound();
    void showRoom(const GameHallCommon::NormalMatchRoomData& room);
    /// Everybody is there.
    void complete();
    /// Those who are known, from the own place on; the other places are free.
    void seat(const std::vector<const Common::UserBasicInfo*>& players);
    void searching(bool on);
    void startClock();
    void stopClock();

    std::vector<MatchSeat> seats_;
    std::unique_ptr<MatchSlides> slides_;
    float time_ = 0;
    /// A coin match costs its bet once, however often the server names the players.
    bool paid_ = false;
};

/// For two players.
class Match2Ctrl final : public MatchingCtrl {
  public:
    static constexpr const char* ClassName = "Match2Ctrl";
    /// The search is over, and the panel leaves the match to be seen.
    enum Message { EndMatching = 2 };

    void Open() override;
    void OnMessage(int msgId, const engine::Data& msg) override;

  private:
    void leave();

    /// Where the card lies while the panel searches.
    std::optional<engine::Vec2> cardPlace_;
    nyFramework::Timers leaving_;
};

/// For two teams of two.
class Match4Ctrl final : public MatchingCtrl {
  public:
    static constexpr const char* ClassName = "Match4Ctrl";
};

}  // namespace HotFixProject::Controller
