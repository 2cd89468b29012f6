/*
 * Holds messages back until their check allows them to run. AddMsg runs one at once only if the
 * queue is empty, and otherwise puts it at the end; poll then runs at most the head at each
 * update. watch looks at the head at a slower pace and gives the queue up when the same one stays
 * too long.
 */
#include "board/session/msg_queue.h"

#include "board/session/game_part.h"
#include "core/hub/frame_hub.h"
#include "core/tools/loger.h"
#include "core/tools/message_dump.h"

using nyFramework::ny_update;

namespace Game {
namespace {

constexpr const char* key = "GamePart_MsgQueue";
constexpr size_t most_waiting = 3;
constexpr float watch_interval = 5;
constexpr int stuck = 5;

}  // namespace

void GamePart_MsgQueue::Init() {
    seen_.reset();
    sightings_ = 0;
    running_ = true;
    ny_update::doUpdate(key, [](float) { poll(); });
    ny_update::doInterval(
        key, [](int) { watch(); }, watch_interval);
}

void GamePart_MsgQueue::AddMsg(std::shared_ptr<const google::protobuf::Message> msg, std::function<bool()> cEvent,
                               std::function<void()> rEvent) {
    if (msgQueue.empty() && cEvent()) return rEvent();
    msgQueue.push_back(std::make_shared<msg_data>(std::move(cEvent), std::move(rEvent), std::move(msg)));
    // Three may wait; a fourth has the room entered again.
    if (msgQueue.size() <= most_waiting) return;
    Loger::Debug("============= 消息队列达到上限 ============");
    GamePart::EnterRoom();
}

void GamePart_MsgQueue::Clear() {
    ny_update::RemoveUpdate(key);
    ny_update::RemoveInterval(key);
    msgQueue.clear();
    running_ = false;
}

void GamePart_MsgQueue::poll() {
    if (msgQueue.empty() || !msgQueue.front()->check_event()) return;
    // Taken off before it runs, so that run_event may itself call AddMsg or Clear. The local
    // pointer keeps it alive meanwhile.
    const std::shared_ptr<msg_data> head = std::move(msgQueue.front());
    msgQueue.pop_front();
    head->run_event();
}

void GamePart_MsgQueue::watch() {
    const std::shared_ptr<msg_data> head = msgQueue.empty() ? nullptr : msgQueue.front();
    // A head that has run is gone and locks to null, so a new message is never taken for it.
    const bool again = head && head == seen_.lock();
    seen_ = head;
    sightings_ = again ? sightings_ + 1 : 0;
    // The first sight counts as 0, so 5 is reached at the sixth look at the same head.
    if (sightings_ == stuck) {
        sightings_ = 0;
        msgQueue.clear();
        return GamePart::EnterRoom();
    }
    if (!head) return;
    Loger::Debug("=============== MSGQUEUE =============");
    Loger::Debug(AUtils::PrintInfo(head->msg.get()));
    Loger::Debug("======================================");
}

}  // namespace Game
