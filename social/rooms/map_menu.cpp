/*
 * Fills a grid with the room pictures on offer and passes a choice on to the model. LoadMapList
 * builds the cells anew; a click sends the cell's id through itemAction to SetRoomBg. The click
 * itself does not move the check mark: that follows the "select" event, which each cell compares
 * with its own id.
 */
#include "social/rooms/map_menu.h"

#include "engine/elements/controls.h"
#include "engine/elements/image.h"
#include "progress/map_part.h"
#include "social/models/voice_chat_part.h"
#include "ui/look/sprite_manager.h"
#include "ui/touch/util_button.h"

namespace {

constexpr int Plain = 0, Empty = -1;
constexpr int PerRow = 3;

}  // namespace

void VoiceRoom_MapMenu::MapItem::Awake() {
    Util_Button::Register(gameObject->at("btn").need<engine::Button>(), [this] { SendEvent("click", id); });
}

void VoiceRoom_MapMenu::MapItem::Init(int map) {
    id = map;
    // Holds for the places 0, 3, 6 and so on, so one cell in each row of three shows its "bg".
    gameObject->at("bg").setActive(Count % PerRow == 0);
    gameObject->at("icon").setActive(id > Plain);
    gameObject->at("default").setActive(id == Plain);
    if (id > Plain) SpriteManager::GetMap(id, gameObject->at("icon").need<engine::Image>());
    const auto& room = VoiceChatPart::ins().roomInfo;
    // Without a room the cell compares itself with Empty, which leaves it unchecked whatever its
    // id is.
    select(room ? room->map_id() : Empty);
}

void VoiceRoom_MapMenu::MapItem::select(int current) {
    // Empty has to be ruled out by itself: with no current picture, -1 would equal -1 and the
    // unused cells would be checked.
    gameObject->at("checked").setActive(id != Empty && id == current);
    gameObject->at("btn").need<engine::Button>().setInteractable(id != Empty && id != current);
}

void VoiceRoom_MapMenu::MapItem::ReceiveEvent(const std::string& event, const engine::Data& data) {
    if (event == "select") select(static_cast<int>(data.integer().value_or(Empty)));
}

VoiceRoom_MapMenu::VoiceRoom_MapMenu(engine::Node& menu)
    : root_(menu), list(menu.at("mapview/pool"), &menu.at("mapview/item"), true) {
    list.setView = {
        .paddingleft = 14, .paddingright = 14, .paddingtop = 100, .spacing = {14, 0}, .ConstrainCout = PerRow};
    list.itemAction = [](const std::string& event, const engine::Data& map) {
        if (event == "click") VoiceChatPart::ins().SetRoomBg(static_cast<int>(map.integer().value_or(Plain)));
    };
    Util_Button::Register(menu.at("UpMenu/btn_Return").need<engine::Button>(), [this] { Close(); });
    Close();
}

void VoiceRoom_MapMenu::LoadMapList() {
    constexpr std::size_t Cells = 15;
    std::vector<int> pictures{Plain};
    for (const auto& map : MapPart::ins().mapList)
        if (MapPart::ins().GetMapSate(map->map_id())) pictures.push_back(map->map_id());
    // Fills up to fifteen cells: the plain picture and four completed maps make five, and ten
    // cells of -1 follow.
    pictures.resize(Cells, Empty);
    list.Clear();
    for (const int map : pictures) list.Add()->Init(map);
}
