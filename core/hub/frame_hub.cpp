/*
 * Drives per-frame callbacks, repeating ticks, delayed calls and tweens from a single hub, the one
 * in `ins`. Step advances the scaled time and then runs tweens, updates, intervals and delayed
 * calls in this order. Entries are fetched under the lock and called after it is released, so a
 * callback may register or remove others. Whatever is removed is marked or cleared, which lets a
 * running pass skip it. Without a hub, registrations are dropped. Removed tweens wait in a pool to
 * be used again.
 */
#include "core/hub/frame_hub.h"

#include <algorithm>
#include <atomic>
#include <deque>
#include <iterator>
#include <optional>
#include <vector>

#include "core/tools/guard.h"
#include "core/tools/loger.h"
#include "core/tools/ordered_map.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"

namespace nyFramework {

using engine::Key;
using Guard = std::lock_guard<std::mutex>;

// `isRemove` is set under the lock but read by the pass without it, hence the atomic.
struct ny_update::data_update {
    Key key;
    std::function<void(float)> event_update;
    bool error_remove;
    std::atomic<bool> isRemove = false;
};

// `lastTime` is when the last tick was due, not when it ran. A `totalCount` below 1 means without
// end.
struct ny_update::data_interval {
    Key key;
    std::function<void(int)> event_interval;
    double lastTime;
    float interval;
    int totalCount, curCount = 0;
    bool isRemove = false;
};

namespace {

struct data_Later {
    Key key;
    std::function<void()> event_later;
    double endTime;
};

template <class Entry>
using Table = OrderedMap<Key, std::shared_ptr<Entry>>;

/// Puts an entry under its key, or takes the key away; the old entry is handed out marked as removed.
template <class Entry>
std::shared_ptr<Entry> replace(Table<Entry>& table, const Key& key, std::shared_ptr<Entry> next) {
    std::shared_ptr<Entry> old;
    if (next)
        old = std::exchange(table[key], std::move(next));
    else if (auto taken = table.take(key))
        old = std::move(*taken);
    // A pass that has already fetched the entry sees the mark and leaves it out.
    if (old) old->isRemove = true;
    return old;
}

}  // namespace

struct ny_update::Tables {
    Table<data_update> event_update;
    Table<data_interval> event_interval;
    /// By due time, the next one last; of those due together the oldest is last.
    std::vector<data_Later> event_later;
    // A key may own several tweens at once, whereas a second update or interval under a key
    // replaces the first.
    OrderedMap<Key, std::vector<TweenerPtr>> tweener_list;
    std::deque<TweenerPtr> tweener_pool;
    OrderedMap<Key, std::function<void()>> event_application_quit;

