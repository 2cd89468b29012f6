#pragma once

#include "engine/scene/node.h"
#include "ui/lists/base_item.h"
#include "ui/lists/scroll_view_multi.h"

/// The pictures that the owner of a voice room may hang up: the plain one and those of the maps that he has completed.
class VoiceRoom_MapMenu {
  public:
    explicit VoiceRoom_MapMenu(engine::Node& menu);

    void Open() { root_->setActive(true); }
    void Close() { root_->setActive(false); }
    void LoadMapList();
    /// The room has this picture now.
    void select(int map) { list.ToItemEvent("select", map); }

  private:
    class MapItem final : public BaseItem {
      public:
        void Awake() override;
        /// 0 is the plain picture, -1 none.
        void Init(int map);
        void ReceiveEvent(const std::string& event, const engine::Data& data) override;

      private:
        void select(int current);

        int id = -1;
    };

    engine::Ref<engine::Node> root_;
    ScrollView_Multi<MapItem> list;
};
