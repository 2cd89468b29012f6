#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "match_view/gifts/gift_base.h"
#include "match_view/gifts/value_item.h"

namespace Game {

/// The gifts that fly over one screen, and the values that rise from them. What is over comes back here, whoever has
/// thrown it, and is used again. It must not outlive its screen.
class gift_pool {
  public:
    /// Below the root: the templates "gifts" and "value", and "giftpool" and "valuepool", where their copies play.
    explicit gift_pool(engine::Node& root);
    gift_pool(const gift_pool&) = delete;
    gift_pool& operator=(const gift_pool&) = delete;

    /// A gift flies from doll to doll, and both see what it brings them. Without a sender it comes from below, and only
    /// the receiver's value is shown. `cheer` runs when it arrives, unless it is one that nobody is glad of.
    void PlayGift(int id, const engine::Node* from, const engine::Node& to, std::function<void()> cheer);
    /// Takes back all that fly.
    void Clear();

  private:
    gift_base* CreateGift(int id);
    void ShowValue(const engine::Ref<const engine::Node>& doll, std::int64_t value, ValueItem::Mark mark);

    engine::Ref<engine::Node> gifts_, value_, giftpool_, valuepool_;
    std::vector<std::unique_ptr<gift_base>> all_;
    std::vector<std::unique_ptr<ValueItem>> values_;
    /// Those that wait to be used again.
    std::vector<gift_base*> uslist;
    std::vector<ValueItem*> valueislist;
};

}  // namespace Game
