/*
 * Keeps the state of the player's voice room: the room itself, its eight seats and a list of the
 * other members that is built on demand. Changes of seats, map and members go through
 * ChangeSpreaks, changeMap and ChangeUserList, whether they come from a successful call or from a
 * notice; these alter the state first and tell the screen after. GetRoomData replaces room and
 * seats as a whole, and the counter changes_ shows it when a notice has overtaken its answer. Init
 * has to run once before notices are heard.
 */
#include "social/models/voice_chat_part.h"

#include <algorithm>
#include <utility>

#include "account/account_link.h"
#include "account/user_part.h"
#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/content/number_cells.h"
#include "core/tools/number_parser.h"
#include "economy/owned/read_again.h"
#include "match/rooms/room_part.h"
#include "net/clients/game_hall.h"
#include "net/rpc/reply_head.h"
#include "protocol/common/common_rsp.pb.h"
#include "protocol/socket/sys_classify_game_nty.pb.h"
#include "protocol/socket/sys_classify_social_nty.pb.h"
#include "social/models/held_room.h"
#include "ui/panels/ui_manager.h"

using HotFixProject::Manager::UIManager;
using Proto::SysClassifyGameNty::SpeakerNty;

namespace {

constexpr std::size_t Seats = 8;
constexpr int SentOut = 197_text, RoomClosed = 198_text;

// For callers who may pass an empty function, as the default arguments in the header do.
void tellFinish(const VoiceChatPart::Finish& finish, bool done) {
    if (finish) finish(done);
}

/// Whether the call has succeeded; if not, the player is told.
template <class Reply>
bool done(const std::shared_ptr<Reply>& reply) {
    const bool well = succeeded(reply, NoHead::IsFailure);
    if (!well) toastFailure(reply);
    return well;
}

void closeScreen() {
    UIManager::Instance().Close(VoiceChatPart::Screen);
}

/// Hears a room's notices that tell what has happened.
template <class Nty, class Told>
engine::Hearing hearOf(RoomPart::EventType type, Told told) {
    // A message of another class than Nty is dropped without a word, so the class given has to fit
    // the event.
    return RoomPart::ins().EventListener(type, [told](const std::string&, const RoomPart::Message& message) {
        if (const auto nty = std::dynamic_pointer_cast<Nty>(message)) told(nty);
    });
}

/// Those that only tell about whom.
template <class Told>
engine::Hearing hearWho(RoomPart::EventType type, Told told) {
    // These events carry the uid as text beside the message, so the message itself is not looked
    // at.
    return RoomPart::ins().EventListener(
        type, [told](const std::string& uid, const RoomPart::Message&) { told(nyFramework::ny_Parser::toLong(uid)); });
}

}  // namespace

VoiceChatPart& VoiceChatPart::ins() {
    static VoiceChatPart part;
    return part;
}

// Static, so that callbacks which do not capture the part can use it.
void VoiceChatPart::tell(Message message, const engine::Data& data) {
    UIManager& panels = UIManager::Instance();
    // One that opens later reads everything anew. Until then this may be about others, in a match or a friends' room.
    if (panels.CheckOpen(Screen)) panels.OnMessage(Screen, message, data);
}

// --- what it hears ---------------------------------------------------------------------------------------------------

void VoiceChatPart::Init() {
    AddPartListner(PartEvent::APP_ACTIVE);
    AddPartListner(PartEvent::NET_RECONNECT);
    listenToRoom();
    using Zego = SDK::sdk_Zego;
    Zego::EventListener(Zego::EventType::USERLOGIN, *this, [this](const Zego::Payload& info) {
        ChangeUserList(true, nyFramework::ny_Parser::toLong(info.at("uid")));
    });
    Zego::EventListener(Zego::EventType::BARRAGE, *this, [this](const Zego::Payload& info) { ChatInfoManage(info); });

    // Without this entry in the tables KickCost stays 0, and without the next one BuildStar does.
    if (const auto price = DataManager::GetConfig<Config::data_00_define>(10006_define))
        KickCost = Config::numberIn(DataManager::arrylist(price->Value), 0, 1);
    constexpr int OwnRoom = 40005;
    if (const auto gate = DataManager::GetConfig<Config::data_10_unlock>(OwnRoom))
        BuildStar = nyFramework::ny_Parser::toInt(gate->Condition);
}

