/*
 * Shows a long list with a few row views. `window_` says which rows have one: showWindow takes
 * views from rows that leave, fills those that enter, and waits for their RefreshFinish.
 * onItemRefresh then places a row beside the block between top_item and bottom_item, and goes on
 * to neighbours that were ready earlier. Touches and flings shift Content through moveContent,
 * which calls updateList to move the window along. Row templates must be added before the data, as
 * nothing is shown without them.
 */
#include "ui/ny_scrollview.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "core/frame_hub.h"
#include "core/loger.h"
#include "engine/image.h"
#include "engine/world.h"

using nyFramework::ny_update;

namespace {

// Views in a pool and views still being filled wait here, off to the side of the placed rows at x
// 0.
constexpr engine::Vec2 Parked{2000, 0};
constexpr float TouchBand = 400, FlingBand = 50;
// Speeds are per second, but a brake is taken off once per update: the fastest fling ends after
// 4000 / 80 = 50 updates, or after 13 when it runs outside.
constexpr float FastestFling = 4000, FlingBrake = 80, OutsideBrake = 320;
constexpr float ReturnSeconds = .2f;

}  // namespace

void ny_ScrollviewItem::RefreshFinish() {
    // Stays set when the row cannot be placed yet; that is how onItemRefresh finds it once its
    // neighbour has a place.
    isRefresh = true;
    if (onRefresh) onRefresh(*this);
}

ny_Scrollview::ny_Scrollview(engine::Node& go, const SVConfig& conf)
    : gameObject(go), Content(go.find("Content")), config(conf), toucher_(ny_toucher::of(go)), hook_(go, [this] {
          Clear(true);
      }) {
    if (!go.get<engine::Image>()) go.add<engine::Image>().setColor({0, 0, 0, 0});
    if (!Content) {
        Content = engine::Node::make("Content");
        Content->setParent(&go);
    }
    // Every listener holds `this`, so the way to remove it is kept for the destructor.
    const auto listen = [this](auto& signal, auto action) {
        const std::uint64_t id = signal.add(action);
        unlisten_.push_back([&signal, id] { signal.remove(id); });
    };
    listen(toucher_->event_down, [this](engine::Vec2) { onTouch(); });
    listen(toucher_->event_mBegin, [this](engine::Vec2) { onTouch(); });
    listen(toucher_->event_move, [this](engine::Vec2 delta) {
        // While the toucher is leaving, a step counts only if none is recorded yet, so the speed
        // for the fling is not overwritten.
        if (!toucher_->leaving || lastStep_ == 0) onMove(delta);
    });
    listen(toucher_->event_up, [this](engine::Vec2) { onTouchEnd(); });
}

ny_Scrollview::~ny_Scrollview() {
    ny_update::RemoveUpdate(*this);
    // Items are shared and may outlive the list, and their callbacks hold `this`.
    for (const ItemPtr& item : data_list) item->onRefresh = nullptr;
    // The closures in unlisten_ refer to the toucher's signals, so they run only while the object
    // exists.
    if (!gameObject) return;
    for (const auto& end : unlisten_) end();
}

// --- rows ------------------------------------------------------------------------------------------------------------

void ny_Scrollview::AddItem(engine::Node& rowTemplate) {
    rowTemplate.setActive(false);
    // The order of the calls matters: an item's item_idx is the position of its template in this
    // list.
    kinds_.push_back({rowTemplate, {}, {}});
}

void ny_Scrollview::SetItems(const std::vector<engine::Ref<engine::Node>>& rowTemplates) {
    // Drops the data along with the old templates, so SetDatas has to follow.
    Clear(true);
    for (const engine::Ref<engine::Node>& row : rowTemplates) AddItem(*row);
}

void ny_Scrollview::SetDatas(const std::vector<ItemPtr>& items, float place) {
    // Must come before the wiring below: an item that is in the old and the new list would
    // otherwise lose its new callback.
    Clear(false);
    data_list = items;
    for (std::size_t i = 0; i < items.size(); ++i) {
        items[i]->Index = static_cast<int>(i);
        items[i]->onRefresh = [this](ny_ScrollviewItem& item) { onItemRefresh(item); };
    }
    // With a place outside 0 to 1 the data is set, but no row gets a view until SetValue or
    // updateList runs.
    if (place >= 0 && place <= 1) SetValue(place);
}

