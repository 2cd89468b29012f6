#pragma once

#include <string>
#include <vector>

#include "engine/scene/component.h"

namespace engine {

/// A value over time between keys, each with the slope before and after it.
class Curve {
  public:
    struct Key {
        float time, value, in, out;
    };
    Curve() = default;
    explicit Curve(std::vector<Key> keys) : keys_(std::move(keys)) {}
    /// Before the first key and after the last one the value stands still.
    float at(float time) const;
    float length() const { return keys_.empty() ? 0 : keys_.back().time; }
    bool empty() const { return keys_.empty(); }

  private:
    std::vector<Key> keys_;
};

/// A curve in the scene. It is found by its name as long as it exists, shown or not.
class NamedCurve final : public Component {
  public:
    NamedCurve(std::string name, Curve curve);
    ~NamedCurve() override;
    const Curve& curve() const { return curve_; }
    const std::string& name() const { return name_; }
    static const NamedCurve* find(const std::string& name);

  protected:
    void start() override;
    void destroyed() override;

  private:
    void forget();

    std::string name_;
    Curve curve_;
};

}  // namespace engine
