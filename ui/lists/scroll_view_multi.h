#pragma once

#include <functional>
#include <memory>

#include "ui/lists/item_pool.h"
#include "ui/lists/list_drag.h"
#include "ui/lists/set_view.h"
#include "ui/lists/typed_list.h"

/// A grid of cells, one scene object each, that may be dragged in its viewport (the content's parent).
class GridList : public ItemPool {
  public:
    GridList(engine::Node& content, engine::Node* cell, bool move, std::function<ItemPtr()> make);

    SetView setView;

    /// Takes children that the content already has as waiting cells, from `first` on; 0 takes all.
    void Init(int first = 0, int number = 0);
    /// The same, and shows `count` of them; 0 shows all.
    void Show(int first = 0, int number = 0, int count = 0);
    void Open();
    void Remove(int index);
    void Remove(const ItemPtr& item);
    /// Numbers and places all cells anew.
    void RankItem();
    void Clear() override;
    void Destory() override;
    /// Brings a cell into view at once; each counts as a row.
    void SetRect(int index);
    /// By how much the content is larger than its viewport.
    float GetDistance() const;
    ListDrag* drag() const { return drag_.get(); }

  protected:
    void added(BaseItem& item) override;

  private:
    void place(engine::Node& view, int position);
    float along(engine::Vec2 size) const { return setView.Horizontal ? size.y : size.x; }

    engine::Ref<engine::Node> viewport_;
    std::unique_ptr<ListDrag> drag_;
    int childcount = 0;
};

template <class T>
using ScrollView_Multi = TypedList<GridList, T>;
