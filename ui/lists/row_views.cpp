/*
 * Recycles the row nodes of a list: a returned view is hidden and waits under its kind until a
 * later take, and the template is cloned only when no usable one waits.
 */
#include "ui/lists/row_views.h"

#include <utility>

engine::Ref<engine::Node> RowViews::take(int kind, engine::Node& content) {
    auto& [row, waiting] = kinds_.at(static_cast<std::size_t>(kind));
    engine::Ref<engine::Node> view;
    // The oldest comes first; null entries are dropped on the way.
    while (!view && !waiting.empty()) {
        view = waiting.front();
        waiting.erase(waiting.begin());
    }
    if (!view) {
        view = row->clone();
        view->setParent(&content);
        park(*view);
    }
    view->setActive(true);
    return view;
}

void RowViews::giveBack(int kind, engine::Node& view) {
    view.setActive(false);
    park(view);
    kinds_.at(static_cast<std::size_t>(kind)).waiting.emplace_back(view);
}

void RowViews::clear() {
    for (const Kind& kind : std::exchange(kinds_, {}))
        for (const engine::Ref<engine::Node>& view : kind.waiting)
            if (view) view->destroy();
}
