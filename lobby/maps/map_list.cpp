/*
 * Shows the player's maps in rows of three, followed by a fixed number of locked places.
 * LoadListView builds all cells anew, whereas mapChanged and pieceChanged go through refresh,
 * which redraws existing cells and adds none. A cell keeps its map's id, with 0 for a locked
 * place, and sends it on a tap to the list, which opens the puzzle.
 */
#include "lobby/maps/map_list.h"

#include <algorithm>

#include "core/content/data_manager.h"
#include "engine/elements/controls.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "lobby/maps/puzzle_ctrl.h"
#include "ui/look/sprite_manager.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/util_button.h"

namespace {

using engine::Image;

constexpr int MapsInRow = 3;

/// Of a map of which the player has something, or everything.
constexpr engine::Color Begun{.42f, .42f, .42f, 1}, Complete{1, 1, 1, 1};

}  // namespace

void MapItem::Awake() {
    Util_Button::Register(gameObject->at("btn").need<engine::Button>(), [this] { SendEvent("click", map_); });
}

void MapItem::show(const MapPart::Map& map) {
    map_ = map ? map->map_id() : 0;
    // The first one brings the line of the whole row.
    gameObject->at("bg").setActive(Count % MapsInRow == 0);
    gameObject->at("lock").setActive(!map);
    for (const char* part : {"number", "red"}) gameObject->at(part).setActive(map != nullptr);
    const MapPart& maps = MapPart::ins();
    const bool open = map && maps.GetMapUnLock(map_);
    gameObject->at("icon").setActive(open);
    // A map that the player has but that isn't unlocked yet shows as unknown, and its button
    // doesn't react.
    gameObject->at("unknown").setActive(map && !open);
    gameObject->at("btn").need<engine::Button>().setInteractable(open);
    if (!map) return;

    const int all = map->user_fragment_size();
    // Only pieces that are bound to the map count as placed: 3 of 12 give "3/12" and a bar filled
    // to 0.25.
    const auto placed = std::ranges::count(map->user_fragment(), Props::Bind, &Props::MapFragmentItem::status);
    const bool complete = placed == all;
    gameObject->at("red").setActive(maps.GetMapCanBind(map_));
    gameObject->at("number").setActive(!complete);
    gameObject->at("number/Text").need<engine::Text>().setText(std::to_string(placed) + "/" + std::to_string(all));
    gameObject->at("number/progress/value")
        .need<Image>()
        .setFillAmount(all ? static_cast<float>(placed) / static_cast<float>(all) : 0);
    if (!open) return;
    Image& icon = gameObject->at("icon").need<Image>();
    // The colour is set once the picture is there, and the cell may have been removed by then,
    // hence the check of the Ref.
    SpriteManager::GetMap(map_, icon, [image = engine::Ref(icon), colour = complete ? Complete : Begun] {
        if (image) image->setColor(colour);
    });
}

MapList::MapList(engine::Node& root, float paddingtop, int places)
    : list_(root.at("pool"), &root.at("item"), true), places_(places) {
    list_.setView = {.paddingleft = 14,
                     .paddingright = 14,
                     .paddingtop = paddingtop,
                     .spacing = {14, 0},
                     .ConstrainCout = MapsInRow};
    list_.itemAction = [](const std::string&, const engine::Data& map) {
        using HotFixProject::Controller::PuzzleCtrl;
        PuzzleCtrl::open(static_cast<int>(map.integer().value_or(0)));
    };
    LoadListView();
}

void MapList::LoadListView() {
    list_.Clear();
    for (const MapPart::Map& map : MapPart::ins().mapList) list_.Add()->show(map);
    // The places have no map, so refresh passes over them.
    for (int i = 0; i < places_; ++i) list_.Add()->show(nullptr);
}

void MapList::pieceChanged(const engine::Data& piece) {
    const auto row = piece.integer() ? DataManager::GetConfig<Config::data_15_1_mapfragment>(
                                           static_cast<int>(*piece.integer()), false)
                                     : nullptr;
    // The backpack also holds pieces of other things.
    if (row || piece.empty()) refresh(row ? row->mapID : 0);
}

void MapList::refresh(int map) {
    for (const auto& item : list_.items()) {
        auto& cell = static_cast<MapItem&>(*item);
        if (cell.map() == 0 || (map != 0 && cell.map() != map)) continue;
        // The map is fetched again by its id because the maps may have been loaded anew since the
        // cell was drawn. One that is no longer found leaves its cell as it was.
        if (const MapPart::Map now = MapPart::ins().GetMapItem(cell.map())) cell.show(now);
    }
}
