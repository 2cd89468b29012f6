/*
 * Holds the player's maps and answers which pieces are placed or can be placed. InitMap() fills
 * mapList, and the queries search it, while PackagePart says whether a piece is owned.
 * UseMapFrament() asks the server to place a piece and then either changes the local map and the
 * package itself or, without a reply, loads the list again.
 */
#include "progress/map_part.h"

#include <algorithm>
#include <utility>

#include "account/account_link.h"
#include "economy/owned/package_part.h"
#include "net/clients/props.h"
#include "net/rpc/ask_until.h"

namespace {

constexpr float RetrySeconds = 1;

// A null map has no fitting piece, so the result of GetMapItem() can be passed on unchecked.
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
    askUntil(GClientProps::GetUserMapList, {}, {"LoadMapInfo", RetrySeconds}, succeeded(NoHead::IsSuccess),
             [this, finish = std::move(finish)](const std::shared_ptr<Props::GetUserMapListRsp>& reply) {
                 // Whoever still holds a map of the old list keeps it alive, but later changes go
                 // to the new objects; it has to be fetched again.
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
    // Asks that no piece is out of place, so a map without pieces, or one that the player doesn't
    // have, counts as complete too.
    return !anyPiece(GetMapItem(id), [](const auto& piece) { return piece.status() != Props::Bind; });
}

bool MapPart::GetMapCanBind(int id) const {
    return anyPiece(GetMapItem(id), canBind);
}

bool MapPart::GetMapUnLock(int id) const {
    // Placing a piece takes it out of the package, so canBind() alone would miss those already in
    // their places.
    return anyPiece(GetMapItem(id), [](const auto& piece) { return piece.status() == Props::Bind || canBind(piece); });
}

bool MapPart::MapTraverseBind() const {
    return std::ranges::any_of(mapList, [](const Map& map) { return anyPiece(map, canBind); });
}

bool MapPart::canBind(const Props::MapFragmentItem& piece) {
    return piece.status() != Props::Bind && PackagePart::ins().GetHaveFragment(piece.id());
}

void MapPart::UseMapFrament(int mapid, int id, std::function<void(bool)> finish) {
    Props::PieceMapReq request;
    request.set_id(id);
    const auto answered = [this, mapid, id,
                           finish = std::move(finish)](const std::shared_ptr<Props::PieceMapRsp>& reply) {
        if (succeeded(reply, NoHead::IsSuccess)) {
            // Map and package are both changed before the event, so that its listeners see them
            // agree.
            PuzzleFull(mapid, id);
            PackagePart::ins().ChangeFrogmentAmout(id, -1);
            PartMgr::Event(PartEvent::CHANGE_MAP, mapid);
            return finish(true);
        }
        // A reply without success is a refusal: nothing has changed and nothing needs loading.
        // Only a missing reply leaves the outcome open.
        if (reply) return finish(false);
        // It may lie in its place all the same: the player sees what is true.
        toastFailureAndReadAgain(reply);
        // `finish` gets false even when the new list shows the piece in its place; the truth is in
        // the map.
        InitMap([mapid, finish](bool) {
            PartMgr::Event(PartEvent::CHANGE_MAP, mapid);
            finish(false);
        });
    };
    GClientProps::PieceMap(std::move(request), answered);
}

// Changes only the local copy. The map object is shared, so a screen that holds it sees the piece
// placed at once.
void MapPart::PuzzleFull(int mapid, int puzzleid) {
    for (const Map& map : mapList) {
        if (map->map_id() != mapid) continue;
        for (Props::MapFragmentItem& piece : *map->mutable_user_fragment())
            if (piece.id() == puzzleid) piece.set_status(Props::Bind);
    }
}
