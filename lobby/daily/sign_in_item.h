#pragma once

#include "core/content/data_manager.h"
#include "core/hub/frame_hub.h"
#include "ui/lists/base_item.h"

/// One day's gift.
class SignInItem final : public BaseItem {
  public:
    using Row = DataManager::Row<Config::data_03_Sigin>;
    /// Told to the cells when the state of the days has changed.
    static constexpr const char* Update = "updata";

    void Awake() override;
    void show(Row row);
    void ReceiveEvent(const std::string& event, const engine::Data& data) override;
    void OnRecycle() override;

  private:
    void InitUI();
    void showGifts();
    void countDown(bool on);

    Row row_;
    nyFramework::Timers timers_;
};
