/*
 * Declares the screen that owns a MapList and passes events on to it; the list exists only after
 * Init, and the handlers use it unchecked.
 */
#pragma once

#include <memory>

#include "lobby/maps/map_list.h"
#include "ui/panels/screen_ctrl.h"

namespace HotFixProject::Controller {

/// The collection of maps.
class MapCtrl final : public ScreenCtrl {
  public:
    static constexpr const char* ClassName = "MapCtrl";

    void Init() override;
    void OnPartEvent(PartEvent e, const engine::Data& data) override;

  private:
    void LoadListView() { list_->LoadListView(); }

    std::unique_ptr<MapList> list_;
};

}  // namespace HotFixProject::Controller
