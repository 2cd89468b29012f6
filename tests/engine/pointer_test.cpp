/*
 * Sends presses, moves and releases through the one PointerRouter and checks which node catches
 * them and which events its handlers hear. The fixture builds a canvas, a list and a button around
 * the same middle point; handlers write words into heard, and take() hands these over and empties
 * the list, so each check sees only what is new. A gesture is a press, some moves and a release,
 * in that order.
 */
#include "engine/elements/pointer.h"

#include <gtest/gtest.h>

#include "engine/elements/controls.h"
#include "engine/elements/image.h"
#include "engine/elements/input_field.h"
#include "engine/elements/text.h"
#include "engine/scene/canvas.h"
#include "engine/scene/world.h"
#include "tests/support/fonts.h"

namespace engine {
namespace {

using Kind = PointerHandler::Kind;
using Words = std::vector<std::string>;

/// A list of 400 x 400 with a button of 100 x 100 in its middle, on a canvas of 750 x 1334 at one pixel per unit.
class Pointer : public testing::Test {
  protected:
    void SetUp() override {
        // The World and the router outlive a test, so both are brought to a known state before the
        // nodes are made.
        World::reset();
        router.setScale(1);
        canvas = add("canvas", World::instance().sceneRoot(), {750, 1334});
        canvas->add<Canvas>();
        list = add("list", *canvas, {400, 400});
        button = add("button", *list, {100, 100});
        button->add<Image>();
        button->add<Button>().clicked.add([this] { heard.push_back("clicked"); });
    }
    void TearDown() override {
        // Ends a press that a test left held, while its nodes still exist.
        router.cancel();
        World::reset();
    }
    static Ref<Node> add(const char* name, Node& parent, Vec2 size) {
        const Ref<Node> node = Node::make(name);
        node->setParent(&parent);
        node->setSize(size);
        return node;
    }
    void listen(Node& node, std::initializer_list<Kind> kinds) {
        // Indexed by the value of Kind, so the order must match the enum's.
        static constexpr const char* names[] = {"down", "up", "exit", "begin", "drag", "end", "click"};
        // Reuses the node's handler, so a test may call listen more than once for a node.
        PointerHandler& handler = node.get<PointerHandler>() ? *node.get<PointerHandler>() : node.add<PointerHandler>();
        for (const Kind kind : kinds)
            handler.listen(kind, [this, word = node.name() + " " + names[int(kind)]](const PointerEvent& event) {
                heard.push_back(word);
                last = event;
            });
    }
    Words take() { return std::exchange(heard, {}); }

