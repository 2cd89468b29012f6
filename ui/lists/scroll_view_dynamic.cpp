/*
 * Keeps a long list cheap by giving views only to the items near the visible rows. The drag
 * reports a new place, placed turns it into a row, and bindWindow takes views from items that left
 * the window and hands them to those that entered it. The range from firstBound_ to lastBound_
 * must stay inside ItemList, so whatever shortens the list resets it. Items report back through
 * SendAction, which points at this list and is cut whenever an item leaves.
 */
#include "ui/lists/scroll_view_dynamic.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

// Rows bound beyond the visible ones on either side, so that a short drag does not uncover an
// empty row.
constexpr int RowsBefore = 2, RowsAfter = 2;
constexpr float PullLength = 200;

}  // namespace

ScrollView_Dynamic::ScrollView_Dynamic(engine::Node& content, engine::Node& cell, const SetView& view)
    : mSetView(view), goItem(cell), transContent(content), viewport_(content.parent()), hook_(content, [this] {
          Destory();
      }) {
    cell.setActive(false);
    hangFromCorner(content, {0, 1});
    hangFromCorner(cell, {.5f, .5f});
    // Worked out anew at each call, since the distance changes with the items. A vertical list
    // scrolls towards positive y, a horizontal one towards negative x.
    const auto limits = [this] {
        return mSetView.Horizontal ? ListDrag::Limits{0, GetDistance()} : ListDrag::Limits{-GetDistance(), 0};
    };
    drag_ = std::make_unique<ListDrag>(
        ListDrag::Options{.moved = transContent,
                          .viewport = viewport_,
                          .vertical = [this] { return mSetView.Horizontal; },
                          .limits = limits,
                          .stepped = [this](float place, float step) { notePull(place, step); },
                          .released =
                              [this] {
                                  // The pull is reset before the handler runs, and the handler is
                                  // called through a copy, so it may replace PullDownAction
                                  // meanwhile.
                                  const Pull pull = std::exchange(pull_, Pull::None);
                                  if (const auto pulled = PullDownAction; pulled && pull != Pull::None)
                                      pulled(pull == Pull::PastEnd);
                              },
                          .placed = [this] { placed(); }});
}

// Items are shared and can outlive the list, while their SendAction holds a bare pointer to it.
ScrollView_Dynamic::~ScrollView_Dynamic() {
    for (const ItemPtr& item : ItemList) item->SendAction = nullptr;
}

// --- what it holds ---------------------------------------------------------------------------------------------------

void ScrollView_Dynamic::Add(const ItemPtr& item, bool refresh) {
    item->Count = static_cast<int>(ItemList.size());
    item->SendAction = [this](const std::string& event, const engine::Data& data) {
        if (const auto heard = itemAction) heard(event, data);
    };
    ItemList.push_back(item);
    if (refresh) bindWindow(barvalue);
}

void ScrollView_Dynamic::AddList(const std::vector<ItemPtr>& items, bool refresh) {
    for (const ItemPtr& item : items) Add(item, false);
    // Binding waits until all items are in, so the window is worked out once and not for every
    // item.
    if (refresh)
        bindWindow(barvalue);
    else
        Init();
}

void ScrollView_Dynamic::Init() {
    ready_ = false;
    barvalue = 0;
    bindWindow(0);
    ready_ = true;
}

// Views go back to uselessList for later items and are not destroyed. ready_ stays off, so
// scrolling binds nothing until Init has run.
void ScrollView_Dynamic::Clear() {
    ready_ = false;
    if (!transContent) return;
    for (const ItemPtr& item : ItemList) {
        if (item->gameObject) unbind(item);
        item->SendAction = nullptr;
    }
    ItemList.clear();
    firstBound_ = lastBound_ = 0;
    drag_->stop();
    transContent->setOffset({});
}

void ScrollView_Dynamic::Remove(const ItemPtr& item) {
    const auto place = std::find(ItemList.begin(), ItemList.end(), item);
    if (place == ItemList.end()) return;
    // The numbers of all that follow change, so the window is bound anew.
    for (int i = firstBound_; i < lastBound_; ++i) unbind(ItemList[static_cast<std::size_t>(i)]);
    firstBound_ = lastBound_ = 0;
    item->SendAction = nullptr;
    ItemList.erase(place);
    for (std::size_t i = 0; i < ItemList.size(); ++i) ItemList[i]->Count = static_cast<int>(i);
    bindWindow(barvalue);
}

void ScrollView_Dynamic::ToItemEvent(const std::string& event, const engine::Data& data) {
    // Goes over a copy, because an item's answer may add or remove items.
    const std::vector<ItemPtr> now = ItemList;
    for (const ItemPtr& item : now)
        if (item->gameObject) item->ReceiveEvent(event, data);
}

