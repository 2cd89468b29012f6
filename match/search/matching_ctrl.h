#pragma once

#include <memory>
#include <vector>

#include "match/search/match_seat.h"
#include "match/search/match_slides.h"
#include "ui/panels/base_panel_ctrl.h"

namespace HotFixProject::Controller {

/// Looking for players: who is there already, how long it has taken, pictures to look at, and the way out.
class MatchingCtrl : public BasePanelCtrl {
  public:
    /// The server's answer has come; the players stand in the match part.
    enum Message { ShowPlayers = 101 };

    void Init() override;
    void Open() override;
    void Close() override;
    void Destroy() override;
    void OnMessage(int msgId, const engine::Data& msg) override;

  private:
    void showFound();
    /// Those who are known, from the own place on; the other places are free.
    void seat(const std::vector<const Common::UserBasicInfo*>& players);
    void searching(bool on);
    void startClock();
    void stopClock();

    std::vector<MatchSeat> seats_;
    std::unique_ptr<MatchSlides> slides_;
    float time_ = 0;
};

/// For two players.
class Match2Ctrl final : public MatchingCtrl {
  public:
    static constexpr const char* ClassName = "Match2Ctrl";
};

/// For two teams of two.
class Match4Ctrl final : public MatchingCtrl {
  public:
    static constexpr const char* ClassName = "Match4Ctrl";
};

}  // namespace HotFixProject::Controller
