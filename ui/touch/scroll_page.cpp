/*
 * Moves the content of a scroll rectangle page by page. The resting places are worked out once, in
 * the constructor; a release is measured against the press, and swiped() turns it into a step for
 * MoveTo(), which starts the tween and reports the page. The content does not follow the finger in
 * between.
 */
#include "ui/touch/scroll_page.h"

#include <algorithm>

namespace {

constexpr float ShortestSwipe = 50, GlideSeconds = .2f;

}  // namespace

std::vector<engine::Vec2> centresOf(const engine::ScrollRect& rect) {
    const engine::Node& content = *rect.content;
    const engine::Vec2 middle = content.parent()->localRect().center(), now = content.localPosition();
    std::vector<engine::Vec2> centres;
    for (const auto& page : content.children()) {
        const engine::Vec2 place = page->localPosition();
        // With the middle at 375, a page at 1125 needs the content at -750. An axis that does not
        // scroll keeps its present value.
        centres.push_back({rect.horizontal ? middle.x - place.x : now.x, rect.vertical ? middle.y - place.y : now.y});
    }
    return centres;
}

ScrollPage::ScrollPage(engine::ScrollRect& rect, std::function<void(int)> changed)
    : pageChange(std::move(changed)), toucher_(ny_toucher::of(rect.node())), centerList(centresOf(rect)) {
    tweener = std::make_shared<tweenPosition>(*rect.content, GlideSeconds);
    // One pager at a time: an earlier one hears nothing any more.
    toucher_->event_down.clear();
    toucher_->event_up.clear();
    // Measured from the press, which may have landed on a button of the page.
    onUp_ = toucher_->event_up.add([this](engine::Vec2 end) { swiped(end.x - toucher_->pressPos.x); });
    MoveTo(0);
}

ScrollPage::~ScrollPage() {
    tweener->Stop();
    if (toucher_) toucher_->event_up.remove(onUp_);
}

void ScrollPage::Register(engine::ScrollRect& rect, std::function<void(int)> page) {
    const auto pages = std::make_shared<ScrollPage>(rect, nullptr);
    // Set only now, because the constructor has already moved to page 0 and would have reported
    // it.
    pages->pageChange = std::move(page);
    // The hook does nothing but own the pager.
    rect.node().onDestroy([pages] {});
}

void ScrollPage::swiped(float way) {
    if (centerList.empty()) return;
    // A way of -80 goes one page on, 80 one back, and 50 or less either way stays.
    const int step = way < -ShortestSwipe ? 1 : way > ShortestSwipe ? -1 : 0;
    MoveTo(std::clamp(curIndex + step, 0, static_cast<int>(centerList.size()) - 1));
}

void ScrollPage::MoveTo(int index) {
    // Also ends a swipe beyond the first or last page, which swiped() has clamped to the current
    // index.
    if (index < 0 || index >= static_cast<int>(centerList.size()) || index == curIndex) return;
    curIndex = index;
    tweener->MoveTo(centerList[static_cast<std::size_t>(index)]);
    // Kept alive: whoever hears it may end the pager.
    if (const auto changed = pageChange) changed(index);
}
