/*
 * Shows pooled cells in a grid and sizes the content to fit them, so that the drag limits follow
 * from the content's size. With a template cell the positions come from gridPlace; without one the
 * cells stay where the content has them, and only their numbers are kept. Init turns existing
 * children into waiting items, and Add then shows cells one at a time. After a removal the rest
 * are numbered and placed again, which closes the gap.
 */
#include "ui/lists/scroll_view_multi.h"

#include <algorithm>

GridList::GridList(engine::Node& content, engine::Node* cell, bool move, std::function<ItemPtr()> make)
    : ItemPool(content, cell, std::move(make)), viewport_(content.parent()) {
    setView.Rolling = move;
    if (cell) {
        hangFromCorner(content, {0, 1});
        hangFromCorner(*cell, {.5f, .5f});
        content.setOffset({});
    }
    if (!move) return;
    const auto limits = [this] { return ListDrag::Limits{0, GetDistance()}; };
    drag_ = std::make_unique<ListDrag>(ListDrag::Options{.moved = transContent,
                                                         .viewport = viewport_,
                                                         .vertical = [this] { return setView.Horizontal; },
                                                         .limits = limits});
}

void GridList::Init(int first, int number) {
    const auto& children = transContent->children();
    const int count = static_cast<int>(children.size());
    // A start beyond the children falls back to the last one, or to 0 when there are none.
    if (first > count) first = std::max(count - 1, 0);
    const int remaining = count - first;
    // Asking for more than remain takes what remains: of 8 children from 5 on, number 6 gives 3.
    childcount = number == 0 || number > remaining ? remaining : number;
    for (int i = 0; i < childcount; ++i) {
        ItemPtr item = makeItem();
        item->Count = static_cast<int>(uselessList.size());
        item->Structure(*children.at(static_cast<std::size_t>(first + i)));
        uselessList.push_back(std::move(item));
    }
}

void GridList::Show(int first, int number, int count) {
    Init(first, number);
    const int shown = count > 0 && count < childcount ? count : childcount;
    for (int i = 0; i < shown; ++i) Add();
}

void GridList::Open() {
    for (const ItemPtr& item : ItemList) item->Open();
    transContent->setActive(true);
}

void GridList::added(BaseItem& item) {
    // The size serves as a position counted from 1, which needs the item to be in ItemList
    // already.
    if (goItem) place(*item.gameObject, static_cast<int>(ItemList.size()));
}

void GridList::place(engine::Node& view, int position) {
    const GridPlace at = gridPlace(setView, goItem->size(), position);
    view.setLocalPosition(at.position);
    // The content is sized to end with the line of this cell, so the cell placed last decides.
    // Cells must therefore be placed in rising order, as RankItem does.
    transContent->setSize(at.contentSize);
}

void GridList::Remove(int index) {
    if (index < 0 || index >= static_cast<int>(ItemList.size())) return;
    // This copy keeps the item alive once its entry is erased, and recycle still needs it.
    const ItemPtr item = ItemList[static_cast<std::size_t>(index)];
    ItemList.erase(ItemList.begin() + index);
    recycle(item);
    RankItem();
}

void GridList::Remove(const ItemPtr& item) {
    if (const auto place = std::ranges::find(ItemList, item); place != ItemList.end())
        Remove(static_cast<int>(place - ItemList.begin()));
}

void GridList::RankItem() {
    for (std::size_t i = 0; i < ItemList.size(); ++i) {
        ItemList[i]->Count = static_cast<int>(i);
        if (goItem) place(*ItemList[i]->gameObject, static_cast<int>(i) + 1);
    }
}

void GridList::Clear() {
    if (!transContent) return;
    ItemPool::Clear();
    if (drag_) drag_->stop();
    transContent->setOffset({});
}

void GridList::Destory() {
    ItemPool::Destory();
    if (drag_) drag_->stop();
}

float GridList::GetDistance() const {
    return along(transContent->size()) - along(viewport_->size());
}

void GridList::SetRect(int index) {
    if (!drag_ || !goItem) return;
    const float range = GetDistance(), pitch = along(goItem->size()) + along(setView.spacing);
    // Stops half a pitch early, so part of the cell before stays in sight: with a pitch of 100 and
    // no padding, index 3 gives 250 while its row begins at 300. The last cell goes to the very
    // end instead, and an index below 1 to the start.
    const float target = (static_cast<float>(index) - .5f) * pitch + setView.paddingtop;
    const bool last = index == static_cast<int>(ItemList.size()) - 1;
    drag_->jumpTo(last ? range : index < 1 ? 0 : std::max(0.f, std::min(range, target)));
}