void ny_Scrollview::AddData(const ItemPtr& item) {
    // Asked before the new item goes in. The list follows to the end only if its last row was
    // placed; a reader further up is not moved.
    const bool atEnd = !data_list.empty() && bottom_item == data_list.back();
    item->Index = static_cast<int>(data_list.size());
    item->onRefresh = [this](ny_ScrollviewItem& refreshed) { onItemRefresh(refreshed); };
    data_list.push_back(item);
    if (atEnd)
        SetValue(1);
    else
        updateList();
}

void ny_Scrollview::Clear(bool forget) {
    ny_update::RemoveUpdate(*this);
    for (Kind& kind : kinds_) {
        // Without `forget` the views go to the pool for the next data; with it they are destroyed,
        // and so are those already pooled.
        for (const engine::Ref<engine::Node>& view : kind.live)
            if (view && !forget) {
                view->setActive(false);
                view->setLocalPosition(Parked);
                kind.pool.push_back(view);
            } else if (view) {
                view->destroy();
            }
        kind.live.clear();
        if (!forget) continue;
        for (const engine::Ref<engine::Node>& view : kind.pool)
            if (view) view->destroy();
    }
    if (forget) kinds_.clear();
    for (const ItemPtr& item : data_list) {
        // Its view belongs to another row from now on.
        item->onRefresh = nullptr;
        item->gameObject = nullptr;
        item->isRefresh = item->isShow = false;
    }
    data_list.clear();
    show_list.clear();
    // Otherwise new data with the same window would look unchanged to showWindow and get no views.
    window_ = {};
    top_item = bottom_item = nullptr;
}

void ny_Scrollview::SendMsgToItem(const std::string& msg, const engine::Data& data, bool onlyShown) {
    // A copy, because an item may change the list while it handles the message.
    const std::vector<ItemPtr> now = data_list;
    for (const ItemPtr& item : now)
        if (!onlyShown || item->gameObject) item->OnReceiveMsg(msg, data);
}

// --- which rows have views -------------------------------------------------------------------------------------------

/// Up to a window's length of rows, beginning with one and going one way.
ny_Scrollview::Window ny_Scrollview::rows(int from, int step) const {
    // Of 30 rows with a window of 10, starting at 25 downwards through the data leaves 5 rows,
    // while going back from 25 leaves 26 and gives the full 10.
    const int left = step > 0 ? static_cast<int>(data_list.size()) - from : from + 1;
    return {from, step, std::min(left, config.init_count)};
}

ny_Scrollview::Window ny_Scrollview::allRows() const {
    const int count = static_cast<int>(data_list.size());
    // show_list runs from top to bottom on the screen, so a backwards list begins with its last
    // row.
    return backwards() ? Window{count - 1, -1, count} : Window{0, 1, count};
}

ny_Scrollview::Window ny_Scrollview::windowAt(float place) const {
    const int count = static_cast<int>(data_list.size()), length = config.init_count;
    const bool upwards = config.type == SVType::BOTTOM;
    if (count <= length) return allRows();
    // How many of the window's rows lie before the place: at least one, and at least one after it.
    const float before = place * static_cast<float>(length), after = (1 - place) * static_cast<float>(length);
    // .3 becomes 1 and 5.7 becomes 5, but 0 stays 0: at the very ends no row is needed on the far
    // side.
    const auto atLeastOne = [](float rows) { return static_cast<int>(rows > 0 && rows < 1 ? 1 : rows); };
    // The smaller share is rounded and the larger takes the rest, so both add up to the window's
    // length.
    const int ahead = before < after ? atLeastOne(before) : length - atLeastOne(after);
    const int at = static_cast<int>(place * static_cast<float>(count));
    // With 100 rows, a window of 10 and place .5, `ahead` is 5 and `at` is 50: rows 45 to 54, or
    // 54 down to 45 when the list does not start at 0.
    const int start = config.startAt0 ? at - ahead : count - 1 - at + ahead;
    const Window window = rows(std::clamp(start, 0, count - 1), config.startAt0 ? 1 : -1);
    // The same rows in the opposite order: 45 to 54 becomes 54 down to 45.
    return upwards ? Window{window.row(window.count - 1), -window.step, window.count} : window;
}

