/*
 * Drives the small building blocks of the user interface frame by frame and checks their state
 * after each stretch of time. Buttons, text bubbles and input fields come first, then tweens,
 * skeleton animations and dialogs, and last pointer moves and picture numbers. Most tests start
 * something with a callback, let frames() pass and look at what the callback has counted or
 * written. Several replace, clear or destroy the thing halfway, since a callback that is no longer
 * wanted must stay silent.
 */
#include "engine/elements/image.h"
#include "engine/elements/input_field.h"
#include "engine/elements/pointer.h"
#include "engine/elements/skeleton.h"
#include "engine/elements/text.h"
#include "engine/scene/canvas.h"
#include "tests/support/content_fixture.h"
#include "tests/support/fonts.h"
#include "ui/look/arrival.h"
#include "ui/look/manage_text_size.h"
#include "ui/look/ny_number.h"
#include "ui/look/ny_spineer.h"
#include "ui/look/tweens.h"
#include "ui/touch/go_on_writing.h"
#include "ui/touch/ny_toucher.h"
#include "ui/touch/util_button.h"

namespace {

using engine::Node;
using engine::Ref;
using engine::Vec2;
using nyFramework::ny_update;

class Widgets : public ContentTest {
  protected:
    // An eighth of a second is exact in binary, so four frames make exactly .5 and the tests may
    // compare at the very edge of an interval.
    static void frames(int count, float seconds = .125f) {
        for (int i = 0; i < count; ++i) engine::World::instance().step(seconds);
    }
};

// --- buttons ---------------------------------------------------------------------------------------------------------

TEST_F(Widgets, AButtonTakesOneClickInItsInterval) {
    engine::Button& button = add("button").add<engine::Button>();
    int clicks = 0, cancelled = 0;
    const auto bind = [&] {
        Util_Button::Register(
            button, [&] { ++clicks; }, .5f, [&](engine::Button&) { ++cancelled; });
    };
    bind();
    // Lets the given eighths of a second pass, clicks, and returns the total so far. The clicks
    // come at 0, .25, .5 and .625 s. The last one counts although two were refused in between, so
    // a refused click does not start the interval again.
    const auto clicksAfter = [&](int eighths) {
        frames(eighths);
        button.clicked.raise();
        return clicks;
    };
    EXPECT_EQ(clicksAfter(0), 1);
    EXPECT_EQ(clicksAfter(2), 1);
    EXPECT_EQ(clicksAfter(2), 1) << "exactly the interval is too soon";
    EXPECT_EQ(clicksAfter(1), 2);
    bind();
    EXPECT_EQ(clicksAfter(0), 3) << "a new registration starts over, and is the only one";
    button.node().destroy();
    // Destroying the button reports the cancellation once, although it was registered twice.
    EXPECT_EQ(cancelled, 1);
}

TEST_F(Widgets, ABubbleFitsItsText) {
    loadFonts();
    engine::Text& label = add("text").add<engine::Text>();
    label.setStyle({.font = 20, .wrap = true});
    const float letter = label.preferredWidth("m");
    // letters is the expected width in letters, and lines the expected height, where 0 stands for
    // the height of 30 that was passed in. Ten letters fit in a row, so nine, a space and four
    // more take the full width and a second line, while "m\nmm" is two letters wide.
    const struct {
        std::string text;
        int letters, lines;
    } cases[] = {{"mmm", 3, 0}, {"mmmmmmmmm mmmm", 10, 2}, {"m\nmm", 2, 2}, {"", 0, 0}};
    ManageTextSize fitter;
    for (const auto& each : cases) {
        int finished = 0;
        // The next call replaces this one before a frame has passed. Were it still to finish, the
        // count would be 101 instead of 1.
        fitter.Calculateout("gone", label, {0, 0}, [&] { finished += 100; });
        fitter.Calculateout(each.text, label, {letter * 10, 30}, [&] { ++finished; });
        EXPECT_EQ(finished, 0);
        frames(1);
        EXPECT_EQ(finished, 1) << each.text;
        EXPECT_NEAR(label.node().size().x, letter * static_cast<float>(each.letters), .5f) << each.text;
        const float height = each.lines ? label.preferredHeight("m", 0) * static_cast<float>(each.lines) : 30;
        EXPECT_FLOAT_EQ(label.node().size().y, height) << each.text;
        fitter.Calculateout(each.text, label, {letter, 30}, [&] { ++finished; });
        // Clear drops the pending calculation, so the count stays at 1 however many frames follow.
        fitter.Clear();
        frames(2);
        EXPECT_EQ(finished, 1);
    }
}

TEST_F(Widgets, AClickMayEndItsOwnButton) {
    const Ref<engine::Button> button(add("button").add<engine::Button>());
    std::string heard;
    // Destroying the button may take its click handler along, and with it the captured text. The
    // text is read after that, so the handler has to live until it returns.
    Util_Button::Register(*button, [&heard, button, text = std::string("a text that must outlive the button")] {
        button->node().destroy();
        heard = text;
    });
    button->clicked.raise();
    EXPECT_EQ(heard, "a text that must outlive the button");
}

TEST_F(Widgets, ReturnInAChatEndsNoWritingOnADesk) {
    Node& node = add("field");
    engine::InputField& field = node.add<engine::InputField>();
    goOnWriting(field);
    const auto writesOn = [&](engine::InputField::Edit key) {
        field.focus();
        field.write("wool");
        field.edit(key);
        return field.focused();
    };
    using Edit = engine::InputField::Edit;
    EXPECT_TRUE(writesOn(Edit::Submit));
    EXPECT_FALSE(writesOn(Edit::Cancel));
    // The height is static and outlasts the field, which is why it is set back to 0 before the
    // last check.
    engine::SoftKeyboard::height = 500;
    field.focus();
    field.edit(Edit::Submit);
    EXPECT_FALSE(field.focused()) << "it would cover the chat";
    engine::SoftKeyboard::height = 0;
    // This listener hides the field during the submit, and a hidden field must not take the focus
    // back.
    field.submitted.add([&](const std::string&) { node.setActive(false); });
    EXPECT_FALSE(writesOn(Edit::Submit)) << "the chat was closed";
}

// --- tweens ----------------------------------------------------------------------------------------------------------

TEST_F(Widgets, ATweenMovesAfterItsDelayAndThenFinishes) {
    Node& node = add("node");
    node.setLocalPosition({100, 5});
    int finished = 0;
    // Nobody keeps it.
    tweenPosX::MOVETO(node, 200, 1, .5f, [&] { ++finished; });
    // The first four frames use up the delay of .5 s. The move then takes one second from 100 to
    // 200, so four more frames reach 150 and the last four the end.
    frames(4);
    EXPECT_EQ(node.localPosition(), (Vec2{100, 5}));
    frames(4);
    EXPECT_EQ(node.localPosition(), (Vec2{150, 5}));
    EXPECT_EQ(finished, 0);
    frames(4);
    EXPECT_EQ(node.localPosition(), (Vec2{200, 5}));
    EXPECT_EQ(finished, 1);
}

TEST_F(Widgets, ATweenRunsOnceAtATimeAndEndsWithItsObject) {
    Node& node = add("node");
    const auto tween = std::make_shared<tweenPosition>(node, 1.f);
    std::string finished;
    tween->MoveTo({100, 0}, [&] { finished += "first "; });
    frames(4);
    // The second move starts at 50, where the first was interrupted. After six frames the part is
    // .75 and the curve gives 1.5, so x is 50 + 1.5 * 100 = 200. At part 1 the curve returns 1,
    // which brings it back to 150.
    tween->Curve = [](float part) { return part == 1 ? 1 : 2 * part; };
    tween->MoveTo({150, 0}, [&] { finished += "second "; });
    frames(6);
    EXPECT_EQ(node.localPosition().x, 200) << "a curve may lead beyond the end";
    frames(2);
    EXPECT_EQ(finished, "second ");

    tween->Play([&] { finished += "never "; });
    frames(2);
    // The test still holds the tween, so it is the loss of the node that ends it here.
    node.destroy();
    frames(20);
    EXPECT_EQ(finished, "second ");
}

TEST_F(Widgets, ATweenFadesAllShownTextsAndPictures) {
    Node& node = add("node");
    engine::Image& image = node.add<engine::Image>();
    const auto label = [&](const char* name) -> engine::Text& {
        Node& child = add(name);
        child.setParent(&node);
        return child.add<engine::Text>();
    };
    engine::Text &text = label("text"), &hidden = label("hidden");
    // Hidden before the tween begins, so its alpha stays at 1 while the picture and the other text
    // are halfway to 0.
    hidden.node().setActive(false);
    tweenAlpha::MOVETO(node, 0, 1);
    frames(4);
    EXPECT_FLOAT_EQ(image.alpha(), .5f);
    EXPECT_FLOAT_EQ(text.alpha(), .5f);
    EXPECT_FLOAT_EQ(hidden.alpha(), 1);
}

// --- animations ------------------------------------------------------------------------------------------------------

engine::PuppetPtr puppet() {
    // The lengths fit the frames of the tests: "in" lasts four of them and "idle" eight.
    return engine::readPuppet(R"({"size": [10, 10], "bones": [{"name": "root"}], "slots": [],
        "animations": {"in": {"length": 0.5}, "idle": {"length": 1}}})");
}