void VoiceChatPart::listenToRoom() {
    using namespace Proto::SysClassifyGameNty;
    using Proto::SysClassifySocialNty::GiftNty;
    heard_ = {
        hearOf<GiftNty>(RoomPart::GiftNty,
                        [](const auto& gift) {
                            // His own has been seen when he gave it.
                            if (gift->from_uid() != UserPart::Uid) tell(GiftGiven, gift);
                        }),
        hearOf<KickNty>(RoomPart::KickNty,
                        [this](const auto& kick) {
                            // When somebody else is sent out, it is handled like his leaving: seat
                            // first, then the list.
                            if (kick->to_uid() != UserPart::Uid) return takeOut(kick->to_uid());
                            closeScreen();
                            AccountLink::instance().toast(SentOut);
                        }),
        hearOf<SpeakerNty>(RoomPart::UserSpeaker,
                           [this](const auto& seat) { ChangeSpreaks(true, seat->speaker_seat(), seat->speaker_id()); }),
        hearOf<SpeakerNty>(
            RoomPart::UserUnSperker,
            [this](const auto& seat) { ChangeSpreaks(false, seat->speaker_seat(), seat->speaker_id()); }),
        hearOf<HallRoomMapNty>(RoomPart::RoomMapNty, [this](const auto& map) { changeMap(map->map_id()); }),
        hearWho(RoomPart::UserJoinRoom, [this](std::int64_t uid) { ChangeUserList(true, uid); }),
        hearWho(RoomPart::UserLeaveRoom, [this](std::int64_t uid) { takeOut(uid); }),
        hearWho(RoomPart::RoomRelease,
                [this](std::int64_t) {
                    // Cleared before the screen closes, so that whatever runs on closing finds no
                    // room any more.
                    Clear();
                    closeScreen();
                    AccountLink::instance().toast(RoomClosed);
                }),
    };
}

void VoiceChatPart::OnPartEvent(PartEvent e, const engine::Data&) {
    // Notices may have been missed while the client was away or offline, so the room is asked for
    // instead of trusting what is held.
    if (e == PartEvent::APP_ACTIVE || e == PartEvent::NET_RECONNECT) ChaeckInRoom([](bool) { tell(Checked); });
}

// --- coming and going ------------------------------------------------------------------------------------------------

void VoiceChatPart::Clear() {
    // An empty Speakers makes ChangeSpreaks ignore seats until the room is read. The list is
    // reset, not emptied: an empty one would count as read, while none makes GetUserList build it
    // anew. changes_ keeps counting, since a read under way may still compare with it.
    roomInfo = nullptr;
    Speakers.clear();
    userlist.reset();
}

void VoiceChatPart::LoginLoad(Finish finish) {
    // RoomPart already knows the kind of room here, so a player in none, or in one of another
    // kind, costs no call and counts as done.
    if (RoomPart::ins().RoomType() == Common::GptChat) return GetRoomData(std::move(finish));
    tellFinish(finish, true);
}

void VoiceChatPart::GetRoomList(std::int64_t page, std::int64_t size,
                                std::function<void(std::optional<std::vector<Room>>)> finish) {
    RoomPart::ins().GetRooms(Common::GptChat, page, size, [finish = std::move(finish)](const auto& reply) {
        // None means that the call failed; an empty list means that there are no rooms.
        if (!done(reply)) return finish(std::nullopt);
        finish(std::vector<Room>(reply->rooms().begin(), reply->rooms().end()));
    });
}

void VoiceChatPart::CreateRoom(const std::string& title, Finish finish) {
    RoomPart::ins().CreateRoom(title, Common::GptChat, Common::GrmEightPlayers,
                               [this, finish = std::move(finish)](const auto& reply) {
                                   // The new room is read like any other, so that `finish` runs
                                   // when the seats are there too.
                                   if (reply && reply->has_room_basic_info()) return GetRoomData(finish);
                                   notLetIn(reply, Common::GptChat, finish);
                               });
}

void VoiceChatPart::JoinRoom(const Room& room, Finish finish) {
    RoomPart::ins().JoinRoom(room, [this, finish = std::move(finish)](const auto& reply) {
        // He is in it already, though this client has not known.
        const bool inside = reply && codeOf(*reply, NoHead::IsFailure) == CommonRsp::CommonErrorUserIsExistInRoom;
        if (inside || succeeded(reply, NoHead::IsFailure)) return GetRoomData(finish);
        notLetIn(reply, Common::GptChat, finish);
    });
}

