/*
 * Finds the class that shows a prop by its kind and stage, and takes its objects from the pool.
 * createProp does so for a play that starts now, while prepareProp has the objects made ahead and
 * hands them straight back to the pool. Both go through one table, so a new picture needs its
 * entry there.
 */
#include "match_view/props/shown_props.h"

#include <stdexcept>

#include "board/session/game_part.h"
#include "match_view/props/eprops.h"

namespace Game {
namespace {

struct Picture {
    PropsKind kind;
    bool second_stage;
    // A plain function pointer, which lets the table be constexpr.
    eProp& (*create)(game_effect& pool);
};
template <class T>
eProp& create(game_effect& pool) {
    return pool.CreateEffect<T>();
}
// No two entries share both kind and stage, so their order does not matter.
constexpr Picture pictures[] = {
    {PkBomb, false, create<eProp_bomb>},
    {PkDuck, false, create<eProp_duck>},
    {PkPaint, false, create<eProp_paint>},
    {PkDragonfly, false, create<eProp_sprite>},
    {PkMagicHat, false, create<eProp_hat>},
    {PkBalloon, false, create<eProp_ballnoon>},
    {PkOwl, false, create<eProp_eagle>},
    {PkRocket, false, create<eProp_rocket>},
    {PkLaser, false, create<eProp_laser>},
    {PkSrLightning, false, create<eProp_lightning>},
    {PkSrUfo, false, create<eProp_ufo>},
    {PkSrCaptainDuck, false, create<eProp_duckCaptain>},
    {PkSrEmperor, false, create<eProp_203>},
    {PkSrSnake, false, create<eProp_204>},
    {PkSrPunkBoy, false, create<eProp_205>},
    {PkSrPunkBoy, true, create<eProp_205_special>},
    {PkSrLaba, false, create<eProp_206_laba>},
    {PkSrDeng, false, create<eProp_207_deng>},
    {PkSrMagician, false, create<eProp_208_magician>},
};

}  // namespace

eProp& createProp(game_effect& pool, const prop_play& play) {
    for (const Picture& picture : pictures)
        if (picture.kind == play.kind && picture.second_stage == play.second_stage) return picture.create(pool);
    // Also reached when the kind is known but has no entry for the stage.
    throw std::invalid_argument("there is no picture for prop " + std::to_string(play.kind));
}

void prepareProp(game_effect& pool, const VexMatch3::PlayerInfo& owner) {
    const bool charged = GamePart::CanUseProp(owner.usr_basic_info().uid());
    for (const Picture& picture : pictures) {
        // The loop goes on after a match, because a kind can have an entry for each stage.
        if (picture.kind != static_cast<int>(owner.props().props_kind())) continue;
        eProp& prop = picture.create(pool);
        if (charged) prop.prepare();
        // Recycled only after prepare, which needs the object's scene node.
        pool.Recycle(prop);
    }
}

}  // namespace Game
