/*
 * Keeps the map collection current: a login loads the whole list again, while changes of a map or
 * the backpack redraw only the cells concerned.
 */
#include "lobby/maps/map_ctrl.h"

#include "ui/panels/followed_table.h"

namespace HotFixProject::Controller {

void MapCtrl::Init() {
    ScreenCtrl::Init();
    list_ = std::make_unique<MapList>(child("mapview"), 100, 5);
    AddPartListner(PartEvent::UPDATA_LOGIN, [this] { LoadListView(); });
    // These two have no action here because OnPartEvent handles them with the event's data.
    AddPartListner(PartEvent::CHANGE_MAP, {});
    AddPartListner(PartEvent::CHANGE_PACKAGE, {});
    followTable<Config::data_15_map>("map", &MapCtrl::LoadListView);
}

void MapCtrl::OnPartEvent(PartEvent e, const engine::Data& data) {
    if (e == PartEvent::CHANGE_MAP) list_->mapChanged(data);
    if (e == PartEvent::CHANGE_PACKAGE) list_->pieceChanged(data);
}

}  // namespace HotFixProject::Controller
