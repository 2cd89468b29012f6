#pragma once

#include <memory>
#include <stdexcept>
#include <type_traits>

#include "engine/base/identity.h"

namespace engine {

/// Thrown when somebody uses a scene object that no longer exists.
struct GoneError : std::runtime_error {
    GoneError() : std::runtime_error("the scene object is gone") {}
};

/// What nodes and components have in common: an identity, and a death that every Ref notices at once.
class Object {
  public:
    Object() : life_(std::make_shared<Life>()) {}
    virtual ~Object() { life_->alive = false; }
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    const Identity& identity() const { return identity_; }
    bool alive() const { return life_->alive; }

  protected:
    void die() { life_->alive = false; }

  private:
    template <class T>
    friend class Ref;
    struct Life {
        bool alive = true;
    };

    Identity identity_;
    std::shared_ptr<Life> life_;
};

/// A handle that does not keep its object alive. A dead object tests as none; using it throws instead of crashing.
template <class T>
class Ref {
  public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : object_(object) {
        if (object) life_ = static_cast<const Object*>(object)->life_;
    }
    Ref(T& object) : Ref(&object) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.get())) {}

    T* get() const { return life_ && life_->alive ? object_ : nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (T* object = get()) return *object;
        throw GoneError();
    }
    explicit operator bool() const { return get() != nullptr; }
    friend bool operator==(const Ref& a, const Ref& b) { return a.get() == b.get(); }

  private:
    std::shared_ptr<const Object::Life> life_;
    T* object_ = nullptr;
};

}  // namespace engine
