/*
 * Connects components with listeners through two shared tables: one holds a listener for each type
 * and event, the other the living components of each type. A component enters itself when created,
 * reports its life events through CallEvent and leaves when destroyed.
 */
#include "core/hub/behaviour.h"

#include <map>

#include "core/tools/loger.h"

namespace nyFramework {

struct ny_Behaviour::Tables {
    using SharedListener = std::shared_ptr<const Listener>;

    std::map<std::string, std::map<std::string, SharedListener>> _eventListener;
    std::map<std::string, std::vector<engine::Ref<ny_Behaviour>>> _monoDict;

    SharedListener find(const std::string& type, const std::string& event) const {
        const auto events = _eventListener.find(type);
        if (events == _eventListener.end()) return nullptr;
        // The shared pointer is handed out by value, so a listener that removes or replaces itself
        // stays alive until it returns.
        const auto listener = events->second.find(event);
        return listener == events->second.end() ? nullptr : listener->second;
    }
};

ny_Behaviour::Tables& ny_Behaviour::tables() {
    static Tables& all = *new Tables;  // outlives the scene
    return all;
}

ny_Behaviour::~ny_Behaviour() {
    // Covers a component that dies without destroyed having run; after destroyed it finds nothing
    // more to remove.
    forget();
}

void ny_Behaviour::AddListener(const std::string& mType, const std::string& event, Listener listener) {
    tables()._eventListener[mType][event] = std::make_shared<const Listener>(std::move(listener));
}

void ny_Behaviour::RemoveListener(const std::string& mType) {
    tables()._eventListener.erase(mType);
}

void ny_Behaviour::RemoveListener(const std::string& mType, const std::string& event) {
    const auto events = tables()._eventListener.find(mType);
    if (events != tables()._eventListener.end()) events->second.erase(event);
}

void ny_Behaviour::CallEvent(ny_Behaviour& component, const std::string& event) {
    Loger::Debug(component.mType + " >> " + event);
    if (const auto listener = tables().find(component.mType, event)) (*listener)(component);
}

void ny_Behaviour::CallEvent(const std::string& mType, const std::string& event) {
    const auto listener = tables().find(mType, event);
    const auto living = tables()._monoDict.find(mType);
    if (!listener || living == tables()._monoDict.end()) return;
    // Runs over a copy, as a listener may create or destroy components. Those destroyed meanwhile
    // test empty and are skipped, new ones are not visited.
    for (const auto& component : std::vector(living->second))
        if (component) (*listener)(*component);
}

void ny_Behaviour::created() {
    // Entered before "Awake", so a listener that calls an event for the whole type reaches this
    // component too.
    tables()._monoDict[mType].push_back(this);
    CallEvent(*this, "Awake");
}

void ny_Behaviour::destroyed() {
    // Told first and removed afterwards, so the component is still listed while its "Destroy"
    // listener runs.
    CallEvent(*this, "Destroy");
    forget();
}

void ny_Behaviour::forget() {
    const auto living = tables()._monoDict.find(mType);
    if (living != tables()._monoDict.end())
        std::erase_if(living->second, [this](const auto& other) { return !other || other.get() == this; });
}

}  // namespace nyFramework