/// The window around the rows that the player sees now.
ny_Scrollview::Window ny_Scrollview::windowAround() const {
    const int count = static_cast<int>(data_list.size()), length = config.init_count;
    if (count <= length) return allRows();
    const int top = top_item->Index, bottom = bottom_item->Index;
    const Edges now = edges();
    // By how many rows the middle of what is placed lies off the middle of the screen.
    const float height = now.topShow - now.bottomShow, all = static_cast<float>(count);
    // Edges at 700 and -300 around ten rows give .4 and so a shift of 4. A block without height
    // would divide by zero.
    const float off = height > 0 ? (now.topShow + now.bottomShow) / height : 0;
    // Clamped before the cast, as a float too large for an int has no defined result.
    const int shift = static_cast<int>(std::clamp(off * static_cast<float>(std::abs(top - bottom) + 1), -all, all));
    const int middle = (top + bottom) / 2, half = length / 2;
    if (backwards()) {
        const int seen = std::clamp(middle - shift, 0, count - 1);
        return rows(std::min(std::max(seen + half, length - 1), count - 1), -1);
    }
    const int seen = std::clamp(middle + shift, 0, count - 1);
    // Rows 40 to 49 with a shift of 4: 44 + 4 = 48 is seen, so the window starts at 43. The limits
    // keep it at full length near both ends.
    return rows(std::max(std::min(seen - half, count - length), 0), 1);
}

void ny_Scrollview::SetValue(float place) {
    sValue = std::clamp(place, 0.f, 1.f);
    showWindow(windowAt(sValue));
}

void ny_Scrollview::updateList() {
    // Before any row is placed there are no edges to measure, so the last wanted place decides.
    if (!top_item || !bottom_item) return SetValue(sValue);
    showWindow(windowAround());
    // It was counted in rows, which are of any height: where the list is still empty, more of them follow one by one.
    for (int i = 0; i < window_.count; ++i)
        if (const int way = emptySide())
            showWindow({window_.row(way), window_.step, window_.count});
        else
            return;
}

/// -1 when rows are missing above those that are placed, 1 when they are missing below, else 0.
int ny_Scrollview::emptySide() const {
    // Unless the window's first and last rows are both placed, the edges do not yet tell what is
    // empty.
    if (show_list.empty() || top_item != show_list.front() || bottom_item != show_list.back()) return 0;
    const auto exists = [this](int row) { return row >= 0 && row < static_cast<int>(data_list.size()); };
    const Edges now = edges();
    const bool above = now.topShow < listHeight() / 2 - config.top && exists(window_.row(-1));
    const bool below = now.bottomShow > config.bottom - listHeight() / 2 && exists(window_.row(window_.count));
    // With rows missing on both sides nothing is moved: a shift would fill one gap by widening the
    // other.
    return above == below ? 0 : above ? -1 : 1;
}

void ny_Scrollview::showWindow(const Window& window) {
    // After a final clearing nothing can be shown any more.
    if (kinds_.empty() || window == window_) return;
    // Exchanged first, because items called below may change the list and come back here.
    const Window old = std::exchange(window_, window);
    const auto row = [this](const Window& rows, int place) {
        return data_list.at(static_cast<std::size_t>(rows.row(place)));
    };
    // Leaving rows go first so that their views can be used again, and while show_list is still
    // the old one, in which recycle_item looks for the new ends.
    for (int i = 0; i < old.count; ++i)
        if (!window.holds(old.row(i))) recycle_item(row(old, i));
    show_list.clear();
    // Complete before any row is filled: a row may report at once, and place() needs its position.
    for (int i = 0; i < window.count; ++i) show_list.push_back(row(window, i));
    for (int i = 0; i < window.count; ++i) {
        // A row that was filled may have given the list others.
        if (!window_.holds(window.row(i))) continue;
        const ItemPtr item = row(window, i);
        if (item->gameObject) continue;
        create_item(*item);
        item->RefreshData(*item->gameObject);
    }
}

void ny_Scrollview::create_item(ny_ScrollviewItem& item) {
    debug("============= create_item:", item);
    Kind& kind = kinds_.at(static_cast<std::size_t>(item.item_idx));
    engine::Ref<engine::Node> view;
    // A pooled view may have been destroyed since; such entries are dropped until a living one
    // turns up.
    while (!view && !kind.pool.empty()) {
        view = kind.pool.front();
        kind.pool.erase(kind.pool.begin());
    }
    if (!view) {
        view = kind.row->clone();
        view->setParent(Content.get());
        view->setLocalPosition(Parked);
    }
    view->setActive(true);
    kind.live.push_back(view);
    item.gameObject = view;
    // It may have reported late, after it had lost the view before.
    item.isRefresh = item.isShow = false;
}

