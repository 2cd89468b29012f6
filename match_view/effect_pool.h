#pragma once

#include <array>
#include <deque>
#include <map>
#include <memory>
#include <typeindex>
#include <vector>

#include "core/hub/frame_hub.h"
#include "engine/scene/node.h"
#include "ui/look/ny_spineer.h"

namespace Game {

class game_effect;

/// Something that is seen for a moment on the match's screen. Its objects are made once and used again and again.
class effect_base {
  public:
    virtual ~effect_base() = default;

    /// Its template below the effects' root; "" for none.
    virtual const char* name() const { return ""; }
    /// Once, with its own copy of the template.
    virtual void Init(engine::Node* /*copy*/) {}
    /// Each time it is handed out and given back.
    virtual void SetActive(bool active) {
        if (sceneObject) sceneObject->setActive(active);
    }
    /// Stops everything that it has started. Must do no harm when nothing runs.
    virtual void Clear();

    const engine::Identity& identity() const { return timers_.identity(); }

  protected:
    enum Layer { InBoard, UnderEffects, Effects, OverAll };
    /// Puts the copy on a layer, at its origin.
    void settle(engine::Node* copy, Layer layer);
    /// The same, with its "spine" as the puppet, which is out of sight until it plays.
    void settleSpine(engine::Node* copy, Layer layer);
    /// A copy of something on the screen, in the same place.
    engine::Ref<engine::Node> copyOnto(Layer layer, const engine::Node& shown) const;
    /// Gives itself back to the pool.
    void finish();
    game_effect& pool() const { return *pool_; }
    engine::Node& layer(Layer layer) const { return *layers_[layer]; }

    engine::Ref<engine::Node> sceneObject;
    /// None for effects without a puppet.
    std::unique_ptr<ny_spineer> skeleton;

  private:
    friend class game_effect;

    nyFramework::Timers timers_;
    std::array<engine::Ref<engine::Node>, 4> layers_;
    game_effect* pool_ = nullptr;
    std::type_index type_ = typeid(void);
    bool live_ = false;
};

/// The effects of one match scene: those that play, and those that wait to be used again.
class game_effect {
  public:
    /// The root holds the templates; the layers lie beside it.
    explicit game_effect(engine::Node& root);
    ~game_effect();
    game_effect(const game_effect&) = delete;
    game_effect& operator=(const game_effect&) = delete;

    template <class T>
    T& CreateEffect() {
        if (effect_base* idle = reuse(typeid(T))) return static_cast<T&>(*idle);
        return static_cast<T&>(adopt(std::make_unique<T>(), typeid(T)));
    }
    void Recycle(effect_base& effect);
    template <class T>
    void ClearEffect() {
        clear(typeid(T));
    }
    void ClearAllEffect();

  private:
    effect_base* reuse(std::type_index type);
    effect_base& adopt(std::unique_ptr<effect_base> effect, std::type_index type);
    void clear(std::type_index type);

    engine::Ref<engine::Node> effects_go;
    std::array<engine::Ref<engine::Node>, 4> layers_;
    std::vector<std::unique_ptr<effect_base>> all_;
    std::map<std::type_index, std::deque<effect_base*>> efPool;
    std::map<std::type_index, std::vector<effect_base*>> efList;
};

}  // namespace Game
