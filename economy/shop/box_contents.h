#pragma once

#include "engine/scene/node.h"
#include "ui/lists/base_item.h"
#include "ui/lists/scroll_view_general.h"

/// The store's dialog that tells what a box can hold.
class BoxContents {
  public:
    explicit BoxContents(engine::Node& dialog);
    void Open(int box);

  private:
    class Content final : public BaseItem {
      public:
        void Awake() override {}
        /// A booster of a grade, or a map piece below 0.
        void Init(int grade);
    };

    engine::Ref<engine::Node> dialog_;
    ScrollView_General<Content> list_;
};
