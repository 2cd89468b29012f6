#pragma once

#include <vector>

#include "engine/scene/node.h"

/// The views of a list's rows: for each kind of row its template, and those that show no row now and wait beside the
/// list.
class RowViews {
  public:
    void addKind(engine::Node& row) { kinds_.push_back({row, {}}); }
    bool empty() const { return kinds_.empty(); }
    /// A waiting one, or a new one in the list's content. It stays beside the list until somebody places it.
    engine::Ref<engine::Node> take(int kind, engine::Node& content);
    void giveBack(int kind, engine::Node& view);
    /// Destroys those that wait and forgets all kinds.
    void clear();
    static void park(engine::Node& view) { view.setLocalPosition({2000, 0}); }

  private:
    struct Kind {
        engine::Ref<engine::Node> row;
        std::vector<engine::Ref<engine::Node>> waiting;
    };
    std::vector<Kind> kinds_;
};
