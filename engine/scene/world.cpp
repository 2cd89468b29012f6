/*
 * Runs the one world: its node tree, its frame, the switch between scenes and the rebuilding of
 * layouts. Below a single top node hang the root of the scenes and that of the survivors, while
 * nodes without a parent are owned by `loose_`. Buried nodes and components stay in memory until
 * freeTheDead, which a frame reaches after its starts, updates and animations. Layouts come last,
 * so that they see what all those steps changed.
 */
#include "engine/scene/world.h"

#include <algorithm>
#include <utility>

#include "engine/base/guarded.h"
#include "engine/scene/clip_player.h"
#include "engine/scene/layout.h"

namespace engine {
namespace {

std::unique_ptr<World>& running() {
    // Never ended by the program's exit, which may already have ended what the scene's objects use.
    static auto& world = *new std::unique_ptr<World>;
    return world;
}

}  // namespace

World& World::instance() {
    std::unique_ptr<World>& world = running();
    if (!world) {
        // Stored before the roots are made, so that code reached from setUpRoots which asks for
        // instance() gets this world and does not start another.
        world.reset(new World);
        world->setUpRoots();
    }
    return *world;
}

void World::reset() {
    std::unique_ptr<World>& world = running();
    if (!world) return;
    world->top_->destroy();
    while (!world->loose_.empty()) world->loose_.back()->destroy();
    // Has to come before the world itself goes: unique_ptr::reset clears the pointer first and
    // deletes then, so a node's destructor asking for instance() at that point would make a new
    // world.
    world->freeTheDead();
    world.reset();
}

World::World() = default;
World::~World() = default;

void World::setUpRoots() {
    const Node::Frame whole{.anchorMin = {0, 0}, .anchorMax = {1, 1}};
    Node& top = makeLoose("World");
    top.setSize(canvasSize_);
    top_ = takeLoose(top);
    top_->refreshShown();
    // Both are anchored to the whole of the top node, so setCanvasSize has to resize only that
    // one.
    for (Ref<Node>* root : {&scene_, &survivors_}) {
        Node& node = makeLoose(root == &scene_ ? "Scene" : "Survivors");
        node.setFrame(whole);
        node.setParent(top_.get());
        *root = node;
    }
}

// --- the frame -------------------------------------------------------------------------------------------------------

void World::step(float seconds) {
    if (paused_) return;
    frameTime_ = seconds;
    mailbox_->take(running_);
    for (std::function<void()>& work : running_) guarded(work);
    running_.clear();

    // What begins to work during a loop has its turn in the next frame.
    const std::size_t count = working_.size();
    // Goes by index because `working_` may grow during the loop, which would invalidate iterators.
    // A null marks a place emptied meanwhile.
    for (std::size_t i = 0; i < count; ++i)
        if (Component* component = working_[i]; component && !component->started_) {
            // Set before start() runs, so that a start that fails is not tried again in the next
            // frame.
            component->started_ = true;
            guarded([component] { component->start(); });
        }
    // A loop of its own, so that the starts of this frame are through before the first update.
    for (std::size_t i = 0; i < count; ++i)
        if (Component* component = working_[i]; component && component->started_)
            guarded([this, component] { component->update(frameTime_); });
    std::erase(working_, nullptr);

    advanceAnimations(frameTime_);
    freeTheDead();
    rebuildLayouts();
}

void World::freeTheDead() {
    // With them go their callbacks and what only those held, which may end more nodes.
    while (!graveyard_.empty() || !buriedComponents_.empty()) {
        // Both lists are emptied before anything ends, because destructors may bury more; that
        // lands in the fresh members and gives the loop another turn. Locals end in reverse order,
        // so the nodes go before the components.
        const auto components = std::exchange(buriedComponents_, {});
        const auto nodes = std::exchange(graveyard_, {});
    }
}

// --- nodes without a parent ------------------------------------------------------------------------------------------

Node& World::makeLoose(std::string name) {
    loose_.push_back(std::unique_ptr<Node>(new Node(std::move(name))));
    return *loose_.back();
}

std::unique_ptr<Node> World::takeLoose(Node& node) {
    if (top_.get() == &node) return std::move(top_);
    const auto place =
        std::find_if(loose_.begin(), loose_.end(), [&](const auto& held) { return held.get() == &node; });
    // Moved out before the place is erased, or erase would delete the node. The node must be the
    // top or a loose one.
    std::unique_ptr<Node> taken = std::move(*place);
    loose_.erase(place);
    return taken;
}

// --- scenes ----------------------------------------------------------------------------------------------------------

void World::addScene(std::string name, SceneMaker maker) {
    scenes_[std::move(name)] = std::move(maker);
}

bool World::openScene(const std::string& name) {
    const auto scene = scenes_.find(name);
    if (scene == scenes_.end()) return false;
    // A copy, since the maker may call addScene with its own name and would then replace the
    // function that is running.
    const SceneMaker maker = scene->second;

    // This is the live list, not a copy: the loop ends because destroy() takes the node out of it.
    // Scenes activated from beside hang here too and go as well.
    const std::vector<std::unique_ptr<Node>>& old = scene_->children();
    while (!old.empty()) old.front()->destroy();
    activeScene_ = name;
    activeRoot_ = scene_;
    // Hidden while it is built, so that nothing wakes before everything is there.
    scene_->setActive(false);
    guarded([&] { maker(*scene_); });
    scene_->setActive(true);
    // Raised last, so that listeners find the new scene built and active.
    sceneChanged_.raise(name);
    return true;
}

std::shared_ptr<SceneLoad> World::loadBeside(const std::string& name) {
    const auto scene = scenes_.find(name);
    if (scene == scenes_.end()) return nullptr;
    // Having no parent is what marks this root as waiting: SceneLoad::waits() tests just that, and
    // activate() ends it by giving it one. The handle holds only a Ref; the node belongs to
    // `loose_`.
    Node& root = makeLoose(name);
    root.setFrame({.anchorMin = {0, 0}, .anchorMax = {1, 1}});
    guarded([&] { scene->second(root); });
    return std::make_shared<SceneLoad>(name, root);
}

SceneLoad::~SceneLoad() {
    if (waits()) root_->destroy();
}

void SceneLoad::activate() {
    if (!waits()) return;
    World& world = World::instance();
    // Set before the root gets its parent, so that objects waking then already see themselves in
    // the active scene.
    world.activeScene_ = name_;
    world.activeRoot_ = root_;
    // Its objects wake here, and they or a listener may drop this handle.
    root_->setParent(world.scene_.get());
    // Reads the name from the world because this handle may be gone. The copy keeps the name
    // steady for all listeners, even if one of them opens another scene.
    world.sceneChanged_.raise(std::string(world.activeScene_));
}

std::uint64_t World::onSceneChanged(std::function<void(const std::string&)> listener) {
    return sceneChanged_.add(std::move(listener));
}

void World::removeSceneListener(std::uint64_t id) {
    sceneChanged_.remove(id);
}

Node& World::sceneRoot() {
    return activeRoot_ ? *activeRoot_ : *scene_;
}

Node& World::survivors() {
    return *survivors_;
}

void World::keepAlive(Node& node) {
    node.setParent(survivors_.get());
}

namespace {

Node* findBelow(const Node& node, std::string_view name) {
    for (const auto& child : node.children()) {
        if (child->name() == name) return child.get();
        if (Node* found = findBelow(*child, name)) return found;
    }
    return nullptr;
}

}  // namespace

Node* World::findByName(std::string_view name) {
    Node* found = findBelow(sceneRoot(), name);
    return found ? found : findBelow(*scene_, name);
}

// --- canvas, pause, layout -------------------------------------------------------------------------------------------

void World::setCanvasSize(Vec2 size) {
    canvasSize_ = size;
    top_->setSize(size);
}

std::uint64_t World::onPause(std::function<void(bool)> listener) {
    return pauseChanged_.add(std::move(listener));
}

std::uint64_t World::onQuit(std::function<void()> listener) {
    return quitting_.add(std::move(listener));
}

void World::setPaused(bool paused) {
    if (paused_ == paused) return;
    // Changed before the listeners run, so that paused() already gives them the new state.
    paused_ = paused;
    pauseChanged_.raise(paused);
}

void World::quit() {
    quitting_.raise();
}

void Node::touchLayout() {
    if (!get<LayoutGroup>()) return;
    std::vector<Ref<Node>>& stale = World::instance().staleLayouts_;
    if (std::find(stale.begin(), stale.end(), Ref<Node>(this)) == stale.end()) stale.push_back(this);
}

void World::rebuildLayouts() {
    // A call from within arrange() returns at once; the loop that is running takes up whatever
    // became stale.
    if (arranging_) return;
    arranging_ = true;
    // A group that fits itself to its children makes its parent's group stale in turn, so this walks upwards and ends.
    while (!staleLayouts_.empty()) {
        const auto depth = [](const Ref<Node>& node) {
            int steps = 0;
            for (const Node* above = node.get(); above; above = above->parent()) ++steps;
            return steps;
        };
        // The deepest goes first, because a parent's group needs the final sizes of its children.
        // With stale groups at depths 5 and 3, the one at 5 is arranged; if that makes one at 4
        // stale, it still comes before 3.
        const auto deepest = std::max_element(staleLayouts_.begin(), staleLayouts_.end(),
                                              [&](const auto& a, const auto& b) { return depth(a) < depth(b); });
        // Copied and taken off the list before arrange(), which may add to the vector and so
        // invalidate `deepest`.
        const Ref<Node> node = *deepest;
        staleLayouts_.erase(deepest);
        if (LayoutGroup* group = node ? node->get<LayoutGroup>() : nullptr) group->arrange();
    }
    arranging_ = false;
}

}  // namespace engine
