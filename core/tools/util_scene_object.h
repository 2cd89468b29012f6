/*
 * Helpers for changing a tree of nodes: emptying one, moving one to another parent, setting a
 * size.
 */
#pragma once

#include <vector>

#include "engine/scene/node.h"

struct Util_SceneObject {
    static void DestroyAllChild(engine::Node& object) {
        std::vector<engine::Ref<engine::Node>> children;
        // Destroying children may change the list being walked, so references are collected first;
        // one that has become empty meanwhile is skipped.
        for (const auto& child : object.children()) children.emplace_back(*child);
        for (const auto& child : children)
            if (child) child->destroy();
    }
    /// Keeps the object's place on the screen and its own scale.
    static void SetParent(engine::Node& object, engine::Node& parent) {
        // Moving with the place kept may alter the scale, so it is put back afterwards.
        const engine::Vec2 scale = object.scale();
        object.setParent(&parent, true);
        object.setScale(scale);
    }
    static void SetSize(engine::Node& object, float width, float height) { object.setSize({width, height}); }
};
