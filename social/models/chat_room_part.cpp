/*
 * Keeps the private chats of the account that is logged in: in memory, on the device, and in step
 * with the server's unread messages. LoadChatInfo must come first, since isLoaded guards what
 * arrives from outside. Messages from others pass through take, the player's own through
 * AddChatRoomInfo; both move the chat to the top, file the message or recognise a repeated
 * invitation, and tell the open screen and the list. The sender's uid is the key of the
 * conversations, and saving is a separate step.
 */
#include "social/models/chat_room_part.h"

#include <algorithm>
#include <set>
#include <utility>

#include "account/account_link.h"
#include "account/timer_part.h"
#include "account/user_part.h"
#include "core/tools/loger.h"
#include "core/tools/strings.h"
#include "economy/owned/package_part.h"
#include "engine/files/preferences.h"
#include "net/clients/event_inform.h"
#include "net/rpc/ask_until.h"
#include "social/models/received_message.h"
#include "ui/panels/ui_manager.h"

namespace {

using engine::Preferences;

// The account is part of both keys, so accounts on one device keep their chats apart: account 5
// has "5ChatInfo" and, with player 9, "5ChatTo9".
std::string listKey(std::int64_t own) {
    return std::to_string(own) + "ChatInfo";
}

std::string conversationKey(std::int64_t own, std::int64_t peer) {
    return std::to_string(own) + "ChatTo" + std::to_string(peer);
}

auto findUser(std::vector<ChatUser>& users, std::int64_t uid) {
    return std::ranges::find(users, uid, &ChatUser::UID);
}

/// Sorts by time and tells whether anything has moved. Each message is exchanged with every earlier one that is later
/// in time, which also settles where messages of the same time go.
bool sortByTime(std::vector<ChatMessage>& messages) {
    const auto earlier = [](const ChatMessage& a, const ChatMessage& b) { return a->time < b->time; };
    // The count is tested before end() - 1 is formed, which an empty list does not allow.
    const std::size_t count = messages.size();
    // Mostly only the new one, the last, can be in the wrong place.
    const bool onlyLast = count < 2 || std::is_sorted(messages.begin(), messages.end() - 1, earlier);
    bool moved = false;
    // For the times 1, 3, 5, 2 only the last is compared: it changes places with 3, giving 1, 2,
    // 5, 3, then 3 with 5, giving 1, 2, 3, 5. If the earlier ones are out of order too, all pairs
    // are compared.
    for (std::size_t place = 0; place < count; ++place)
        for (std::size_t other = onlyLast ? std::max(place + 1, count - 1) : place + 1; other < count; ++other)
            if (earlier(messages[other], messages[place])) {
                std::swap(messages[other], messages[place]);
                moved = true;
            }
    return moved;
}

}  // namespace

ChatRoomPart& ChatRoomPart::ins() {
    static ChatRoomPart part;
    return part;
}

void ChatRoomPart::Open(const std::shared_ptr<Buddy::GameBuddyInfo>& with) {
    auto& panels = HotFixProject::Manager::UIManager::Instance();
    // An open screen keeps what was written to the one before.
    panels.Close(Screen);
    ChatUser = with;
    panels.Open(Screen);
}

// --- stored chats ----------------------------------------------------------------------------------------------------

void ChatRoomPart::LoadChatInfo() {
    UserEventDic.clear();
    ChatRoomInfo = {};
    const std::string list = Preferences::text(listKey(UserPart::Uid));
    // A damaged list counts as an empty one, and its text stays on the device until the list is
    // next saved.
    if (!list.empty()) ChatRoomInfo = readChatList(list).value_or(ChatInfoList());
    // From here on isLoaded holds, which the invitations at the end need.
    ChatRoomInfo.UID = UserPart::Uid;
    if (list.empty()) saveList();
    for (const auto& user : ChatRoomInfo.UserList) {
        const std::string stored = Preferences::text(conversationKey(UserPart::Uid, user.UID));
        auto conversation = stored.empty() ? std::nullopt : readConversation(stored);
        // An empty or damaged conversation gets no entry; its user stays in the list without
        // messages.
        if (conversation && !conversation->MsgList.empty()) UserEventDic[user.UID] = std::move(*conversation);
    }
    AddPartListner(PartEvent::NET_RECONNECT);
    // The waiting invitations are taken out before the loop, so the member is empty while they are
    // handled. Those that came for another account are dropped.
    for (const auto& [receiver, room] : std::exchange(earlyInvitations_, {}))
        if (receiver == UserPart::Uid) ReciveRealInviteRoom(room);
}

