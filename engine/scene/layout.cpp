#include "engine/scene/layout.h"

#include <algorithm>

#include "engine/scene/node.h"

namespace engine {

std::unique_ptr<Component> LayoutGroup::copy() const {
    return std::make_unique<LayoutGroup>(rules_);
}

void LayoutGroup::arrange() {
    std::vector<Node*> shown;
    for (const auto& child : node().children())
        if (child->active()) shown.push_back(child.get());
    const std::size_t perLine = rules_.kind == Kind::Row      ? std::max<std::size_t>(shown.size(), 1)
                                : rules_.kind == Kind::Column ? 1
                                                              : static_cast<std::size_t>(std::max(rules_.columns, 1));

    // x and y run from the upper left corner; a line is as high as its highest child.
    float x = rules_.left, y = rules_.top, lineHeight = 0, right = 0;
    for (std::size_t i = 0; i < shown.size(); ++i) {
        if (i && i % perLine == 0) {
            x = rules_.left;
            y += lineHeight + rules_.gapY;
            lineHeight = 0;
        }
        Node& child = *shown[i];
        const Vec2 size = child.size();
        Node::Frame frame = child.frame();
        frame.anchorMin = frame.anchorMax = {0, 1};
        frame.offset = {x + frame.pivot.x * size.x, -(y + (1 - frame.pivot.y) * size.y)};
        frame.sizeDelta = size;
        child.setFrame(frame);
        x += size.x + rules_.gapX;
        lineHeight = std::max(lineHeight, size.y);
        right = std::max(right, x - rules_.gapX);
    }
    if (!rules_.fitX && !rules_.fitY) return;
    Vec2 size = node().size();
    if (rules_.fitX) size.x = right + rules_.right;
    if (rules_.fitY) size.y = y + lineHeight + rules_.bottom;
    node().setSize(size);
}

}  // namespace engine
