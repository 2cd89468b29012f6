/*
 * Plays two small animations from an embedded JSON text, first on a SkeletonGraphic, which draws a
 * puppet itself, then on an Animator, which moves the child nodes named like the bones.
 * World::step advances them, and the tests check poses, times and how often a completion is
 * called. Both kinds share the puppet that the fixture reads once per test.
 */
#include "engine/elements/skeleton.h"
#include "engine/elements/animator.h"

#include <gtest/gtest.h>

#include "engine/elements/image.h"
#include "engine/scene/puppet.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

// A key is a time followed by its values and, where given, an easing. walk lasts 1 second and
// moves the bone by (100, 50); wave lasts half a second and changes the hat's picture at .25.
constexpr const char* File = R"({
 "size": [100, 100],
 "bones": [{"name": "root"}, {"name": "child", "parent": "root", "at": [5, 0]}],
 "slots": [{"name": "hat", "bone": "child", "picture": "hat-1", "size": [10, 10]},
           {"name": "hand", "bone": "child", "picture": "", "size": [10, 10]}],
 "animations": {
  "walk": {"length": 1, "bones": {"child": {"move": [[0, 0, 0, "line"], [1, 100, 50]], "turn": [[0, 10], [1, 30]],
                                            "scale": [[0, 2, 2, "hold"], [1, 3, 3]]}}},
  "wave": {"length": 0.5, "slots": {"hat": {"alpha": [[0, 0.5]], "picture": [[0.25, "hat-2"]]}}}
 }})";

class Animation : public testing::Test {
  protected:
    Animation() {
        node = Node::make("node");
        node->setParent(&World::instance().sceneRoot());
    }
    // The World goes before the members, so callbacks that count into completed never outlive it.
    ~Animation() override { World::reset(); }
    void step(float seconds) {
        // Splits the time into frames of at most a quarter second, so step(2) is eight frames. The
        // .001 keeps a rounding rest from adding another one.
        for (; seconds > .001f; seconds -= .25f) World::instance().step(std::min(seconds, .25f));
    }
    std::function<void()> count() {
        return [this] { ++completed; };
    }

    PuppetPtr puppet = readPuppet(File);
    Ref<Node> node;
    int completed = 0;
};

TEST_F(Animation, EasingsAgreeWithThePreviews) {
    struct Case {
        Ease kind;
        float quarter, half;
    };
    // Both is (1 - cos(pi t)) / 2, In is t squared and Out its mirror image. Over is 1 + 2.7 (t -
    // 1)^3 + 1.7 (t - 1)^2, which passes 1 on its way: at .5 it gives 1 - .3375 + .425 = 1.0875.
    for (const Case& c : {Case{Ease::Both, .146447f, .5f},
                          {Ease::Line, .25f, .5f},
                          {Ease::Hold, 0, 0},
                          {Ease::In, .0625f, .25f},
                          {Ease::Out, .4375f, .75f},
                          {Ease::Over, .817188f, 1.0875f}}) {
        EXPECT_NEAR(ease(c.kind, .25f), c.quarter, 1e-5f) << static_cast<int>(c.kind);
        EXPECT_NEAR(ease(c.kind, .5f), c.half, 1e-5f) << static_cast<int>(c.kind);
    }
}

TEST_F(Animation, BrokenFilesAreRefusedWithAReason) {
    // Among the reasons are a list in place of an object, missing animations, a bone that is its
    // own parent, a slot or an animation that names an unknown bone, a key with too few numbers
    // and key times that run backwards.
    for (
        const char* file :
        {"", "[]", R"({"bones": [], "slots": []})",
         R"({"bones": [{"name": "a", "parent": "a"}], "slots": [], "animations": {}})",
         R"({"bones": [], "slots": [{"name": "s", "bone": "b"}], "animations": {}})",
         R"({"bones": [{"name": "a"}], "slots": [], "animations": {"x": {"length": 1, "bones": {"b": {}}}}})",
         R"({"bones": [{"name": "a"}], "slots": [], "animations": {"x": {"length": 1, "bones": {"a": {"move": [[0, 1]]}}}}})",
         R"({"bones": [{"name": "a"}], "slots": [], "animations": {"x": {"length": 1, "bones": {"a": {"turn": [[1, 1], [0, 1]]}}}}})"})
        EXPECT_THROW(readPuppet(file), std::runtime_error) << file;
}

