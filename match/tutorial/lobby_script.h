#pragma once

#include <functional>
#include <vector>

#include "engine/scene/node.h"
#include "match/guide/guide_base.h"

namespace GameGuide {

/// A button or a tab of the lobby that the player is led to.
struct lobby_tap {
    /// The class of its panel, and its path there. A mere name is looked for everywhere in the panel.
    const char *panel, *child;
    /// Nothing else can be touched.
    bool alone;
    /// The step whose bubble explains it; 0 for none.
    int bubble = 0;
    /// Happens instead of what the button does; a tab needs it.
    std::function<void()> then = {};
    /// Happens when the hand points at it.
    std::function<void()> pointed = {};
    /// The text of a free bubble beside it; 0 for none.
    int text = 0;
    /// Of many such buttons only one counts beside which this shows.
    const char* mark = nullptr;
};

struct lobby_way {
    /// When he is led.
    enum class start {
        at_once,
        /// What the step before has opened is still on its way.
        with_last,
        /// A moment after one of the lobby's tabs has come.
        in_lobby,
    };

    std::vector<lobby_tap> taps;
    start from = start::at_once;
    std::function<void()> begin = {};
    /// Whether the player is there. He may have found the way himself.
    std::function<bool()> arrived = {};
    /// The last tap only asks for what he is led to.
    bool waits = false;
    std::function<void()> end = {};
};

/// A step of the tutorial in the lobby: the player is led from one button to the next, always to the furthest one that
/// he can reach. So he may close a screen on his way, and is led there again.
class lobby_script final : public guide_base {
  public:
    explicit lobby_script(lobby_way way) : way_(std::move(way)) {}

    void OnGuide() override;

    /// The panel is open and nothing lies over it but the lobby's frame.
    static bool inView(const char* panel);

  private:
    bool arrived() const { return way_.arrived && way_.arrived(); }
    void begin();
    void awaitLobby();
    void awaitLast();
    void lead();
    void look();
    void pointAt(const lobby_tap& tap, engine::Node& button);
    void pointAtNothing();
    void tapped(const lobby_tap& tap);
    void finish();

    lobby_way way_;
    /// What the hand points at.
    engine::Ref<engine::Node> shown_;
    /// The hand shows, or touches are kept from the lobby.
    bool holds_ = false;
};

}  // namespace GameGuide
