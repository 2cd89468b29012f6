#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/destroy_hook.h"
#include "ui/lists/base_item.h"

/// The cells of a list that has one scene object for each: those in use in their order, and those that wait to be used
/// again. It ends with the list's content.
class ItemPool {
  public:
    using ItemPtr = std::shared_ptr<BaseItem>;

    ItemPool(engine::Node& content, engine::Node* cell, std::function<ItemPtr()> make);
    virtual ~ItemPool();
    ItemPool(const ItemPool&) = delete;
    ItemPool& operator=(const ItemPool&) = delete;

    /// Hears every event that a cell reports.
    std::function<void(const std::string& event, const engine::Data& data)> itemAction;

    /// None when there is neither a waiting cell nor a template.
    ItemPtr Add();
    /// All cells wait to be used again.
    virtual void Clear();
    virtual void Destory();
    /// Tells every cell in use that has a view.
    void ToItemEvent(const std::string& event, const engine::Data& data = {});

    const std::vector<ItemPtr>& items() const { return ItemList; }
    const std::vector<ItemPtr>& waiting() const { return uselessList; }

  protected:
    /// A new cell is shown; lists that place their cells do it here.
    virtual void added(BaseItem&) {}
    void recycle(const ItemPtr& item);

    engine::Ref<engine::Node> goItem, transContent;
    std::vector<ItemPtr> ItemList, uselessList;
    std::function<ItemPtr()> makeItem;

  private:
    engine::DestroyHook hook_;
};
