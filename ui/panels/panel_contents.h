#pragma once

#include <functional>
#include <string>

/// What a panel needs to be opened by itself, as `./play --open NAME` or `--open NAME=CONTENTS` does: the player of a
/// card, a reward to hand out, a friend to chat with. Each module tells it for its own panels; all others just open.
class PanelContents {
  public:
    /// Brings about what the panel needs and opens it; `contents` is "" when none were named.
    using Opening = std::function<void(const std::string& contents)>;

    static void add(const std::string& className, Opening opening);
    /// NAME or NAME=CONTENTS.
    static void open(const std::string& request);
};
