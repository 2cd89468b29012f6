#pragma once

#include <string>

namespace voice {

/// The devices by which the player speaks and hears; without a name it is the usual one.
struct Headset {
    std::string microphone, speaker;
};

}  // namespace voice
