/*
 * Turns a puppet's JSON text into a shared Puppet that can no longer be changed. Bones are read
 * first, then slots, then clips, because each step resolves names to indexes in the lists that the
 * earlier ones filled. Picture names are gathered on the way, from slots and from clip keys, into
 * one list without duplicates. JSON errors and unknown names both leave as a std::runtime_error,
 * so no half-read puppet gets out.
 */
#include <algorithm>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/scene/puppet.h"

// From a puppet's file to its bones, slots and clips.
namespace engine {
namespace {

using Json = nlohmann::json;

[[noreturn]] void fail(const std::string& reason) {
    throw std::runtime_error("puppet: " + reason);
}

// Only a missing entry gives `otherwise`; one that is there but holds fewer than two numbers
// throws from at().
Vec2 pair(const Json& object, const char* name, Vec2 otherwise = {}) {
    const auto found = object.find(name);
    if (found == object.end()) return otherwise;
    return {found->at(0).get<float>(), found->at(1).get<float>()};
}

// The first of that name wins, so a later duplicate cannot be reached by name.
template <class Named>
int indexOf(const std::vector<Named>& all, const std::string& name, const std::string& kind) {
    const auto found = std::find_if(all.begin(), all.end(), [&](const Named& one) { return one.name == name; });
    if (found == all.end()) fail("no " + kind + " " + name);
    return static_cast<int>(found - all.begin());
}

// Gives each name one index: "a", "b", "a" come back as 0, 1, 0. The empty name means no picture,
// which lets a key take a slot's picture away.
int pictureIndex(Puppet& puppet, const std::string& name) {
    if (name.empty()) return Puppet::none;
    const auto found = std::find(puppet.pictures.begin(), puppet.pictures.end(), name);
    if (found != puppet.pictures.end()) return static_cast<int>(found - puppet.pictures.begin());
    puppet.pictures.push_back(name);
    return static_cast<int>(puppet.pictures.size()) - 1;
}

Ease readEase(const Json& word) {
    static const std::map<std::string, Ease, std::less<>> words{{"both", Ease::Both}, {"line", Ease::Line},
                                                                {"hold", Ease::Hold}, {"in", Ease::In},
                                                                {"out", Ease::Out},   {"over", Ease::Over}};
    const auto found = words.find(word.get<std::string>());
    if (found == words.end()) fail("unknown easing " + word.get<std::string>());
    return found->second;
}

// Equal times pass. Track::at needs this order: it stops at the first key after the asked time, so
// the key before it is strictly earlier and the division by their distance holds. Two keys at one
// time thus make a jump.
template <class Keys>
void checkOrder(const Keys& keys, const std::string& owner) {
    const auto earlier = [](const auto& a, const auto& b) { return a.time < b.time; };
    if (!std::is_sorted(keys.begin(), keys.end(), earlier)) fail("the keys of " + owner + " are out of order");
}

/// Keys look like [time, value..., easing]; the easing may be missing.
template <std::size_t N>
Track<N> readTrack(const Json& tracks, const char* name, const std::string& owner) {
    Track<N> track;
    if (const auto found = tracks.find(name); found != tracks.end())
        for (const Json& key : *found) {
            auto& added = track.keys.emplace_back();
            added.time = key.at(0).get<float>();
            for (std::size_t i = 0; i < N; ++i) added.value[i] = key.at(i + 1).get<float>();
            // With N = 2 a key of four elements has its easing at index 3. It shapes the way from
            // this key to the next one, so on the last key it has no effect.
            added.ease = key.size() > N + 1 ? readEase(key[N + 1]) : Ease::Both;
        }
    checkOrder(track.keys, owner);
    return track;
}

void readBones(const Json& file, Puppet& puppet) {
    for (const Json& read : file.at("bones")) {
        Puppet::Bone bone;
        bone.name = read.at("name").get<std::string>();
        // Only bones that stand before it are known yet, so no bone can hang on itself.
        if (const std::string parent = read.value("parent", ""); !parent.empty())
            bone.parent = indexOf(puppet.bones, parent, "earlier bone");
        bone.at = pair(read, "at");
        bone.turn = read.value("turn", 0.f);
        bone.scale = pair(read, "scale", {1, 1});
        puppet.bones.push_back(std::move(bone));
    }
}

void readSlots(const Json& file, Puppet& puppet) {
    for (const Json& read : file.at("slots")) {
        Puppet::Slot slot;
        slot.name = read.at("name").get<std::string>();
        slot.bone = indexOf(puppet.bones, read.at("bone").get<std::string>(), "bone");
        slot.picture = pictureIndex(puppet, read.value("picture", ""));
        slot.at = pair(read, "at");
        slot.size = pair(read, "size");
        slot.turn = read.value("turn", 0.f);
        slot.alpha = read.value("alpha", 1.f);
        puppet.slots.push_back(std::move(slot));
    }
}

void readClip(const std::string& name, const Json& read, Puppet& puppet) {
    Puppet::Clip clip;
    clip.name = name;
    clip.length = read.at("length").get<float>();
    // Sized before any track is read, so that index i means the same bone or slot here as in the
    // puppet. What the clip does not mention keeps empty tracks.
    clip.bones.resize(puppet.bones.size());
    clip.slots.resize(puppet.slots.size());
    // Stands in for a section that is absent. It has to outlive both loops, since `part` returns a
    // reference to it and items() keeps only that.
    const Json nothing = Json::object();
    const auto part = [&](const char* kind) -> const Json& { return read.contains(kind) ? read.at(kind) : nothing; };
    for (const auto& [bone, tracks] : part("bones").items()) {
        // An unknown name throws in indexOf and never arrives as -1, which the cast would turn
        // into a huge index.
        auto& added = clip.bones[static_cast<std::size_t>(indexOf(puppet.bones, bone, "bone"))];
        added.move = readTrack<2>(tracks, "move", bone);
        added.scale = readTrack<2>(tracks, "scale", bone);
        added.turn = readTrack<1>(tracks, "turn", bone);
    }
    for (const auto& [slot, tracks] : part("slots").items()) {
        auto& added = clip.slots[static_cast<std::size_t>(indexOf(puppet.slots, slot, "slot"))];
        added.alpha = readTrack<1>(tracks, "alpha", slot);
        if (const auto keys = tracks.find("picture"); keys != tracks.end())
            for (const Json& key : *keys)
                added.pictures.push_back({key.at(0).get<float>(), pictureIndex(puppet, key.at(1).get<std::string>())});
        checkOrder(added.pictures, slot);
    }
    puppet.clips.emplace(name, std::move(clip));
}

}  // namespace

PuppetPtr readPuppet(const std::string& json) {
    try {
        const Json file = Json::parse(json);
        auto puppet = std::make_shared<Puppet>();
        readBones(file, *puppet);
        readSlots(file, *puppet);
        for (const auto& [name, clip] : file.at("animations").items()) readClip(name, clip, *puppet);
        return puppet;
    } catch (const Json::exception& error) {
        // Adds the same prefix to the library's errors. What fail() threw inside the try is no
        // Json::exception and passes with its text unchanged.
        fail(error.what());
    }
}

}  // namespace engine
