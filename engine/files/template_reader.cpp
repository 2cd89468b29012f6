/*
 * Parses XML with pugixml and turns it into a tree of elements. Template::read loads the document
 * and gives the root to readElement, or straight to readChildren when it is a screen; these two
 * call each other down the tree, with readValues filling in what one tag says. The small helpers
 * turn attributes into typed values, with defaults for absent ones. What goes wrong in a tag
 * becomes a Fault with that tag's offset, from which read works out the line for its message.
 */
#include <algorithm>
#include <charconv>
#include <cstring>
#include <pugixml.hpp>
#include <sstream>
#include <stdexcept>

#include "engine/files/template_element.h"

// From the text of a screen's file to the values that its copies are made of.
namespace engine {
namespace {

using Element = Template::Element;

// Only the exact word "yes" is true. An attribute that is there with another value, even an empty
// one, is false whatever the default says.
bool isYes(pugi::xml_node node, const char* name, bool otherwise = false) {
    const pugi::xml_attribute attribute = node.attribute(name);
    return attribute ? std::string_view(attribute.value()) == "yes" : otherwise;
}

/// Up to N numbers; a single one counts for all.
template <std::size_t N>
std::array<float, N> numbers(pugi::xml_node node, const char* name, std::array<float, N> otherwise) {
    const pugi::xml_attribute attribute = node.attribute(name);
    if (!attribute) return otherwise;
    std::istringstream text(attribute.value());
    std::array<float, N> read{};
    std::size_t count = 0;
    while (count < N && text >> read[count]) ++count;
    // Nothing but spaces may be left over: "1 2 x" is refused for N = 2 because the x remains. For
    // N = 4, "5" becomes 5 5 5 5, while two or three numbers are refused.
    const bool whole = count > 0 && (text.eof() || (text >> std::ws).eof());
    if (!whole || (count != 1 && count != N))
        throw std::runtime_error(std::string(name) + " needs " + std::to_string(N) + " numbers");
    if (count == 1) read.fill(read[0]);
    return read;
}

// A single number serves both axes, so a scale of "2" gives 2 by 2.
Vec2 pair(pugi::xml_node node, const char* name, Vec2 otherwise = {}) {
    const auto [x, y] = numbers<2>(node, name, {otherwise.x, otherwise.y});
    return {x, y};
}

std::optional<Color> color(pugi::xml_node node, const char* name) {
    std::string_view text = node.attribute(name).value();
    // An absent attribute reads as an empty text in pugixml, so both mean no colour.
    if (text.empty()) return {};
    std::uint32_t value = 0;
    if (text[0] == '#') text.remove_prefix(1);
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
    if (error != std::errc() || end != text.data() + text.size() || (text.size() != 6 && text.size() != 8))
        throw std::runtime_error(std::string(name) + " is no colour");
    // The last two of eight digits are split off: "#ff000080" passes on 0xff0000 and 128 / 255,
    // about 0.5.
    return text.size() == 6 ? Color::hex(value) : Color::hex(value >> 8, float(value & 255) / 255);
}

Node::Frame readFrame(pugi::xml_node node) {
    struct Place {
        std::string_view word;
        Vec2 anchor;
    };
    static constexpr Place places[] = {{"center", {.5f, .5f}}, {"top", {.5f, 1}},       {"bottom", {.5f, 0}},
                                       {"left", {0, .5f}},     {"right", {1, .5f}},     {"top-left", {0, 1}},
                                       {"top-right", {1, 1}},  {"bottom-left", {0, 0}}, {"bottom-right", {1, 0}}};
    Vec2 anchor{.5f, .5f};
    bool fillX = false, fillY = false;
    std::istringstream words(node.attribute("anchor").value());
    // The words combine: "top fill-x" keeps the top anchor and stretches across the width. Of
    // several places the last one wins, and unknown words change nothing.
    for (std::string word; words >> word;) {
        fillX |= word == "fill" || word == "fill-x";
        fillY |= word == "fill" || word == "fill-y";
        for (const Place& place : places)
            if (place.word == word) anchor = place.anchor;
    }
    // The order is left, top, right, bottom. Insets count only on an axis that fills.
    const auto [left, top, right, bottom] = numbers<4>(node, "inset", {0, 0, 0, 0});
    Node::Frame frame{.anchorMin = anchor, .anchorMax = anchor, .pivot = pair(node, "pivot", {.5f, .5f})};
    frame.offset = pair(node, "at");
    frame.sizeDelta = pair(node, "size");
    // Insets of 10 and 30 give a delta of -(10 + 30) = -40 and, with a pivot of .5, move the
    // offset by 10 + .5 * -40 = -10. A size given for a filled axis is overwritten, while its "at"
    // is kept and added to.
    const auto stretch = [](float& from, float& to, float& offset, float& delta, float pivot, float low, float high) {
        from = 0;
        to = 1;
        delta = -(low + high);
        offset += low + pivot * delta;
    };
    if (fillX)
        stretch(frame.anchorMin.x, frame.anchorMax.x, frame.offset.x, frame.sizeDelta.x, frame.pivot.x, left, right);
    // Y grows upwards, as the anchor 1 of "top" shows, so the bottom inset is the low one.
    if (fillY)
        stretch(frame.anchorMin.y, frame.anchorMax.y, frame.offset.y, frame.sizeDelta.y, frame.pivot.y, bottom, top);
    return frame;
}

std::optional<Image::Box> readBox(pugi::xml_node node) {
    // The presence of the attribute decides, so an empty look still makes a box.
    if (!node.attribute("box")) return {};
    return Image::Box{.look = node.attribute("box").value(),
                      .radius = node.attribute("radius").as_float(24),
                      .lip = node.attribute("lip").as_float(8),
                      .stitch = isYes(node, "stitch", true),
                      .shine = isYes(node, "shine", true),
                      .pressed = isYes(node, "pressed"),
                      .shadow = isYes(node, "shadow", true)};
}

std::optional<LayoutGroup::Rules> readLayout(pugi::xml_node node) {
    const std::string_view kind = node.attribute("layout").value(), fit = node.attribute("fit").value();
    // Without a layout, gap and pad are not parsed at all.
    if (kind.empty()) return {};
    const Vec2 gap = pair(node, "gap");
    const auto [left, top, right, bottom] = numbers<4>(node, "pad", {0, 0, 0, 0});
    using Kind = LayoutGroup::Kind;
    // Words other than "row" and "column" make a grid.
    return LayoutGroup::Rules{.kind = kind == "row"      ? Kind::Row
                                      : kind == "column" ? Kind::Column
                                                         : Kind::Grid,
                              .gapX = gap.x,
                              .gapY = gap.y,
                              .left = left,
                              .top = top,
                              .right = right,
                              .bottom = bottom,
                              .columns = node.attribute("columns").as_int(3),
                              .fitX = fit == "x" || fit == "both",
                              .fitY = fit == "y" || fit == "both"};
}

Text::Style readStyle(pugi::xml_node node) {
    const std::string_view align = node.attribute("align").value();
    using Align = Text::Align;
    // Words other than "left" and "right", and no word at all, centre the text.
    return {.font = node.attribute("font").as_float(26),
            .align = align == "left"    ? Align::Left
                     : align == "right" ? Align::Right
                                        : Align::Center,
            .wrap = isYes(node, "wrap"),
            .shrink = isYes(node, "shrink"),
            .outline = color(node, "outline"),
            .thick = node.attribute("thick").as_float(6),
            .shadow = color(node, "shadow-color")};
}

Element::Kind readKind(std::string_view tag) {
    static constexpr std::string_view tags[] = {"node", "image", "text", "button", "toggle", "input", "puppet"};
    const auto found = std::find(std::begin(tags), std::end(tags), tag);
    if (found == std::end(tags)) throw std::runtime_error("unknown element " + std::string(tag));
    // The position in the list is cast straight to the enum, so both must keep the same order:
    // "text" stands at 2, as Kind::Text does.
    return static_cast<Element::Kind>(found - std::begin(tags));
}

/// A mistake and where in the file it stands.
struct Fault {
    // Counted from the start of the XML.
    std::ptrdiff_t offset;
    std::string reason;
};

void readValues(pugi::xml_node node, Element& element) {
    element.kind = readKind(node.name());
    // An element without a name is called after its tag, so a nameless image is "image".
    element.name = node.attribute("name").as_string(node.name());
    element.frame = readFrame(node);
    element.ownSize = !node.attribute("size");
    element.scale = pair(node, "scale", {1, 1});
    element.turn = node.attribute("turn").as_float();
    element.alpha = node.attribute("alpha").as_float(1);
    // A template starts out hidden, just like an element marked so itself.
    element.hidden = isYes(node, "hidden") || isYes(node, "template");
    element.hits = isYes(node, "hits", true);

    element.picture = node.attribute("picture").value();
    element.box = readBox(node);
    element.color = color(node, "color");
    // The same attribute also goes to the box, where the default is 24 instead of 0.
    element.radius = node.attribute("radius").as_float();
    // "from" matters only together with "filled"; without it the fill stays None and the amount 1.
    if (node.attribute("filled")) {
        const bool upwards = std::string_view(node.attribute("from").value()) == "bottom";
        element.fill = upwards ? Image::Fill::Vertical : Image::Fill::Horizontal;
        element.fillAmount = node.attribute("filled").as_float();
    }
    element.grey = isYes(node, "grey");

    element.text = node.attribute("text").value();
    // In the file a line break is written as a backslash and an n. Each pair shrinks to one
    // character that cannot match again, so the search may go on from the same place.
    for (std::size_t at = 0; (at = element.text.find("\\n", at)) != std::string::npos;)
        element.text.replace(at, 2, "\n");
    // Looks up the name and not the text, so the name has to be set by now.
    element.textId = textIdOf(element.name);
    if (element.kind == Element::Kind::Text) element.style = readStyle(node);
    element.group = node.attribute("group").value();
    element.on = isYes(node, "on");

    element.puppet = node.attribute("puppet").value();
    element.play = node.attribute("play").value();
    element.moves = node.attribute("moves").value();
    if (node.attribute("time")) element.time = node.attribute("time").as_float();

    // Needs the radius read above. A clip without one gets 0, which still differs from no clip at
    // all.
    if (isYes(node, "clip")) element.clipRadius = element.radius;
    // Kept optional so that a canvas of 0 can be told from none.
    if (node.attribute("canvas")) element.canvas = node.attribute("canvas").as_int();
    element.camera = node.attribute("camera").value();
    element.layout = readLayout(node);
}

void readChildren(pugi::xml_node node, Element& element);

Element readElement(pugi::xml_node node) {
    Element element;
    try {
        // Only this element's own values are covered. The children are read after the try, so a
        // mistake in one of them keeps the offset of the child and not of its parent.
        readValues(node, element);
    } catch (const std::exception& error) {
        throw Fault{node.offset_debug(), error.what()};
    }
    readChildren(node, element);
    return element;
}

void readChildren(pugi::xml_node node, Element& element) {
    for (const pugi::xml_node child : node.children()) {
        // Text between the tags is a child for pugixml too, and is skipped here.
        if (child.type() != pugi::node_element) continue;
        if (std::string_view(child.name()) != "part") {
            element.children.push_back(readElement(child));
            continue;
        }
        // A part is no element of its own: its attributes stay unparsed text, "type" among them,
        // and tags inside it are not read.
        Element::Part part{child.attribute("type").value(), {}};
        for (const pugi::xml_attribute attribute : child.attributes())
            part.attributes[attribute.name()] = attribute.value();
        element.parts.push_back(std::move(part));
    }
}

}  // namespace

TemplatePtr Template::read(const std::string& name, const std::string& xml) {
    try {
        pugi::xml_document document;
        const pugi::xml_parse_result result = document.load_buffer(xml.data(), xml.size());
        if (!result) throw Fault{result.offset, result.description()};
        const pugi::xml_node screen = document.document_element();
        auto root = std::make_unique<Element>();
        // A screen only wraps its children: it gets the template's name and spans its parent from
        // corner to corner, and its own attributes are not read. Another root is read like an
        // element anywhere else.
        if (std::string_view(screen.name()) == "screen") {
            root->name = name;
            root->frame = {.anchorMin = {0, 0}, .anchorMax = {1, 1}};
            readChildren(screen, *root);
        } else {
            *root = readElement(screen);
        }
        return TemplatePtr(new Template(name, std::move(root)));
    } catch (const Fault& fault) {
        // pugixml gives a negative offset when it knows none, and the clamp then points to the
        // first line.
        const auto end = xml.begin() + std::clamp<std::ptrdiff_t>(fault.offset, 0, std::ssize(xml));
        const auto line = 1 + std::count(xml.begin(), end, '\n');
        throw std::runtime_error(name + ", line " + std::to_string(line) + ": " + fault.reason);
    }
}

}  // namespace engine
