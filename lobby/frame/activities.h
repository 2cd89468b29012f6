#pragma once

#include <functional>

#include "engine/scene/node.h"

/// The buttons at the sides of the home screen: what the day has to offer, and what opens only later.
class Activities {
  public:
    /// `closed` hears of a press on one whose gate is closed.
    Activities(engine::Node& menu, std::function<void(int gate)> closed);

    void PlaySigin() const;
    void PlayDailySpin() const;
    void PlayRanking() const;
    /// Until the player has had the present for it.
    void offerFirstPay() const;
    /// To tie the account to a social one.
    void offerBinding(bool offered) const;
    /// To whom the guide leads there.
    void offerMaps(bool offered) const;
    /// How long today's gift is gone for.
    void countDown() const;

  private:
    engine::Ref<engine::Node> menu_;
    /// Below the offer of the first purchase, as long as there is one.
    engine::Vec2 bindingPlace_;
};
