/*
 * Shows another player's maps on a board with one place for each row of the map table. The
 * constructor only sets up the layout, so nothing appears until LoadInterface is called.
 */
#include "lobby/maps/others_maps.h"

#include "core/content/data_manager.h"
#include "ui/look/sprite_manager.h"

namespace {

constexpr int MapsInRow = 3;

}  // namespace

void OthersMapItem::show(int map) {
    // The first one brings the line of the whole row.
    gameObject->at("bg").setActive(Count % MapsInRow == 0);
    engine::Node& icon = gameObject->at("icon");
    icon.setActive(map != 0);
    if (map != 0) SpriteManager::GetMap(map, icon.need<engine::Image>());
}

OthersMaps::OthersMaps(engine::Node& root)
    : gameObject(root), list_(root.at("mapview/pool"), &root.at("mapview/item"), true) {
    list_.setView = {
        .paddingleft = 14, .paddingright = 14, .paddingtop = 30, .spacing = {14, 0}, .ConstrainCout = MapsInRow};
}

void OthersMaps::LoadInterface(const std::vector<int>& maps) {
    list_.Clear();
    const std::size_t places = DataManager::GetConfigs<Config::data_15_map>().size();
    // The maps fill the first places and the rest get 0, which hides the icon: with 10 rows and 4
    // maps, 6 places stay empty.
    for (std::size_t i = 0; i < places; ++i) list_.Add()->show(i < maps.size() ? maps[i] : 0);
}
