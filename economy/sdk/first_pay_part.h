#pragma once

#include <functional>

#include "net/socket/push_routes.h"

/// The present that the server gives with a player's first purchase, and the popups that may come up by themselves: the
/// offer of that purchase, and the question whether the player likes the game.
class FirstPayPart {
  public:
    static FirstPayPart& ins();

    /// The player has had the present.
    bool reward = false;
    /// Preference of the question: above 0 once the player has closed it.
    static constexpr const char* openevaluatepanel = "evaluatepanel";

    /// Asks the server until it answers.
    void GetFirstOrderState(std::function<void(bool)> func = {});
    /// Hears of the present.
    void OnServieceMeg(const PushRoutes::Notice& msg);

    /// Whether the offer is due: after the first match, then once in a day. True counts as a showing.
    bool OpenFirstPayPanel() const;
    bool OpenEvaluatePanel() const;
};
