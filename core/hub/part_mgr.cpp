/*
 * Delivers part events to the listeners registered for them, in the order in which the listeners
 * first came. One table maps each listener to an entry with its actions by event. Event first
 * collects the entries concerned and then calls them, checking each again, because a callback may
 * add, remove or destroy listeners on the way.
 */
#include "core/hub/part_mgr.h"

#include <map>
#include <memory>
#include <vector>

#include "core/tools/guard.h"
#include "core/tools/loger.h"
#include "core/tools/ordered_map.h"
#include "engine/base/key.h"

struct PartMgr::Listener {
    IPartListener* listener;
    // The presence of an event here is the registration, even when its action is empty. Shared, so
    // that an action may replace or remove itself while it runs.
    std::map<PartEvent, std::shared_ptr<const Action>> actions;

    /// The table outlives the parts, which live until the process ends.
    static OrderedMap<engine::Key, std::shared_ptr<Listener>>& table() {
        static auto& eDict = *new OrderedMap<engine::Key, std::shared_ptr<Listener>>;
        return eDict;
    }
};

IPartListener::~IPartListener() {
    // The identity is still alive in this body, so the entry can be found by its key.
    PartMgr::ClearListener(*this);
}

void PartMgr::AddListener(IPartListener& listener, PartEvent e, Action action) {
    std::shared_ptr<Listener>& entry = Listener::table()[listener];
    // A new key starts with a null pointer; a known listener keeps its entry and its place.
    if (!entry) entry = std::make_shared<Listener>(&listener);
    entry->actions[e] = std::make_shared<const Action>(std::move(action));
}

void PartMgr::RemoveListener(IPartListener& listener, PartEvent e) {
    // The entry stays, even without actions, which keeps the place for a later registration.
    if (const auto* entry = Listener::table().find(listener)) (*entry)->actions.erase(e);
}

void PartMgr::ClearListener(IPartListener& listener) {
    // A delivery may still hold the entry: without actions it is passed over.
    if (const auto entry = Listener::table().take(listener)) (*entry)->actions.clear();
}

void PartMgr::Event(PartEvent e, const engine::Data& data) {
    // Holding the entries keeps them valid when a callback changes the table.
    std::vector<std::shared_ptr<Listener>> heard;
    for (const auto& [key, entry] : Listener::table())
        if (entry->actions.contains(e)) heard.push_back(entry);
    for (const auto& entry : heard) {
        const auto registered = entry->actions.find(e);
        if (registered == entry->actions.end()) continue;
        // Taken before the action, which may destroy the listener; the error message below still
        // needs the type.
        const std::type_info& type = typeid(*entry->listener);
        try {
            if (const auto action = registered->second; *action) (*action)();
            // Asked again, since the action may have removed or destroyed the listener. If the
            // action throws, this call is left out.
            if (entry->actions.contains(e)) entry->listener->OnPartEvent(e, data);
        } catch (...) {
            Loger::Error("PartEvent Error:" + typeName(type));
            logFailure(eventName(e));
        }
    }
    if (!heard.empty()) Loger::Debug("PartEvent: " + std::string(eventName(e)));
}
