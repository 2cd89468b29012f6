#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/hub/part_base.h"
#include "engine/base/signal.h"
#include "protocol/match/game_hall.pb.h"
#include "social/models/barrage_text.h"
#include "voice/sdk_zego.h"

/// The voice room that the player is in: its owner, eight seats, and everybody else who listens. RoomPart holds his
/// place in it; this part knows what happens there, and tells the room's screen. Of every refusal it tells the player.
class VoiceChatPart final : public PartBase {
  public:
    using Room = GameHallCommon::HallRoomInfo;
    using Finish = std::function<void(bool)>;

    /// The class of the room's screen.
    static constexpr const char* Screen = "VoiceRoomCtrl";
    /// What the screen is told, with what comes along.
    enum Message {
        ChatLine = 2,      ///< a VoiceChatText
        Checked = 4,       ///< the room was read anew, or is gone
        SeatTaken = 6,     ///< a SpeakerNty
        SeatLeft = 7,      ///< the same
        MemberJoined = 8,  ///< his uid
        MemberLeft = 9,    ///< the same
        MembersRead = 10,  ///< the uid of him whose coming showed others too
        GiftGiven = 101,   ///< somebody else's GiftNty
        MapChanged = 103,  ///< the map's number
        PieceAsked = 104,  ///< a GiftChatText
        PieceGiven = 105,  ///< an InfoChatText
    };
    /// Somebody at a place of the seat board: 0 is the owner's, the others are the server's seats + 1.
    struct SpeakerInfo {
        std::int64_t uid = 0;
        int point = 0;
    };

    static VoiceChatPart& ins();
    /// Hears of everything from now on.
    void Init();
    void OnPartEvent(PartEvent e, const engine::Data& data) override;

    /// None while the player is in no voice room.
    std::shared_ptr<Room> roomInfo;
    /// Who sits on the eight seats; 0 is nobody.
    std::vector<std::int64_t> Speakers;
    /// Diamonds that sending somebody out costs everybody but the owner.
    int KickCost = 0;
    /// Stars that a player needs for a room of his own.
    int BuildStar = 0;
    /// The server's second from which the player may ask for a piece.
    std::int64_t GetPropTime = 0;

    bool isOwner(std::int64_t uid) const { return roomInfo && roomInfo->owner_id() == uid; }
    /// As players count: the owner has 1, the seats 2 to 9. None for a listener.
    std::optional<int> seatNumber(std::int64_t uid) const;

    // --- coming and going ---
    /// Reads the room in which the player was when the client started.
    void LoginLoad(Finish finish);
    /// Gives none without an answer.
    void GetRoomList(std::int64_t page, std::int64_t size,
                     std::function<void(std::optional<std::vector<Room>>)> finish);
    void CreateRoom(const std::string& title, Finish finish);
    void JoinRoom(const Room& room, Finish finish);
    /// True also when the server tells of no room: then `roomInfo` is none.
    void GetRoomData(Finish finish);
    /// Asks the server which room the player is in, and reads it anew.
    void ChaeckInRoom(Finish finish = {});
    void Clear();
    void LeaveRoom(Finish finish);
    void KickPlayer(std::int64_t uid, Finish finish);

    // --- in the room ---
    /// `point` is the server's seat, from 0.
    void SetSpeakerState(Common::SpeakerStatus type, int point, Finish finish = {});
    void SetRoomBg(int id, Finish finish = {});
    using Ranks = std::vector<GameHall::RankUserBase>;
    void GetRankList(GameHallCommon::RankDateTypeInRoom type, std::function<void(std::optional<Ranks>)> list,
                     GameHallCommon::RankTypeInRoom ranktype);
    /// The others; never the player himself.
    const std::vector<std::int64_t>& GetUserList();
    void ChangeUserList(bool add, std::int64_t uid);
    void ChangeSpreaks(bool add, int point, std::int64_t uid);

    // --- what members say and give ---
    void CHatText(const std::string& info);
    void SendGift(std::int64_t touid, int giftid, Finish finish);
    /// Asks everybody in the room for a piece.
    void GetPropfragment(int id, std::function<void()> callback = {});
    /// Gives a piece to somebody who has asked. `past` runs when his request has ended.
    void SendPropfragment(std::int64_t seqId, std::int64_t toUid, int giftid, std::function<void()> past);
    /// Asks when the player may ask for a piece, until the server tells.
    void UpdatePropTime(std::function<void()> finish = {});
    void ChatInfoManage(const SDK::sdk_Zego::Payload& info);

  private:
    VoiceChatPart() = default;

    void listenToRoom();
    static void tell(Message message, const engine::Data& data = {});
    /// After a call without an answer, which may have changed the room: the screen shows what is true.
    void readAgain();
    template <class Reply>
    bool changedRoom(const std::shared_ptr<Reply>& reply);
    void takeOut(std::int64_t uid);
    void changeMap(int map);
    /// Neither the player himself nor anybody twice.
    void addUser(std::int64_t uid);

    std::vector<engine::Hearing> heard_;
    /// None until somebody asks for it.
    std::optional<std::vector<std::int64_t>> userlist;
    /// How often a seat or the map has changed.
    int changes_ = 0;
};