// UID 0 means that nothing was loaded yet. After a change of account the two numbers differ until
// LoadChatInfo has run again.
bool ChatRoomPart::isLoaded() const {
    return ChatRoomInfo.UID != 0 && ChatRoomInfo.UID == UserPart::Uid;
}

void ChatRoomPart::saveList() const {
    // The key uses the account the list was loaded for, so it cannot land under another that has
    // logged in since.
    Preferences::set(listKey(ChatRoomInfo.UID), storedText(ChatRoomInfo));
}

void ChatRoomPart::saveConversation(std::int64_t uid) {
    const auto conversation = UserEventDic.find(uid);
    const std::string key = conversationKey(ChatRoomInfo.UID, uid);
    // A conversation that was removed is overwritten with an empty text, which LoadChatInfo skips.
    if (conversation == UserEventDic.end()) return Preferences::set(key, "");
    Preferences::set(key, storedText(conversation->second));
}

// --- messages from others --------------------------------------------------------------------------------------------

void ChatRoomPart::GetChatRoomInfo(std::function<void()> finish) {
    readHistory(std::move(finish), 0);
}

// Fetches the unread messages in pages, files them, marks them as read and calls itself for the
// next page. With 250 of them the pages hold 100, 100 and 50, and the short one ends it. lastFirst
// is the first id of the page before, 0 at the start.
void ChatRoomPart::readHistory(std::function<void()> finish, std::int64_t lastFirst) {
    constexpr int PageSize = 100;
    Event::GetHistoryEventMsgReq request;
    request.set_page(1);
    request.set_page_size(PageSize);
    const auto answered = [=, this](const std::shared_ptr<Event::GetHistoryEventMsgRsp>& reply) {
        // After a change of account the answer belongs to nobody here; finish is then not called.
        if (!isLoaded()) return;
        Event::SetHistoryEventsMsgReadReq read;
        std::set<std::int64_t> changed;
        for (const Proto::Msg::Msg& message : reply->msg_list()) {
            if (ReceiveChatRoomInfo(message, Arrival::FromHistory)) changed.insert(message.from_uin());
            // Also those that are left out, or they would come for ever.
            read.add_ids(message.id());
        }
        // Everything is stored before the server is told that it was read, so an interruption
        // between the two does not lose messages. The set saves each conversation once per page,
        // however many messages it got.
        for (const std::int64_t uid : changed) saveConversation(uid);
        saveList();
        const std::int64_t first = read.ids().empty() ? 0 : read.ids(0);
        // What was marked is gone, so what comes after it has moved to the first page.
        const bool more = read.ids_size() >= PageSize && first != lastFirst;
        GClientEventInform::SetHistoryEventsMsgRead(std::move(read), [=, this](const auto& marked) {
            // The next page is asked for only when marking succeeded. Otherwise finish is called
            // with what has come so far.
            if (more && succeeded(marked, NoHead::IsFailure)) return readHistory(finish, first);
            if (finish) finish();
        });
    };
    // Another account may have taken over, and asks for itself.
    const auto enough = [this](const auto& reply) { return !isLoaded() || succeeded(reply, NoHead::IsFailure); };
    askUntil(GClientEventInform::GetHistoryEventsMsg, std::move(request), {"LoadChatRoomData", 1}, enough, answered);
}

void ChatRoomPart::OnPartEvent(PartEvent e, const engine::Data&) {
    // Messages missed while the connection was down are fetched from the history, and the list is
    // announced once at the end.
    if (e == PartEvent::NET_RECONNECT) GetChatRoomInfo([] { PartMgr::Event(PartEvent::UPDATA_CHATLIST); });
}

void ChatRoomPart::ReceiveRealTimeChat(const Proto::Msg::Msg& message) {
    // Before the stored chats are there it would take their place. It stays unread, and comes with the history.
    if (!isLoaded()) {
        // A gift is not counted when it comes with the history, so the backpack is loaded again
        // now.
        if (message.content_type() == Proto::Msg::SendPkgGift) PackagePart::ins().reload();
        return;
    }
    if (ReceiveChatRoomInfo(message, Arrival::Live)) {
        saveConversation(message.from_uin());
        saveList();
    }
    // This also covers messages that were not filed, such as repeated ones, so that the history
    // does not bring them again.
    Event::SetHistoryEventsMsgReadReq request;
    request.add_ids(message.id());
    GClientEventInform::SetHistoryEventsMsgRead(
        std::move(request), [id = message.id()](const std::shared_ptr<Event::SetHistoryEventsMsgReadRsp>& reply) {
            // A failure is only logged. The message can then come again with the history, where
            // its id shows that it is already filed.
            if (!succeeded(reply, NoHead::IsFailure))
                Loger::Error("message " + std::to_string(id) + " stays unread at the server");
        });
}