void VoiceChatPart::GetRoomData(Finish finish) {
    // Whoever looks before the answer comes sees no room rather than the old one.
    Clear();
    // Say changes_ is 5 now and somebody takes a seat before the answer: it becomes 6, the answer
    // may not show him, and the room is read again with 6 as the new mark.
    RoomPart::ins().GetRoomData([this, finish = std::move(finish), before = changes_](const auto& reply) {
        // The answer may be older than what the room has told meanwhile. Without one he has left it.
        if (reply && changes_ != before) return GetRoomData(finish);
        if (reply && reply->has_room_basic_info()) {
            roomInfo = std::make_shared<Room>(reply->room_basic_info());
            const auto& seats = reply->room_data().chat().speakers();
            Speakers.assign(seats.begin(), seats.end());
            // Makes sure of seats 0 to 7 however many the server lists: three speakers are
            // followed by five zeros, which stand for empty seats.
            Speakers.resize(Seats);
        }
        tellFinish(finish, reply != nullptr);
    });
}

void VoiceChatPart::readAgain() {
    // He may be in another room by now, even in one of another kind.
    if (roomInfo) GetRoomData([](bool) { tell(Checked); });
}

template <class Reply>
bool VoiceChatPart::changedRoom(const std::shared_ptr<Reply>& reply) {
    // After a plain refusal the room is as it was, so it is read again just when the outcome is
    // unknown. In both cases the player is told and the result is false.
    if (isUnknown(reply)) readAgain();
    return done(reply);
}

void VoiceChatPart::ChaeckInRoom(Finish finish) {
    // The reply is not looked at: what counts is the kind of room that RoomPart holds afterwards.
    RoomPart::ins().CheckInRoom([this, finish = std::move(finish)](const auto&) {
        if (RoomPart::ins().RoomType() == Common::GptChat) return GetRoomData(finish);
        Clear();
        tellFinish(finish, true);
    });
}

void VoiceChatPart::LeaveRoom(Finish finish) {
    // Leaving when there is nothing to leave is a success, and still closes a screen that stayed
    // open.
    if (!RoomPart::ins().isInRoom()) {
        tellFinish(finish, true);
        return closeScreen();
    }
    RoomPart::ins().LeaveRoom([this, finish = std::move(finish)](const auto& reply) {
        const bool left = changedRoom(reply);
        // `finish` runs while the screen is still there. After a failure the screen stays, as the
        // player may still be inside.
        tellFinish(finish, left);
        if (left) closeScreen();
    });
}

void VoiceChatPart::KickPlayer(std::int64_t uid, Finish finish) {
    RoomPart::ins().KickPlayer(uid, [this, uid, finish = std::move(finish)](int code) {
        if (code != CommonRsp::Success) {
            tellFinish(finish, false);
            // A positive code is a refusal and is just shown. With other failures it is open
            // whether the kick went through and was paid for, so both the balances and the room
            // are read again.
            if (code > 0) return AccountLink::instance().toastOfCode(code);
            AccountLink::instance().toast(48_text);
            readBalancesAgain();
            return readAgain();
        }
        // Lowers the shown balance without asking the server. isOwner is false when no room is
        // held, hence the check of roomInfo, or an owner could be charged. The balance stops at 0:
        // 30 diamonds less a cost of 50 leave 0.
        if (roomInfo && !isOwner(UserPart::Uid)) UserPart::Diamond(std::max(UserPart::Diamond() - KickCost, 0));
        takeOut(uid);
        tellFinish(finish, true);
    });
}

// --- the seats and the room ------------------------------------------------------------------------------------------

void VoiceChatPart::SetSpeakerState(Common::SpeakerStatus type, int point, Finish finish) {
    GameHall::ChangeSpeakerReq request;
    request.set_status(type);
    request.set_seat(point);
    GClientGameHall::ChangeSpeaker(request, [=, this, finish = std::move(finish)](const auto& reply) {
        // The screen shows a room that he is not in, so it closes before the refusal is told.
        if (reply && codeOf(*reply, NoHead::IsFailure) == CommonRsp::CommonErrorNotInRoom) closeScreen();
        const bool changed = changedRoom(reply);
        // Should a notice tell of the same change, the seats come out the same, because
        // ChangeSpreaks can be repeated.
        if (changed) ChangeSpreaks(type == Common::SsOn, point, UserPart::Uid);
        tellFinish(finish, changed);
    });
}

void VoiceChatPart::ChangeSpreaks(bool add, int point, std::int64_t uid) {
    // Counted before the check below: while GetRoomData waits, Speakers is empty and the change
    // cannot be entered, but the count makes it read again.
    ++changes_;
    // A negative point turns into a huge number, so the one comparison refuses -1 as well as 8.
    const auto seat = static_cast<std::size_t>(point);
    if (seat >= Speakers.size()) return;
    // He is taken off wherever he sits before he gets the new seat, so moving from seat 2 to seat
    // 5 does not leave him on both. Leaving needs no more than this, which is why the point does
    // not matter then.
    std::ranges::replace(Speakers, uid, 0);
    if (add) Speakers[seat] = uid;
    const auto told = std::make_shared<SpeakerNty>();
    told->set_speaker_seat(point);
    told->set_speaker_id(uid);
    tell(add ? SeatTaken : SeatLeft, told);
}

