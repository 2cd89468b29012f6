/*
 * Checks how screen markup becomes a tree of nodes that can be laid out, drawn, animated and
 * cloned. Text goes through Template::read and make, then nodes are looked up by path and asked
 * for their size, components or state. The fixture's make wraps a snippet in a screen element,
 * while tests that need several copies of one template read it themselves. The text source and the
 * World outlive a test, so the fixture clears both afterwards. Tests that need time hang the
 * screen under the World's scene root and step it by hand; those about looks draw single images
 * through a Painter.
 */
#include "engine/files/template.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/drawing/painter.h"
#include "engine/drawing/texture.h"
#include "engine/elements/animator.h"
#include "engine/elements/controls.h"
#include "engine/elements/image.h"
#include "engine/elements/skeleton.h"
#include "engine/elements/text.h"
#include "engine/files/bundle.h"
#include "engine/scene/canvas.h"
#include "engine/scene/world.h"
#include "tests/support/bundle_file.h"
#include "tests/support/pictures.h"

namespace engine {
namespace {

class Templates : public testing::Test {
  protected:
    // Both are process-wide: a text source left behind would go on replacing the texts of later
    // tests, and nodes hung into the World would still be stepped there.
    ~Templates() override {
        setTextSource({});
        World::reset();
    }
    // The children start on the same line as the screen tag. Markup that cannot be read throws out
    // of here, which fails the calling test.
    static Ref<Node> make(const std::string& children) {
        return Template::read("test", "<screen name=\"test\">" + children + "</screen>")->make();
    }
};

// Positions are those of a node's pivot, counted from the pivot of its parent with y upwards. The
// screen is 750 by 1334 with its pivot in the middle, so its corners lie at 375 and 667 to either
// side.
TEST_F(Templates, PlacesAreThoseOfThePreviews) {
    const Ref<Node> screen = make(R"(
        <node name="plain" at="10 -20" size="100 40"/>
        <node name="square" anchor="bottom-right" pivot="1 0" size="60"/>
        <node name="band" anchor="fill-x top" pivot="0.5 1" at="0 60" inset="-10 0 -30 0" size="0 184">
          <node name="left" anchor="left" pivot="0 0.5" at="12 3" size="50 20"/>
          <node name="all" anchor="fill" inset="1 2 3 4" pivot="0.25 0.75" at="5 6"/>
        </node>
        <node name="side" anchor="left fill-y" inset="0 100 0 50" size="80 0"/>
        <node name="low" anchor="fill-x bottom" inset="20" size="0 90"/>
        <node name="row" anchor="top-left" layout="row" gap="12 0" pad="5 6 7 8" fit="both">
          <node name="a" size="30 40" at="99 99"/>
          <node name="hidden" size="500 500" hidden="yes"/>
          <node name="b" size="50 20" pivot="0 1"/>
        </node>
        <node name="grid" size="300 200" layout="grid" columns="2" gap="4 10" pad="2" fit="y">
          <node name="a" size="30 40"/>
          <node name="b" size="50 60"/>
          <node name="c" size="70 10"/>
        </node>)");
    struct Place {
        const char* path;
        Vec2 size, position;
    };
    // Insets go left, top, right, bottom. The band reaches from -375 - 10 to 375 + 30, hence 790
    // wide with its middle at 10, and 60 above the top edge gives 727. The side loses 100 above
    // and 50 below: 1334 - 150 = 1184, its middle 25 lower.
    for (const Place& place : {
             Place{"", {750, 1334}, {0, 0}},
             {"plain", {100, 40}, {10, -20}},
             {"square", {60, 60}, {375, -667}},
             {"band", {790, 184}, {10, 727}},
             {"band/left", {50, 20}, {-383, -89}},
             {"band/all", {786, 178}, {-192.5f, -40.5f}},
             {"side", {80, 1184}, {-375, -25}},
             {"low", {710, 90}, {0, -667}},
             {"row", {104, 54}, {-375, 667}},
             {"row/a", {30, 40}, {-32, 1}},
             {"row/b", {50, 20}, {-5, 21}},
             {"grid", {300, 84}, {0, 0}},
             {"grid/a", {30, 40}, {-133, 20}},
             {"grid/b", {50, 60}, {-89, 10}},
             {"grid/c", {70, 10}, {-113, -35}},
         }) {
        // A row fits its padding, shown children and gaps: 5 + 30 + 12 + 50 + 7 = 104 wide, 6 + 40
        // + 8 = 54 high. The hidden child takes no room, and the layout overrides the "at" of a.
        // In the grid a line is as high as its highest child, 2 + 60 + 10 + 10 + 2 = 84, but b
        // starts right after the 30 of a plus the gap of 4, not after the widest child of the
        // column.
        const Node& node = screen->at(place.path);
        EXPECT_EQ(node.size(), place.size) << place.path;
        EXPECT_EQ(node.localPosition(), place.position) << place.path;
    }
}

TEST_F(Templates, ElementsBringTheirComponents) {
    // The number at the end of a name such as Text_002 is the id asked for, here 2, and the answer
    // takes the place of the sample text in the markup.
    setTextSource([](int id) { return "text " + std::to_string(id); });
    const Ref<Node> screen = make(R"(
        <button name="bare" size="10"/>
        <image name="through" color="#102030" alpha="0.5" hits="no"><image name="child" color="#FFFFFF"/></image>
        <toggle name="first" group="g" on="yes"/>
        <toggle name="second" group="g"/>
        <text name="Text_002" text="Sample"/>
        <text name="lines" text="a\nb" color="#FF0000"/>
        <image name="cell" template="yes"/>)");
    EXPECT_NE(screen->at("bare").get<Button>(), nullptr);
    EXPECT_TRUE(screen->at("bare").need<Image>().takesHits());
    EXPECT_EQ(screen->at("through").need<Image>().color(), Color::hex(0x102030, .5f));
    EXPECT_FALSE(screen->at("through").need<Image>().takesHits());
    EXPECT_TRUE(screen->at("through/child").need<Image>().takesHits()) << "children keep their own flag";
    EXPECT_EQ(screen->at("Text_002").need<Text>().text(), "text 2");
    // Inside the raw string the markup holds a backslash and an n as two characters; the label
    // must end up with one real line break.
    EXPECT_EQ(screen->at("lines").need<Text>().text(), "a\nb");
    EXPECT_EQ(screen->at("lines").need<Text>().color(), Color::hex(0xFF0000));
    // An element marked as a template starts switched off, so that it does not show beside its
    // copies.
    EXPECT_FALSE(screen->at("cell").active());
}

TEST_F(Templates, WithoutALookNothingIsDrawnUntilAPictureComes) {
    const Ref<Node> screen = make(R"(<image name="icon" size="10"/><image name="plain" size="10" color="#FFFFFF"/>
        <image name="lost" size="10" picture="nowhere"/>)");
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, 8, 8, 32, SDL_PIXELFORMAT_RGBA32);
    SDL_Renderer* renderer = SDL_CreateSoftwareRenderer(surface);
    // Each call has a Painter of its own, so the number of draw calls belongs to the one image
    // asked about.
    const auto draws = [&](const char* name) {
        Painter painter(renderer);
        painter.begin({});
        painter.setSpace({});
        screen->at(name).need<Image>().draw(painter);
        painter.finish();
        return painter.drawCalls() > 0;
    };
    EXPECT_FALSE(draws("icon"));
    EXPECT_FALSE(draws("lost"));
    EXPECT_TRUE(draws("plain"));
    // The texture gets a function that makes the PNG instead of the bytes themselves. The image
    // had nothing to draw before, and setting the sprite alone has to be enough to make it
    // visible.
    const auto late =
        std::make_shared<PictureTexture>("late", 4, 4, [] { return std::make_shared<std::string>(makePng(4, 4)); });
    screen->at("icon").need<Image>().setSprite(std::make_shared<Sprite>(Sprite{"late", late, {0, 0, 1, 1}, {4, 4}}));
    EXPECT_TRUE(draws("icon"));
    // Textures belong to the SDL renderer they were made with, so they have to go before it does.
    dropAllTextures();
    SDL_DestroyRenderer(renderer);
    SDL_FreeSurface(surface);
}

TEST_F(Templates, PuppetsPlayByThemselvesFromTheFirstShowing) {
    const TempFolder folder("puppets");
    // The animation lasts one second and moves the bone "part" evenly from x 0 to 10. It serves
    // both as a puppet and, through "moves", for plain nodes whose names match the bones.
    const auto bundle = Bundle::openNow(packBundle(folder, "puppets", {{"puppet/wave.json", R"({"size": [1, 1],
        "bones": [{"name": "part"}], "slots": [],
        "animations": {"go": {"length": 1, "bones": {"part": {"move": [[0, 0, 0, "line"], [1, 10, 0]]}}}}})"}}));
    const Ref<Node> screen = make(R"(<node name="group" hidden="yes"><puppet name="runs" puppet="wave" play="go"/>
        <puppet name="posed" puppet="wave" play="go" time="0.5"/></node>
        <node name="moved" moves="wave"><node name="part" at="5 0"/></node>)");
    screen->setParent(&World::instance().sceneRoot());
    const auto puppet = [&](const char* path) -> SkeletonGraphic& { return screen->at(path).need<SkeletonGraphic>(); };
    World::instance().step(.25f);
    EXPECT_EQ(puppet("group/runs").time(), 0) << "still hidden";
    screen->at("group").setActive(true);
    // Five steps of .25 make 1.25 seconds. With a length of 1 the puppet is .25 into its second
    // round, which also shows that the step taken while hidden did not count.
    for (int i = 0; i < 5; ++i) World::instance().step(.25f);
    EXPECT_FLOAT_EQ(puppet("group/runs").time(), .25f) << "in its second loop";
    EXPECT_EQ(puppet("group/posed").playing(), "") << "that pose is the preview's";

    EXPECT_TRUE(screen->at("moved").need<Animator>().play("go"));
    World::instance().step(.5f);
    // Half way through, the bone has moved by 5, and this is added to the node's own x of 5 rather
    // than replacing it.
    EXPECT_FLOAT_EQ(screen->at("moved/part").localPosition().x, 10);
    bundle->unload();
}

// The group name "g" is the same in each copy, yet it must bind only toggles of one copy, whether
// that came from make or from clone.
TEST_F(Templates, ToggleGroupsEndAtTheirCopy) {
    const TemplatePtr read = Template::read("test", R"(<screen name="test"><toggle name="a" group="g" on="yes"/>
        <toggle name="b" group="g"/></screen>)");
    const Ref<Node> one = read->make(), two = read->make(), three = two->clone();
    for (const Ref<Node>& copy : {one, two, three}) copy->setParent(&World::instance().sceneRoot());
    two->at("b").need<Toggle>().press();
    EXPECT_FALSE(two->at("a").need<Toggle>().isOn());
    EXPECT_TRUE(one->at("a").need<Toggle>().isOn());
    EXPECT_TRUE(three->at("a").need<Toggle>().isOn());
}

TEST_F(Templates, ToggleGroupsOfListedCopiesAreTheirOwn) {
    const TemplatePtr read = Template::read("test", R"(<screen name="test"><toggle name="a" group="g" on="yes"/>
        <toggle name="b" group="g"/></screen>)");
    const Ref<Node> panel = read->make(), cell = read->make();
    // The second copy lies inside the first, as a list cell does in its panel, so two groups named
    // "g" share one tree.
    cell->setParent(panel.get());
    std::vector<std::string> heard;
    // The name is captured by value because the loop variable is gone when the toggle changes.
    for (const std::string name : {"a", "b"})
        panel->at(name).need<Toggle>().changed.add(
            [&heard, name](bool on) { heard.push_back(name + (on ? "+" : "-")); });
    panel->at("b").need<Toggle>().setIsOn(true);
    // The toggle that gives way reports before the one that takes over.
    EXPECT_EQ(heard, (std::vector<std::string>{"a-", "b+"}));
    EXPECT_TRUE(cell->at("a").need<Toggle>().isOn());
    // Pressing the toggle that is already on leaves it on and raises nothing. The silent switch to
    // a still turns b off, also without a word, so the list stays at two entries.
    panel->at("b").need<Toggle>().press();
    panel->at("a").need<Toggle>().setIsOnSilently(true);
    EXPECT_EQ(heard.size(), 2u);
    EXPECT_FALSE(panel->at("b").need<Toggle>().isOn());
}

// Links to nodes inside the cloned tree, its root included, must point to their counterparts in
// the copy; a link to a node outside is kept as it is.
TEST_F(Templates, LinksOfACopyStayWithinIt) {
    const Ref<Node> outside = Node::make("outside");
    const Ref<Node> list = make(R"(<node name="list"><node/><node name="content"/></node>)")->at("list");
    ScrollRect& scroll = list->add<ScrollRect>();
    scroll.content = list->at("content");
    scroll.viewport = list;
    list->add<Canvas>().camera = outside;
    const Ref<Node> copy = list->clone();
    EXPECT_EQ(copy->need<ScrollRect>().content, copy->find("content"));
    EXPECT_EQ(copy->need<ScrollRect>().viewport, copy);
    EXPECT_EQ(copy->need<Canvas>().camera, outside);
}

TEST_F(Templates, ACopyLooksLikeTheOriginalNowButHearsNothing) {
    const Ref<Node> cell = make(R"(<button name="cell" size="10" color="#FFFFFF"><text name="label" text="old"/>
        <toggle name="mark"/></button>)")
                               ->at("cell");
    int clicks = 0;
    cell->need<Button>().clicked.add([&] { ++clicks; });
    // This also turns the button's image grey, a state the copy has to take over together with the
    // flag.
    cell->need<Button>().setInteractable(false);
    cell->at("mark").need<Toggle>().changed.add([&](bool) { ++clicks; });
    // Silent, so that the counter is still 0, and on, so that switching the copy's toggle off
    // below is a real change that would be heard.
    cell->at("mark").need<Toggle>().setIsOnSilently(true);
    cell->at("label").need<Text>().setText("new");
    cell->at("label").setActive(false);
    cell->setScale(.5f);
    Node::make("added")->setParent(cell.get());

    const Ref<Node> copy = cell->clone();
    EXPECT_EQ(copy->name(), "cell");
    EXPECT_EQ(copy->scale(), (Vec2{.5f, .5f}));
    EXPECT_TRUE(copy->need<Image>().grey());
    EXPECT_FALSE(copy->need<Button>().interactable());
    EXPECT_EQ(copy->at("label").need<Text>().text(), "new");
    EXPECT_FALSE(copy->at("label").active());
    EXPECT_TRUE(copy->at("mark").need<Toggle>().isOn());
    EXPECT_NE(copy->find("added"), nullptr);
    // Raised directly, since the copy is not interactable. A listener carried over from the
    // original would count here.
    copy->need<Button>().clicked.raise();
    copy->at("mark").need<Toggle>().setIsOn(false);
    EXPECT_EQ(clicks, 0);
}

TEST_F(Templates, APartThatFailsIsLoggedAndTheScreenStands) {
    struct Part : Component {
        explicit Part(std::string text) : value(std::move(text)) {}
        std::string value;
    };
    // Reading "value" fails for a part that has none, which is how the first "good" part in the
    // markup breaks.
    registerPart("good", [](const Attributes& values) { return std::make_unique<Part>(values.at("value")); });
    int errors = 0;
    const std::uint64_t listener = addLogListener([&](LogLevel, const std::string&) { ++errors; });
    const Ref<Node> screen = make(R"(
        <node name="a"><part type="good"/><part type="nobody"/><part type="good" value="7"/></node>
        <node name="b"/>)");
    // The listener counts into a local variable, so it must not outlive this test.
    removeLogListener(listener);
    EXPECT_EQ(errors, 3) << "one that nobody knows, and the failing one with its reason and its place";
    // The failed part leaves nothing behind on its node, so the part with value 7 is the one
    // found.
    EXPECT_EQ(screen->at("a").need<Part>().value, "7");
    EXPECT_NE(screen->find("b"), nullptr);
}

TEST_F(Templates, MistakesTellFileLineAndReason) {
    struct Mistake {
        const char* text;
        const char* message;
    };
    // Lines count from 1. Where a message ends after the line number, the rest is the parser's own
    // wording and is left open.
    for (const Mistake& mistake : {
             Mistake{"<screen>\n<node>\n</screen>", "broken, line 3: "},
             {"<screen>\n<node/>\n<window/></screen>", "broken, line 3: unknown element window"},
             {"<screen>\n\n<node><node at='1 2 3x'/>\n</node></screen>", "broken, line 3: at needs 2 numbers"},
             {"<screen><node size='wide'/></screen>", "broken, line 1: size needs 2 numbers"},
             {"<screen>\n<image color='#12'/></screen>", "broken, line 2: color is no colour"},
             {"", "broken, line 1: "},
         })
        try {
            Template::read("broken", mistake.text);
            // Reached only if reading did not throw, so markup that is wrongly accepted fails the
            // test.
            ADD_FAILURE() << mistake.text;
        } catch (const std::runtime_error& error) {
            EXPECT_TRUE(std::string(error.what()).starts_with(mistake.message)) << error.what();
        }
}

// An image with a box that covers the whole button is drawn instead of the button's own box. A
// smaller one, such as the 10 by 10 icon, is drawn on top of it as usual.
TEST_F(Templates, ABoxThatCoversItsButtonStandsInForTheButtonsOwn) {
    const Ref<Node> screen = make(R"(<button name="pay" size="40 20" box="coral" radius="8">
            <text name="free" anchor="fill" text=""/>
            <image name="coins" size="40 20" box="gold" radius="8" hidden="yes"/>
            <image name="none" anchor="fill" box="mute" radius="8" hidden="yes"/>
            <image name="icon" size="10 10" box="teal" radius="2"/></button>)");
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, 8, 8, 32, SDL_PIXELFORMAT_RGBA32);
    SDL_Renderer* renderer = SDL_CreateSoftwareRenderer(surface);
    // Draws each image alone and returns the names of those that put something on the surface, in
    // the order of the tree.
    const auto drawn = [&] {
        std::string names;
        for (Image* image : screen->collect<Image>()) {
            Painter painter(renderer);
            painter.begin({});
            painter.setSpace({});
            image->draw(painter);
            painter.finish();
            if (painter.drawCalls() > 0) names += image->node().name() + " ";
        }
        return names;
    };
    EXPECT_EQ(drawn(), "pay icon ");
    screen->at("pay/coins").setActive(true);
    EXPECT_EQ(drawn(), "coins icon ");
    screen->at("pay/none").setActive(true);
    // Both coins and none cover the button now; the later one wins and the earlier is not drawn
    // either.
    EXPECT_EQ(drawn(), "none icon ");

    Button& button = screen->at("pay").need<Button>();
    button.setPressed(true);
    // The names are not needed here; the images are drawn once more before the state of the box is
    // read.
    drawn();
    const Image& look = screen->at("pay/none").need<Image>();
    EXPECT_TRUE(look.box()->pressed);
    EXPECT_EQ(look.childrenShift(), Vec2()) << "the button has moved them already";
    button.setPressed(false);
    drawn();
    EXPECT_FALSE(look.box()->pressed);
    SDL_DestroyRenderer(renderer);
    SDL_FreeSurface(surface);
}

}  // namespace
}  // namespace engine
