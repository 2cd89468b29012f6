#include "engine/scene/curve.h"

#include <algorithm>
#include <map>

#include "engine/scene/node.h"

namespace engine {
namespace {

std::map<std::string, NamedCurve*, std::less<>>& registered() {
    // Never freed: the last scene may end after the program's other static objects.
    static auto& curves = *new std::map<std::string, NamedCurve*, std::less<>>;
    return curves;
}

}  // namespace

float Curve::at(float time) const {
    if (keys_.empty()) return 0;
    const auto next =
        std::upper_bound(keys_.begin(), keys_.end(), time, [](float t, const Key& key) { return t < key.time; });
    if (next == keys_.begin()) return next->value;
    const Key& before = *(next - 1);
    if (next == keys_.end()) return before.value;

    // The cubic that passes both keys with their slopes.
    const float length = next->time - before.time, t = (time - before.time) / length;
    const float t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * before.value + (t3 - 2 * t2 + t) * length * before.out +
           (3 * t2 - 2 * t3) * next->value + (t3 - t2) * length * next->in;
}

NamedCurve::NamedCurve(std::string name, Curve curve) : name_(std::move(name)), curve_(std::move(curve)) {
    registered()[name_] = this;
}

NamedCurve::~NamedCurve() {
    forget();
}

void NamedCurve::start() {
    // It has nothing to show or to do; it is only looked up.
    node().setActive(false);
}

void NamedCurve::destroyed() {
    forget();
}

void NamedCurve::forget() {
    // A later curve may have taken the name over.
    const auto own = registered().find(name_);
    if (own != registered().end() && own->second == this) registered().erase(own);
}

const NamedCurve* NamedCurve::find(const std::string& name) {
    const auto found = registered().find(name);
    return found == registered().end() ? nullptr : found->second;
}

}  // namespace engine
