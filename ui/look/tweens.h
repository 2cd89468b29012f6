#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "core/hub/tweener.h"
#include "engine/scene/graphic.h"
#include "engine/scene/node.h"

/// Moves one property of a scene object from one value to another. It runs once at a time, and stops when its object is
/// destroyed. Whoever starts one need not keep it: while it runs, the frame hub does.
class tweenBase : public std::enable_shared_from_this<tweenBase> {
  public:
    using Finish = std::function<void()>;

    virtual ~tweenBase() = default;

    engine::Ref<engine::Node> gameObject;
    float duration = 1, delay = 0;
    nyFramework::ny_delegate_ff Curve;

    /// `finish` runs at the end of a tween that runs once.
    virtual void Play(Finish finish = {}, nyFramework::ny_tweenType type = nyFramework::ny_tweenType::ONCE);
    void Stop();
    /// Moves another object from now on, also in the middle of a run.
    void SetTarget(engine::Node& target) { gameObject = target; }
    const engine::Identity& identity() const { return identity_; }

  protected:
    tweenBase(engine::Node& target, float time) : gameObject(target), duration(time) {}
    virtual void _OnUpdate(float v) = 0;

  private:
    engine::Identity identity_;
};

/// One property, as data: how it is read, and how it is written.
template <class Value>
struct TweenedProperty {
    Value (*read)(const engine::Node&);
    void (*write)(engine::Node&, Value);
    /// Whether a time of 0 replaces the duration.
    bool takesNoTime = false;
};

template <class Value, const TweenedProperty<Value>& property>
class tweenProperty final : public tweenBase {
  public:
    Value From{}, To{};

    explicit tweenProperty(engine::Node& target, float time = 1) : tweenBase(target, time) {}

    /// From where it is now. A negative time keeps the duration.
    void MoveTo(Value to, Finish finish = {}, float time = -1) {
        if (time > 0 || (time == 0 && property.takesNoTime)) duration = time;
        From = property.read(*gameObject);
        To = to;
        Play(std::move(finish));
    }
    static std::shared_ptr<tweenProperty> MOVETO(engine::Node& target, Value to, float time, float delay = 0,
                                                 Finish finish = {}) {
        const auto tween = std::make_shared<tweenProperty>(target, time);
        tween->delay = delay;
        tween->MoveTo(to, std::move(finish));
        return tween;
    }

  protected:
    void _OnUpdate(float v) override {
        if (gameObject) property.write(*gameObject, From + (To - From) * v);
    }
};

namespace tweened {

using engine::Node;
using engine::Vec2;
inline constexpr TweenedProperty<Vec2> position{[](const Node& node) { return node.localPosition(); },
                                                [](Node& node, Vec2 place) { node.setLocalPosition(place); }};
inline constexpr TweenedProperty<float> x{[](const Node& node) { return node.localPosition().x; },
                                          [](Node& node, float place) {
                                              node.setLocalPosition({place, node.localPosition().y});
                                          }};
inline constexpr TweenedProperty<float> y{[](const Node& node) { return node.localPosition().y; },
                                          [](Node& node, float place) {
                                              node.setLocalPosition({node.localPosition().x, place});
                                          }};
inline constexpr TweenedProperty<float> turn{[](const Node& node) { return node.eulerAngle(); },
                                             [](Node& node, float degrees) { node.setTurn(degrees); }};
inline constexpr TweenedProperty<Vec2> scale{[](const Node& node) { return node.scale(); },
                                             [](Node& node, Vec2 size) { node.setScale(size); }, true};

}  // namespace tweened

using tweenPosition = tweenProperty<engine::Vec2, tweened::position>;
using tweenPosX = tweenProperty<float, tweened::x>;
using tweenPosY = tweenProperty<float, tweened::y>;
using tweenRotate = tweenProperty<float, tweened::turn>;
using tweenScale = tweenProperty<engine::Vec2, tweened::scale>;

/// Fades all shown texts and pictures of an object.
class tweenAlpha final : public tweenBase {
  public:
    float From = 0, To = 1;

    explicit tweenAlpha(engine::Node& target, float time = 1) : tweenBase(target, time) {}

    void Play(Finish finish = {}, nyFramework::ny_tweenType type = nyFramework::ny_tweenType::ONCE) override;
    /// Everything takes the first value at once.
    void ResetFrom();
    void MoveTo(float to, Finish finish = {}, float time = -1);
    static std::shared_ptr<tweenAlpha> MOVETO(engine::Node& target, float to, float time, float delay = 0);

  protected:
    void _OnUpdate(float v) override;

  private:
    void collect();

    std::vector<engine::Ref<engine::Graphic>> elements_;
};
