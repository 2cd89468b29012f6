#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "engine/files/template.h"
#include "engine/scene/layout.h"
#include "engine/scene/node.h"

namespace engine {

/// One node of a screen's file, worked out once so that making copies only has to copy values.
struct Template::Element {
    enum class Kind { Node, Image, Text, Button, Toggle, Input, Puppet };
    struct Part {
        std::string type;
        Attributes attributes;
    };

    Kind kind = Kind::Node;
    std::string name;
    Node::Frame frame;
    /// Without a size the picture gives its own.
    bool ownSize = true;
    Vec2 scale{1, 1};
    float turn = 0, alpha = 1;
    bool hidden = false, hits = true;

    std::string picture;
    std::optional<Image::Box> box;
    std::optional<Color> color;
    float radius = 0;
    Image::Fill fill = Image::Fill::None;
    float fillAmount = 1;
    bool grey = false;

    std::string text;
    std::optional<int> textId;
    Text::Style style;

    std::string group;
    bool on = false;

    std::string puppet, play, moves;
    std::optional<float> time;

    std::optional<float> clipRadius;
    std::optional<int> canvas;
    std::string camera;
    std::optional<LayoutGroup::Rules> layout;
    std::vector<Part> parts;
    std::vector<Element> children;
};

}  // namespace engine
