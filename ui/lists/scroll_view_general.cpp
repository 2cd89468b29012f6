/*
 * Adds opening, closing and dragging to a pool of cells whose positions it never sets. The dragged
 * rectangle is optional: without it there is no drag_, and the calls that move it do nothing.
 */
#include "ui/lists/scroll_view_general.h"

#include <algorithm>
#include <cmath>

LayoutList::LayoutList(engine::Node& content, engine::Node* cell, engine::Node* moved, std::function<ItemPtr()> make)
    : ItemPool(content, cell, std::move(make)), transRemove(moved), viewport_(moved ? moved->parent() : nullptr) {
    if (!moved) return;
    const auto limits = [this] { return ListDrag::Limits{-GetDistance(), GetDistance()}; };
    drag_ = std::make_unique<ListDrag>(ListDrag::Options{.moved = transRemove,
                                                         .viewport = viewport_,
                                                         .vertical = [this] { return setView.Horizontal; },
                                                         .limits = limits});
}

void LayoutList::Open() {
    for (const ItemPtr& item : ItemList) item->Open();
}

void LayoutList::Close() {
    for (const ItemPtr& item : ItemList) item->Close();
}

void LayoutList::Destory() {
    ItemPool::Destory();
    if (drag_) drag_->stop();
}

float LayoutList::excess() const {
    const engine::Vec2 more = transRemove->size() - viewport_->size();
    return setView.Horizontal ? more.y : more.x;
}

float LayoutList::GetDistance() const {
    // Half, because the rectangle is centred: 800 in a viewport of 500 may lie 150 to either side.
    // It reads the rectangle unchecked, so the list must have one.
    return std::abs(excess()) / 2;
}

void LayoutList::SetRect(float point) {
    if (drag_) drag_->jumpTo(std::clamp(point, -GetDistance(), GetDistance()));
}

void LayoutList::SetResetRect(bool low) {
    // In that example low gives 150, which lifts the rectangle until its lower end shows.
    if (drag_) SetRect(excess() * (low ? .5f : -.5f));
}