// Answers true when the chat has changed and must be saved by the caller. A message that yields no
// record, or whose id the conversation already holds, changes nothing.
bool ChatRoomPart::ReceiveChatRoomInfo(const Proto::Msg::Msg& message, Arrival arrival) {
    const std::int64_t sender = message.from_uin();
    const ChatMessage data = recordOf(message);
    if (!data) return false;
    const bool known = findUser(ChatRoomInfo.UserList, sender) != ChatRoomInfo.UserList.end();
    if (known && std::ranges::count(GetChatInfoList(sender), data->id, &EventInformData::id)) return false;

    // The backpack that was loaded with the history holds its pieces already.
    if (arrival == Arrival::Live && data->contenttype == Proto::Msg::SendPkgGift)
        PackagePart::ins().ChangeFrogmentAmout(toNumber<int>(*data->content).value_or(0), 1);
    take(data, NewRoom);
    return true;
}

// The chat moves to the top first, and the message counts as unread unless that chat is open. An
// invitation right after another from the same sender renews the filed one; ofRepeated is what the
// screen is then told. Listeners of invited hear of every invitation, repeated or not. Nothing is
// saved here.
void ChatRoomPart::take(const ChatMessage& data, ScreenMessage ofRepeated) {
    const std::int64_t sender = data->senduid;
    const int placeBefore = moveToTop(sender, !isOpen(sender));
    if (const ChatMessage repeated = repeatedInvitation(sender, *data)) {
        changeRoom(sender, *repeated, *data);
        tellScreen(sender, ofRepeated, data);
    } else {
        file(sender, data);
    }
    tellListChange(placeBefore);
    if (data->contenttype == Proto::Msg::InviteRoom) invited.raise(sender, data->content.value_or(""));
}

// An invitation that comes before the chats are loaded waits with the uid of its receiver, and
// LoadChatInfo hands it in again.
void ChatRoomPart::ReciveRealInviteRoom(const GameHallCommon::HallRoomInfo& room) {
    // It would be filed under no account, or under the one before.
    if (!isLoaded()) return earlyInvitations_.push_back({UserPart::Uid, room});
    // The room's owner counts as the sender, and the server's time serves as both id and time.
    const std::int64_t owner = room.owner_id(), now = TimerPart::SERVICE_TIME();
    take(std::make_shared<EventInformData>(EventInformData{.senduid = owner,
                                                           .receiveuid = UserPart::Uid,
                                                           .id = now,
                                                           .time = now,
                                                           .contenttype = Proto::Msg::InviteRoom,
                                                           .content = room.room_id()}),
         Reordered);
    saveConversation(owner);
    saveList();
}

// --- the player's own ------------------------------------------------------------------------------------------------

void ChatRoomPart::SendChatToNet(const ChatMessage& data) {
    Event::SendEventsMsgReq request;
    request.set_to_uid(data->receiveuid);
    request.set_content_type(data->contenttype);
    request.set_content(data->content.value_or(""));
    GClientEventInform::SendEventsMsg(std::move(request),
                                      [this, data](const std::shared_ptr<Event::SendEventsMsgRsp>& reply) {
                                          // A refused message never enters the conversation: the
                                          // player sees the reason, and its content goes back to
                                          // the unsent text.
                                          if (!succeeded(reply, NoHead::IsFailure)) {
                                              toastFailure(reply);
                                              return giveBack(*data);
                                          }
                                          // The time is set when the server has accepted the
                                          // message, before filing, because the conversation is
                                          // sorted by it.
                                          data->time = TimerPart::SERVICE_TIME();
                                          AddChatRoomInfo(data->receiveuid, data);
                                      });
}

void ChatRoomPart::giveBack(const EventInformData& data) {
    std::string& unsent = InputInfo[data.receiveuid];
    // The refused content goes before what was written since: "hi" refused with "you" waiting
    // gives "hi you".
    unsent = data.content.value_or("") + (unsent.empty() ? "" : " " + unsent);
    tellScreen(data.receiveuid, Refused);
}

void ChatRoomPart::AddChatRoomInfo(std::int64_t uid, const ChatMessage& data) {
    // Writing to somebody counts as having read him, so false sets his unread number to 0.
    const int placeBefore = moveToTop(uid, false);
    // Unlike in take, a repeated invitation leaves the filed one as it is.
    if (!repeatedInvitation(uid, *data)) {
        file(uid, data);
        saveConversation(uid);
        saveList();
    }
    tellListChange(placeBefore);
}

