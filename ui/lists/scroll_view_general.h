#pragma once

#include <functional>
#include <memory>

#include "ui/lists/item_pool.h"
#include "ui/lists/list_drag.h"
#include "ui/lists/set_view.h"
#include "ui/lists/typed_list.h"

/// Cells that the content's own layout places. A separate rectangle, centred on its viewport, may be dragged.
class LayoutList : public ItemPool {
  public:
    LayoutList(engine::Node& content, engine::Node* cell, engine::Node* moved, std::function<ItemPtr()> make);

    SetView setView;

    void Open();
    void Close();
    void Destory() override;
    /// Moves the rectangle at once, not beyond its limits.
    void SetRect(float point);
    /// To one end: the lower one of a rectangle that is higher than its viewport, or the other.
    void SetResetRect(bool low);
    /// How far the rectangle may lie off its centre.
    float GetDistance() const;

  private:
    float excess() const;

    engine::Ref<engine::Node> transRemove, viewport_;
    std::unique_ptr<ListDrag> drag_;
};

template <class T>
using ScrollView_General = TypedList<LayoutList, T>;
