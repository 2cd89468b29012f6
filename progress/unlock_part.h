#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "core/hub/part_base.h"

/// Features that are closed to a new player until he has reached something. It remembers for each account on this
/// device which of them he has seen open.
class UnLockPart final : public PartBase {
  public:
    /// Those gates that the client asks about.
    enum Gate {
        NewBoard = 20001,
        Hammer = 20002,
        DailySpin = 30001,
        Leaderboards = 30002,
        CoinMatch = 30003,
        MatchOfFour = 30004,
        VoiceRoom = 40005,
    };
    enum State { Closed, Opened, Announced };
    struct UnlockItemInfo {
        int id = 0, state = Closed;
    };

    static UnLockPart& ins();

    /// The closed gates, in the table's order.
    std::vector<int> LockPool;
    /// Of every gate that was ever looked at.
    std::vector<UnlockItemInfo> LockStatelist;
    bool locked(int id) const;

    /// Looks at every gate. What is open when an account is seen for the first time is not news.
    void InitUnLockData();
    /// Hears that the gate has opened; one listener for each, the first one.
    void AddListener(int id, std::function<void()> func);
    void RemoveListener(int id) { UnLockEvent.erase(id); }
    /// What opens the gate, in a line for the player; "" when nothing can be said.
    static std::string GetTips(int id);
    /// Shows what has opened since the last time.
    void PlayLockAnimation();

  private:
    void onChangeStar();
    void SetLockItemInfo(int id, bool locked, bool play);
    void store() const;

    std::map<int, std::function<void()>> UnLockEvent;
};
