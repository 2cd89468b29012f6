/*
 * Builds trees of nodes from the elements a template was read into. Template::make creates a new
 * root and makeInto takes an existing one; both go on to makeChildren, which calls makeNode for
 * each child, and that adds the components before it descends again. Pictures and puppets are
 * looked up by name during the building, and a missing one is logged while the rest is still made.
 * The part makers and the text source are shared by all templates, so they must be set before a
 * template that needs them is made.
 */
#include "engine/files/template.h"

#include "engine/base/guarded.h"
#include "engine/base/log.h"
#include "engine/elements/animator.h"
#include "engine/elements/button_look.h"
#include "engine/elements/controls.h"
#include "engine/elements/input_field.h"
#include "engine/elements/skeleton.h"
#include "engine/files/bundle.h"
#include "engine/files/template_element.h"
#include "engine/scene/canvas.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

using Element = Template::Element;
using Kind = Element::Kind;

std::map<std::string, std::function<std::unique_ptr<Component>(const Attributes&)>> partTypes;
std::function<std::string(int)> textSource;

void addImage(Node& node, const Element& element) {
    Image& image = node.add<Image>();
    if (!element.picture.empty()) {
        image.setSprite(findSprite(element.picture));
        if (!image.sprite()) log(LogLevel::Error, node.name() + ": no picture " + element.picture);
    }
    image.setPlain(element.color.has_value());
    if (element.box) image.setBox(*element.box);
    image.setRadius(element.radius);
    if (element.fill != Image::Fill::None) image.setFill(element.fill, element.fillAmount);
    image.setGrey(element.grey);
    Color color = element.color.value_or(Color{});
    // The element's alpha multiplies that of its color: 0.8 with an element alpha of 0.5 gives
    // 0.4.
    color.a *= element.alpha;
    image.setColor(color);
    image.setTakesHits(element.hits);
    if (element.ownSize && image.sprite()) {
        // Only the axes that are not stretched: their size delta is the size.
        const Node::Frame& frame = element.frame;
        // For a sprite of 100 by 40 on a node of 300 by 20 that is stretched in x only, the result
        // is 300 by 40.
        const Vec2 own = image.sprite()->size, now = node.size();
        node.setSize({frame.anchorMin.x == frame.anchorMax.x ? own.x : now.x,
                      frame.anchorMin.y == frame.anchorMax.y ? own.y : now.y});
    }
}

void addText(Node& node, const Element& element) {
    Text& text = node.add<Text>();
    text.setStyle(element.style);
    // Without an id or a source, the text from the file is shown.
    if (element.textId && textSource)
        text.showText(*element.textId, textSource(*element.textId));
    else
        text.setText(element.text);
    Color color = element.color.value_or(Color::hex(0x4A2756));
    color.a *= element.alpha;
    text.setColor(color);
}

void addPuppet(Node& node, const Element& element) {
    PuppetPtr puppet = findPuppet(element.puppet);
    // The node stays, but without a skeleton.
    if (!puppet) return log(LogLevel::Error, "no puppet " + element.puppet);
    SkeletonGraphic& skeleton = node.add<SkeletonGraphic>(std::move(puppet));
    skeleton.setColor({1, 1, 1, element.alpha});
    // An element with a time is a pose for previews. Unless showsPoses is set, the puppet is added
    // but plays nothing.
    if (element.play.empty() || (element.time && !Template::showsPoses)) return;
    skeleton.play(element.play, !element.time);
    // Freezes the pose: with a time of 1.5 the animation starts, advances by 1.5 and then stands
    // still at speed 0. A time of 0 counts as set too.
    if (element.time) {
        skeleton.advance(*element.time);
        skeleton.speed = 0;
    }
}

