#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "ui/panels/screen_ctrl.h"

namespace HotFixProject::Controller {

/// The voice room that the player is in: who sits where and talks, what everybody writes, and the gifts that they
/// throw.
class VoiceRoomCtrl final : public ScreenCtrl {
  public:
    static constexpr const char* ClassName = "VoiceRoomCtrl";

    VoiceRoomCtrl();
    ~VoiceRoomCtrl() override;

    void Init() override;
    void Open() override;
    void Close() override;
    void Destroy() override;
    /// Hears what VoiceChatPart tells; a closed screen reads everything anew when it opens.
    void OnMessage(int msgId, const engine::Data& msg) override;
    void OnPartEvent(PartEvent e, const engine::Data& data) override;

  protected:
    /// Asks whether to leave.
    void Escape() override;

  private:
    /// Its sheets and lists.
    struct VoiceRoomPanel;

    // --- set up once ---
    void placeChat();
    void bindButtons();
    void bindLists();

    // --- the room ---
    void LoadInfo();
    void showTitle();
    void showBackground();
    void showMemberCount();
    void changeSeat(std::int64_t uid, int seat, bool taken);
    void memberCame(std::int64_t uid, bool alone);
    void memberWent(std::int64_t uid);
    void OpenKickPanel(std::int64_t uid);

    // --- gifts ---
    void sendGift(int gift);
    void PlayGift(std::int64_t from, std::int64_t to, int gift_id);
    /// A row of the chat was pressed.
    void ChatMenuList(const std::string& event, const engine::Data& data);

    std::unique_ptr<VoiceRoomPanel> view;
};

}  // namespace HotFixProject::Controller
