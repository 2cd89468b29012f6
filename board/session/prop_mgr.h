#pragma once

#include <functional>

#include "board/rules/props/prop_play.h"
#include "protocol/match/vex_match3.pb.h"

namespace Game {

/// The board props. All eighteen take the same way: the play is chosen, or read out of the server's word; the board
/// gets its new data at once, its tiles keep their old look; the picture plays; and after the prop's own time the board
/// is hit and cascades.
struct gPropMgr {
    /// The local player uses his prop: at once, or on the tile that he picks then. The action runs when it is used; a
    /// selection that is closed costs nothing.
    static void Show(GameCommon::PropsKind kind, std::function<void()> use = {});
    /// Of the open selection.
    static void on_touch_down(cell c);
    /// Another player's use is replayed; the own one was played ahead and is checked.
    static void server_logic(GameCommon::PropsKind kind, const VexMatch3::UsePropsRsp& reply);
    /// Closes the selection.
    static void HideAll();
    /// Forgets all that a use has started.
    static void Clear();

    /// For the picture, when it reaches a tile that the play changes: the tile gets its new look now. All that no
    /// picture has reached get it at the hit.
    static void Reveal(cell c);
};

}  // namespace Game
