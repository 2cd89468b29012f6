/*
 * A new gift gets a line in the bottom list and an entry in AllList, which gathers its repeats.
 * Once an entry counts more than one and the top list has room, fillTop turns it into a top line,
 * and later repeats go straight to that line. A top line whose time is up calls fillTop through
 * ended, so that waiting entries follow.
 */
#include "social/rooms/barrage_view.h"

#include <algorithm>

namespace {

constexpr float Recycletime = 1;
constexpr std::size_t TopRows = 4, BottomRows = 3;

BroadCastList::Limits limits(const SetView& layout, std::size_t rows) {
    // A ConstrainCout below 1 counts as 1, since a limit of 0 would push out each line on arrival.
    // With 2 and three rows the limit is 6.
    return {Recycletime, static_cast<std::size_t>(std::max(layout.ConstrainCout, 1)) * rows};
}

}  // namespace

VoiceRoom_BarrageView::VoiceRoom_BarrageView(engine::Node& view, const SetView& layout)
    : TopList(view.at("top/Content"), view.at("item"), layout, limits(layout, TopRows)),
      BoomList(view.at("bottom/Content"), view.at("item"), layout, limits(layout, BottomRows)) {
    TopList.ended = [this] { fillTop(); };
}

void VoiceRoom_BarrageView::Add(const Gift& info) {
    const auto again = TopList.GetItem([&](const auto& shown) { return shown.info().sameAs(info); });
    if (again) {
        again->add(info.number);
        return TopList.RecycleTime(*again);
    }
    const auto known = std::ranges::find_if(AllList, [&](const auto& item) { return item->info.sameAs(info); });
    if (known == AllList.end())
        open(info);
    else
        (*known)->info.number += info.number;
    fillTop();
}

void VoiceRoom_BarrageView::open(const Gift& info) {
    const BarrageItem& item = *AllList.emplace_back(std::make_unique<BarrageItem>(BarrageItem{info}));
    const auto over = [this, &item] {
        // Only a gift that still counts one is dropped after this second; a repeated one stays
        // until fillTop finds room for it.
        if (item.info.number <= 1) std::erase_if(AllList, [&](const auto& other) { return other.get() == &item; });
    };
    nyFramework::ny_update::doLater(item.life, over, Recycletime);
    BoomList.Add()->Init(info);
}

void VoiceRoom_BarrageView::fillTop() {
    while (TopList.items().size() < TopRows) {
        const auto next = std::ranges::find_if(AllList, [](const auto& item) { return item->info.number > 1; });
        if (next == AllList.end()) return;
        // Copied first, because the erase destroys the entry.
        const Gift gift = (*next)->info;
        AllList.erase(next);
        const auto shown = TopList.Add();
        shown->Init(gift);
        // Ends the slide that Init has just begun.
        shown->arrive();
    }
}

void VoiceRoom_BarrageView::Clear() {
    AllList.clear();
    TopList.Clear();
    BoomList.Clear();
}
