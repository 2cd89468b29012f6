#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/geometry.h"

namespace engine {

/// How a value gets from one key to the next.
enum class Ease { Both, Line, Hold, In, Out, Over };
float ease(Ease kind, float part);

/// N numbers over time.
template <std::size_t N>
struct Track {
    using Value = std::array<float, N>;
    struct Key {
        float time;
        Value value;
        Ease ease;
    };
    std::vector<Key> keys;

    /// Before the first key and after the last one the value stands still; without keys it is `neutral`.
    Value at(float time, const Value& neutral) const {
        if (keys.empty()) return neutral;
        if (time <= keys.front().time) return keys.front().value;
        for (std::size_t next = 1; next < keys.size(); ++next) {
            const Key &a = keys[next - 1], &b = keys[next];
            if (time >= b.time) continue;
            const float part = ease(a.ease, (time - a.time) / (b.time - a.time));
            Value value;
            for (std::size_t i = 0; i < N; ++i) value[i] = a.value[i] + (b.value[i] - a.value[i]) * part;
            return value;
        }
        return keys.back().value;
    }
};

/// Bones carry slots, slots show pictures, clips move both. y points up, angles turn counter-clockwise.
struct Puppet {
    static constexpr int none = -1;
    struct Bone {
        std::string name;
        /// An earlier bone, or none.
        int parent = none;
        Vec2 at;
        float turn = 0;
        Vec2 scale{1, 1};
    };
    struct Slot {
        std::string name;
        int bone = 0;
        /// Its place in `pictures`, or none.
        int picture = none;
        Vec2 at, size;
        float turn = 0, alpha = 1;
    };
    /// What a clip adds to a bone's own place; scale is multiplied.
    struct BoneTracks {
        Track<2> move, scale;
        Track<1> turn;
        bool empty() const { return move.keys.empty() && scale.keys.empty() && turn.keys.empty(); }
    };
    struct PictureKey {
        float time;
        int picture;
    };
    struct SlotTracks {
        Track<1> alpha;
        std::vector<PictureKey> pictures;
        int pictureAt(float time, int otherwise) const;
        bool empty() const { return alpha.keys.empty() && pictures.empty(); }
    };
    struct Clip {
        std::string name;
        float length = 0;
        /// One entry for every bone and slot of the puppet.
        std::vector<BoneTracks> bones;
        std::vector<SlotTracks> slots;
    };

    std::vector<Bone> bones;
    std::vector<Slot> slots;
    std::vector<std::string> pictures;
    std::map<std::string, Clip, std::less<>> clips;

    const Clip* clip(const std::string& name) const;
    int slot(const std::string& name) const;
};

/// Shared by all copies.
using PuppetPtr = std::shared_ptr<const Puppet>;
/// From a puppet's file; throws with a readable text when that is broken.
PuppetPtr readPuppet(const std::string& json);

}  // namespace engine
