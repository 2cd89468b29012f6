#pragma once

#include <cstdint>
#include <memory>

#include "social/models/voice_chat_part.h"
#include "ui/lists/scroll_view_dynamic.h"
#include "ui/panels/base_panel_ctrl.h"

namespace HotFixProject::Controller {

/// The lobby's voice rooms, page by page, and the way to a room of one's own.
class VoiceChatCtrl final : public BasePanelCtrl {
  public:
    static constexpr const char* ClassName = "VoiceChatCtrl";
    /// The player comes back from a room, which may be gone.
    static constexpr int CameBack = 1;

    void Init() override;
    void Open() override;
    void OnMessage(int msgId, const engine::Data& msg) override;

  private:
    using Rooms = std::optional<std::vector<VoiceChatPart::Room>>;

    /// Begins anew with the first page, unless that was a moment ago.
    void Refresh();
    void build();
    void AddData();
    /// Asks for the current page; `show` gets its rooms.
    void read(std::function<void(const Rooms& rooms)> show);
    /// Appends the rooms from `first` on.
    void append(const std::vector<VoiceChatPart::Room>& rooms, std::size_t first, bool refresh);
    void join(const VoiceChatPart::Room& room);

    void OnClick_Build();
    void InputChange(const std::string& info);
    void ConfirmEvent();

    std::unique_ptr<ScrollView_Dynamic> list;
    int page = 1;
    bool loading = false;
    /// Of the server, in nanoseconds.
    std::int64_t updatatime = 0;
};

}  // namespace HotFixProject::Controller
