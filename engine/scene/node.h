#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/geometry.h"
#include "engine/base/object.h"
#include "engine/scene/component.h"

namespace engine {

class Canvas;
class ClipArea;
class Graphic;
class World;

/// A rectangle in the scene, with a name, ordered children and components. Later children lie on top.
/// Every node belongs to its parent, or to the world while it has none; others hold it by Ref.
class Node final : public Object {
  public:
    /// Where the rectangle lies in its parent; see size() and localPosition().
    struct Frame {
        Vec2 anchorMin{.5f, .5f}, anchorMax{.5f, .5f}, pivot{.5f, .5f};
        Vec2 offset{}, sizeDelta{};
    };
    using HookId = std::uint64_t;

    /// A new node without parent in the running world.
    static Ref<Node> make(std::string name);
    ~Node() override;

    const std::string& name() const { return name_; }
    void setName(std::string name) { name_ = std::move(name); }

    // --- the tree ---
    Node* parent() const { return parent_; }
    const std::vector<std::unique_ptr<Node>>& children() const { return children_; }
    /// Appends this node to `parent` (none: no parent), keeping its place, angle and scale on the screen or its own
    /// numbers.
    void setParent(Node* parent, bool keepWorldPosition = false);
    std::size_t siblingIndex() const;
    void setSiblingIndex(std::size_t index);
    /// Walks "a/b/c" from child to child by name, hidden ones included; none when one is missing.
    Node* find(std::string_view path) const;
    /// The same, but throws with the node's and the path's names when it is missing.
    Node& at(std::string_view path) const;
    Ref<Node> clone() const;
    /// The node is dead at once and out of the tree; its hooks run inside the call.
    void destroy();
    HookId onDestroy(std::function<void()> hook);
    void removeOnDestroy(HookId id);

    // --- visibility ---
    bool active() const { return active_; }
    void setActive(bool active);
    /// This node and all its ancestors are active, and it hangs in a scene.
    bool shown() const { return shown_; }

    // --- the rectangle ---
    const Frame& frame() const { return frame_; }
    void setFrame(const Frame& frame);
    Vec2 size() const;
    void setSize(Vec2 size);
    Vec2 pivot() const { return frame_.pivot; }
    Vec2 offset() const { return frame_.offset; }
    void setOffset(Vec2 offset);
    /// The pivot in the parent's space, whose origin is the parent's pivot.
    Vec2 localPosition() const;
    void setLocalPosition(Vec2 position);
    /// The pivot in canvas units from the canvas's centre.
    Vec2 worldPosition() const;
    void setWorldPosition(Vec2 position);
    Vec2 toLocal(Vec2 world) const;
    Vec2 toWorld(Vec2 local) const;
    /// The rectangle around the pivot: x and y are never above 0 for a pivot inside.
    Rect localRect() const;
    const Transform& worldTransform() const;
    Vec2 scale() const { return scale_; }
    void setScale(Vec2 scale);
    void setScale(float scale) { setScale(Vec2{scale, scale}); }
    /// As written, also beyond a full turn.
    float turn() const { return turn_; }
    void setTurn(float degrees);
    /// The same angle between 0 and 360.
    float eulerAngle() const;

    // --- components ---
    template <class T, class... Arguments>
    T& add(Arguments&&... arguments) {
        auto component = std::make_unique<T>(std::forward<Arguments>(arguments)...);
        T& added = *component;
        addComponent(std::move(component));
        return added;
    }
    void addComponent(std::unique_ptr<Component> component);
    void removeComponent(Component& component);
    /// The first component of that type, or none.
    template <class T>
    T* get() const {
        for (const auto& component : components_)
            if (T* found = dynamic_cast<T*>(component.get())) return found;
        return nullptr;
    }
    /// The same, but throws when there is none.
    template <class T>
    T& need() const {
        if (T* found = get<T>()) return *found;
        missing(typeid(T).name());
    }
    const std::vector<std::unique_ptr<Component>>& components() const { return components_; }
    /// Components of that type here and below, depth first, parents first.
    template <class T>
    std::vector<T*> collect(bool hiddenToo = false) const {
        std::vector<T*> found;
        collectInto(found, hiddenToo);
        return found;
    }

    // What drawing and touching ask of every node in every frame; none where there is no such component.
    Graphic* graphic() const { return graphic_; }
    ClipArea* clipArea() const { return clipArea_; }
    Canvas* canvas() const { return canvas_; }

    /// Something that changes the places of nodes has changed; the layout is rebuilt when a size is read.
    void touchLayout();

  private:
    friend class World;
    friend class Component;
    struct Hook {
        HookId id;
        std::function<void()> run;
    };

    explicit Node(std::string name) : name_(std::move(name)) {}
    std::unique_ptr<Node> copy() const;
    /// What stands in the copied tree where `node` stands in this one; none when it lies outside.
    Node* twinIn(Node& copied, const Node* node) const;
    [[noreturn]] void missing(const char* type) const;
    template <class T>
    void collectInto(std::vector<T*>& found, bool hiddenToo) const {
        if (!hiddenToo && !active_) return;
        for (const auto& component : components_)
            if (T* match = dynamic_cast<T*>(component.get())) found.push_back(match);
        for (const auto& child : children_) child->collectInto(found, hiddenToo);
    }
    std::unique_ptr<Node> leaveParent();
    void refreshShown();
    void noteShown(std::vector<Ref<Component>>& changed);
    void setWorldTransform(const Transform& world);
    /// The part of the size that follows the parent's.
    Vec2 stretch() const;
    /// Where the pivot lies in the parent's space when the offset is 0.
    Vec2 anchorPoint() const;
    void markMoved();
    void dieWithChildren(std::vector<Hook>& hooks);
    void buryComponents();
    void noteDrawing();

    std::string name_;
    Node* parent_ = nullptr;
    std::vector<std::unique_ptr<Node>> children_;
    std::vector<std::unique_ptr<Component>> components_;
    std::vector<Hook> hooks_;
    Graphic* graphic_ = nullptr;
    ClipArea* clipArea_ = nullptr;
    Canvas* canvas_ = nullptr;
    Frame frame_;
    Vec2 scale_{1, 1};
    float turn_ = 0;
    bool active_ = true, shown_ = false;
    mutable bool worldStale_ = true;
    mutable Transform world_;
};

}  // namespace engine
