#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/mailbox.h"
#include "engine/base/signal.h"
#include "engine/scene/node.h"

namespace engine {

/// A scene that was built beside the active one. It is dropped with its last handle unless it was activated.
class SceneLoad {
  public:
    SceneLoad(std::string name, Ref<Node> root) : name_(std::move(name)), root_(root) {}
    ~SceneLoad();
    SceneLoad(const SceneLoad&) = delete;
    SceneLoad& operator=(const SceneLoad&) = delete;

    /// 0.9 while it waits for its activation, then 1.
    float progress() const { return waits() ? .9f : 1; }
    void activate();

  private:
    bool waits() const { return root_ && !root_->parent(); }

    std::string name_;
    Ref<Node> root_;
};

/// The scenes, and the frame in its fixed order. One process runs one world.
class World {
  public:
    ~World();
    static World& instance();
    /// A fresh world, for tests; the old one's objects are destroyed first.
    static void reset();

    /// One frame after the window's events: finished asynchronous work, starts, updates, animations, the dead, layout.
    /// Any length will do; the main loop caps it. Nothing happens while paused. Drawing follows outside.
    void step(float seconds);
    /// Frame time of the running frame.
    float frameTime() const { return frameTime_; }

    /// Runs in the next frame before any start or update, on the main thread; may be called from every thread.
    void post(std::function<void()> work) { mailbox_->post(std::move(work)); }
    /// For threads that may still work when this world is gone: what they post then is dropped.
    const std::shared_ptr<Mailbox>& mailbox() const { return mailbox_; }

    // --- scenes ---
    /// Makes the objects of a scene below the given empty root.
    using SceneMaker = std::function<void(Node& root)>;
    void addScene(std::string name, SceneMaker maker);
    /// Destroys the old scene, makes the new one, then reports it. False when nobody added such a scene.
    bool openScene(const std::string& name);
    const std::string& activeScene() const { return activeScene_; }
    /// Builds a scene beside the active one; it waits, ready but neither seen nor found, until it is activated. Then it
    /// is the active one, and the other stays below it until the next scene is opened.
    std::shared_ptr<SceneLoad> loadBeside(const std::string& name);
    std::uint64_t onSceneChanged(std::function<void(const std::string& name)> listener);
    void removeSceneListener(std::uint64_t id);
    /// Parent of the active scene's top objects.
    Node& sceneRoot();
    /// Parent of the objects that survive scene switches; drawn above the scene's.
    Node& survivors();
    void keepAlive(Node& node);
    /// The first node of that name in the active scene, or else in one that stands beside it. Depth first, hidden ones
    /// included.
    Node* findByName(std::string_view name);

    // --- the canvas ---
    /// Always 750 wide; its height follows the window.
    Vec2 canvasSize() const { return canvasSize_; }
    void setCanvasSize(Vec2 size);

    // --- pause ---
    /// No frames run while paused; listeners hear true and false.
    std::uint64_t onPause(std::function<void(bool paused)> listener);
    std::uint64_t onQuit(std::function<void()> listener);
    void setPaused(bool paused);
    bool paused() const { return paused_; }
    void quit();

  private:
    friend class Node;
    friend class Component;
    friend class SceneLoad;
    World();
    void setUpRoots();

    Node& makeLoose(std::string name);
    std::unique_ptr<Node> takeLoose(Node& node);
    void bury(std::unique_ptr<Node> node) { graveyard_.push_back(std::move(node)); }
    void freeTheDead();
    void rebuildLayouts();

    std::unique_ptr<Node> top_;
    /// `scene_` holds all open scenes; `activeRoot_` is the active one's own top when it was built beside another.
    Ref<Node> scene_, activeRoot_, survivors_;
    std::vector<std::unique_ptr<Node>> loose_, graveyard_;
    std::vector<std::unique_ptr<Component>> buriedComponents_;
    /// Components that are on and shown; an emptied place is closed after the loop.
    std::vector<Component*> working_;
    std::vector<Ref<Node>> staleLayouts_;
    std::map<std::string, SceneMaker> scenes_;
    Signal<const std::string&> sceneChanged_;
    Signal<bool> pauseChanged_;
    Signal<> quitting_;
    std::shared_ptr<Mailbox> mailbox_ = std::make_shared<Mailbox>();
    std::vector<std::function<void()>> running_;
    std::string activeScene_;
    Vec2 canvasSize_{750, 1334};
    float frameTime_ = 0;
    bool paused_ = false, arranging_ = false;
};

}  // namespace engine
