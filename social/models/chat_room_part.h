#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "core/hub/part_base.h"
#include "engine/base/signal.h"
#include "protocol/match/game_hall_common.pb.h"
#include "protocol/social/buddy.pb.h"
#include "protocol/social/msg.pb.h"
#include "social/models/chat_records.h"

/// The player's private chats, kept on the device. UPDATA_CHATLIST tells that the conversations have another order,
/// CHANGE_CHATLIST what else has changed.
class ChatRoomPart final : public PartBase {
  public:
    /// The screen that shows a conversation, and what it is told of the one that is open.
    static constexpr const char* Screen = "ChatRoomCtrl";
    enum ScreenMessage {
        Appended = 1,  ///< the new message
        Reordered = 2,
        NewRoom = 3,  ///< the invitation that has replaced the last one
        Refused = 4,  ///< what was sent is unsent again
    };

    /// What CHANGE_CHATLIST carries: there is a new conversation, or only the counts of unread messages differ.
    enum ListChange { NewChat = 1, OtherCounts = 2 };

    static ChatRoomPart& ins();

    /// Opens the screen with somebody.
    void Open(const std::shared_ptr<Buddy::GameBuddyInfo>& with);

    /// The screen is open.
    bool Chating = false;
    /// With whom; set before the screen opens.
    std::shared_ptr<Buddy::GameBuddyInfo> ChatUser = std::make_shared<Buddy::GameBuddyInfo>();
    std::int64_t chatPartner() const { return ChatUser->user_info().basic_info().uid(); }
    /// What the player has begun to write to somebody.
    std::map<std::int64_t, std::string> InputInfo;
    ChatInfoList ChatRoomInfo;

    /// Takes up what is stored of the player who is signed in now.
    void LoadChatInfo();
    /// Takes in what others have written meanwhile, trying again until the server has answered.
    void GetChatRoomInfo(std::function<void()> finish = {});
    void OnPartEvent(PartEvent e, const engine::Data& data) override;

    /// A message that comes while the player is connected.
    void ReceiveRealTimeChat(const Proto::Msg::Msg& message);
    /// An invitation that comes as a notice, from the room's owner.
    void ReciveRealInviteRoom(const GameHallCommon::HallRoomInfo& room);
    /// Somebody invites the player, by either way, into the room of that number.
    engine::Signal<std::int64_t, const std::string&> invited;
    /// Files what the player has sent.
    void AddChatRoomInfo(std::int64_t uid, const ChatMessage& data);
    /// Sends a text, and files it when the server has taken it. Otherwise it belongs to what the player writes again.
    void SendChatToNet(const ChatMessage& data);

    /// Empty when there is no such conversation.
    const std::vector<ChatMessage>& GetChatInfoList(std::int64_t uid) const;
    bool GetHaveNReadMessage() const;
    void ReadMessage(std::int64_t uid);
    void RemoveChatRecord(std::int64_t uid);

  private:
    enum class Arrival { FromHistory, Live };

    /// The chats are those of the player who is signed in.
    bool isLoaded() const;
    bool isOpen(std::int64_t uid) const { return Chating && chatPartner() == uid; }
    /// Page after page of what was missed. `lastFirst` is the number of the last page's first message: a page that
    /// comes again although it was marked as read is the last one.
    void readHistory(std::function<void()> finish, std::int64_t lastFirst);
    /// Whether the conversation has changed, which the caller saves.
    bool ReceiveChatRoomInfo(const Proto::Msg::Msg& message, Arrival arrival);
    /// Files what somebody has sent. `ofRepeated` is what an open screen hears when it repeats his invitation.
    void take(const ChatMessage& data, ScreenMessage ofRepeated);
    /// Brings somebody to the top of the list and returns where he was; -1 when he is new.
    int moveToTop(std::int64_t uid, bool unread);
    /// An invitation that follows another of the same sender replaces it; returns that one.
    ChatMessage repeatedInvitation(std::int64_t uid, const EventInformData& data) const;
    void changeRoom(std::int64_t uid, EventInformData& invitation, const EventInformData& latest);
    /// Adds a message, which goes to its place by time.
    void file(std::int64_t uid, const ChatMessage& data);
    /// Before what the player has begun since.
    void giveBack(const EventInformData& data);
    void tellListChange(int placeBefore);
    void tellScreen(std::int64_t uid, ScreenMessage message, const engine::Data& data = {}) const;
    void saveList() const;
    void saveConversation(std::int64_t uid);

    std::map<std::int64_t, EventInform> UserEventDic;
    /// With their receivers: they came before his chats were loaded.
    std::vector<std::pair<std::int64_t, GameHallCommon::HallRoomInfo>> earlyInvitations_;
};
