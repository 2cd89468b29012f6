/*
 * Brings a child of a scroll rectangle to the middle after a drag, in two independent ways.
 * ScrollRectCenter works out the resting places from the layout once, follows the finger, and then
 * glides frame by frame to the closest place. CenterOnChild takes the places from centresOf(),
 * keeps its state in the toucher's listeners and leaves the movement to a tween. Both move the
 * content by the steps that ny_toucher reports. AlignCenter only collects a node's children.
 */
#include "ui/touch/centring.h"

#include <algorithm>
#include <cmath>

#include "core/hub/frame_hub.h"
#include "core/tools/loger.h"
#include "engine/scene/layout.h"
#include "ui/look/tweens.h"
#include "ui/touch/scroll_page.h"

using engine::LayoutGroup;
using engine::Vec2;
using nyFramework::ny_update;

namespace {

// A glide ends once it is closer to its target than this.
constexpr float Arrived = .01f;
// A release later than LongestSwipe seconds after the press counts as a slow drag.
constexpr float SnapSeconds = .2f, LongestSwipe = .5f, NoWay = .00001f;
/// Makes a slow drag prefer a neighbour to the child that is in the middle already.
constexpr float Reluctance = 1.5f;

// Drops the part of the step along an axis that the rectangle does not scroll.
void push(const engine::ScrollRect& rect, Vec2 way) {
    rect.content->setLocalPosition(rect.content->localPosition() +
                                   Vec2{rect.horizontal ? way.x : 0, rect.vertical ? way.y : 0});
}

/// What one registered rectangle remembers; its toucher's listeners own it.
struct Snapping {
    engine::Ref<engine::ScrollRect> rect;
    std::shared_ptr<tweenPosition> tween;
    // Sorted by rising x, so an index here is not a child's index: in a row from left to right the
    // last child comes first.
    std::vector<Vec2> centres;
    std::size_t current = 0;
    double pressed = 0;

    // Needs at least one centre, which letGo() checks. With the current centre at 0, a neighbour
    // at -300 and the content at -130, the distances count as 195 and 170, so the neighbour wins
    // though it is farther away. On a tie the lower index stays.
    std::size_t nearest() const {
        const Vec2 now = rect->content->localPosition();
        const auto distance = [&](std::size_t i) {
            const Vec2 way = centres[i] - now;
            return ((rect->horizontal ? std::abs(way.x) : 0) + (rect->vertical ? std::abs(way.y) : 0)) *
                   (i == current ? Reluctance : 1);
        };
        std::size_t best = 0;
        for (std::size_t i = 1; i < centres.size(); ++i)
            if (distance(i) < distance(best)) best = i;
        return best;
    }
    std::size_t swiped() const {
        const bool onward = rect->content->localPosition().x > centres.at(current).x;
        // With a single centre both directions give index 0.
        return onward ? std::min<std::size_t>(1, centres.size() - 1) : 0;
    }
    void letGo(Vec2 end) {
        if (centres.empty()) return;
        const bool slow = std::hypot(end.x, end.y) < NoWay || ny_update::TotalTime - pressed > LongestSwipe;
        current = slow ? nearest() : swiped();
        tween->MoveTo(centres[current]);
    }
};

void forget(ny_toucher& toucher) {
    toucher.event_down.clear();
    toucher.event_move.clear();
    toucher.event_up.clear();
}

}  // namespace

ScrollRectCenter::ScrollRectCenter(engine::Node& object, ScrollDir dir) : Dir(dir) {
    engine::ScrollRect* rect = object.get<engine::ScrollRect>();
    if (!rect) {
        Loger::Error("ScrollRect is null");
        // DaToucher and _content stay empty here; the destructor and CurCenterChildItem() test for
        // that.
        return;
    }
    _scrollView = *rect;
    _content = rect->content;
    DaToucher = ny_toucher::of(object);
    onBegin_ = DaToucher->event_mBegin.add([this](Vec2) { OnBeginDrag(); });
    onMove_ = DaToucher->event_move.add([this](Vec2 way) { push(*_scrollView, way); });
    onEnd_ = DaToucher->event_up.add([this](Vec2) { OnEndDrag(); });
    record(object);
}

ScrollRectCenter::~ScrollRectCenter() {
    if (!DaToucher) return;
    // The listeners hold `this`, so they have to go before the object does. Those of others on the
    // same toucher stay.
    DaToucher->event_mBegin.remove(onBegin_);
    DaToucher->event_move.remove(onMove_);
    DaToucher->event_up.remove(onEnd_);
}

