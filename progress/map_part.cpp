#include "progress/map_part.h"

#include <algorithm>
#include <utility>

#include "account/account_link.h"
#include "core/content/data_manager.h"
#include "core/hub/frame_hub.h"
#include "net/clients/props.h"

namespace {

constexpr float RetrySeconds = 1;

template <class Fits>
bool anyPiece(const MapPart::Map& map, Fits fits) {
    return map && std::ranges::any_of(map->user_fragment(), fits);
}

}  // namespace

MapPart& MapPart::ins() {
    static MapPart part;
    return part;
}

void MapPart::InitMap(std::function<void(bool)> finish) {
    GClientProps::GetUserMapList(
        {}, [this, finish = std::move(finish)](const std::shared_ptr<Props::GetUserMapListRsp>& reply) {
            if (!succeeded(reply, NoHead::IsSuccess))
                return nyFramework::ny_update::doLater(
                    "LoadMapInfo", [this, finish] { InitMap(finish); }, RetrySeconds);
            mapList.clear();
            // Each keeps the whole reply alive.
            for (Props::GetUserMapItem& map : *reply->mutable_list()) mapList.emplace_back(reply, &map);
            finish(true);
        });
}

MapPart::Map MapPart::GetMapItem(int id) const {
    const auto found = std::ranges::find(mapList, id, [](const Map& map) { return map->map_id(); });
    return found == mapList.end() ? nullptr : *found;
}

bool MapPart::GetMapSate(int id) const {
    return !anyPiece(GetMapItem(id), [](const auto& piece) { return piece.status() != Props::Bind; });
}

bool MapPart::GetMapCanBind(int id) const {
    return anyPiece(GetMapItem(id), canBind);
}

bool MapPart::GetMapUnLock(int id) const {
    return anyPiece(GetMapItem(id), [](const auto& piece) { return piece.status() == Props::Bind || canBind(piece); });
}

bool MapPart::MapTraverseBind() const {
    return std::ranges::any_of(mapList, [](const Map& map) { return anyPiece(map, canBind); });
}

bool MapPart::canBind(const Props::MapFragmentItem& piece) {
    return piece.status() == Props::CanBind;
}

void MapPart::UseMapFrament(int mapid, int id, std::function<void(bool)> finish) {
    Props::PieceMapReq request;
    request.set_id(id);
    GClientProps::PieceMap(std::move(request), [this, mapid, id, finish = std::move(finish)](
                                                   const std::shared_ptr<Props::PieceMapRsp>& reply) {
        if (!succeeded(reply, NoHead::IsSuccess)) return finish(false);
        PuzzleFull(mapid, id);
        PartMgr::Event(PartEvent::CHANGE_MAP, mapid);
        finish(true);
    });
}

void MapPart::PuzzleFull(int mapid, int puzzleid) {
    for (const Map& map : mapList) {
        if (map->map_id() != mapid) continue;
        for (Props::MapFragmentItem& piece : *map->mutable_user_fragment())
            if (piece.id() == puzzleid) piece.set_status(Props::Bind);
    }
}

int MapPart::GetPuzzlePoint(int id) {
    const auto piece = DataManager::GetConfig<Config::data_15_1_mapfragment>(id);
    const auto map = piece ? DataManager::GetConfig<Config::data_15_map>(piece->mapID) : nullptr;
    if (!map) return 0;
    const auto place = std::ranges::find(map->fragments, id);
    return place == map->fragments.end() ? 0 : static_cast<int>(place - map->fragments.begin()) + 1;
}
