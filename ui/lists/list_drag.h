#pragma once

#include <algorithm>
#include <functional>

#include "core/hub/frame_hub.h"
#include "engine/scene/node.h"
#include "ui/touch/ny_toucher.h"

/// Lets a finger move a rectangle along one axis: with a rubber band past the ends, with inertia, and with a spring
/// that brings it back. All lists of cells scroll by it.
class ListDrag {
  public:
    /// Where the rectangle may rest. Ends that lie the wrong way round mean that everything fits: it rests at 0.
    struct Limits {
        float low, high;
        float lowest() const { return std::min(low, 0.f); }
        float highest() const { return std::max(high, 0.f); }
        bool inside(float place) const { return low < place && place < high; }
    };
    struct Options {
        engine::Ref<engine::Node> moved;
        /// Catches the finger.
        engine::Ref<engine::Node> viewport;
        std::function<bool()> vertical;
        std::function<Limits()> limits;
        /// Hears each drag step before it is damped, and the release.
        std::function<void(float place, float step)> stepped{};
        std::function<void()> released{};
        /// Hears every new place.
        std::function<void()> placed{};
    };

    explicit ListDrag(Options options);
    ~ListDrag();
    ListDrag(const ListDrag&) = delete;
    ListDrag& operator=(const ListDrag&) = delete;

    const engine::Identity& identity() const { return timers_.identity(); }
    /// The last drag step, in units per drag event.
    float touchSpeed = 0;
    void stop();
    float place() const;
    void setPlace(float place);
    /// Ends whatever movement is under way.
    void jumpTo(float place);

    void begin();
    void step(engine::Vec2 delta);
    void release();

  private:
    void springBack();

    nyFramework::Timers timers_;
    Options options_;
    engine::Ref<ny_toucher> toucher_;
    std::uint64_t onBegin_, onMove_, onReleased_, onUp_;
};
