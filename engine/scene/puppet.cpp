/*
 * Evaluates easing curves and picture keys at a given time, and looks up a puppet's clips and
 * slots by name; a miss comes back as nullptr or `none`, not as an error.
 */
#include "engine/scene/puppet.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace engine {

float ease(Ease kind, float part) {
    switch (kind) {
        case Ease::Line:
            return part;
        case Ease::Hold:
            return 0;
        case Ease::In:
            return part * part;
        case Ease::Out:
            return 1 - (1 - part) * (1 - part);
        // Runs from 0 to 1 but past it in between: at 0.5 `left` is -0.5, so the result is 1 -
        // 0.3375 + 0.425 = 1.0875.
        case Ease::Over: {
            const float left = part - 1;
            return 1 + 2.7f * left * left * left + 1.7f * left * left;
        }
        case Ease::Both:
            break;
    }
    return (1 - std::cos(std::numbers::pi_v<float> * part)) / 2;
}

int Puppet::SlotTracks::pictureAt(float time, int otherwise) const {
    // A key that lies at the very time counts, whatever the sum of many frame times makes of it.
    constexpr float nearly = 1e-6f;
    int picture = otherwise;
    // The last match wins, which is the current key only while the keys are sorted by time. Before
    // the first key `otherwise` stays.
    for (const PictureKey& key : pictures)
        if (key.time <= time + nearly) picture = key.picture;
    return picture;
}

const Puppet::Clip* Puppet::clip(const std::string& name) const {
    const auto found = clips.find(name);
    return found == clips.end() ? nullptr : &found->second;
}

int Puppet::slot(const std::string& name) const {
    const auto found = std::find_if(slots.begin(), slots.end(), [&](const Slot& slot) { return slot.name == name; });
    return found == slots.end() ? none : static_cast<int>(found - slots.begin());
}

}  // namespace engine
