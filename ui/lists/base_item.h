#pragma once

#include <functional>
#include <string>

#include "engine/base/data.h"
#include "engine/scene/node.h"

/// A list's cell, or any part of a panel that occurs several times.
class BaseItem {
  public:
    virtual ~BaseItem() = default;

    engine::Ref<engine::Node> gameObject;
    /// Hears what the cell reports; set by its owner.
    std::function<void(const std::string& event, const engine::Data& data)> SendAction;
    /// The cell's position, set by its owner.
    int Count = 0;

    virtual void Structure(engine::Node& view) {
        gameObject = view;
        Awake();
    }
    /// Finds the cell's controls; once for each view.
    virtual void Awake() = 0;
    virtual void Open() { gameObject->setActive(true); }
    virtual void Close() { gameObject->setActive(false); }
    virtual void Clear() {}
    virtual void Destory() {}
    /// The cell goes back to its list's pool.
    virtual void OnRecycle() { gameObject->setActive(false); }
    virtual void ReceiveEvent(const std::string& /*event*/, const engine::Data& /*data*/) {}

    void SendEvent(const std::string& event, const engine::Data& data = {}) {
        // Kept alive: whoever hears it may clear the list, or close its panel.
        const auto heard = SendAction;
        heard(event, data);
    }
};
