#pragma once

#include <memory>
#include <vector>

#include "match/play/confirm_panel.h"
#include "match_view/game_social_panel.h"
#include "match_view/seat_panel.h"
#include "match_view/turn_bar.h"
#include "ui/panels/base_panel_ctrl.h"

// The match's screen in pieces, each a panel on a layer of its own. The match itself is played in its scene; these show
// one piece at a time.
namespace HotFixProject::Controller {

class GameBGCtrl final : public BasePanelCtrl {
  public:
    static constexpr const char* ClassName = "GameBGCtrl";
    void Init() override {}
    void Open() override;
};

/// Seats, turn and rounds. It hears who plays, and of each player who is on turn.
class GameUICtrl final : public BasePanelCtrl {
  public:
    static constexpr const char* ClassName = "GameUICtrl";
    enum Message { NextPlayer = 1 };

    void Init() override;
    void Destroy() override;
    void OnPartEvent(PartEvent e, const engine::Data& data) override;
    void OnMessage(int msgId, const engine::Data& msg) override;

  private:
    std::vector<std::unique_ptr<::Game::seat_panel>> seats_;
    std::unique_ptr<::Game::turn_bar> bar_;
};

/// Asks whether the player wants to leave his match.
class ConfirmCtrl final : public BasePanelCtrl {
  public:
    static constexpr const char* ClassName = "ConfirmCtrl";

    void Init() override;
    void Open() override;

  private:
    std::unique_ptr<ConfirmPanel> view_;
};

/// Emotes and gifts. What others send reaches it by messages, beside the match's scene.
class GameSocialCtrl final : public BasePanelCtrl {
  public:
    static constexpr const char* ClassName = "GameSocialCtrl";
    /// With the server's message, a robot's `ChatPart::expressiondata`, and a `Gift`. What has flown returns to its
    /// pool by itself.
    enum Message { ShowChat = 101, ShowEmote = 102, ShowGift = 201 };
    /// One that flies between two dolls.
    struct Gift {
        engine::Ref<engine::Node> from, to;
        int id;
    };

    void Init() override;
    void Destroy() override;
    void OnPartEvent(PartEvent e, const engine::Data& data) override;
    void OnMessage(int msgId, const engine::Data& msg) override;

  private:
    std::unique_ptr<GameSocialPanel> view_;
};

/// A piece that only shows its template.
template <const char* Name>
class GamePieceCtrl final : public BasePanelCtrl {
  public:
    static constexpr const char* ClassName = Name;
    void Init() override {}
};
inline constexpr char Checkerboard[] = "GamecheckerboardCtrl", Effects[] = "GameEffectCtrl", Props[] = "GamePropCtrl",
                      Skills[] = "GameSkillCtrl";

}  // namespace HotFixProject::Controller

void registerHudPanels();
/// Opens the pieces of a match for so many players, or closes them all.
void ManageGameUI(int players);
void ManageGameEndUI();
