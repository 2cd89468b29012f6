#pragma once

#include <vector>

#include "core/hub/frame_hub.h"
#include "engine/elements/controls.h"
#include "ui/touch/ny_toucher.h"

enum class ScrollDir { Horizontal, Vertical };

/// The finger pushes the content of a scroll rectangle about. Once it lets go, the child nearest to the middle glides
/// there. The children lie in a layout, whose gaps count.
class ScrollRectCenter {
  public:
    explicit ScrollRectCenter(engine::Node& object, ScrollDir dir = ScrollDir::Horizontal);
    ~ScrollRectCenter();
    ScrollRectCenter(const ScrollRectCenter&) = delete;
    ScrollRectCenter& operator=(const ScrollRectCenter&) = delete;

    float MoveToCenterSpeed = 10;

    /// None while the finger drags.
    engine::Node* CurCenterChildItem() const;
    /// Where the content lies when each child is in the middle.
    const std::vector<float>& childrenPos() const { return _childrenPos; }
    const engine::Identity& identity() const { return timers_.identity(); }

  private:
    void record(const engine::Node& object);
    void OnBeginDrag();
    void OnEndDrag();
    void glide(float seconds);

    ScrollDir Dir;
    engine::Ref<engine::ScrollRect> _scrollView;
    engine::Ref<engine::Node> _content;
    engine::Ref<ny_toucher> DaToucher;
    std::uint64_t onBegin_ = 0, onMove_ = 0, onEnd_ = 0;
    std::vector<float> _childrenPos;
    int _curCenterChildIndex = -1;
    nyFramework::Timers timers_;
};

/// Snaps a scroll rectangle to its children: after a slow drag to the nearest one, after a quick swipe to the other.
struct CenterOnChild {
    /// Whoever listened to the rectangle's toucher before is not told any more.
    static void Register(engine::ScrollRect& rect);
    static void Cancel(engine::ScrollRect& rect);
};

/// An object with its children, in order.
struct AlignCenter {
    explicit AlignCenter(engine::Node& parent);

    engine::Ref<engine::Node> transform;
    std::vector<engine::Ref<engine::Node>> itemlist;
};