TEST_F(Animation, OnceCompletesOnceAndKeepsItsLastPose) {
    auto& skeleton = node->add<SkeletonGraphic>(puppet);
    skeleton.play("walk", false, count());
    step(.75f);
    EXPECT_EQ(completed, 0);
    step(2);
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(skeleton.playing(), "walk");
    // Two seconds more do not carry the time past the length of 1.
    EXPECT_EQ(skeleton.time(), 1);
}

TEST_F(Animation, LoopsCompleteAtEachEnd) {
    auto& skeleton = node->add<SkeletonGraphic>(puppet);
    skeleton.play("wave", true, count());
    step(1.25f);
    // 1.25 seconds hold two rounds of .5, and the remaining .25 is carried into the third.
    EXPECT_EQ(completed, 2);
    EXPECT_NEAR(skeleton.time(), .25f, 1e-5f);
}

TEST_F(Animation, ReplacedOrResetOnesNeverComplete) {
    auto& skeleton = node->add<SkeletonGraphic>(puppet);
    skeleton.play("walk", false, count());
    step(.5f);
    EXPECT_FALSE(skeleton.play("unknown", false));
    EXPECT_EQ(skeleton.playing(), "walk") << "an unknown name changes nothing";
    // Replaces walk half way, and its completion is dropped with it.
    skeleton.play("wave", false);
    step(2);
    skeleton.play("walk", false, count());
    // Reaches the end without calling the completion, which waits for a frame; the reset comes
    // before that and drops it.
    skeleton.advance(1);
    skeleton.resetToSetup();
    step(2);
    EXPECT_EQ(completed, 0);
}

TEST_F(Animation, ACompletionThatIsDueIsDroppedWhenAnotherOneReplacesItsTrack) {
    auto& first = node->add<SkeletonGraphic>(puppet);
    const Ref<Node> other = Node::make("other");
    other->setParent(&World::instance().sceneRoot());
    auto& second = other->add<SkeletonGraphic>(puppet);
    // Both tracks end in the same frame. This one's completion comes first and replaces the other
    // track, so the count that belonged to it must not be called any more.
    first.play("wave", false, [&] { second.play("walk", false); });
    second.play("wave", false, count());
    step(.5f);
    EXPECT_EQ(completed, 0);
    EXPECT_EQ(second.playing(), "walk");
}

TEST_F(Animation, HiddenOnesStandStill) {
    node->setActive(false);
    auto& skeleton = node->add<SkeletonGraphic>(puppet);
    EXPECT_TRUE(skeleton.play("walk", false, count()));
    step(2);
    // play is accepted while the node is hidden, but time starts to run only when it is shown.
    EXPECT_EQ(skeleton.time(), 0);
    node->setActive(true);
    step(1);
    EXPECT_EQ(completed, 1);
}

TEST_F(Animation, ACompletionMayPlayAgainOrDestroyItsNode) {
    auto& skeleton = node->add<SkeletonGraphic>(puppet);
    skeleton.play("wave", false, [&] {
        // Replaces the track whose completion is running, so that function must stay alive until
        // it returns. The two take .5 + 1 seconds, which fit into the step of 2.
        skeleton.play("walk", false, [&] {
            node->destroy();
            ++completed;
        });
    });
    step(2);
    EXPECT_EQ(completed, 1);
    EXPECT_FALSE(node);
}

TEST_F(Animation, ASlotKeepsItsNewPictureUntilItIsGivenBack) {
    auto& skeleton = node->add<SkeletonGraphic>(puppet);
    const auto hat = std::make_shared<const Sprite>();
    skeleton.replaceSlotPicture("hat", hat);
    skeleton.play("wave", false);
    step(1);
    // wave changes the hat at .25, but the replacement wins over the animation and stays after its
    // end.
    EXPECT_EQ(skeleton.slotPicture("hat"), hat);
    skeleton.giveBackSlotPicture("hat");
    EXPECT_NE(skeleton.slotPicture("hat"), hat);
    skeleton.replaceSlotPicture("hat", hat);
    skeleton.resetToSetup();
    EXPECT_NE(skeleton.slotPicture("hat"), hat);
    // An unknown slot is ignored and not created.
    skeleton.replaceSlotPicture("shoe", hat);
    EXPECT_FALSE(skeleton.hasSlot("shoe"));
}

