/*
 * Plays a machine with three reels that stop on the first three changes of the play, and then lets
 * the tiles fly to the board. fill hangs tiles on the strips before roll moves them, and keeps the
 * results for announce and for the moment they are hidden. The steps are tied together by time
 * alone: the reels stop at 1.5, 3 and 4.5 seconds, the announcement comes at 5, the flight at 7
 * and the reveal at 7.5. Changing one of these means checking the others.
 */
#include <cmath>
#include <numbers>

#include "engine/base/clock.h"
#include "match_view/props/eprops.h"

namespace Game {
namespace {

constexpr std::size_t Reels = 3;
constexpr float ReelX[Reels] = {-130, 0, 130}, TileHeight = 130, TileScale = 1.3f;
constexpr engine::Vec2 Machine{0, 600};

std::string reelPart(const char* part, std::size_t reel) {
    return std::string("laba/") + part + std::to_string(reel + 1);
}

star_face anySpecial() {
    const auto fun = static_cast<BlockFunct>(engine::visualRandomInt(BfHorizontal, BkLightning + 1));
    // The upper bound is exclusive, so one is added to include the last kind.
    return {fun, fun, static_cast<BlockKind>(engine::visualRandomInt(BkRed, BkPurple + 1))};
}

/// Five jolts, with a rest before each.
float jolts(float v) {
    // Each fifth of the time rests for its first 30 % and then makes one full sine swing. At v =
    // .095 the jolt is .475, and (.475 - .3) / .7 = .25 of a swing gives the peak, 1.
    const float jolt = std::fmod(v, .2f) / .2f;
    return jolt <= .3f ? 0 : std::sin((jolt - .3f) / .7f * 2 * std::numbers::pi_v<float>);
}

/// The reel that an additional tile comes from: one that shows the same special.
std::size_t reelOf(const std::vector<changed_star>& changes, std::size_t i) {
    if (i < Reels) return i;
    // The fourth change comes from the first reel if the specials match, otherwise from the
    // second; a fifth comes from the second.
    return i == Reels && changes[i].face.fun == changes[0].face.fun ? 0 : 1;
}

}  // namespace

void eProp_206_laba::timeline(const prop_play& play) {
    const Part lever = part("laba/ba");
    eProp::play(lever, "04");
    const std::vector<Part> results = fill(play.changes);
    after(.5f, [this] {
        during(4, [machine = part("laba")](float v) {
            machine->setLocalPosition(Machine + engine::Vec2{10, 2} * jolts(v));
        });
        for (std::size_t reel = 0; reel < Reels; ++reel) roll(reel, 1 + 1.5f * static_cast<float>(reel));
    });
    each(Reels, .5f, 1.5f, [=](std::size_t) { eProp::play(lever, "06"); });
    after(5, [=, this] { announce(play.changes, results); });
    after(7, [=, this] {
        // The results hang on the strips, so new tiles take their place for the flight.
        for (const Part& result : results) result->setActive(false);
        for (std::size_t i = 0; i < play.changes.size(); ++i) {
            const Part flying = tile(play.changes[i].face, {ReelX[reelOf(play.changes, i)], Machine.y});
            flying->setScale(TileScale);
            move(flying, pointOf(play.changes[i].at), .5f, slowing);
            grow(flying, {1, 1}, .5f);
        }
    });
    after(7.5f, [=] {
        for (const changed_star& change : play.changes) gPropMgr::Reveal(change.at);
    });
}

/// Each reel has its result in the middle, and six others twice, above and below.
std::vector<eProp::Part> eProp_206_laba::fill(const std::vector<changed_star>& changes) {
    constexpr int Others = 6;
    std::vector<Part> results;
    for (std::size_t reel = 0; reel < Reels; ++reel) {
        const Part strip = part(reelPart("stars/0", reel));
        const auto add = [&](const star_face& face, int place) {
            const Part added = tile(face, {});
            // tile has put it under the scene object. Place and scale are set after the change of
            // parent, as they are relative to the strip.
            added->setParent(strip.get());
            added->setLocalPosition({0, TileHeight * static_cast<float>(place)});
            added->setScale(TileScale);
            return added;
        };
        // With fewer than three changes, the remaining reels have no tile in the middle and the
        // list of results is shorter.
        if (reel < changes.size()) results.push_back(add(changes[reel].face, 0));
        for (int i = 1; i <= Others; ++i) {
            const star_face other = anySpecial();
            add(other, i);
            // The same tile again, seven places lower: 1 goes to -6 and 6 to -1, which fills the
            // strip from -6 to 6 around the result.
            add(other, i - Others - 1);
        }
        // The height at which the first sweep of roll begins, so the strip does not jump when it
        // starts.
        strip->setLocalPosition({ReelX[reel], 4 * TileHeight});
    }
    return results;
}

void eProp_206_laba::roll(std::size_t reel, float seconds) {
    const Part strip = part(reelPart("stars/0", reel));
    // The reels make 5, 6 and 7 sweeps, always a whole number.
    during(seconds, [strip, sweeps = static_cast<float>(reel + 5)](float v) {
        const float sweep = v * sweeps - std::floor(v * sweeps);
        // A sweep runs from four tiles above to four below: a quarter of it gives 520 * .5 = 260.
        // At v = 1 the sweep would wrap to 0 and throw the strip back to the top, so the end is
        // set to 0, with the result in the middle.
        const float height = v < 1 ? 4 * TileHeight * (1 - 2 * sweep) : 0;
        strip->setLocalPosition({strip->localPosition().x, height});
    });
    after(seconds, [=, this] { light(reelPart("light/", reel), "08"); });
}

void eProp_206_laba::announce(const std::vector<changed_star>& changes, const std::vector<Part>& results) {
    for (const Part& result : results) grow(result, {1.5f, 1.5f}, .5f, thereAndBack);
    if (changes.size() <= Reels) return;
    // Four changes light the first part, and more than four the second.
    light(changes.size() == Reels + 1 ? "laba/+1" : "laba/+2");
    for (std::size_t reel = 0; reel < Reels; ++reel)
        if (changes[reel].face.fun == changes[Reels].face.fun) light(reelPart("kuang/", reel));
}

/// In its place on the machine.
void eProp_206_laba::light(const std::string& path, const char* clip) {
    // show moves a part to the point it is given, so the part's own position is handed back to it.
    show(path, part(path)->localPosition(), clip);
}

}  // namespace Game
