#pragma once

#include <functional>
#include <optional>

#include "core/hub/frame_hub.h"
#include "engine/scene/node.h"
#include "ui/touch/ny_toucher.h"

/// Lets a finger move a list of rows up and down. Past an end they follow it less and less; once it has let go they fly
/// on, and glide back to the end.
class RowDrag {
  public:
    /// Where the outermost rows stand, and where they may rest.
    struct Edges {
        float topShow, bottomShow, topLimit, bottomLimit;
    };
    struct Options {
        engine::Ref<engine::Node> content;
        /// Catches the finger.
        engine::Ref<engine::Node> list;
        std::function<bool()> dragable;
        /// None while no row has its place.
        std::function<std::optional<Edges>()> edges;
        std::function<void()> touched, moved;
    };

    explicit RowDrag(Options options);
    ~RowDrag();
    RowDrag(const RowDrag&) = delete;
    RowDrag& operator=(const RowDrag&) = delete;

    const engine::Identity& identity() const { return timers_.identity(); }
    /// Ends whatever movement is under way.
    void stop();
    /// A finger moves the rows.
    bool held() const { return held_; }

  private:
    void touch();
    void letGo();
    void moveBy(float way);
    float wayToLimit() const;
    void returnToLimit();

    nyFramework::Timers timers_;
    Options options_;
    engine::Ref<ny_toucher> toucher_;
    std::uint64_t onDown_, onBegin_, onMove_, onUp_;
    bool held_ = false, outside_ = false;
    float lastStep_ = 0;
};
