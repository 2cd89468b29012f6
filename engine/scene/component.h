#pragma once

#include <functional>
#include <memory>

#include "engine/base/object.h"

namespace engine {

class Node;

/// Behaviour or looks of a node. Its hooks run on the main thread, in the order given here.
class Component : public Object {
  public:
    Node& node() const { return *node_; }

    /// The component's own switch; it works only while its node is shown too.
    bool on() const { return on_; }
    void setOn(bool on);

    /// The same component for a copied node, without callbacks; none leaves it out of the copy.
    virtual std::unique_ptr<Component> copy() const { return nullptr; }
    /// Called on every copied component when its whole tree is copied. `twin` gives what stands in a node's place
    /// there, or the node itself when it lies outside.
    using Twin = std::function<Ref<Node>(const Ref<Node>&)>;
    virtual void relink(const Twin& /*twin*/) {}

  protected:
    /// Once, as soon as the node is shown for the first time.
    virtual void created() {}
    virtual void enabled() {}
    /// Before the first update.
    virtual void start() {}
    virtual void update(float /*seconds*/) {}
    virtual void disabled() {}
    virtual void destroyed() {}

  private:
    friend class Node;
    friend class World;
    /// Runs the hooks that its node's visibility and its own switch ask for.
    void refresh();
    void bury();

    Node* node_ = nullptr;
    bool on_ = true, created_ = false, started_ = false, working_ = false;
};

}  // namespace engine
