#pragma once

#include "engine/scene/node.h"

struct VectorManage {
    /// Where a node lies, as a point in another one.
    static engine::Vec2 TransitionPostion(const engine::Node& refer, const engine::Node& target) {
        return target.toLocal(refer.toWorld({}));
    }
};