TEST_F(Widgets, ASpineerTellsOnceThatItsAnimationIsOver) {
    Node& node = add("node");
    node.add<engine::SkeletonGraphic>(puppet());
    std::string told;
    ny_spineer spine(node);
    const auto tell = [&](const char* what) { return [&told, what] { told += what; }; };
    spine.Play("in", tell("replaced "));
    // Playing again replaces the callback of the first call, even for the same animation.
    spine.Play("in", tell("in "));
    frames(5);
    spine.Play("in", tell("loop "), false, true);
    // Twenty frames are 2.5 s, or five rounds of "in", yet the callback is heard once.
    frames(20);
    EXPECT_EQ(told, "in loop ") << "at the end of the first loop only";

    spine.Play("in", tell("cleared "));
    spine.Play("in", .25f, tell("cleared "));
    spine.clear();
    frames(10);
    // The player itself need not last.
    ny_spineer(node).Play("idle", .5f, tell("timed "));
    // Five frames are .625 s, more than the .5 s asked for but less than the second that "idle"
    // lasts. So the given time decides, not the end of the animation.
    frames(5);
    EXPECT_EQ(told, "in loop timed ");
    ny_spineer(node).Play("idle", .5f, tell("never "));
    node.destroy();
    frames(10);
    EXPECT_EQ(told, "in loop timed ");
}

