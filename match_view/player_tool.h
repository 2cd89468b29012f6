#pragma once

#include "core/hub/frame_hub.h"
#include "engine/elements/controls.h"
#include "engine/scene/node.h"
#include "protocol/match/vex_match3.pb.h"

namespace Game {

/// The card of a prop, in the middle of `holder`: its picture on the background of its quality.
void showPropCard(engine::Node& holder, int prop);

/// A player's prop: its card and its energy. The local player's glows when it is charged, swells on his turns, and is
/// the button that uses it.
class player_tool {
  public:
    using player = VexMatch3::PlayerInfo;

    explicit player_tool(engine::Node& root);

    void init_tool(const player& info);
    void set_point(const player& info);
    /// It has been used. The button goes a moment later, unless the prop is charged again by then.
    void UseProp();

    engine::Node& root() const { return *sceneObject; }
    /// Also where the stars fly that charge the prop.
    engine::Button& button() const { return *btn_tool; }

  private:
    void swell(float v) const;

    engine::Ref<engine::Node> sceneObject;
    engine::Ref<engine::Button> btn_tool;
    bool canUse = false;
    nyFramework::Timers swelling_, going_;
};

}  // namespace Game
