/*
 * Keeps a timer for each line, found by the key of the line's node, and lays the lines out again
 * whenever one comes or goes. A new line first pushes out the oldest ones over the limit, then
 * gets its place and its timer. When the timer runs out, the line is recycled, the rest move up,
 * and ended is told; lines that are pushed out or cleared don't reach ended.
 */
#include "social/rooms/broad_cast_list.h"

#include <algorithm>
#include <utility>

BroadCastList::BroadCastList(engine::Node& content, engine::Node& cell, const SetView& view, const Limits& limits,
                             std::function<ItemPtr()> make)
    : ItemPool(content, &cell, std::move(make)), mSetView(view), limits_(limits) {
    hangFromCorner(content, {0, 1});
    hangFromCorner(cell, {.5f, .5f});
    content.setOffset({});
}

void BroadCastList::added(BaseItem& item) {
    while (ItemList.size() > limits_.most) end(*ItemList.front());
    SetViewMethod();
    RecycleTime(item);
}

void BroadCastList::RecycleTime(const BaseItem& item) {
    nyFramework::Timers& life = lives_[*item.gameObject];
    // Drops the earlier timer, or the line would still go at its old time.
    life.clear();
    const auto over = [this, &item] {
        end(item);
        SetViewMethod();
        ended();
    };
    nyFramework::ny_update::doLater(life, over, limits_.seconds);
}

// Leaves layout and ended to the caller, so that several lines can go before one new layout.
void BroadCastList::end(const BaseItem& item) {
    lives_.erase(*item.gameObject);
    const auto place = std::ranges::find(ItemList, &item, &ItemPtr::get);
    if (place == ItemList.end()) return;
    // A copy keeps the line alive between its removal from the list and recycle.
    const ItemPtr gone = *place;
    ItemList.erase(place);
    recycle(gone);
}

void BroadCastList::Clear() {
    // Timers go first, so that none is left to end a line that has been recycled.
    lives_.clear();
    if (!transContent) return;
    ItemPool::Clear();
    transContent->setOffset({});
}

void BroadCastList::Destory() {
    lives_.clear();
    ItemPool::Destory();
}

void BroadCastList::SetViewMethod() {
    engine::Vec2 all;
    for (std::size_t i = 0; i < ItemList.size(); ++i) {
        const GridPlace place = gridPlace(mSetView, goItem->size(), static_cast<int>(i) + 1);
        ItemList[i]->gameObject->setLocalPosition(place.position);
        // The size grows with each line, so the last one leaves that of the whole list.
        all = place.contentSize;
    }
    const bool full = mSetView.ShowState && ItemList.size() >= static_cast<std::size_t>(mSetView.ShowNumber);
    const engine::Vec2 window = transContent->parent()->size();
    if (!full)
        transContent->setOffset({});
    else
        transContent->setOffset(mSetView.Horizontal ? engine::Vec2{0, all.y - window.y}
                                                    : engine::Vec2{window.x - all.x, 0});
}
