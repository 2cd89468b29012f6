#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/elements/controls.h"
#include "ui/look/tweens.h"
#include "ui/touch/ny_toucher.h"

/// Where the content lies when each of its children is in the middle, in the children's order.
std::vector<engine::Vec2> centresOf(const engine::ScrollRect& rect);

/// Pages side by side; a swipe moves on by one.
class ScrollPage {
  public:
    ScrollPage(engine::ScrollRect& rect, std::function<void(int)> pageChange);
    ~ScrollPage();
    ScrollPage(const ScrollPage&) = delete;
    ScrollPage& operator=(const ScrollPage&) = delete;

    /// For whoever needs no page object: it lives with the rectangle. The first page is not reported.
    static void Register(engine::ScrollRect& rect, std::function<void(int)> page);

    void MoveTo(int index);
    int curIndex = -1;

  private:
    void swiped(float way);

    std::function<void(int)> pageChange;
    engine::Ref<ny_toucher> toucher_;
    std::uint64_t onUp_;
    std::shared_ptr<tweenPosition> tweener;
    std::vector<engine::Vec2> centerList;
};
