/*
 * Keeps views only for a window of neighbouring rows and stacks them by heights that are known
 * once each row has reported. SetValue or fill chooses a window, and showWindow recycles the rows
 * that left it and has the new ones filled. Each report comes back through onItemRefresh, which
 * places rows, corrects the content's position and calls fill, and that may ask for one more row.
 * This loop ends when the rows cover the list. A drag enters it through `moved`, which drops the
 * asked place first.
 */
#include "ui/lists/ny_scrollview.h"

#include <algorithm>
#include <utility>

#include "core/hub/frame_hub.h"
#include "core/tools/loger.h"
#include "engine/elements/image.h"

void ny_ScrollviewItem::RefreshFinish() {
    // A late report from a row that has lost its view does not count as filled.
    isRefresh = static_cast<bool>(gameObject);
    if (onRefresh) onRefresh(*this);
}

ny_Scrollview::ny_Scrollview(engine::Node& go, const SVConfig& conf)
    : gameObject(go), Content(go.find("Content")), config(conf), hook_(go, [this] { Clear(true); }) {
    if (!go.get<engine::Image>()) go.add<engine::Image>().setColor({0, 0, 0, 0});
    if (!Content) {
        Content = engine::Node::make("Content");
        Content->setParent(&go);
    }
    const auto moved = [this] {
        // From here on the finger decides, so keepPlace no longer pulls the rows to the place that
        // was asked for.
        sValue.reset();
        fill();
    };
    drag_ = std::make_unique<RowDrag>(RowDrag::Options{.content = Content,
                                                       .list = gameObject,
                                                       .dragable = [this] { return config.dragable; },
                                                       .edges = [this] { return edges(); },
                                                       .touched = [this] { sValue.reset(); },
                                                       .moved = moved});
}

ny_Scrollview::~ny_Scrollview() {
    // Rows are shared and may outlive the list that their callbacks point to.
    for (const ItemPtr& item : data_list) item->onRefresh = nullptr;
}

// --- rows ------------------------------------------------------------------------------------------------------------

void ny_Scrollview::AddItem(engine::Node& rowTemplate) {
    rowTemplate.setActive(false);
    views_.addKind(rowTemplate);
}

void ny_Scrollview::SetItems(const std::vector<engine::Ref<engine::Node>>& rowTemplates) {
    // Forgetting the old kinds first lets the new ones be numbered from the start.
    Clear(true);
    for (const engine::Ref<engine::Node>& row : rowTemplates) AddItem(*row);
}

void ny_Scrollview::SetDatas(std::vector<ItemPtr> items, float place) {
    Clear(false);
    data_list = std::move(items);
    // Numbers and callbacks must be set before SetValue, since a row may report while it is being
    // filled.
    for (std::size_t i = 0; i < data_list.size(); ++i) {
        data_list[i]->Index = static_cast<int>(i);
        data_list[i]->onRefresh = [this](ny_ScrollviewItem& item) { onItemRefresh(item); };
    }
    if (place >= 0 && place <= 1) SetValue(place);
}

void ny_Scrollview::AddData(const ItemPtr& item, bool goThere) {
    // Asked before the row is added, because showsEnd compares the lowest placed row with the last
    // one in data_list.
    const bool follows = goThere || showsEnd();
    item->Index = static_cast<int>(data_list.size());
    item->onRefresh = [this](ny_ScrollviewItem& refreshed) { onItemRefresh(refreshed); };
    data_list.push_back(item);
    if (follows || show_list.empty())
        SetValue(follows ? 1 : 0);
    else
        fill();
}

/// Whoever has scrolled up reads older rows, and is left alone.
bool ny_Scrollview::showsEnd() const {
    constexpr float Slack = 50;  // less than any row
    if (config.type != SVType::TOP || !config.startAt0) return false;
    if (data_list.empty() || sValue == 1) return true;
    const auto now = edges();
    // With a height of 600 and no bottom margin, the end counts as shown while the last row's
    // lower edge is above -350.
    return now && bottom_item == data_list.back() && now->bottomShow > config.bottom - listHeight() / 2 - Slack;
}

// Unlike recycle_item, this does not call the rows' OnRecycle. Views go back before the rows let
// go of them, and before views_ is cleared.
void ny_Scrollview::Clear(bool forget) {
    drag_->stop();
    for (const ItemPtr& item : data_list) {
        // Its view belongs to another row from now on.
        if (item->gameObject) views_.giveBack(item->item_idx, *item->gameObject);
        item->onRefresh = nullptr;
        item->gameObject = nullptr;
        item->isRefresh = item->isShow = false;
    }
    if (forget) views_.clear();
    data_list.clear();
    show_list.clear();
    window_ = {};
    top_item = bottom_item = nullptr;
    sValue.reset();
}

