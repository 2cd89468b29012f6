#pragma once

#include <memory>
#include <vector>

#include "core/hub/frame_hub.h"
#include "social/rooms/broad_cast_menu.h"

/// Gifts in two stacks: below, a line for each new one; above, those that somebody gives again and again, with their
/// count. All of them go a second after the last.
class VoiceRoom_BarrageView {
  public:
    using Gift = VoiceRoom_BroadCastMenu::BroadCastInfo;

    /// The view has "bottom/Content" and "top/Content", and the line "item" for both.
    explicit VoiceRoom_BarrageView(engine::Node& view, const SetView& layout = {});

    void Add(const Gift& info);
    void Clear();

  private:
    /// A gift that may be given again.
    struct BarrageItem {
        Gift info;
        nyFramework::Timers life{};
    };
    using List = VoiceRoom_BroadCastList<VoiceRoom_BroadCastMenu::BroadCastItem>;

    void open(const Gift& info);
    /// Those that were given again go up, while there is room.
    void fillTop();

    List TopList, BoomList;
    std::vector<std::unique_ptr<BarrageItem>> AllList;
};