void ny_Scrollview::recycle_item(const ItemPtr& item) {
    debug("============== recycle_item：", *item);
    if (!item->gameObject) return;
    // Called while the item still has its view.
    ny_update::TryRun([&item] { item->OnRecycle(); });
    const engine::Ref<engine::Node> view = std::exchange(item->gameObject, nullptr);
    Kind& kind = kinds_.at(static_cast<std::size_t>(item->item_idx));
    std::erase(kind.live, view);
    if (view) {
        view->setActive(false);
        view->setLocalPosition(Parked);
        kind.pool.push_back(view);
    }
    // Cleared before the search below, so that the row is not found as its own successor.
    item->isRefresh = item->isShow = false;
    const auto placed = [](const ItemPtr& other) { return other->isShow; };
    // The end moves inwards to the next placed row. When none is left both ends are null, and
    // place() starts a new block.
    if (item == top_item) {
        const auto next = std::find_if(show_list.begin(), show_list.end(), placed);
        top_item = next == show_list.end() ? nullptr : *next;
    }
    if (item == bottom_item) {
        const auto next = std::find_if(show_list.rbegin(), show_list.rend(), placed);
        bottom_item = next == show_list.rend() ? nullptr : *next;
    }
}

// --- placing rows beside their neighbours ----------------------------------------------------------------------------

void ny_Scrollview::onItemRefresh(ny_ScrollviewItem& refreshed) {
    // Rows that reported before their turn are placed when the chain reaches them.
    ny_ScrollviewItem* item = &refreshed;
    while (item) {
        debug("============ onItemRefresh:", *item,
              item->gameObject ? std::string_view(item->gameObject->name()) : " null_");
        // A late report from a row that has lost its view.
        if (!item->gameObject) return;
        const int next = place(*item);
        if (item->isShow && sValue == 1 && config.type == SVType::TOP) {
            // A list set to its end stays there as rows come in. With a height of 1000 and a
            // bottom margin of 20 the limit is -480; a lower edge at -600 moves Content up by 120.
            const float missing = config.bottom - listHeight() / 2 - edges().bottomShow;
            if (missing > 0) setContentY(Content->localPosition().y + missing);
        }
        const bool waits = next >= 0 && next < static_cast<int>(show_list.size()) &&
                           show_list[static_cast<std::size_t>(next)]->isRefresh;
        item = waits ? show_list[static_cast<std::size_t>(next)].get() : nullptr;
    }
}

/// Gives a row its place if a neighbour has one; returns the position of the row that may follow it, or -1.
int ny_Scrollview::place(ny_ScrollviewItem& item) {
    const auto positionOf = [this](const ny_ScrollviewItem* wanted) {
        const auto found = std::find_if(show_list.begin(), show_list.end(),
                                        [wanted](const ItemPtr& shown) { return shown.get() == wanted; });
        return found == show_list.end() ? -1 : static_cast<int>(found - show_list.begin());
    };
    const ItemPtr self = item.shared_from_this();
    const int own = positionOf(&item), last = static_cast<int>(show_list.size()) - 1;
    // `y` is the row's middle, hence the half heights below.
    const auto putAt = [&](float y) {
        item.gameObject->setLocalPosition({0, y});
        item.isShow = true;
    };
    if (top_item && bottom_item) {
        const int top = positionOf(top_item.get()), bottom = positionOf(bottom_item.get());
        // A row that is not in show_list has position -1, which would match when the top row is at
        // 0.
        if (own >= 0 && own == top - 1) {
            // A neighbour's upper edge at 300, a spacing of 10 and a height of 80 put the middle
            // at 350 and the lower edge at 310. Below the block the same is done mirrored.
            putAt(top_item->upperEdge() + config.spacing + item.height() / 2);
            top_item = self;
            return top - 2;
        }
        if (own >= 0 && own == bottom + 1) {
            putAt(bottom_item->lowerEdge() - config.spacing - item.height() / 2);
            bottom_item = self;
            return bottom + 2;
        }
    } else if (config.type == SVType::TOP && own == 0) {
        // The first block starts at the list's fixed end. The row's upper edge lies at Content's
        // zero, which is moved to the top margin; for BOTTOM the last row's lower edge does the
        // same at the bottom.
        setContentY(listHeight() / 2 - config.top);
        putAt(-item.height() / 2);
        top_item = bottom_item = self;
        return 1;
    } else if (config.type == SVType::BOTTOM && own >= 0 && own == last) {
        setContentY(config.bottom - listHeight() / 2);
        putAt(item.height() / 2);
        top_item = bottom_item = self;
        return last - 1;
    }
    // Waits beside the list until the chain reaches it from a placed neighbour.
    item.gameObject->setLocalPosition(Parked);
    return -1;
}