void ny_Scrollview::SendMsgToItem(const std::string& msg, const engine::Data& data, bool onlyShown) {
    // A copy, because a row may change the list when it gets the message.
    const std::vector<ItemPtr> now = data_list;
    for (const ItemPtr& item : now)
        if (!onlyShown || item->gameObject) item->OnReceiveMsg(msg, data);
}

// --- which rows have views -------------------------------------------------------------------------------------------

void ny_Scrollview::SetValue(float place) {
    drag_->stop();
    sValue = std::clamp(place, 0.f, 1.f);
    // A window that fill has enlarged keeps its size.
    const RowChoice choice{static_cast<int>(data_list.size()), std::max(config.init_count, window_.count),
                           config.startAt0, config.type == SVType::BOTTOM};
    showWindow(choice.at(*sValue));
    // Needed here too: if the window stays the same, no row reports and nothing else would correct
    // the position.
    keepPlace();
    fill();
}

/// Gives one more row a view, where the list is empty or where its rows reach least far beyond its edge. Nobody knows a
/// row's height before it was filled, so it asks for the next one itself, as soon as it has its place.
void ny_Scrollview::fill() {
    // Waits until the whole window has its places; this also makes sure that edges() has a value
    // below.
    if (show_list.empty() || top_item != show_list.front() || bottom_item != show_list.back()) return;
    const auto exists = [this](int row) { return row >= 0 && row < static_cast<int>(data_list.size()); };
    const bool moreAbove = exists(window_.row(-1)), moreBelow = exists(window_.row(window_.count));
    if (!moreAbove && !moreBelow) return;

    // How far the rows reach beyond the list's edges: here, where one may follow, and there, on the other side.
    const RowDrag::Edges now = edges().value();
    // With a height of 600, topShow 450 and bottomShow -340 give above 150 and below 40, so the
    // next row goes below if there is one.
    const float above = now.topShow - listHeight() / 2, below = -listHeight() / 2 - now.bottomShow;
    const bool upwards = moreAbove && (!moreBelow || above < below);
    const float here = upwards ? above : below, there = upwards ? below : above;
    const ItemPtr& last = upwards ? bottom_item : top_item;

    // The sum is negative when all rows together are shorter than the list, even if the gap is on
    // the other side.
    const bool tooFew = window_.count < config.init_count || here < 0 || here + there < 0;
    // The last row over there is given up for it when that side still reaches further without it, so none ever comes
    // back for one that has just gone.
    const bool moves =
        window_.count >= config.init_count && there - last->height() - config.spacing > std::max(here, 0.f);
    // While an asked place stands, the window changes only if rows are missing.
    if (!tooFew && (!moves || sValue)) return;
    // Upwards it starts one row earlier. Downwards it starts one later when it moves, and stays
    // put when it grows.
    const int first = window_.row(upwards ? -1 : moves ? 1 : 0);
    showWindow({first, window_.step, window_.count + (moves ? 0 : 1)});
}

void ny_Scrollview::showWindow(const RowWindow& window) {
    // After a final clearing nothing can be shown any more.
    if (views_.empty() || window == window_) return;
    // Stored before any row is touched, so that calls coming back from rows see the new window.
    const RowWindow old = std::exchange(window_, window);
    const auto row = [this](const RowWindow& rows, int place) {
        return data_list.at(static_cast<std::size_t>(rows.row(place)));
    };
    // Done while show_list still has the old rows, as recycle_item searches it for the new
    // outermost ones. Views given back here can be used again below.
    for (int i = 0; i < old.count; ++i)
        if (!window.holds(old.row(i))) recycle_item(row(old, i));
    show_list.clear();
    for (int i = 0; i < window.count; ++i) show_list.push_back(row(window, i));
    for (int i = 0; i < window.count; ++i) {
        // A row that was filled may have given the list others.
        if (!window_.holds(window.row(i))) continue;
        // Read only after the check above, because data_list may have become shorter by now.
        const ItemPtr item = row(window, i);
        if (item->gameObject) continue;
        create_item(*item);
        item->RefreshData(*item->gameObject);
    }
}

void ny_Scrollview::create_item(ny_ScrollviewItem& item) {
    debug("============= create_item:", item);
    item.gameObject = views_.take(item.item_idx, *Content);
}