void ScrollView_Dynamic::Destory() {
    drag_->stop();
    // The list is emptied first, so anything that calls back in while items are torn down finds no
    // items and no bound range.
    const std::vector<ItemPtr> ended = std::exchange(ItemList, {});
    firstBound_ = lastBound_ = 0;
    for (const ItemPtr& item : ended) {
        item->SendAction = nullptr;
        if (item->gameObject) item->gameObject->destroy();
        item->Destory();
    }
    for (const engine::Ref<engine::Node>& view : std::exchange(uselessList, {}))
        if (view) view->destroy();
}

// --- what has a view -------------------------------------------------------------------------------------------------

float ScrollView_Dynamic::pitch() const {
    const engine::Vec2 step = goItem->size() + mSetView.spacing;
    return mSetView.Horizontal ? step.y : step.x;
}

float ScrollView_Dynamic::GetDistance() const {
    // An empty list is measured as if it had one cell. The result is negative when the content is
    // smaller than the viewport.
    const int count = std::max(static_cast<int>(ItemList.size()), 1);
    const engine::Vec2 all = gridPlace(mSetView, goItem->size(), count).contentSize, shown = viewport_->size();
    return mSetView.Horizontal ? all.y - shown.y : all.x - shown.x;
}

void ScrollView_Dynamic::placed() {
    const float place = drag_->place();
    const float scrolled = mSetView.Horizontal ? place - mSetView.paddingtop : -place - mSetView.paddingleft;
    // With a pitch of 100 and a top padding of 20, place 350 gives 330 and thus row 3. The cast
    // cuts towards zero, so a pull of less than one row before the start still counts as row 0.
    const int row = static_cast<int>(scrolled / pitch());
    if (row < 0 || row == barvalue || !ready_) return;
    barvalue = row;
    bindWindow(row);
}

void ScrollView_Dynamic::notePull(float place, float step) {
    const float range = std::max(GetDistance(), 0.f);
    // How far the content lies past its start, and past its end.
    const float beforeStart = mSetView.Horizontal ? -(place + step) : place + step;
    // The far end counts once it is reached, the start only after more than PullLength. With a
    // range of 600, place 590 and step 15 give PastEnd; place -190 and step -20 lie 210 before the
    // start and give PastStart.
    pull_ = -beforeStart >= range ? Pull::PastEnd : beforeStart > PullLength ? Pull::PastStart : Pull::None;
}

void ScrollView_Dynamic::bindWindow(int row) {
    const int count = static_cast<int>(ItemList.size());
    const engine::Vec2 view = viewport_->size();
    const int seen = static_cast<int>(std::ceil((mSetView.Horizontal ? view.y : view.x) / pitch()));
    // With 2 cells a line, a pitch of 100, a view of 450 and row 10, seen is 5 and items 16 to 33
    // are bound. The lower bound of the second clamp is from, so a window past the data is empty
    // and never reversed.
    const int from = std::clamp(perLine() * (row - RowsBefore), 0, count);
    const int to = std::clamp(perLine() * (row + seen + RowsAfter), from, count);
    // Unbinding comes first: the views it frees are reused by the bind calls below, which
    // otherwise would clone more.
    for (int i = firstBound_; i < lastBound_; ++i)
        if (i < from || i >= to) unbind(ItemList[static_cast<std::size_t>(i)]);
    firstBound_ = from;
    lastBound_ = to;
    for (int i = from; i < to; ++i)
        if (const ItemPtr& item = ItemList[static_cast<std::size_t>(i)]; !item->gameObject) bind(item);
}

void ScrollView_Dynamic::bind(const ItemPtr& item) {
    engine::Ref<engine::Node> view;
    if (uselessList.empty()) {
        view = goItem->clone();
        view->setParent(transContent.get());
        view->setScale(1);
    } else {
        view = uselessList.back();
        uselessList.pop_back();
    }
    view->setActive(true);
    // Count begins at 0, gridPlace counts from 1.
    view->setLocalPosition(gridPlace(mSetView, goItem->size(), item->Count + 1).position);
    item->Structure(*view);
}

void ScrollView_Dynamic::unbind(const ItemPtr& item) {
    // The item hears of it while it still has its view. The null left behind is what makes
    // bindWindow bind it again.
    item->OnRecycle();
    uselessList.push_back(std::exchange(item->gameObject, nullptr));
}

void ScrollView_Dynamic::RemovetoPoint(int index) {
    // Index 7 with 2 cells a line is row 3, which at a pitch of 100 means 300. The cap keeps the
    // last rows at the far edge instead of scrolling beyond them.
    const float row = static_cast<float>(std::max(index, 0) / perLine());
    const float most = std::max(GetDistance(), 0.f), way = std::min(row * pitch(), most);
    drag_->jumpTo(mSetView.Horizontal ? way : -way);
}
