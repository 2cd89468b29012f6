#include "ui/lists/ny_scrollview.h"

#include <algorithm>
#include <utility>

#include "core/hub/frame_hub.h"
#include "core/tools/loger.h"
#include "engine/elements/image.h"

void ny_ScrollviewItem::RefreshFinish() {
    isRefresh = true;
    if (onRefresh) onRefresh(*this);
}

ny_Scrollview::ny_Scrollview(engine::Node& go, const SVConfig& conf)
    : gameObject(go), Content(go.find("Content")), config(conf), hook_(go, [this] { Clear(true); }) {
    if (!go.get<engine::Image>()) go.add<engine::Image>().setColor({0, 0, 0, 0});
    if (!Content) {
        Content = engine::Node::make("Content");
        Content->setParent(&go);
    }
    drag_ = std::make_unique<RowDrag>(RowDrag::Options{.content = Content,
                                                       .list = gameObject,
                                                       .dragable = [this] { return config.dragable; },
                                                       .edges = [this] { return edges(); },
                                                       .touched = [this] { sValue = 0; },
                                                       .moved = [this] { updateList(); }});
}

ny_Scrollview::~ny_Scrollview() {
    for (const ItemPtr& item : data_list) item->onRefresh = nullptr;
}

// --- rows ------------------------------------------------------------------------------------------------------------

void ny_Scrollview::AddItem(engine::Node& rowTemplate) {
    rowTemplate.setActive(false);
    views_.addKind(rowTemplate);
}

void ny_Scrollview::SetItems(const std::vector<engine::Ref<engine::Node>>& rowTemplates) {
    Clear(true);
    for (const engine::Ref<engine::Node>& row : rowTemplates) AddItem(*row);
}

void ny_Scrollview::SetDatas(std::vector<ItemPtr> items, float place) {
    Clear(false);
    data_list = std::move(items);
    for (std::size_t i = 0; i < data_list.size(); ++i) {
        data_list[i]->Index = static_cast<int>(i);
        data_list[i]->onRefresh = [this](ny_ScrollviewItem& item) { onItemRefresh(item); };
    }
    if (place >= 0 && place <= 1) SetValue(place);
}

void ny_Scrollview::AddData(const ItemPtr& item) {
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
}

void ny_Scrollview::SendMsgToItem(const std::string& msg, const engine::Data& data, bool onlyShown) {
    const std::vector<ItemPtr> now = data_list;
    for (const ItemPtr& item : now)
        if (!onlyShown || item->gameObject) item->OnReceiveMsg(msg, data);
}

// --- which rows have views -------------------------------------------------------------------------------------------

RowChoice ny_Scrollview::choice() const {
    return {static_cast<int>(data_list.size()), config.init_count, config.startAt0, config.type == SVType::BOTTOM};
}

void ny_Scrollview::SetValue(float place) {
    sValue = std::clamp(place, 0.f, 1.f);
    showWindow(choice().at(sValue));
}

void ny_Scrollview::updateList() {
    const auto now = edges();
    if (!now) return SetValue(sValue);
    const float height = now->topShow - now->bottomShow;
    const float off = height > 0 ? (now->topShow + now->bottomShow) / height : 0;
    showWindow(choice().around(top_item->Index, bottom_item->Index, off));
    // It was counted in rows, which are of any height: where the list is still empty, more of them follow one by one.
    for (int i = 0; i < window_.count; ++i)
        if (const int way = emptySide())
            showWindow({window_.row(way), window_.step, window_.count});
        else
            return;
}

/// -1 when rows are missing above those that are placed, 1 when they are missing below, else 0.
int ny_Scrollview::emptySide() const {
    if (show_list.empty() || top_item != show_list.front() || bottom_item != show_list.back()) return 0;
    const auto exists = [this](int row) { return row >= 0 && row < static_cast<int>(data_list.size()); };
    const RowDrag::Edges now = edges().value();
    const bool above = now.topShow < listHeight() / 2 - config.top && exists(window_.row(-1));
    const bool below = now.bottomShow > config.bottom - listHeight() / 2 && exists(window_.row(window_.count));
    return above == below ? 0 : above ? -1 : 1;
}

void ny_Scrollview::showWindow(const RowWindow& window) {
    // After a final clearing nothing can be shown any more.
    if (views_.empty() || window == window_) return;
    const RowWindow old = std::exchange(window_, window);
    const auto row = [this](const RowWindow& rows, int place) {
        return data_list.at(static_cast<std::size_t>(rows.row(place)));
    };
    for (int i = 0; i < old.count; ++i)
        if (!window.holds(old.row(i))) recycle_item(row(old, i));
    show_list.clear();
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
    item.gameObject = views_.take(item.item_idx, *Content);
    // It may have reported late, after it had lost the view before.
    item.isRefresh = item.isShow = false;
}

void ny_Scrollview::recycle_item(const ItemPtr& item) {
    debug("============== recycle_item：", *item);
    if (!item->gameObject) return;
    nyFramework::ny_update::TryRun([&item] { item->OnRecycle(); });
    if (item->gameObject) views_.giveBack(item->item_idx, *item->gameObject);
    item->gameObject = nullptr;
    item->isRefresh = item->isShow = false;
    const auto placed = [](const ItemPtr& other) { return other->isShow; };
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
        if (!item->gameObject) return;
        const int next = place(*item);
        if (item->isShow && sValue == 1 && config.type == SVType::TOP) {
            const float missing = config.bottom - listHeight() / 2 - edges().value().bottomShow;
            if (missing > 0) setContentY(Content->localPosition().y + missing);
        }
        const bool waits = next >= 0 && next < static_cast<int>(show_list.size()) &&
                           show_list[static_cast<std::size_t>(next)]->isRefresh;
        item = waits ? show_list[static_cast<std::size_t>(next)].get() : nullptr;
    }
}

/// Gives a row its place if a neighbour has one; returns the position of the row that may follow it, or -1.
int ny_Scrollview::place(ny_ScrollviewItem& item) {
    const ItemPtr self = item.shared_from_this();
    const int own = window_.placeOf(item.Index), last = window_.count - 1;
    const auto putAt = [&](float y) {
        item.gameObject->setLocalPosition({0, y});
        item.isShow = true;
    };
    if (top_item && bottom_item) {
        const int top = window_.placeOf(top_item->Index), bottom = window_.placeOf(bottom_item->Index);
        if (own >= 0 && own == top - 1) {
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
    RowViews::park(*item.gameObject);
    return -1;
}

void ny_Scrollview::setContentY(float y) {
    Content->setLocalPosition({Content->localPosition().x, y});
}

std::optional<RowDrag::Edges> ny_Scrollview::edges() const {
    if (!top_item || !bottom_item) return {};
    const float half = listHeight() / 2, content = Content->localPosition().y;
    const float upper = top_item->upperEdge(), lower = bottom_item->lowerEdge(), block = upper - lower;
    const bool fits = block < listHeight() - config.top - config.bottom;
    return RowDrag::Edges{
        .topShow = upper + content,
        .bottomShow = lower + content,
        .topLimit = fits && config.type == SVType::BOTTOM ? block + config.bottom - half : half - config.top,
        .bottomLimit = fits && config.type == SVType::TOP ? half - config.top - block : config.bottom - half};
}

void ny_Scrollview::debug(std::string_view what, const ny_ScrollviewItem& item, std::string_view view) const {
    if (!config.iDebug) return;
    Loger::Debug(std::string(what) + std::string(view) + (view.empty() ? "" : "_") + std::to_string(item.Index));
}