// --- animators -------------------------------------------------------------------------------------------------------

class Mover : public Animation {
  protected:
    Mover() {
        // The name is what ties this node to the bone. Its own offset, turn and scale differ from
        // the defaults, so a pose that overwrites them would be noticed.
        child = Node::make("child");
        child->setParent(node.get());
        child->setOffset({7, 7});
        child->setTurn(-5);
        child->setScale(.5f);
        animator = node->add<Animator>(puppet);
    }
    void expectAtHome() const {
        EXPECT_EQ(child->offset(), (Vec2{7, 7}));
        EXPECT_EQ(child->turn(), -5);
        EXPECT_EQ(child->scale(), (Vec2{.5f, .5f}));
    }
    Ref<Node> child;
    Ref<Animator> animator;
};

TEST_F(Mover, AddsToTheChildrensOwnPlacesAndPutsThemBack) {
    animator->play("walk", 0, 1, count());
    step(.5f);
    // Half way the move is (50, 25), added to (7, 7). The turn is -5 + 20 = 15, and the scale is
    // multiplied, .5 * 2 = 1, because "hold" keeps the first key's value.
    EXPECT_EQ(child->offset(), (Vec2{57, 32}));
    EXPECT_NEAR(child->turn(), 15, 1e-4f);
    EXPECT_EQ(child->scale(), (Vec2{1, 1}));
    animator->setOn(false);
    expectAtHome();

    animator->setOn(true);
    animator->play("walk", .75f);
    animator->play("walk");
    // play applies its first pose at once, without a step, and counts from the child's own place:
    // the 75 of the earlier start are gone.
    EXPECT_EQ(child->offset(), (Vec2{7, 7})) << "starting anew does not add up";
    step(2);
    EXPECT_EQ(child->offset(), (Vec2{107, 57})) << "the last pose stays";
    // Switching off dropped the completion of the first play, so the later ones do not call it.
    EXPECT_EQ(completed, 0);
}

TEST_F(Mover, PlaysBackwardsAndHoldsItsPose) {
    animator->play("walk", .75f, -1, count());
    // Starts at three quarters, 7 + 75 = 82, and runs towards 0.
    EXPECT_EQ(child->offset().x, 82);
    step(.25f);
    EXPECT_NEAR(animator->normalizedTime(), .5f, 1e-5f);
    animator->speed = 0;
    step(1);
    EXPECT_EQ(child->offset().x, 57);
    animator->speed = -1;
    step(1);
    EXPECT_EQ(child->offset().x, 7);
    // Running backwards, the start is the end: the completion comes there, and standing still at
    // speed 0 did not bring it.
    EXPECT_EQ(completed, 1);
}

TEST_F(Mover, SwitchedOffWhileHiddenItStillPutsThemBack) {
    animator->play("walk");
    step(.5f);
    node->setActive(false);
    EXPECT_EQ(child->offset().x, 57) << "hiding alone only stops the motion";
    // The node is hidden, so this changes nothing that shows; the children must be back in place
    // by the frame after it is shown again.
    animator->setOn(false);
    node->setActive(true);
    step(.1f);
    expectAtHome();
}

TEST_F(Mover, FadesAndChangesPictures) {
    const auto own = std::make_shared<const Sprite>();
    Image& image = child->add<Image>();
    image.setSprite(own);
    image.setAlpha(.8f);
    animator->play("wave");
    // The animation's alpha multiplies the image's own, .8 * .5 = .4, while the picture stays
    // until its first key at .25.
    EXPECT_NEAR(image.alpha(), .4f, 1e-5f);
    EXPECT_EQ(image.sprite(), own);
    step(.25f);
    EXPECT_NE(image.sprite(), own);
    animator->setOn(false);
    EXPECT_NEAR(image.alpha(), .8f, 1e-5f);
    EXPECT_EQ(image.sprite(), own);
}

}  // namespace
}  // namespace engine