    // Pointer places count from a corner of the canvas: half of 750 and half of 1334. The list
    // reaches 200 from here and the button 50.
    static constexpr Vec2 middle{375, 667};
    PointerRouter& router = PointerRouter::instance();
    Ref<Node> canvas, list, button;
    Words heard;
    PointerEvent last;
};

TEST_F(Pointer, ADragTakesTheButtonItsReleaseAndItsClick) {
    listen(*button, {Kind::Down, Kind::Up});
    listen(*list, {Kind::Down, Kind::Up, Kind::DragBegin, Kind::Drag, Kind::DragEnd});
    router.press(middle);
    router.move(middle + Vec2{10, 0});
    EXPECT_EQ(take(), (Words{"button down"})) << "ten pixels are no drag yet";
    router.move(middle + Vec2{11, 0});
    // Eleven pixels are past the limit. The button gets its release so that it does not stay
    // pressed, but no click, and from here on the list alone hears the gesture.
    EXPECT_EQ(take(), (Words{"button up", "list begin", "list drag"}));
    // The delta is the step since the last move, 11 - 10, not the way since the press.
    EXPECT_EQ(last.delta, (Vec2{1, 0}));
    EXPECT_EQ(last.press, middle);
    router.move(middle + Vec2{11, 0});
    EXPECT_EQ(take(), Words{}) << "no step without movement";
    router.release(middle + Vec2{11, 0});
    // The end of a drag takes the place of the release, so the list's own Up listener stays
    // silent.
    EXPECT_EQ(take(), (Words{"list end"}));

    router.press(middle);
    router.release(middle + Vec2{3, 3});
    EXPECT_EQ(take(), (Words{"button down", "button up", "clicked"}));
}

TEST_F(Pointer, TheReleaseGoesToTheOneWhoTookThePress) {
    listen(*button, {Kind::Up});
    router.press(middle);
    // 300 is outside the list as well, whose edge is at 200.
    router.release(middle + Vec2{0, 300});
    EXPECT_EQ(take(), (Words{"button up"})) << "and there is no click elsewhere";
}

TEST_F(Pointer, LeavingIsToldOnceAlsoToThoseWhoHearNoClicksAndDuringADrag) {
    listen(*list, {Kind::Down, Kind::Exit, Kind::Drag});
    // 100 misses the button, whose edge is at 50, and hits the list.
    router.press(middle + Vec2{100, 0});
    router.move(middle + Vec2{190, 0});
    EXPECT_EQ(take(), (Words{"list down", "list drag"}));
    // The list ends at 200, so this move leaves it: the drag is told first, then the exit. At 220
    // it is outside already and only drags.
    router.move(middle + Vec2{210, 0});
    router.move(middle + Vec2{220, 0});
    EXPECT_EQ(take(), (Words{"list drag", "list exit", "list drag"}));
}

TEST_F(Pointer, FindsWhoCatches) {
    // Added after the list, so it lies on top of the button and is asked first.
    const Ref<Node> cover = add("cover", *canvas, {60, 60});
    Image& image = cover->add<Image>();
    const auto hit = [&] { return router.nodeAt(middle)->name(); };
    image.setAlpha(0);
    EXPECT_EQ(hit(), "cover") << "although nobody sees it";
    image.setTakesHits(false);
    EXPECT_EQ(hit(), "button");
    cover->add<Button>();
    // An image that takes no hits speaks for the whole node, the button on it included; without
    // any image the button catches by itself.
    EXPECT_EQ(hit(), "button") << "its picture lets the pointer through";
    cover->removeComponent(image);
    EXPECT_EQ(hit(), "cover") << "a button needs no picture";
    cover->need<Button>().setOn(false);
    EXPECT_EQ(hit(), "button");
    cover->add<Text>();
    EXPECT_EQ(hit(), "button") << "letters catch nothing";

    // 150 lies between the button's edge at 50 and the list's at 200, and a node with neither
    // picture nor handler catches nothing.
    EXPECT_EQ(router.nodeAt(middle + Vec2{150, 0}), nullptr);
    listen(*list, {Kind::Drag});
    EXPECT_EQ(router.nodeAt(middle + Vec2{150, 0}), list.get()) << "the gaps of a list can be dragged";
    EXPECT_EQ(hit(), "button");
    const Ref<Node> flat = add("flat", *canvas, {60, 60});
    add("inner", *flat, {60, 60})->add<Image>();
    EXPECT_EQ(hit(), "inner");
    flat->setScale(Vec2{1, 0});
    EXPECT_EQ(hit(), "button") << "what has no height lies under no finger";
    canvas->need<Canvas>().setOn(false);
    EXPECT_EQ(router.nodeAt(middle), nullptr);
}

TEST_F(Pointer, AButtonThatIsNotInteractableSwallowsThePressAndOneThatIsOffDoesNot) {
    listen(*list, {Kind::Click});
    const auto tap = [&] {
        router.press(middle);
        router.release(middle);
        return take();
    };
    // The release is told before the click, so a button that hides itself here is gone when its
    // click is due.
    button->add<PointerHandler>().listen(Kind::Up, [this](const PointerEvent&) { button->setActive(false); });
    EXPECT_EQ(tap(), Words{}) << "hidden by its own release";
    button->setActive(true);
    button->removeComponent(button->need<PointerHandler>());
    EXPECT_EQ(tap(), Words{"clicked"});
    button->need<Button>().setInteractable(false);
    // The list would hear a click if the press passed through; a button that is not interactable
    // still catches it.
    EXPECT_EQ(tap(), Words{});
    button->need<Button>().setOn(false);
    EXPECT_EQ(tap(), (Words{"list click"}));
}

TEST_F(Pointer, AButtonSinksUnderTheFingerWhateverItLooksLike) {
    Image& image = button->need<Image>();
    const auto sunk = [&] { return image.childrenShift().y < 0; };
    image.setSprite(std::make_shared<Sprite>());
    for (const char* look : {"picture", "box"}) {
        router.press(middle);
        EXPECT_TRUE(sunk()) << look;
        router.release(middle);
        EXPECT_FALSE(sunk()) << look;
        // Gives the image another look for the second round, which runs under the name "box".
        image.setBox({});
    }
}

TEST_F(Pointer, RoundClipsCutTouchesInTheirCorners) {
    canvas->removeComponent(canvas->need<Canvas>());
    list->add<Canvas>();
    list->add<ClipArea>(100);
    // Larger than the list on all sides, so what cuts the touches below is the clip alone.
    button->setSize({800, 800});
    EXPECT_EQ(router.nodeAt(middle + Vec2{190, 0}), button.get());
    // With corners of radius 100 the nearest centre is at (100, 100). The point is 90 away from it
    // both ways, about 127 in all, so it is outside although still within the square.
    EXPECT_EQ(router.nodeAt(middle + Vec2{190, 190}), nullptr);
    EXPECT_EQ(router.nodeAt(middle + Vec2{210, 0}), nullptr);
}

TEST_F(Pointer, AnInputSelectsByDragging) {
    loadFonts();
    const Ref<Node> field = add("field", *list, {300, 60});
    add("Text", *field, {300, 60})->add<Text>();
    field->add<InputField>().setText("wool");
    listen(*list, {Kind::Drag});
    router.press(middle + Vec2{-140, 0});
    router.move(middle + Vec2{140, 0});
    router.release(middle + Vec2{140, 0});
    // The field keeps the drag for its selection, so the list around it hears none.
    EXPECT_EQ(take(), Words{});
    // Replaces the selection. Only if all four letters were selected is "felt" the whole text.
    field->need<InputField>().write("felt");
    EXPECT_EQ(field->need<InputField>().text(), "felt");
}

}  // namespace
}  // namespace engine
