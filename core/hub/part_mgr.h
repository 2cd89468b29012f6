#pragma once

#include <functional>

#include "core/hub/part_event.h"
#include "engine/base/data.h"
#include "engine/base/identity.h"

/// Whoever hears part events: the parts and the panels. One that dies is taken off the bus by itself.
class IPartListener {
  public:
    IPartListener() = default;
    IPartListener(const IPartListener&) = delete;
    IPartListener& operator=(const IPartListener&) = delete;
    virtual ~IPartListener();
    /// Called for the registered events only, after the event's own action.
    virtual void OnPartEvent(PartEvent e, const engine::Data& data) = 0;

    const engine::Identity& identity() const { return identity_; }

  private:
    engine::Identity identity_;
};

/// The bus of part events. Main thread only.
class PartMgr {
  public:
    using Action = std::function<void()>;

    /// One action for each listener and event, the last one given; it may be empty.
    static void AddListener(IPartListener& listener, PartEvent e, Action action = {});
    /// The listener keeps its place in the order.
    static void RemoveListener(IPartListener& listener, PartEvent e);
    static void ClearListener(IPartListener& listener);
    /// Tells all that are registered now. What one of them throws is logged and stops nobody else.
    static void Event(PartEvent e, const engine::Data& data = {});

  private:
    struct Listener;
};
