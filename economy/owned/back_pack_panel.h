#pragma once

#include "economy/owned/package_part.h"
#include "engine/scene/node.h"
#include "ui/lists/base_item.h"
#include "ui/lists/scroll_view_multi.h"

/// The places of the backpack. Screens that show one fill it when they open and on CHANGE_PACKAGE, and hear of a place
/// that is pressed: "click", with its PackagePart::Entry.
class BackPackPanel {
  public:
    class BackItem final : public BaseItem {
      public:
        void Awake() override;
        /// None leaves the place empty.
        void Init(const PackagePart::Entry& entry);

      private:
        void BtnThisEvent() { SendEvent("click", data_); }

        PackagePart::Entry data_;
    };

    explicit BackPackPanel(engine::Node& root);

    ScrollView_Multi<BackItem> list;

    /// All that is in it.
    void LoadInterface();
    /// Pieces of props only; also none of a piece, when the player knows its prop.
    void LoadPropFrame();
    void Open() { root_->setActive(true); }
    void Close() { root_->setActive(false); }

  private:
    void show(const std::vector<PackagePart::Entry>& entries);

    engine::Ref<engine::Node> root_;
};
