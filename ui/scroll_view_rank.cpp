/*
 * Places a list of sections one after another inside a scrolled content node and sizes the content
 * to hold them. Init() and Add() fill the list, SetViewMethod() gives the sections their places,
 * and the drag asks GetDistance() how far it may go. A change to the list or to setView moves
 * nothing until SetViewMethod() runs again.
 */
#include "ui/scroll_view_rank.h"

#include <algorithm>

ScrollView_Rank::ScrollView_Rank(engine::Node& content) : content_(content), viewport_(content.parent()) {
    // The callbacks read setView and the sizes when they are called, so later changes count. They
    // hold `this`, which has to stay at its address while the drag can call them.
    drag_ = std::make_unique<ListDrag>(ListDrag::Options{.moved = content_,
                                                         .viewport = viewport_,
                                                         .vertical = [this] { return setView.Horizontal; },
                                                         .limits =
                                                             [this] {
                                                                 return ListDrag::Limits{0, GetDistance()};
                                                             },
                                                         .stepped = {},
                                                         .released = {},
                                                         .placed = {}});
}

void ScrollView_Rank::Init() {
    for (const auto& child : content_->children()) ItemList.emplace_back(child.get());
}

void ScrollView_Rank::Add(engine::Node& section, int index) {
    const engine::Ref<engine::Node> added = section;
    if (std::find(ItemList.begin(), ItemList.end(), added) != ItemList.end()) return;
    const int count = static_cast<int>(ItemList.size());
    // A negative or too large index appends: with three sections, -1 and 9 both insert at 3.
    ItemList.insert(ItemList.begin() + (index < 0 ? count : std::min(index, count)), added);
}

void ScrollView_Rank::Remove(engine::Node& section) {
    std::erase(ItemList, engine::Ref<engine::Node>(section));
}

void ScrollView_Rank::SetViewMethod() {
    drag_->stop();
    // With setView.Horizontal the sections run downwards, otherwise to the right.
    float cursor = setView.Horizontal ? setView.paddingtop : setView.paddingleft;
    for (const engine::Ref<engine::Node>& section : ItemList) {
        if (!section) continue;
        const engine::Vec2 size = section->size();
        if (setView.Horizontal) {
            section->setLocalPosition({setView.paddingleft, -cursor});
            // Two sections 100 high, with paddings of 5 and a spacing of 10, lie at -5 and -115;
            // the content becomes 230 high.
            cursor += size.y + setView.spacing.y;
        } else {
            section->setLocalPosition({cursor, -setView.paddingtop});
            cursor += size.x + setView.spacing.x;
        }
    }
    const engine::Vec2 now = content_->size();
    content_->setSize(setView.Horizontal ? engine::Vec2{now.x, cursor + setView.paddingbottom}
                                         : engine::Vec2{cursor + setView.paddingright, now.y});
}

float ScrollView_Rank::GetDistance() const {
    // Negative when the content is smaller than the viewport.
    const engine::Vec2 more = content_->size() - viewport_->size();
    return setView.Horizontal ? more.y : more.x;
}
