#pragma once

#include <functional>
#include <string>
#include <vector>

#include "board/rules/props/prop_play.h"
#include "engine/elements/prepared_pictures.h"
#include "match_view/effect_pool.h"
#include "match_view/pulse.h"
#include "match_view/tile_view.h"

namespace Game {

/// A prop at work, as it is seen. It only shows: the session has changed the board already and hits it by its own
/// clock. Whatever a picture has put somewhere, moved or planned ends with Clear, at any moment.
class eProp : public effect_base {
  public:
    /// The parts that stand alone come hidden; groups stay as they are drawn.
    void Init(engine::Node* copy) override;
    void Clear() override;
    /// Its pictures are decoded before somebody uses it.
    void prepare() const { engine::preparePictures(*sceneObject); }
    /// `moves` is the user's row of dots.
    void Play(const prop_play& play, engine::Node& moves);

  protected:
    using Part = engine::Ref<engine::Node>;
    using Curve = float (*)(float);

    virtual void timeline(const prop_play& play) = 0;
    /// How long the picture goes on after the hit.
    virtual float afterglow() const { return 0; }

    // --- time ---
    void after(float seconds, std::function<void()> step);
    /// The first after so many seconds, each other one `gap` later.
    void each(std::size_t count, float seconds, float gap, const std::function<void(std::size_t)>& step);
    /// `step` gets the part of the time that has passed.
    void during(float seconds, std::function<void(float)> step);
    void move(const Part& part, engine::Vec2 to, float seconds, Curve curve = nullptr);
    void grow(const Part& part, engine::Vec2 to, float seconds, Curve curve = nullptr);

    // --- what is seen ---
    /// A part of the template, by its path.
    Part part(const std::string& path) const { return sceneObject->at(path); }
    /// Shows a part; a clip plays from its beginning.
    Part show(const std::string& path, engine::Vec2 at, const char* clip = nullptr, bool loop = false);
    /// Shows a copy of a part above all others. Copies are used again.
    Part put(const std::string& path, engine::Vec2 at, const char* clip = nullptr);
    /// The same on another layer.
    Part put(Layer layer, const std::string& path, engine::Vec2 at);
    /// Puts a copy under all others, right above the prop's figure.
    void lower(const Part& copy) const { copy->setSiblingIndex(part("spine")->siblingIndex() + 1); }
    /// The picture of a tile that does not lie on the board.
    Part tile(const star_face& face, engine::Vec2 at);
    /// Something from elsewhere comes up to the prop, and goes back to its place in the end.
    Part raise(engine::Node& node);
    /// A tile of the board; none when it has no picture.
    Part raise(cell at);

    /// The board's own tile gets its new look, and swells.
    static void reveal(cell at, float swollen);
    static float play(const Part& puppet, const char* clip, bool loop = false);
    void shake();
    /// Repeats a sound for so many seconds, also beyond the picture's end.
    void hum(int sound, float seconds);

    Part moves;

  private:
    struct Copies {
        std::vector<Part> used, idle;
    };
    struct Guest {
        Part node, home;
        std::size_t index;
        engine::Vec2 place, scale;
    };
    void sendHome(const Guest& guest);
    Part copyOf(const std::string& path, engine::Node& parent);

    std::vector<Part> shown_;
    std::map<std::string, Copies> copies_;
    std::vector<star_ref> tiles_;
    std::vector<Guest> guests_;
};

}  // namespace Game