    /// The oldest idle tween. One that somebody still holds is left to him: he might stop what is no longer his.
    TweenerPtr takeTween() {
        const auto idle = std::find_if(tweener_pool.begin(), tweener_pool.end(),
                                       [](const TweenerPtr& tween) { return tween.use_count() == 1; });
        // A new tween joins the pool only when it is removed, so the pool grows with the number of
        // tweens that run together.
        if (idle == tweener_pool.end()) return std::make_shared<ny_tweener>();
        TweenerPtr tween = std::move(*idle);
        tweener_pool.erase(idle);
        return tween;
    }
};

// In the functions below, what is declared before the guard dies after it: a dying callback may call the hub.

// --- life ---

ny_update::ny_update() : tables(std::make_unique<Tables>()) {}
ny_update::~ny_update() {
    retire();
}

ny_update& ny_update::make() {
    const engine::Ref<engine::Node> node = engine::Node::make("ny_update");
    ny_update& hub = node->add<ny_update>();
    engine::World::instance().keepAlive(*node);
    return hub;
}

void ny_update::created() {
    engine::Ref<ny_update> before;
    {
        const Guard guard(lock);
        before = std::exchange(ins, this);
    }
    // Done after the lock is released, because the old hub's retire takes the same mutex, which a
    // thread cannot lock twice. `ins` already points to the new hub, so retire leaves it in place.
    if (before) before->node().destroy();
    engine::World::instance().keepAlive(node());
    engine::World::instance().onQuit([hub = engine::Ref(this)] {
        if (hub) hub->quit();
    });
    // The hub is its own key here. The census runs at once and then every 5 seconds of scaled
    // time.
    doInterval(
        *this, [this](int) { census(); }, 5);
}

void ny_update::destroyed() {
    retire();
}

// Called by destroyed and again by the destructor; the second time the tables are empty and
// nothing is left to do. The full tables are swapped out under the lock and die after it, since
// dying callbacks may call the hub.
void ny_update::retire() {
    auto dead = std::make_unique<Tables>();
    {
        const Guard guard(lock);
        if (ins == this) ins = nullptr;
        std::swap(tables, dead);
    }
    // A pass may be running: nothing of this hub goes on.
    for (const auto& [key, entry] : dead->event_update) entry->isRemove = true;
    for (const auto& [key, entry] : dead->event_interval) entry->isRemove = true;
    for (const auto& [key, tweens] : dead->tweener_list)
        for (const TweenerPtr& tween : tweens) tween->Clear();
}

void ny_update::quit() {
    Loger::Debug("============ 退出");
    std::vector<std::function<void()>> callbacks;
    {
        // Only copying happens under the lock: a quit callback that calls the hub would otherwise
        // wait for itself.
        const Guard guard(lock);
        for (const auto& [key, callback] : tables->event_application_quit) callbacks.push_back(callback);
    }
    // Each callback has its own try, so one that fails does not keep the others from running.
    for (const auto& callback : callbacks) try {
            if (callback) callback();
        } catch (...) {
            // Nobody is left to deal with it.
        }
}

void ny_update::census() {
    std::string text;
    {
        const Guard guard(lock);
        const auto names = [&text](const char* title, const auto& table, const auto& tail) {
            text += title;
            for (const auto& [key, entry] : table) text += "[" + key.describe() + tail(entry) + "],";
        };
        const auto nothing = [](const auto&) { return std::string(); };
        std::size_t tweenCount = 0;
        for (const auto& [key, tweens] : tables->tweener_list) tweenCount += tweens.size();
        // Starts the text anew with the totals, like "uc:2, ic:1, lc:0, tc:3". The keys follow,
        // and for tweens an ending such as "_3" tells how many the key owns.
        text = "uc:" + std::to_string(tables->event_update.size()) +
               ", ic:" + std::to_string(tables->event_interval.size()) +
               ", lc:" + std::to_string(tables->event_later.size()) + ", tc:" + std::to_string(tweenCount) + " \n";
        names("update: ", tables->event_update, nothing);
        names("\ninterval: ", tables->event_interval, nothing);
        names("\ntweener: ", tables->tweener_list,
              [](const auto& tweens) { return "_" + std::to_string(tweens.size()); });
    }
    Loger::Debug(text);
}

// --- the frame ---

void ny_update::update(float seconds) {
    // A hub that has been replaced but still gets frames must not step, or time would advance
    // twice in a frame.
    if (ins == this) Step(seconds);
}

void ny_update::Step(float seconds) {
    // Held for the whole step, so all four passes run on the same hub even if a callback puts
    // another in place.
    ny_update* const hub = ins;
    if (!hub) return;
    const float scaled = seconds * TimeScale;
    // Advanced before the passes, which compare due times with it. With a TimeScale of 0.5 a frame
    // of 0.02 seconds adds 0.01.
    TotalTime += scaled;
    hub->tweenPass(scaled);
    hub->updatePass(scaled);
    hub->intervalPass();
    hub->laterPass();
}

template <class Entry, class Fill, class Visit>
void ny_update::pass(Entries<Entry>& memory, Fill fill, Visit visit) {
    // The vector is moved out to reuse its storage from frame to frame. A pass started from within
    // a callback finds an empty one and does not disturb this loop.
    Entries<Entry> entries = std::move(memory);
    {
        const Guard guard(lock);
        fill(entries);
    }
    for (const auto& entry : entries) visit(*entry);
    // Until here the entries are kept alive, even removed ones. A tween removed during the pass
    // therefore has a second holder, and takeTween will not hand it out before the pass is over.
    entries.clear();
    memory = std::move(entries);
}

void ny_update::tweenPass(float seconds) {
    const auto fill = [this](Entries<ny_tweener>& all) {
        for (const auto& [key, tweens] : tables->tweener_list) all.insert(all.end(), tweens.begin(), tweens.end());
    };
    // A tween that is removed meanwhile has no callbacks left.
    pass(tweenMemory, fill, [&](ny_tweener& tween) { tween.tweenUpdate(seconds); });
}

void ny_update::updatePass(float seconds) {
    const auto fill = [this](Entries<data_update>& all) {
        for (const auto& [key, entry] : tables->event_update) all.push_back(entry);
    };
    pass(updateMemory, fill, [&](data_update& entry) {
        // Tested just before the call, as an earlier callback of the same pass may have removed
        // this one.
        if (entry.isRemove) return;
        const bool well = guarded("per-frame callback", entry.key, [&] { entry.event_update(seconds); });
        // A callback that fails stays registered unless it was added with `error_remove`.
        if (!well && entry.error_remove) RemoveUpdate(entry.key);
    });
}

void ny_update::intervalPass() {
    const auto fill = [this](Entries<data_interval>& all) {
        for (const auto& [key, entry] : tables->event_interval) all.push_back(entry);
    };
    pass(intervalMemory, fill, [](data_interval& entry) {
        const double due = entry.lastTime + entry.interval;
        if (entry.isRemove || TotalTime < due) return;
        // Counted from the due time, so delays do not add up: with an interval of 1 and a last
        // tick at 10, a frame at 11.3 ticks and the next is due at 12, not 12.3. After a long
        // frame the missed ticks follow one per frame.
        entry.lastTime = due;
        entry.curCount++;
        // The call made by doInterval counts as well. With a total of 3 the callback hears 0, 1
        // and 2, and the third due time only removes the entry.
        if (entry.totalCount >= 1 && entry.curCount >= entry.totalCount)
            RemoveInterval(entry.key);
        else
            guarded("repeating callback", entry.key, [&] { entry.event_interval(entry.curCount); });
    });
}

void ny_update::laterPass() {
    // Takes one call at a time and looks at the queue afresh, since each call may add or clear
    // others. A call added without delay during the pass is due at once and still runs in it.
    for (;;) {
        std::optional<data_Later> next;
        {
            const Guard guard(lock);
            auto& queue = tables->event_later;
            if (queue.empty() || TotalTime < queue.back().endTime) return;
            next = std::move(queue.back());
            queue.pop_back();
        }
        Loger::Debug("LayerLogic:" + next->key.describe());
        guarded("delayed call", next->key, next->event_later);
    }
}

void ny_update::TryRun(const std::function<void()>& action) {
    if (action) guarded("action", "TryRun", action);
}

// --- registrations ---

void ny_update::doUpdate(const Key& key, std::function<void(float)> callback, bool error_remove) {
    auto entry = std::make_shared<data_update>(key, std::move(callback), error_remove);
    std::shared_ptr<data_update> old;
    const Guard guard(lock);
    if (!ins) return;
    auto& table = ins->tables->event_update;
    old = replace(table, key, std::move(entry));
    // Registering a key again also moves it behind the others, so it runs last in the next pass.
    table.moveToEnd(key);
}

void ny_update::RemoveUpdate(const Key& key) {
    std::shared_ptr<data_update> old;
    const Guard guard(lock);
    if (ins) old = replace(ins->tables->event_update, key, {});
}

void ny_update::doInterval(const Key& key, std::function<void(int)> tick, float interval, int count) {
    const auto entry = std::make_shared<data_interval>(key, std::move(tick), TotalTime, interval, count);
    std::shared_ptr<data_interval> old;
    {
        const Guard guard(lock);
        if (!ins) return;
        old = replace(ins->tables->event_interval, key, entry);
    }
    // The first tick, number 0, comes before this function returns and outside the lock. The local
    // pointer keeps the entry alive if the tick removes its own key.
    entry->event_interval(0);
}

void ny_update::RemoveInterval(const Key& key) {
    std::shared_ptr<data_interval> old;
    const Guard guard(lock);
    if (ins) old = replace(ins->tables->event_interval, key, {});
}

void ny_update::doLater(const Key& key, std::function<void()> action, float delay) {
    data_Later call{key, std::move(action), TotalTime + delay};
    const Guard guard(lock);
    if (!ins) return;
    auto& queue = ins->tables->event_later;
    // Due times fall towards the back. A new call goes in front of those due at the same time,
    // which keeps the older ones nearer the back and so first: into 9, 5, 5, 2 a new 5 is put
    // right after the 9.
    const auto place = std::partition_point(queue.begin(), queue.end(),
                                            [&](const data_Later& other) { return other.endTime > call.endTime; });
    queue.insert(place, std::move(call));
}

void ny_update::ClearLater(const Key& key) {
    std::vector<data_Later> removed;
    const Guard guard(lock);
    if (!ins) return;
    auto& queue = ins->tables->event_later;
    // Stable, because the calls that stay must keep their order by due time.
    const auto first =
        std::stable_partition(queue.begin(), queue.end(), [&](const data_Later& call) { return call.key != key; });
    // Moved out so that the callbacks die after the guard, when they may call the hub again.
    removed.assign(std::move_iterator(first), std::move_iterator(queue.end()));
    queue.erase(first, queue.end());
}

// --- tweens ---

TweenerPtr ny_update::Tweener(const Key& key, std::function<void(float)> update, float duration, float delay,
                              std::function<void()> finish) {
    TweenerPtr tween;
    {
        const Guard guard(lock);
        if (!ins) return nullptr;
        tween = ins->tables->takeTween();
    }
    // A tween from the pool must not keep the curve of its former use.
    tween->_curve_func = nullptr;
    tween->duration = duration;
    tween->delay = delay;
    // The hub holds the tween whenever one of these runs, so a plain pointer is enough and makes no circle.
    using Callback = std::function<void()>;
    tween->event_update = std::make_shared<const Callback>([tween = tween.get(), update = std::move(update)] {
        if (update) update(tween->TweenValue());
    });
    tween->event_finish = std::make_shared<const Callback>([tween = tween.get(), key, finish = std::move(finish)] {
        // The caller's finish runs before the tween is removed, and goes through guarded so that
        // the removal still follows if it fails.
        if (finish) guarded("finish of a tween", key, finish);
        RemoveTweener(key, tween->shared_from_this());
    });
    tween->PlayForwards();
    const Guard guard(lock);
    // Listed only when fully set up, so no pass meets a half-filled tween. If the hub has gone in
    // the meantime, the tween is returned but not driven.
    if (ins) ins->tables->tweener_list[key].push_back(tween);
    return tween;
}

void ny_update::RemoveTweener(const Key& key, const TweenerPtr& tween) {
    if (!tween) return;
    // The argument may refer to a pointer that Clear lets die, so a copy holds the tween to the
    // end. Clear comes before the lock, as the callbacks it drops may call the hub.
    const TweenerPtr kept = tween;
    kept->Clear();
    const Guard guard(lock);
    if (!ins) return;
    auto& table = ins->tables->tweener_list;
    std::vector<TweenerPtr>* const tweens = table.find(key);
    // A tween that is no longer under this key, say because its finish cleared the key, ends here
    // and is not put into the pool twice.
    if (!tweens || !std::erase(*tweens, kept)) return;
    ins->tables->tweener_pool.push_back(kept);
    if (tweens->empty()) table.take(key);
}

void ny_update::ClearTweener(const Key& key) {
    std::vector<TweenerPtr> tweens;
    {
        const Guard guard(lock);
        if (!ins) return;
        if (auto taken = ins->tables->tweener_list.take(key)) tweens = std::move(*taken);
    }
    // Cleared between the two locks and pooled afterwards, so what waits in the pool carries no
    // callbacks.
    for (const TweenerPtr& tween : tweens) tween->Clear();
    const Guard guard(lock);
    if (ins) std::ranges::copy(tweens, std::back_inserter(ins->tables->tweener_pool));
}

// --- ends ---

void ny_update::Clear(const Key& key) {
    // The quit callback of the key is not touched and stays registered.
    RemoveUpdate(key);
    RemoveInterval(key);
    ClearLater(key);
    ClearTweener(key);
}

void ny_update::doApplicationQuit(const Key& key, std::function<void()> callback) {
    const Guard guard(lock);
    // The swap leaves the former callback in the parameter, which outlives the guard.
    if (ins) std::swap(ins->tables->event_application_quit[key], callback);
}

}  // namespace nyFramework
