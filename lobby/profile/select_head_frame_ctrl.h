#pragma once

#include <memory>

#include "lobby/profile/look_item.h"
#include "lobby/profile/profile_tabs.h"
#include "ui/lists/scroll_view_multi.h"
#include "ui/panels/screen_ctrl.h"

namespace HotFixProject::Controller {

/// Lets the player choose the head and the frame that others see, among those that he owns.
class SelectHeadFrameCtrl final : public ScreenCtrl {
  public:
    static constexpr const char* ClassName = "SelectHeadFrameCtrl";

    void Init() override;
    void Open() override;
    void Close() override;

  private:
    template <class Item>
    using List = std::unique_ptr<ScrollView_Multi<Item>>;

    void LoadHeads();
    void LoadFrames();
    /// The server may have taken an ended frame off.
    void markUsed();
    void headEvent(const std::string& event, int head);
    void frameEvent(const std::string& event, int frame);
    /// Asks what became of a frame whose time is over.
    void lookAgain(int frame);

    List<HeadItem> heads_;
    List<FrameItem> frames_;
    std::unique_ptr<ProfileTabs> tabs_;
    /// Until then the server is not asked again, which may name an ended frame a little longer.
    double nextLook_ = 0;
};

}  // namespace HotFixProject::Controller
