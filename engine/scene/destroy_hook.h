#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "engine/scene/node.h"

namespace engine {

/// Runs something when a node is destroyed, unless this hook has ended before: also when both end with the same scene.
class DestroyHook {
  public:
    DestroyHook(Node& node, std::function<void()> run)
        : run_(std::make_shared<std::function<void()>>(std::move(run))), node_(node), id_(node.onDestroy([run = run_] {
              if (const std::function<void()> action = *run) action();
          })) {}
    ~DestroyHook() {
        *run_ = nullptr;
        if (node_) node_->removeOnDestroy(id_);
    }
    DestroyHook(const DestroyHook&) = delete;
    DestroyHook& operator=(const DestroyHook&) = delete;

  private:
    std::shared_ptr<std::function<void()>> run_;
    Ref<Node> node_;
    Node::HookId id_;
};

}  // namespace engine
