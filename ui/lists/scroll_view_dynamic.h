#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/destroy_hook.h"
#include "ui/lists/base_item.h"
#include "ui/lists/list_drag.h"
#include "ui/lists/set_view.h"

/// A long list of equal cells. It keeps all items, but only those around the visible rows have a scene object.
class ScrollView_Dynamic {
  public:
    using ItemPtr = std::shared_ptr<BaseItem>;

    ScrollView_Dynamic(engine::Node& content, engine::Node& cell, const SetView& view = {});
    virtual ~ScrollView_Dynamic();
    ScrollView_Dynamic(const ScrollView_Dynamic&) = delete;
    ScrollView_Dynamic& operator=(const ScrollView_Dynamic&) = delete;

    SetView mSetView;
    std::function<void(const std::string& event, const engine::Data& data)> itemAction;
    /// The player let go while he pulled past an end: true for the far one.
    std::function<void(bool farEnd)> PullDownAction;

    void Add(const ItemPtr& item, bool refresh);
    /// Without `refresh` the list begins anew at its start.
    void AddList(const std::vector<ItemPtr>& items, bool refresh);
    void Init();
    void Clear();
    void Remove(const ItemPtr& item);
    /// Brings the cell's row to the start edge.
    void RemovetoPoint(int index);
    void ToItemEvent(const std::string& event, const engine::Data& data = {});
    virtual void Destory();

    const std::vector<ItemPtr>& items() const { return ItemList; }
    /// By how much all rows together are larger than the viewport.
    float GetDistance() const;
    ListDrag& drag() { return *drag_; }

  private:
    enum class Pull { None, PastStart, PastEnd };

    void placed();
    void notePull(float place, float step);
    void bindWindow(int row);
    void bind(const ItemPtr& item);
    void unbind(const ItemPtr& item);
    int perLine() const { return std::max(mSetView.ConstrainCout, 1); }
    float pitch() const;

    engine::Ref<engine::Node> goItem, transContent, viewport_;
    std::vector<ItemPtr> ItemList;
    std::vector<engine::Ref<engine::Node>> uselessList;
    std::unique_ptr<ListDrag> drag_;
    engine::DestroyHook hook_;
    /// The bound items, from the first up to, but without, the last.
    int firstBound_ = 0, lastBound_ = 0;
    int barvalue = 0;
    /// Scrolling binds other rows only after the first ones were bound.
    bool ready_ = false;
    Pull pull_ = Pull::None;
};
