#pragma once

#include <memory>
#include <string>

#include "core/hub/frame_hub.h"
#include "economy/avatar/avatar_preview.h"
#include "economy/avatar/avatar_store_item.h"
#include "ui/lists/scroll_view_multi.h"
#include "ui/panels/screen_ctrl.h"

namespace HotFixProject::Controller {

/// The wardrobe: the player's doll, and everything that he can try on, buy and wear.
class AvatarStoreCtrl final : public ScreenCtrl {
  public:
    static constexpr const char* ClassName = "AvatarStoreCtrl";
    /// The player owns other things than before.
    static constexpr int Refresh = 0;

    void Init() override;
    void OnMessage(int msgId, const engine::Data& msg) override;
    void Open() override;
    void Destroy() override;

  private:
    using Row = AvatarStoreItem::Row;
    struct Tab;
    static const Tab tabs[];

    void showTab(const Tab& tab);
    static bool fits(const Config::data_04_Store& row);

    void ListAction(const std::string& event, int id);
    void buy(const Row& row);
    void dress(const Row& row, bool on);
    void timeout(const Row& row);
    /// Asks again what the player owns, and perhaps what he wears.
    void readAgain(bool dressToo);

    std::unique_ptr<AvatarPreview> preview_;
    std::unique_ptr<ScrollView_Multi<AvatarStoreItem>> list;
    nyFramework::Timers timers_;
    /// Since then the server was asked about what has run out.
    double askedAt_ = -1000;
};

}  // namespace HotFixProject::Controller