TEST_F(Widgets, AListOfAnimationsEndsAsTold) {
    struct Case {
        const char *ending, *afterwards;
    };
    // The list takes 1.5 s, and the second look comes after 14 frames, at 1.75 s. "loop" has begun
    // again with "in", "loop_end" and the empty ending stay with "idle", and "once" has destroyed
    // the node.
    for (const Case& ending : {Case{"loop", "in"}, {"loop_end", "idle"}, {"", "idle"}, {"once", "gone"}}) {
        const Ref<Node> node = add("node");
        const auto& skeleton = node->add<engine::SkeletonGraphic>(puppet());
        node->add<spine_runer>(std::vector<std::string>{"in", "idle"}, ending.ending);
        frames(5);
        EXPECT_EQ(skeleton.playing(), "idle");
        frames(9);
        // The reference to the skeleton dies with its node, so the node is asked first.
        EXPECT_EQ(node ? skeleton.playing() : "gone", ending.afterwards) << ending.ending;
        if (node) node->destroy();
    }
}

TEST_F(Widgets, ADialogSwellsIntoPlaceWheneverItIsShown) {
    Node& dialog = add("dialog");
    dialog.add<Arrival>();
    for (int showing = 0; showing < 2; ++showing) {
        EXPECT_FLOAT_EQ(dialog.scale().x, .8f);
        frames(1, .3f);
        EXPECT_LT(dialog.scale().x, 1) << "a long frame does not skip it";
        float largest = 0;
        // Twenty frames are a third of a second, in which the scale rises past 1 to about 1.05 and
        // settles at exactly 1.
        for (int frame = 0; frame < 20; ++frame) {
            frames(1, 1 / 60.f);
            largest = std::max(largest, dialog.scale().x);
        }
        EXPECT_NEAR(largest, 1.05f, .01f);
        EXPECT_FLOAT_EQ(dialog.scale().x, 1);
        // Hiding and showing again must start from .8 once more, which the second round checks.
        dialog.setActive(false);
        dialog.setActive(true);
    }
}

// --- fingers and numbers ---------------------------------------------------------------------------------------------

TEST_F(Widgets, AFingerIsMeasuredInDesignUnits) {
    engine::PointerRouter& pointer = engine::PointerRouter::instance();
    engine::World::instance().setCanvasSize({750, 1625});
    pointer.setScale(1080 / 750.f);
    Node& node = add("node");
    node.add<engine::Canvas>();
    node.setSize({750, 1625});
    std::vector<Vec2> moves;
    ny_toucher& toucher = ny_toucher::of(node);
    toucher.event_move.add([&](Vec2 delta) { moves.push_back(delta); });
    frames(1);
    // The router gets device pixels. The last move covers 108 of them, and at a scale of 1.44 that
    // makes 75 design units.
    pointer.press({432, 1000});
    pointer.move({540, 1000});
    pointer.move({648, 1000});
    pointer.release({648, 1000});
    // The router is shared with other tests, so its scale is put back before an assertion can
    // leave this one.
    pointer.setScale(1);
    ASSERT_FALSE(moves.empty());
    EXPECT_NEAR(moves.back().x, 75, .01f);
    EXPECT_EQ(ny_toucher::ScreenH(), 1625);
}

TEST_F(Widgets, ANumberIsARowOfPicturesAroundItsPlace) {
    Node& node = add("number");
    auto& number = node.add<nyFramework::ny_number>("num");
    useRealBundles();
    bool loaded = false;
    Manager::ResourceManager::InitABManifestData([&] { loaded = true; });
    ASSERT_TRUE(stepUntil([&] { return loaded; }));
    number.setValue("120");
    ASSERT_EQ(node.children().size(), 3u);
    const Node &first = *node.children().front(), &last = *node.children().back();
    // The left edge of the first picture is as far from the node's place as the right edge of the
    // last, so the row is centred.
    EXPECT_NEAR(first.localPosition().x - first.size().x / 2, -(last.localPosition().x + last.size().x / 2), .01f);
    number.setValue("7");
    EXPECT_EQ(node.children().size(), 1u);
}

}  // namespace
