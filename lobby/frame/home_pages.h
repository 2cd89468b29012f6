#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>

#include "engine/scene/node.h"
#include "protocol/common/common.pb.h"
#include "ui/touch/scroll_page.h"

/// A way into a match: a button of a page, with a puppet on it.
struct WayIntoMatch {
    int page;
    const char* button;
    Common::GamePlayType type;
    int players;
    /// What the names of its puppet's animations begin with: as a rule, and while its gate is closed.
    const char *letter, *closedLetter = "";
    int gate = 0;
};

/// The pages of the home screen beside each other, with a light for each. Their puppets come in and then move on.
class HomePages {
  public:
    explicit HomePages(engine::Node& panel);

    static std::span<const WayIntoMatch> ways();
    engine::Node& buttonOf(const WayIntoMatch& way) const;
    /// The puppet answers a press.
    void pressed(const WayIntoMatch& way) const;

    /// All pages come in anew.
    void ResetPage();

  private:
    void shown(int page);
    void comeIn(int page);
    void comeInClosed(const WayIntoMatch& way);

    engine::Ref<engine::Node> content_, lights_;
    std::unique_ptr<ScrollPage> scrollPage;
};