std::optional<int> VoiceChatPart::seatNumber(std::int64_t uid) const {
    // The owner comes first, even if he also sits on a seat. For others the index plus 2 counts:
    // index 3 gives 5. Ask about real players, as 0 would find an empty seat.
    if (isOwner(uid)) return 1;
    const auto seat = std::ranges::find(Speakers, uid);
    if (seat == Speakers.end()) return std::nullopt;
    return static_cast<int>(seat - Speakers.begin()) + 2;
}

void VoiceChatPart::SetRoomBg(int id, Finish finish) {
    GameHall::SetRoomBackGroundReq request;
    request.set_map_id(id);
    GClientGameHall::SetRoomBackGround(request, [this, id, finish = std::move(finish)](const auto& reply) {
        const bool changed = changedRoom(reply);
        if (changed) changeMap(id);
        tellFinish(finish, changed);
    });
}

void VoiceChatPart::changeMap(int map) {
    // Counted even when no room is held, so that a read under way notices that its map may be old.
    ++changes_;
    if (!roomInfo) return;
    roomInfo->set_map_id(map);
    tell(MapChanged, map);
}

void VoiceChatPart::GetRankList(GameHallCommon::RankDateTypeInRoom type, std::function<void(std::optional<Ranks>)> list,
                                GameHallCommon::RankTypeInRoom ranktype) {
    constexpr int BestOnly = 50;
    // Without a room `list` does not run at all, so the caller must not wait for it.
    if (!roomInfo) return;
    GameHall::GetRankListInRoomReq request;
    request.set_page(1);
    request.set_page_size(BestOnly);
    request.set_rank_date(type);
    request.set_rank_type(ranktype);
    request.set_room_id(roomInfo->room_id());
    GClientGameHall::GetRankListInRoom(request, [list = std::move(list)](const auto& reply) {
        if (!done(reply)) return list(std::nullopt);
        list(Ranks(reply->list().begin(), reply->list().end()));
    });
}

// --- the members -----------------------------------------------------------------------------------------------------

void VoiceChatPart::addUser(std::int64_t uid) {
    // Needs the list to exist; callers outside GetUserList have to call that first.
    if (uid != UserPart::Uid && std::ranges::find(*userlist, uid) == userlist->end()) userlist->push_back(uid);
}

const std::vector<std::int64_t>& VoiceChatPart::GetUserList() {
    // Built once from those whom the voice service knows, then kept up to date by ChangeUserList.
    if (!userlist) {
        userlist.emplace();
        for (const auto& [id, user] : SDK::sdk_Zego::user_dict) addUser(nyFramework::ny_Parser::toLong(id));
    }
    // Tried at each call, since the list may have been built before the room was read. The
    // reference returned holds until Clear() drops the list.
    if (roomInfo) addUser(roomInfo->owner_id());
    return *userlist;
}

void VoiceChatPart::ChangeUserList(bool add, std::int64_t uid) {
    // Has to be taken before GetUserList, which creates the list.
    const bool read = userlist.has_value();
    const std::size_t before = GetUserList().size();
    if (!add) {
        // The voice service may still name him when the list is first built, so he is erased after
        // that. The screen is told even if he was not listed.
        std::erase(*userlist, uid);
        return tell(MemberLeft, uid);
    }
    if (read)
        for (const auto& [id, user] : SDK::sdk_Zego::user_dict)
            if (id != std::to_string(uid)) addUser(nyFramework::ny_Parser::toLong(id));
    // Say 11 and 12 are listed and 14 comes. If the voice service also knows 13, the list grows
    // from 2 to 3 before 14 is added, and MembersRead makes the screen show them all. If not,
    // MemberJoined is enough.
    const bool others = !read || userlist->size() > before;
    const std::size_t without = userlist->size();
    addUser(uid);
    if (others) return tell(MembersRead, uid);
    // Somebody already listed changes nothing and is not told again, so a join heard from both
    // RoomPart and the voice service shows once.
    if (userlist->size() > without) tell(MemberJoined, uid);
}

void VoiceChatPart::takeOut(std::int64_t uid) {
    // Seat 0 is a mere filler: when somebody is removed, ChangeSpreaks finds him by his uid.
    ChangeSpreaks(false, 0, uid);
    ChangeUserList(false, uid);
}