// --- moving ----------------------------------------------------------------------------------------------------------

void ny_Scrollview::setContentY(float y) {
    Content->setLocalPosition({Content->localPosition().x, y});
}

ny_Scrollview::Edges ny_Scrollview::edges() const {
    const float half = listHeight() / 2, content = Content->localPosition().y;
    const float upper = top_item ? top_item->upperEdge() : 0, lower = bottom_item ? bottom_item->lowerEdge() : 0;
    const float block = upper - lower;
    // Rows that do not fill the list get limits as far apart as they are high, so they rest at
    // their own end. For TOP, a height of 1000, margins of 20 and a block of 300 give the limits
    // 480 and 180 instead of 480 and -480.
    const bool fits = block < listHeight() - config.top - config.bottom;
    return {top_item ? upper + content : 0, bottom_item ? lower + content : 0,
            fits && config.type == SVType::BOTTOM ? block + config.bottom - half : half - config.top,
            fits && config.type == SVType::TOP ? half - config.top - block : config.bottom - half};
}

void ny_Scrollview::onTouch() {
    // Ends the sticking to the end, which would pull Content back whenever a row reports.
    sValue = 0;
    lastStep_ = 0;
    isTouch = true;
    ny_update::RemoveUpdate(*this);
}

void ny_Scrollview::onMove(engine::Vec2 delta) {
    lastStep_ = delta.y;
    if (config.dragable) moveContent(delta.y);
}

void ny_Scrollview::moveContent(float dy) {
    if (!top_item || !bottom_item) return;
    const Edges now = edges();
    const float band = isTouch ? TouchBand : FlingBand;
    const float above = now.topLimit - now.topShow, below = now.bottomShow - now.bottomLimit;
    // A negative step moves the rows down and can open a gap above; a positive one opens it below.
    isOut = (dy < 0 && above > 0) || (dy > 0 && below > 0);
    // Past an end the rows follow the finger less and less, and never further than the band is long.
    if (isOut && dy < 0) dy = std::max(dy * std::max((band - above) / band, 0.f), above - band);
    // With 100 already open in the touch band of 400, a step of 20 shrinks to 20 * 300 / 400 = 15.
    if (isOut && dy > 0) dy = std::min(dy * std::max((band - below) / band, 0.f), band - below);
    // Outside, no speed is kept, so letting go there leads straight back to the limit.
    lastStep_ = isOut ? 0 : dy;
    setContentY(Content->localPosition().y + dy);
    updateList();
}

void ny_Scrollview::onTouchEnd() {
    isTouch = false;
    if (!config.dragable) return;
    const float frame = engine::World::instance().frameTime();
    // Without a step there is no fling, and without a frame time no speed can be worked out.
    if (lastStep_ == 0 || frame <= 0) return moveToLimit();
    const float start = std::clamp(lastStep_ / frame, -FastestFling, FastestFling);
    ny_update::doUpdate(*this, [this, speed = start](float seconds) mutable {
        moveContent(speed * seconds);
        const float slower = std::abs(speed) - (isOut ? OutsideBrake : FlingBrake);
        speed = slower > 0 ? std::copysign(slower, speed) : 0;
        if (speed != 0) return;
        // Must come before moveToLimit, which registers its own update for the same list.
        ny_update::RemoveUpdate(*this);
        moveToLimit();
    });
}

void ny_Scrollview::moveToLimit() {
    if (isTouch || !top_item || !bottom_item) return;
    const Edges now = edges();
    const float way = now.topShow < now.topLimit         ? now.topLimit - now.topShow
                      : now.bottomShow > now.bottomLimit ? now.bottomLimit - now.bottomShow
                                                         : 0;
    if (way == 0) return;
    ny_update::doUpdate(*this, [this, way, from = Content->localPosition().y, time = 0.f](float seconds) mutable {
        time += seconds;
        const float part = std::min(time / ReturnSeconds, 1.f);
        // Counted from the starting point rather than added up, so it ends exactly on the limit.
        // The sine starts fast and slows down: after half the time about 57 of 80 are done.
        setContentY(from + std::sin(part * std::numbers::pi_v<float> / 2) * way);
        if (part == 1) ny_update::RemoveUpdate(*this);
    });
}

void ny_Scrollview::debug(std::string_view what, const ny_ScrollviewItem& item, std::string_view view) const {
    if (!config.iDebug) return;
    Loger::Debug(std::string(what) + std::string(view) + (view.empty() ? "" : "_") + std::to_string(item.Index));
}