void ScrollRectCenter::record(const engine::Node& object) {
    const LayoutGroup* layout = _content->get<LayoutGroup>();
    if (!layout) {
        Loger::Error("LayoutGroup component is null");
        // Without recorded places the finger still moves the content, but OnEndDrag() starts no
        // glide.
        return;
    }
    const LayoutGroup::Rules& rules = layout->rules();
    const bool across = Dir == ScrollDir::Horizontal;
    if (rules.kind == (across ? LayoutGroup::Kind::Column : LayoutGroup::Kind::Row)) {
        Loger::Error(across ? "Horizontal ScrollView is using VerticalLayoutGroup"
                            : "Vertical ScrollView is using HorizontalLayoutGroup");
        return;
    }
    const auto length = [&](const engine::Node& node) { return across ? node.size().x : node.size().y; };
    // Later children come to the middle as the content moves to the left, or up.
    const float way = across ? -1 : 1, gap = across ? rules.gapX : rules.gapY;
    // Measures from the middle of the rectangle to the start of the next child. In a horizontal
    // one 700 wide, children of 200 and 100 with a gap of 20 give the places 250 and 80. This
    // happens once, in the constructor, so children that are added or resized later do not count.
    float fromFirst = -length(object) / 2;
    for (const auto& child : _content->children()) {
        const float half = length(*child) / 2;
        _childrenPos.push_back(way * (fromFirst + half));
        fromFirst += 2 * half + gap;
    }
}

engine::Node* ScrollRectCenter::CurCenterChildItem() const {
    // The -1 of a running drag becomes the largest size_t and fails the bounds check, which gives
    // null.
    const auto index = static_cast<std::size_t>(_curCenterChildIndex);
    return _content && index < _content->children().size() ? _content->children()[index].get() : nullptr;
}

void ScrollRectCenter::OnBeginDrag() {
    // Ends a glide that still runs, or it would pull the content against the finger.
    ny_update::RemoveUpdate(*this);
    _curCenterChildIndex = -1;
}

void ScrollRectCenter::OnEndDrag() {
    if (_childrenPos.empty()) return;
    const Vec2 place = _content->localPosition();
    const float now = Dir == ScrollDir::Horizontal ? place.x : place.y;
    const auto closest = std::ranges::min_element(_childrenPos, {}, [&](float pos) { return std::abs(pos - now); });
    _curCenterChildIndex = static_cast<int>(closest - _childrenPos.begin());
    ny_update::doUpdate(*this, [this](float seconds) { glide(seconds); });
}

void ScrollRectCenter::glide(float seconds) {
    Vec2 place = _content->localPosition();
    // A reference into `place`, so that changing it below changes the vector that is written back.
    float& now = Dir == ScrollDir::Horizontal ? place.x : place.y;
    const float target = _childrenPos.at(static_cast<std::size_t>(_curCenterChildIndex));
    // Goes a share of the remaining way: at speed 10 and a frame of 1/60 s that is a sixth, so 60
    // units left become 50. The cap of 1 keeps a frame longer than 0.1 s from overshooting.
    now += (target - now) * std::min(1.f, MoveToCenterSpeed * seconds);
    _content->setLocalPosition(place);
    if (std::abs(target - now) < Arrived) ny_update::RemoveUpdate(*this);
}

void CenterOnChild::Register(engine::ScrollRect& rect) {
    const auto snapping = std::make_shared<Snapping>();
    snapping->rect = rect;
    snapping->tween = std::make_shared<tweenPosition>(*rect.content, SnapSeconds);
    snapping->centres = centresOf(rect);
    std::ranges::stable_sort(snapping->centres, {}, &Vec2::x);

    ny_toucher& toucher = ny_toucher::of(rect.node());
    // Has to come before the new listeners are added, since it clears all those of the three
    // events. It also drops the state of an earlier registration.
    forget(toucher);
    toucher.event_down.add([=](Vec2) { snapping->pressed = ny_update::TotalTime; });
    toucher.event_move.add([=](Vec2 way) { push(*snapping->rect, way); });
    toucher.event_up.add([=](Vec2 end) { snapping->letGo(end); });
    // A zero vector counts as a slow drag, so the content starts out by moving to the nearest
    // centre.
    snapping->letGo({});
}

void CenterOnChild::Cancel(engine::ScrollRect& rect) {
    if (ny_toucher* toucher = rect.node().get<ny_toucher>()) forget(*toucher);
}

AlignCenter::AlignCenter(engine::Node& parent) : transform(parent) {
    for (const auto& child : parent.children()) itemlist.emplace_back(*child);
}
