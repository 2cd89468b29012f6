/*
 * Declares the pictures of the props, one final class for each, as a name and a timeline on top of
 * eProp. The overrides are private because calls come through the base: eProp::Play runs the
 * timeline and adds afterglow to the time of the hit. Further methods are steps that a timeline
 * calls or schedules for single tiles, lines or reels. The classes have no fields of their own, so
 * what must be undone lies in the base, and Clear is enough to make an object ready for its next
 * use.
 */
#pragma once

#include "board/session/prop_mgr.h"
#include "match_view/props/eprop.h"

// What each prop shows, from its use until the board has been hit.
namespace Game {

class eProp_bomb final : public eProp {
    const char* name() const override { return "gProp/bomb"; }
    void timeline(const prop_play& play) override;
    // Play adds this to the time of the hit, so the picture finishes .75 seconds after it; without
    // an override it would finish with the hit.
    float afterglow() const override { return .75f; }
};

class eProp_duck final : public eProp {
    const char* name() const override { return "gProp/duck"; }
    void timeline(const prop_play& play) override;
};

class eProp_paint final : public eProp {
    const char* name() const override { return "gProp/paint"; }
    void timeline(const prop_play& play) override;
};

class eProp_sprite final : public eProp {
    const char* name() const override { return "gProp/sprite"; }
    void timeline(const prop_play& play) override;
    // May show nothing, as the choice is random.
    void flutter(engine::Vec2 near);
};

class eProp_hat final : public eProp {
    const char* name() const override { return "gProp/hat"; }
    void timeline(const prop_play& play) override;
};

class eProp_ballnoon final : public eProp {
    const char* name() const override { return "gProp/ballnoon"; }
    void timeline(const prop_play& play) override;
    void rise(int column, const std::string& balloon);
};

class eProp_eagle final : public eProp {
    const char* name() const override { return "gProp/eagle"; }
    void timeline(const prop_play& play) override;
};

class eProp_rocket final : public eProp {
    const char* name() const override { return "gProp/rocket"; }
    void timeline(const prop_play& play) override;
    float afterglow() const override { return 1.5f; }
};

class eProp_laser final : public eProp {
    const char* name() const override { return "gProp/laser"; }
    void timeline(const prop_play& play) override;
};

class eProp_lightning final : public eProp {
    const char* name() const override { return "gProp/lightning"; }
    void timeline(const prop_play& play) override;
    // Called for every pair of aims; it draws nothing unless the two share a row or a column and
    // lie at least two cells apart.
    void strike(cell from, cell to);
};

class eProp_ufo final : public eProp {
    const char* name() const override { return "gProp/ufo"; }
    void timeline(const prop_play& play) override;
};

class eProp_duckCaptain final : public eProp {
    const char* name() const override { return "gProp/duckCaptain"; }
    void timeline(const prop_play& play) override;
};

/// The emperor.
class eProp_203 final : public eProp {
    const char* name() const override { return "gProp/203"; }
    void timeline(const prop_play& play) override;
    // Plans one wave; its tiles are revealed .7 seconds after the call, after .5 for the clip and
    // .2 for the swelling.
    void spread(const std::vector<cell>& wave, const std::string& colour);
};

/// The snake.
class eProp_204 final : public eProp {
    const char* name() const override { return "gProp/204"; }
    void timeline(const prop_play& play) override;
    // Must start together with creep, since both count a quarter of a second per tile: the third
    // piece appears at .75 seconds, just when the head reaches its cell.
    void lay(const std::vector<cell>& path);
    void creep(const std::vector<cell>& path);
};

/// The punk boy paints.
class eProp_205 final : public eProp {
    const char* name() const override { return "gProp/205"; }
    void timeline(const prop_play& play) override;
    void spray(cell from, cell to);
    void paint(cell at, const std::string& colour);
};

/// His second stage.
class eProp_205_special final : public eProp {
    // Shares its kind with eProp_205; createProp tells them apart by the stage of the play.
    const char* name() const override { return "gProp/205_special"; }
    void timeline(const prop_play& play) override;
};

/// The slot machine.
class eProp_206_laba final : public eProp {
    const char* name() const override { return "gProp/206_laba"; }
    void timeline(const prop_play& play) override;
    // Returns the tiles in the middle of the reels, at most one for each, which announce swells
    // and the timeline hides later.
    std::vector<Part> fill(const std::vector<changed_star>& changes);
    void roll(std::size_t reel, float seconds);
    void announce(const std::vector<changed_star>& changes, const std::vector<Part>& results);
    void light(const std::string& path, const char* clip = nullptr);
};

/// The lamp.
class eProp_207_deng final : public eProp {
    const char* name() const override { return "gProp/207_deng"; }
    void timeline(const prop_play& play) override;
};

class eProp_208_magician final : public eProp {
    // This string differs from the class name, so a search for one does not find the other.
    const char* name() const override { return "gProp/208_magic"; }
    void timeline(const prop_play& play) override;
};

}  // namespace Game