void ny_Scrollview::recycle_item(const ItemPtr& item) {
    debug("============== recycle_item：", *item);
    if (!item->gameObject) return;
    nyFramework::ny_update::TryRun([&item] { item->OnRecycle(); });
    // Asked again, since OnRecycle may have ended the view.
    if (item->gameObject) views_.giveBack(item->item_idx, *item->gameObject);
    item->gameObject = nullptr;
    item->isRefresh = item->isShow = false;
    const auto placed = [](const ItemPtr& other) { return other->isShow; };
    if (item == top_item) {
        const auto next = std::find_if(show_list.begin(), show_list.end(), placed);
        // The nearest row that still has its place takes over; with none left, placeRows starts
        // afresh.
        top_item = next == show_list.end() ? nullptr : *next;
    }
    if (item == bottom_item) {
        const auto next = std::find_if(show_list.rbegin(), show_list.rend(), placed);
        bottom_item = next == show_list.rend() ? nullptr : *next;
    }
}

// --- placing rows beside their neighbours ----------------------------------------------------------------------------

void ny_Scrollview::onItemRefresh(const ny_ScrollviewItem& item) {
    debug("============ onItemRefresh:", item, item.gameObject ? std::string_view(item.gameObject->name()) : " null_");
    if (!item.gameObject) return;
    // The order matters: keepPlace and fill both measure from the places given here.
    placeRows();
    keepPlace();
    fill();
}

/// Those that reported before their neighbour wait beside the list until it has its place.
void ny_Scrollview::placeRows() {
    const auto put = [](const ItemPtr& item, float y) {
        item->gameObject->setLocalPosition({0, y});
        item->isShow = true;
        return item;
    };
    if (!top_item) {
        const bool fromTop = config.type == SVType::TOP;
        const ItemPtr& first = fromTop ? show_list.front() : show_list.back();
        if (!first->isRefresh) return;
        // The row's outer edge lies at 0 in the content. For TOP, height 600, margin 20 and a row
        // of 80 put the content at 280 and the row's centre at -40.
        setContentY(fromTop ? listHeight() / 2 - config.top : config.bottom - listHeight() / 2);
        top_item = bottom_item = put(first, first->height() / (fromTop ? -2 : 2));
    }
    const auto next = [this](const ItemPtr& item, int way) {
        const int place = window_.placeOf(item->Index) + way;
        // A neighbour that has not reported stops the chain. If the third row reports before the
        // second, both are placed once the second does.
        const bool waits = place >= 0 && place < window_.count && show_list[static_cast<std::size_t>(place)]->isRefresh;
        return waits ? show_list[static_cast<std::size_t>(place)] : nullptr;
    };
    while (const ItemPtr item = next(top_item, -1))
        top_item = put(item, top_item->upperEdge() + config.spacing + item->height() / 2);
    // Below a lower edge of -80, with spacing 10, a row of 60 gets its centre at -80 - 10 - 30 =
    // -120.
    while (const ItemPtr item = next(bottom_item, 1))
        bottom_item = put(item, bottom_item->lowerEdge() - config.spacing - item->height() / 2);
}

/// The last row stays at the list's end when that was asked for; no list ends above its lower edge.
void ny_Scrollview::keepPlace() {
    const auto now = edges();
    if (!now || !sValue || config.type != SVType::TOP) return;
    // Positive when rows reach below the limit: a limit of -300 and a last edge at -380 give 80,
    // and the content moves up by that if the end was asked for.
    const float way = now->bottomLimit - now->bottomShow;
    // A finger may hold it beyond its end.
    if (way > 0 ? sValue == 1 : !drag_->held()) setContentY(Content->localPosition().y + way);
}

void ny_Scrollview::setContentY(float y) {
    Content->setLocalPosition({Content->localPosition().x, y});
}

std::optional<RowDrag::Edges> ny_Scrollview::edges() const {
    if (!top_item || !bottom_item) return {};
    const float half = listHeight() / 2, content = Content->localPosition().y;
    const float upper = top_item->upperEdge(), lower = bottom_item->lowerEdge(), block = upper - lower;
    // Rows that fit rest against their starting edge, so both limits belong to one position. With
    // height 600, margins of 10 and a block of 400, TOP gives 290 and -110.
    const bool fits = block < listHeight() - config.top - config.bottom;
    return RowDrag::Edges{
        .topShow = upper + content,
        .bottomShow = lower + content,
        .topLimit = fits && config.type == SVType::BOTTOM ? block + config.bottom - half : half - config.top,
        .bottomLimit = fits && config.type == SVType::TOP ? half - config.top - block : config.bottom - half};
}

void ny_Scrollview::debug(std::string_view what, const ny_ScrollviewItem& item, std::string_view view) const {
    if (!config.iDebug) return;
    // The underscore separates a view's name from the row's number, and is left out without a
    // name.
    Loger::Debug(std::string(what) + std::string(view) + (view.empty() ? "" : "_") + std::to_string(item.Index));
}
