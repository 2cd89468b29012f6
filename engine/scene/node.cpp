#include "engine/scene/node.h"

#include <cxxabi.h>

#include <algorithm>
#include <cstdlib>
#include <stdexcept>

#include "engine/base/guarded.h"
#include "engine/scene/canvas.h"
#include "engine/scene/graphic.h"
#include "engine/scene/world.h"

namespace engine {

Ref<Node> Node::make(std::string name) {
    return World::instance().makeLoose(std::move(name));
}

Node::~Node() = default;

void Node::setParent(Node* parent, bool keepWorldPosition) {
    if (!alive() || (parent && !parent->alive())) throw GoneError();
    for (const Node* above = parent; above; above = above->parent_)
        if (above == this) throw std::logic_error(name_ + " cannot hang below itself");
    const Transform before = keepWorldPosition ? worldTransform() : Transform{};

    std::unique_ptr<Node> self = leaveParent();
    parent_ = parent;
    (parent ? parent->children_ : World::instance().loose_).push_back(std::move(self));
    markMoved();
    if (keepWorldPosition) setWorldTransform(before);
    if (parent) parent->touchLayout();
    refreshShown();
}

std::unique_ptr<Node> Node::leaveParent() {
    if (!parent_) return World::instance().takeLoose(*this);
    std::vector<std::unique_ptr<Node>>& siblings = parent_->children_;
    const auto place = siblings.begin() + static_cast<std::ptrdiff_t>(siblingIndex());
    std::unique_ptr<Node> self = std::move(*place);
    siblings.erase(place);
    parent_->touchLayout();
    parent_ = nullptr;
    return self;
}

std::size_t Node::siblingIndex() const {
    if (!parent_) return 0;
    const auto& siblings = parent_->children_;
    const auto own =
        std::find_if(siblings.begin(), siblings.end(), [this](const auto& node) { return node.get() == this; });
    return static_cast<std::size_t>(own - siblings.begin());
}

void Node::setSiblingIndex(std::size_t index) {
    if (!parent_) return;
    std::vector<std::unique_ptr<Node>>& siblings = parent_->children_;
    const auto from = siblings.begin() + static_cast<std::ptrdiff_t>(siblingIndex());
    const auto to = siblings.begin() + static_cast<std::ptrdiff_t>(std::min(index, siblings.size() - 1));
    if (from < to) std::rotate(from, from + 1, to + 1);
    if (to < from) std::rotate(to, from, from + 1);
    parent_->touchLayout();
}

Node* Node::find(std::string_view path) const {
    const Node* here = this;
    while (here && !path.empty()) {
        const std::size_t slash = path.find('/');
        const std::string_view name = path.substr(0, slash);
        path = slash == std::string_view::npos ? "" : path.substr(slash + 1);
        const auto child = std::find_if(here->children_.begin(), here->children_.end(),
                                        [name](const auto& node) { return node->name_ == name; });
        here = child == here->children_.end() ? nullptr : child->get();
    }
    return const_cast<Node*>(here);
}

Node& Node::at(std::string_view path) const {
    if (Node* found = find(path)) return *found;
    throw std::out_of_range(name_ + " has no child " + std::string(path));
}

void Node::missing(const char* type) const {
    const std::unique_ptr<char, void (*)(void*)> readable(abi::__cxa_demangle(type, nullptr, nullptr, nullptr),
                                                          std::free);
    throw std::out_of_range(name_ + " has no component " + (readable ? readable.get() : type));
}

Ref<Node> Node::clone() const {
    std::unique_ptr<Node> made = copy();
    Node& copied = *made;
    World::instance().loose_.push_back(std::move(made));
    const Component::Twin twin = [&](const Ref<Node>& node) {
        Node* found = twinIn(copied, node.get());
        return found ? Ref<Node>(found) : node;
    };
    for (Component* component : copied.collect<Component>(true)) component->relink(twin);
    return copied;
}

Node* Node::twinIn(Node& copied, const Node* node) const {
    if (!node || node == this) return node ? &copied : nullptr;
    Node* above = twinIn(copied, node->parent_);
    return above ? above->children_.at(node->siblingIndex()).get() : nullptr;
}

std::unique_ptr<Node> Node::copy() const {
    std::unique_ptr<Node> made(new Node(name_));
    made->frame_ = frame_;
    made->scale_ = scale_;
    made->turn_ = turn_;
    made->active_ = active_;
    for (const auto& component : components_)
        if (std::unique_ptr<Component> twin = component->copy()) {
            twin->on_ = component->on_;
            made->addComponent(std::move(twin));
        }
    for (const auto& child : children_) {
        made->children_.push_back(child->copy());
        made->children_.back()->parent_ = made.get();
    }
    return made;
}

// --- the end of a node -----------------------------------------------------------------------------------------------

void Node::destroy() {
    if (!alive()) return;
    std::unique_ptr<Node> self = leaveParent();
    std::vector<Hook> hooks;
    dieWithChildren(hooks);
    // Its memory stays until the end of the frame: it may be dying inside its own event.
    World::instance().bury(std::move(self));
    buryComponents();
    std::sort(hooks.begin(), hooks.end(), [](const Hook& a, const Hook& b) { return a.id < b.id; });
    for (const Hook& hook : hooks) guarded(hook.run);
}

void Node::dieWithChildren(std::vector<Hook>& hooks) {
    die();
    shown_ = false;
    std::move(hooks_.begin(), hooks_.end(), std::back_inserter(hooks));
    hooks_.clear();
    for (const auto& child : children_) child->dieWithChildren(hooks);
}

void Node::buryComponents() {
    for (std::size_t i = 0; i < components_.size(); ++i) components_[i]->bury();
    for (std::size_t i = 0; i < children_.size(); ++i) children_[i]->buryComponents();
}

Node::HookId Node::onDestroy(std::function<void()> hook) {
    static HookId last = 0;
    if (!alive()) throw GoneError();
    hooks_.push_back({++last, std::move(hook)});
    return last;
}

void Node::removeOnDestroy(HookId id) {
    std::erase_if(hooks_, [id](const Hook& hook) { return hook.id == id; });
}

// --- visibility ------------------------------------------------------------------------------------------------------

void Node::setActive(bool active) {
    if (active_ == active) return;
    active_ = active;
    if (parent_) parent_->touchLayout();
    refreshShown();
}

void Node::refreshShown() {
    std::vector<Ref<Component>> woken;
    noteShown(woken);
    // The hooks may add, move and destroy nodes, or change it back: each component looks again when its turn comes.
    for (const Ref<Component>& component : woken)
        if (component) component->refresh();
}

/// The whole tree knows whether it is shown before the first hook runs; what changed is added to `changed`.
void Node::noteShown(std::vector<Ref<Component>>& changed) {
    const bool shown = alive() && active_ && (parent_ ? parent_->shown_ : World::instance().top_.get() == this);
    if (shown == shown_) return;
    shown_ = shown;
    for (const auto& component : components_) changed.push_back(component.get());
    for (const auto& child : children_) child->noteShown(changed);
}

// --- components ------------------------------------------------------------------------------------------------------

void Node::addComponent(std::unique_ptr<Component> component) {
    component->node_ = this;
    Component& added = *component;
    components_.push_back(std::move(component));
    noteDrawing();
    touchLayout();
    if (shown_) added.refresh();
}

void Node::noteDrawing() {
    graphic_ = get<Graphic>();
    clipArea_ = get<ClipArea>();
    canvas_ = get<Canvas>();
}

void Node::removeComponent(Component& component) {
    const auto own = std::find_if(components_.begin(), components_.end(),
                                  [&](const auto& candidate) { return candidate.get() == &component; });
    if (own == components_.end()) return;
    std::unique_ptr<Component> removed = std::move(*own);
    components_.erase(own);
    noteDrawing();
    removed->bury();
    World::instance().buriedComponents_.push_back(std::move(removed));
}

}  // namespace engine
