#pragma once

#include <memory>
#include <vector>

#include "ui/lists/list_drag.h"
#include "ui/lists/set_view.h"

/// Sections of any height, one below the other, that are dragged together.
class ScrollView_Rank {
  public:
    explicit ScrollView_Rank(engine::Node& content);

    SetView setView;

    /// Takes all children that the content has now.
    void Init();
    /// Before the section at `index`, or last when it is below 0.
    void Add(engine::Node& section, int index = -1);
    void Remove(engine::Node& section);
    /// Stacks the sections and sizes the content to them.
    void SetViewMethod();
    float GetDistance() const;

  private:
    engine::Ref<engine::Node> content_, viewport_;
    std::vector<engine::Ref<engine::Node>> ItemList;
    std::unique_ptr<ListDrag> drag_;
};
