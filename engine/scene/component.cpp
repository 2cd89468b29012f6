#include "engine/scene/component.h"

#include <algorithm>

#include "engine/base/guarded.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"

namespace engine {

void Component::setOn(bool on) {
    if (on_ == on) return;
    on_ = on;
    refresh();
}

void Component::refresh() {
    if (!node_) return;
    if (alive() && node_->shown() && !created_) {
        created_ = true;
        guarded([this] { created(); });
    }
    // created() may have switched it off or destroyed it.
    const bool works = alive() && on_ && node_->shown();
    if (works == working_) return;
    working_ = works;
    std::vector<Component*>& all = World::instance().working_;
    if (works) {
        all.push_back(this);
        guarded([this] { enabled(); });
    } else {
        *std::find(all.begin(), all.end(), this) = nullptr;
        guarded([this] { disabled(); });
    }
}

void Component::bury() {
    if (!alive()) return;
    die();
    refresh();
    guarded([this] { destroyed(); });
}

}  // namespace engine
