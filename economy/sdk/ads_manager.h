#pragma once

#include <functional>
#include <map>

#include "engine/base/key.h"
#include "engine/elements/controls.h"
#include "engine/scene/node.h"

/// Makes the buttons that show a film for a gift. All of them can be pressed exactly while a film is there.
class AdsManager {
  public:
    static AdsManager& ins();

    /// A new object, on which the button appears when its template has loaded. `ad` is a row of the table of rewards,
    /// `idx` one of the three looks; a `width` of 0 lets the button follow its label. `onClick` runs after each press.
    engine::Ref<engine::Node> CreateAds(int ad, int idx, float width, std::function<void()> onClick = {});

  private:
    AdsManager();
    void initButton(engine::Button& button, int ad, float width, std::function<void()> onClick);

    std::map<engine::Key, engine::Ref<engine::Button>> buttons_;
};
