#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/scene/node.h"
#include "ui/touch/scroll_page.h"

/// The pages of the home screen beside each other, with a light for each. Their puppets come in and then move on.
class HomePages {
  public:
    explicit HomePages(engine::Node& panel);

    /// All pages come in anew.
    void ResetPage();
    /// Plays an animation once, and then the one for waiting. Those of a puppet begin with the same letter.
    static void playThenWait(engine::Node& puppet, const std::string& letter, const char* first,
                             std::function<void()> arrived = {});

  private:
    void shown(int page);
    void comeIn(engine::Node& page);

    engine::Ref<engine::Node> content_, lights_;
    std::unique_ptr<ScrollPage> scrollPage;
};
