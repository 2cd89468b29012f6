#pragma once

#include <functional>
#include <string>

#include "core/hub/frame_hub.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "protocol/common/common.pb.h"

/// What the reward window looks like while it shows things: one card at a time, and the chest before the first.
class GoodsPanel {
  public:
    explicit GoodsPanel(engine::Node& root) : root_(root) {}

    /// Only the darkened screen is left.
    void clear();
    /// The card's puppet alone: a chest that opens, or a card that arrives.
    void play(const char* clip, std::function<void()> finish);
    /// How a thing's card arrives; none for features, which come without one.
    static const char* entranceOf(const Common::RewardItem& item);
    void show(const Common::RewardItem& item);

  private:
    void showProp(int id, int number);
    void showOther(int id, const std::string& number, bool small);
    void showFeature(int id);

    engine::Node& open(const char* path) const;
    engine::Image& picture(const char* path) const { return root_->at(path).need<engine::Image>(); }
    void write(const char* path, const std::string& text) const { root_->at(path).need<engine::Text>().setText(text); }

    engine::Ref<engine::Node> root_;
    nyFramework::Timers timers_;
};