// --- the list --------------------------------------------------------------------------------------------------------

int ChatRoomPart::moveToTop(std::int64_t uid, bool unread) {
    auto& users = ChatRoomInfo.UserList;
    const auto found = findUser(users, uid);
    // The place is worked out before the insertion, which makes the iterator invalid. It is
    // returned for tellListChange, with -1 for a new chat.
    const int place = found == users.end() ? -1 : static_cast<int>(found - users.begin());
    if (place < 0)
        users.insert(users.begin(), {.UID = uid});
    else
        std::rotate(users.begin(), found, found + 1);
    // Of A, B, C with a message from C, the place is 2 and the list becomes C, A, B; only C's
    // number changes, by one more or back to 0.
    users.front().unreadnumber = unread ? users.front().unreadnumber + 1 : 0;
    return place;
}

// Only the last message is looked at: anything sent in between makes the next invitation a new
// one. The result is the filed record itself, so that the caller can change it, or null.
ChatMessage ChatRoomPart::repeatedInvitation(std::int64_t uid, const EventInformData& data) const {
    const std::vector<ChatMessage>& messages = GetChatInfoList(uid);
    if (data.contenttype != Proto::Msg::InviteRoom || messages.empty()) return nullptr;
    const ChatMessage& last = messages.back();
    return last->contenttype == Proto::Msg::InviteRoom && last->senduid == data.senduid ? last : nullptr;
}

void ChatRoomPart::changeRoom(std::int64_t uid, EventInformData& invitation, const EventInformData& latest) {
    invitation.content = latest.content;
    // The written text still names the old room. Clearing it makes the next saving write the
    // conversation anew.
    UserEventDic[uid].written = {};
}

void ChatRoomPart::file(std::int64_t uid, const ChatMessage& data) {
    EventInform& conversation = UserEventDic[uid];
    conversation.UID = uid;
    conversation.MsgList.push_back(data);
    // Without a move the new message is at the end, so the screen can add a single row and the
    // written text can be extended. After a move neither fits: the text is cleared and the screen
    // is told of a new order.
    if (!sortByTime(conversation.MsgList)) return tellScreen(uid, Appended, data);
    conversation.written = {};
    tellScreen(uid, Reordered);
}

void ChatRoomPart::tellScreen(std::int64_t uid, ScreenMessage message, const engine::Data& data) const {
    if (isOpen(uid)) HotFixProject::Manager::UIManager::Instance().OnMessage(Screen, message, data);
}

void ChatRoomPart::tellListChange(int placeBefore) {
    // A place above 0 means that the order changed, so the whole list is announced. At 0 the chat
    // was already on top and only numbers differ; -1 stands for a new chat.
    if (placeBefore > 0)
        PartMgr::Event(PartEvent::UPDATA_CHATLIST);
    else
        PartMgr::Event(PartEvent::CHANGE_CHATLIST, placeBefore < 0 ? NewChat : OtherCounts);
}

// The reference leads into the stored conversation and ends with it when the chat is removed. An
// unknown uid gives a shared empty list, so callers need no null test.
const std::vector<ChatMessage>& ChatRoomPart::GetChatInfoList(std::int64_t uid) const {
    static const std::vector<ChatMessage> none;
    const auto conversation = UserEventDic.find(uid);
    return conversation == UserEventDic.end() ? none : conversation->second.MsgList;
}

bool ChatRoomPart::GetHaveNReadMessage() const {
    return std::ranges::any_of(ChatRoomInfo.UserList, [](const auto& user) { return user.unreadnumber > 0; });
}

void ChatRoomPart::ReadMessage(std::int64_t uid) {
    // A uid without a chat changes no number, yet the list is saved and announced all the same.
    if (const auto user = findUser(ChatRoomInfo.UserList, uid); user != ChatRoomInfo.UserList.end())
        user->unreadnumber = 0;
    saveList();
    PartMgr::Event(PartEvent::CHANGE_CHATLIST, OtherCounts);
}

void ChatRoomPart::RemoveChatRecord(std::int64_t uid) {
    std::erase_if(ChatRoomInfo.UserList, [uid](const auto& user) { return user.UID == uid; });
    UserEventDic.erase(uid);
    saveList();
    // This must follow the erasing: saveConversation finds no entry then and empties the stored
    // text.
    saveConversation(uid);
    PartMgr::Event(PartEvent::UPDATA_CHATLIST);
}
