#pragma once

#include <deque>
#include <functional>
#include <memory>

#include "google/protobuf/message.h"

namespace Game {

/// The server's messages, until the board can take them: one after the other, in the order in which they came.
/// A queue that grows or does not move means that the match has lost its way, and the room is entered again.
class GamePart_MsgQueue {
  public:
    struct msg_data {
        std::function<bool()> check_event;  // whether it may run now
        std::function<void()> run_event;
        std::shared_ptr<const google::protobuf::Message> msg;  // for the log
    };

    static void Init();
    /// Runs the action within the call when nothing is before it and it may.
    static void AddMsg(std::shared_ptr<const google::protobuf::Message> msg, std::function<bool()> cEvent,
                       std::function<void()> rEvent);
    static void Clear();
    /// Between these two; whatever comes then is told again when the room is entered.
    static bool isRunning() { return running_; }
    static bool isEmpty() { return msgQueue.empty(); }

  private:
    static void poll();
    static void watch();

    static inline std::deque<std::shared_ptr<msg_data>> msgQueue;
    /// The head that the watch saw last, and how often it has seen it again.
    static inline std::weak_ptr<msg_data> seen_;
    static inline int sightings_ = 0;
    static inline bool running_ = false;
};

}  // namespace Game
