/*
 * Hands out list cells and takes them back, so that views are cloned only when none is waiting.
 * Add moves a cell into ItemList, Clear moves all of them to uselessList, and Destory ends both
 * lists' cells. A cell's events reach itemAction only while it is in use.
 */
#include "ui/lists/item_pool.h"

#include <utility>

#include "core/tools/loger.h"

ItemPool::ItemPool(engine::Node& content, engine::Node* cell, std::function<ItemPtr()> make)
    : goItem(cell), transContent(content), makeItem(std::move(make)), hook_(content, [this] { Destory(); }) {
    if (cell) cell->setActive(false);
}

// Cells are shared and may outlive the pool, while their SendAction points into it; waiting cells
// lost theirs in recycle.
ItemPool::~ItemPool() {
    for (const ItemPtr& item : ItemList) item->SendAction = nullptr;
}

ItemPool::ItemPtr ItemPool::Add() {
    ItemPtr item;
    if (!uselessList.empty()) {
        item = uselessList.front();
        uselessList.erase(uselessList.begin());
    } else if (!goItem) {
        Loger::Error("没有item无法动态创建");
        return nullptr;
    } else {
        const engine::Ref<engine::Node> view = goItem->clone();
        view->setParent(transContent.get());
        view->setScale(1);
        item = makeItem();
        // Set before Structure, because Awake may read it; the line further down does the same for
        // reused cells.
        item->Count = static_cast<int>(ItemList.size());
        item->Structure(*view);
    }
    item->Count = static_cast<int>(ItemList.size());
    item->gameObject->setActive(true);
    ItemList.push_back(item);
    item->SendAction = [this](const std::string& event, const engine::Data& data) {
        // Looked up at each event, so itemAction may be set later, and copied, so a listener may
        // replace it.
        if (const auto heard = itemAction) heard(event, data);
    };
    added(*item);
    return item;
}

// Leaves ItemList alone: the caller takes the cell out.
void ItemPool::recycle(const ItemPtr& item) {
    item->OnRecycle();
    item->SendAction = nullptr;
    uselessList.push_back(item);
}

void ItemPool::Clear() {
    if (!transContent) return;
    const std::vector<ItemPtr> ended = std::exchange(ItemList, {});
    for (const ItemPtr& item : ended) recycle(item);
}

void ItemPool::Destory() {
    std::vector<ItemPtr> ended = std::exchange(ItemList, {});
    ended.insert(ended.end(), uselessList.begin(), uselessList.end());
    uselessList.clear();
    for (const ItemPtr& item : ended) {
        item->SendAction = nullptr;
        if (item->gameObject) item->gameObject->destroy();
        item->Destory();
    }
}

void ItemPool::ToItemEvent(const std::string& event, const engine::Data& data) {
    // A copy, since a cell may change the list while it hears the event.
    const std::vector<ItemPtr> now = ItemList;
    for (const ItemPtr& item : now)
        if (item->gameObject) item->ReceiveEvent(event, data);
}