void addComponents(Node& node, const Element& element) {
    switch (element.kind) {
        case Kind::Node:
            break;
        case Kind::Text:
            addText(node, element);
            break;
        case Kind::Puppet:
            addPuppet(node, element);
            break;
        // Images, buttons, toggles and inputs all get an Image here; the last three add their
        // behavior below.
        default:
            addImage(node, element);
    }
    if (element.kind == Kind::Button) node.add<Button>();
    if (element.kind == Kind::Toggle) node.add<Toggle>(element.group, element.on);
    if (element.kind == Kind::Input) node.add<InputField>();
    // What is written into an input may be longer than it.
    if (element.clipRadius || element.kind == Kind::Input)
        node.add<ClipArea>(element.clipRadius.value_or(element.radius));
    if (element.canvas) node.add<Canvas>(*element.canvas);
    if (element.layout) node.add<LayoutGroup>(*element.layout);
    if (!element.moves.empty()) {
        if (PuppetPtr puppet = findPuppet(element.moves))
            node.add<Animator>(std::move(puppet));
        else
            log(LogLevel::Error, "no puppet " + element.moves);
    }
    // A part of unknown type is logged and passed over. A maker may also return null, which adds
    // nothing.
    for (const Element::Part& part : element.parts) {
        const auto type = partTypes.find(part.type);
        if (type == partTypes.end())
            log(LogLevel::Warning, node.name() + ": nobody knows the part " + part.type);
        else
            guarded([&] {
                if (auto component = type->second(part.attributes)) node.addComponent(std::move(component));
            });
    }
}

/// A box of its button's own size is another look of it.
bool isLookOf(const Element& button, const Element& child) {
    if (button.kind != Kind::Button || child.kind != Kind::Image || !button.box || !child.box) return false;
    const Node::Frame &outer = button.frame, &own = child.frame;
    const Vec2 middle{.5f, .5f};
    // A child counts as filling when it is stretched over the whole button without any margin.
    const bool fills = own.anchorMin == Vec2{0, 0} && own.anchorMax == Vec2{1, 1} && own.sizeDelta == Vec2{};
    // Comparing size deltas works only while both are unstretched, since the delta is then the
    // size itself: a button and a centered child of 200 by 80 each match. An offset between them
    // rules the child out in either case.
    const bool isAsLarge = own.anchorMin == middle && own.anchorMax == middle && outer.anchorMin == outer.anchorMax &&
                           own.sizeDelta == outer.sizeDelta;
    return (fills || isAsLarge) && own.offset == Vec2{};
}

void makeChildren(Node& parent, const Element& element);

void makeNode(Node& parent, const Element& element) {
    const Ref<Node> node = Node::make(element.name);
    node->setActive(!element.hidden);
    node->setParent(&parent);
    // The frame must be set before addComponents, which reads the node's size and may replace it
    // with that of the sprite.
    node->setFrame(element.frame);
    node->setScale(element.scale);
    node->setTurn(element.turn);
    addComponents(*node, element);
    makeChildren(*node, element);
}

void makeChildren(Node& parent, const Element& element) {
    for (const Element& child : element.children) {
        makeNode(parent, child);
        // Relies on makeNode having put the new node last among the parent's children.
        if (isLookOf(element, child)) parent.children().back()->add<ButtonLook>();
    }
    // Comes after the loop because the camera may be one of the nodes just made.
    if (!element.camera.empty()) parent.need<Canvas>().camera = parent.find(element.camera);
}

}  // namespace

bool Template::showsPoses = false;

Template::Template(std::string name, std::unique_ptr<Element> root) : name_(std::move(name)), root_(std::move(root)) {}

// Defined here, where Element is a complete type; the header only declares it, and unique_ptr
// cannot delete an incomplete one.
Template::~Template() = default;

// The root bears the template's name, not that of its element.
Ref<Node> Template::make() const {
    const Ref<Node> root = Node::make(name_);
    root->setFrame(root_->frame);
    root->setActive(!root_->hidden);
    root->add<TemplateRoot>();
    addComponents(*root, *root_);
    makeChildren(*root, *root_);
    return root;
}

// Of the root element only the children are made; its frame and components are not applied to
// `root`. The marker is added just once, so several templates can go into the same node.
void Template::makeInto(Node& root) const {
    if (!root.get<TemplateRoot>()) root.add<TemplateRoot>();
    makeChildren(root, *root_);
}

// Registering a type again replaces its maker. Nodes that were already made keep their components.
void registerPart(const std::string& type, std::function<std::unique_ptr<Component>(const Attributes&)> make) {
    partTypes[type] = std::move(make);
}

void setTextSource(std::function<std::string(int id)> source) {
    textSource = std::move(source);
}

}  // namespace engine
