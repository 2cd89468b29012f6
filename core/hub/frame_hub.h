#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "core/hub/tweener.h"
#include "engine/base/key.h"
#include "engine/scene/component.h"

namespace nyFramework {

/// The client's one scheduler: per-frame callbacks, repeating callbacks, delayed calls and tweens, all known by a key
/// (a text or an object). Callbacks may add and remove entries of every kind, themselves included; what they throw is
/// logged and stops nobody else.
///
/// Each pass runs the entries that exist when it begins: new ones wait for the next frame, removed or replaced ones are
/// left out. Only delayed calls that are due at once still run in the same frame.
///
/// Without a live hub every registration is ignored. All belongs to the main thread; only doUpdate may be called from
/// others.
class ny_update final : public engine::Component {
  public:
    ny_update();
    ~ny_update() override;

    /// A live hub on its own surviving object, replacing the one before.
    static ny_update& make();
    /// One frame. The world does it; tests may do it by hand.
    static void Step(float seconds);

    static inline float TimeScale = 1;
    /// Seconds of all frames so far. After days of running a float would no longer count a single frame.
    static inline double TotalTime = 0;

    /// Every frame from the next pass on. A key that is registered again gets the new callback and moves to the end.
    /// `error_remove`: the first exception removes it.
    static void doUpdate(const engine::Key& key, std::function<void(float seconds)> callback, bool error_remove = true);
    static void RemoveUpdate(const engine::Key& key);

    /// tick(0) at once, then a tick each `interval` seconds: `count` calls in all, or for ever when it is 0 or less.
    static void doInterval(const engine::Key& key, std::function<void(int number)> tick, float interval, int count = 0);
    static void RemoveInterval(const engine::Key& key);

    /// Several calls may wait under one key.
    static void doLater(const engine::Key& key, std::function<void()> action, float delay);
    static void ClearLater(const engine::Key& key);

    /// Runs a value from 0 to 1; several tweens may share a key. None while there is no hub.
    static TweenerPtr Tweener(const engine::Key& key, std::function<void(float value)> update, float duration,
                              float delay = 0, std::function<void()> finish = {});
    static void RemoveTweener(const engine::Key& key, const TweenerPtr& tween);
    /// Stops all tweens of the key; their finish callbacks don't run.
    static void ClearTweener(const engine::Key& key);

    /// Ends all that waits under the key: per-frame, repeating and delayed calls, and tweens.
    static void Clear(const engine::Key& key);

    static void doApplicationQuit(const engine::Key& key, std::function<void()> callback);
    /// Runs an action, if there is one; what it throws is logged.
    static void TryRun(const std::function<void()>& action);

  protected:
    /// Before anything in its scene starts, so that nobody's first registration is lost.
    void created() override;
    void update(float seconds) override;
    void destroyed() override;

  private:
    struct Tables;
    struct data_update;
    struct data_interval;
    template <class Entry>
    using Entries = std::vector<std::shared_ptr<Entry>>;

    void retire();
    /// Runs what `fill` finds under the lock.
    template <class Entry, class Fill, class Visit>
    void pass(Entries<Entry>& memory, Fill fill, Visit visit);
    void tweenPass(float seconds);
    void updatePass(float seconds);
    void intervalPass();
    void laterPass();
    void quit();
    void census();

    /// Guards `ins` and the tables; never held while a callback runs or dies.
    static inline std::mutex lock;
    static inline ny_update* ins = nullptr;

    std::unique_ptr<Tables> tables;
    /// Kept from frame to frame, so that a quiet frame allocates nothing.
    Entries<ny_tweener> tweenMemory;
    Entries<data_update> updateMemory;
    Entries<data_interval> intervalMemory;
};

/// The key of everything that its owner has waiting in the frame hub; all of it ends with the owner. A copied owner has
/// timers of his own.
class Timers {
  public:
    Timers() = default;
    Timers(const Timers&) {}
    Timers& operator=(const Timers&) { return *this; }
    ~Timers() { clear(); }

    const engine::Identity& identity() const { return identity_; }
    void clear() const { ny_update::Clear(*this); }

  private:
    engine::Identity identity_;
};

}  // namespace nyFramework
