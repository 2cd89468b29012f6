#pragma once

#include <functional>
#include <memory>

#include "match/search/prop_panel.h"
#include "social/invite/friend_picker.h"
#include "social/invite/player_slot.h"
#include "social/invite/prop_choice.h"
#include "social/models/invite_room_part.h"
#include "ui/panels/base_panel_ctrl.h"

namespace HotFixProject::Controller {

/// The room in which two friends choose their props and wait for their next duel.
class InviteRoomCtrl final : public BasePanelCtrl {
  public:
    static constexpr const char* ClassName = InviteRoomPart::Screen;

    void Init() override;
    void Open() override;
    void Close() override;
    void Destroy() override;
    void OnMessage(int msgId, const engine::Data& msg) override;
    void OnPartEvent(PartEvent e, const engine::Data& data) override;

    /// Both players stand there.
    bool isComplete() const { return own_ && own_->slot.isComplete() && other_->slot.isComplete(); }

  private:
    /// A player's side of the room.
    struct Side {
        Side(engine::Node& player, engine::Node& prop, int place) : slot(player, place), choice(prop) {}
        PlayerSlot slot;
        PropChoice choice;
    };

    void bindButtons();
    void choose(int prop);
    void ask(int question, std::function<void()> yes);

    /// Everything anew from the room's data; without any the screen closes.
    void InHouseOwner();
    void LoadPlayerInfo();
    void showOwnProp(int prop);
    void NoAcceptUser();
    void FullPlyers();
    void VSPanel();
    void InviteCountDown();

    std::unique_ptr<PropPanel> mPropPanel;
    std::unique_ptr<FriendPicker> mFriendMuen;
    std::unique_ptr<Side> own_, other_;
};

}  // namespace HotFixProject::Controller
