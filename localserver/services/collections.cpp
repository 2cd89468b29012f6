/// What players collect and wear: frames, medals, maps and clothes.
#include <nlohmann/json.hpp>

#include "localserver/players/items.h"
#include "localserver/players/overdue.h"
#include "localserver/services/services.h"
#include "protocol/economy/props.pb.h"

namespace localserver {
namespace {

RetCode getUserAvatarFrameList(World& world, std::int64_t uid, const Props::GetUserAvatarFrameListReq&,
                               Props::GetUserAvatarFrameListRsp& reply) {
    // Only the frame's number matters here; having several of one frame does not list it again.
    for (const auto& [frame, count] : itemsIn(world, uid, frames)) {
        Props::UserAvatarFrame& entry = *reply.add_frames();
        entry.set_avatar_frame_id(frame);
        entry.set_expire_unix(endOf(world, uid, frame));
    }
    return CommonRsp::Success;
}

RetCode getUserMedalList(World& world, std::int64_t uid, const Props::GetUserMedalListReq&,
                         Props::GetUserMedalListRsp& reply) {
    // The two medal types belong to different packages of the protocol, so the fields are copied
    // one by one.
    for (const Common::UserMedal& medal : medalsOf(world, uid)) {
        Props::UserMedal& entry = *reply.add_medals();
        entry.set_season_id(medal.season_id());
        entry.set_season_start(medal.season_start());
        entry.set_next_season_start(medal.next_season_start());
        entry.set_medal_id(medal.medal_id());
    }
    return CommonRsp::Success;
}

RetCode getUserMapList(World& world, std::int64_t uid, const Props::GetUserMapListReq&,
                       Props::GetUserMapListRsp& reply) {
    // The list holds every map of the table with all its pieces, including those the player has
    // never had, so that the client can show the gaps.
    for (const Tables::Json& map : world.tables.rows("15_map")) {
        Props::GetUserMapItem& entry = *reply.add_list();
        entry.set_map_id(map.at("ID"));
        for (const int piece : map.at("fragments").get<std::vector<int>>()) {
            Props::MapFragmentItem& fragment = *entry.add_user_fragment();
            // Being placed is asked first, because placing used the piece up and the count no
            // longer tells. A placed piece is Bind even if the player holds another; one that is
            // held but not placed is CanBind; without either it is UnBind.
            fragment.set_id(piece);
            fragment.set_status(placed(world, uid, piece)        ? Props::Bind
                                : itemsOf(world, uid, piece) > 0 ? Props::CanBind
                                                                 : Props::UnBind);
        }
    }
    return CommonRsp::Success;
}

RetCode pieceMap(World& world, std::int64_t uid, const Props::PieceMapReq& request, Props::PieceMapRsp&) {
    // Only map pieces may be placed, whatever other items the player owns. One already in place is
    // refused before takeItems(), so a spare copy is not lost.
    if (!map_pieces.has(request.id()) || placed(world, uid, request.id())) return CommonRsp::RequestReject;
    if (!takeItems(world, uid, request.id(), 1)) return CommonRsp::CommonErrorDoNotOwnThisProps;
    // Written only once the piece has been taken. Each piece has its own note: number 7 is kept as
    // "placed 7".
    setNote(world, uid, "placed " + std::to_string(request.id()), 1);
    return CommonRsp::Success;
}

RetCode getMyAvatarDressList(World& world, std::int64_t uid, const Props::GetMyAvatarDressListReq& request,
                             Props::GetMyAvatarDressListRsp& reply) {
    // Fetched once for the whole list, since worn() looks through it for every item.
    const std::map<std::string, int> dress = dressOf(world, uid);
    // The map leads from a place on the figure to the item there, so finding an item means
    // searching the values.
    const auto worn = [&](int item) {
        return std::ranges::any_of(dress, [&](const auto& place) { return place.second == item; });
    };
    for (const ItemRange range : {dolls, clothes}) {
        for (const auto& [item, count] : itemsIn(world, uid, range)) {
            // A negative is_wear lists everything, 0 only what is not worn, and more than 0 only
            // what is worn. With 0, a worn item gives true != false and is skipped.
            if (request.is_wear() >= 0 && worn(item) != (request.is_wear() > 0)) continue;
            Props::GetMyAvatarDressItem& entry = *reply.add_list();
            entry.set_dress_id(item);
            entry.set_is_wear(worn(item));
            entry.set_expire_unix(endOf(world, uid, item));
        }
    }
    return CommonRsp::Success;
}

RetCode dressUpAvatarDress(World& world, std::int64_t uid, const Props::DressUpAvatarDressReq& request,
                           Props::DressUpAvatarDressRsp&) {
    // Asked for taking off as well as for putting on, so an item the player no longer has cannot
    // be changed in either direction.
    if (itemsOf(world, uid, request.dress_id()) < 1) return CommonRsp::CommonErrorDoNotOwnThisProps;
    // changeDress() has the last word on whether the item can be put on or taken off; its refusal
    // becomes a rejected request.
    return changeDress(world, uid, request.dress_id(), request.is_dress_up()) ? CommonRsp::Success
                                                                              : CommonRsp::RequestReject;
}

}  // namespace

void addCollections(Rpcs& rpcs) {
    rpcs.service("props.PropsService")
        .add("GetUserAvatarFrameList", getUserAvatarFrameList)
        .add("GetUserMedalList", getUserMedalList)
        .add("GetUserMapList", getUserMapList)
        .add("PieceMap", pieceMap)
        .add("GetMyAvatarDressList", getMyAvatarDressList)
        .add("DressUpAvatarDress", dressUpAvatarDress);
}

}  // namespace localserver
