/*
 * Checks curves made of keys at given times, and the lookup of curves by name through nodes in the
 * world. A name is bound to the life of its NamedCurve, not to whether the node is shown.
 */
#include "engine/scene/curve.h"

#include <gtest/gtest.h>

#include "engine/scene/world.h"

namespace engine {
namespace {

TEST(Curve, PassesItsKeysWithTheirSlopesAndStandsStillOutside) {
    // A key holds its time, its value and the slopes before and after it. Halfway from 2 to 4 the
    // value is the mean 10 plus 2 * (8 - -2) / 8, which makes 12.5.
    const Curve curve({{1, 10, 5, 0}, {2, 20, 0, 8}, {4, 0, -2, 3}});
    struct Case {
        float time, value;
    };
    for (const Case& expected : {Case{0, 10}, {1, 10}, {1.5f, 15}, {2, 20}, {3, 12.5f}, {4, 0}, {9, 0}})
        EXPECT_FLOAT_EQ(curve.at(expected.time), expected.value) << "at " << expected.time;
    const float step = 1e-3f;
    EXPECT_NEAR((curve.at(2 + step) - curve.at(2)) / step, 8, .1) << "slope after a key";
    EXPECT_NEAR((curve.at(4) - curve.at(4 - step)) / step, -2, .1) << "slope before a key";
    EXPECT_EQ(Curve().at(1), 0);
}

TEST(NamedCurve, IsFoundWhileItExistsShownOrNot) {
    Node& root = World::instance().sceneRoot();
    const Ref<Node> first = Node::make("curve"), second = Node::make("curve");
    first->setParent(&root);
    first->add<NamedCurve>("ease", Curve({{0, 1, 0, 0}}));
    World::instance().step(.1f);
    // The node is off by now, and the name must be found nevertheless.
    EXPECT_FALSE(first->active());
    ASSERT_NE(NamedCurve::find("ease"), nullptr);
    EXPECT_EQ(NamedCurve::find("ease")->curve().at(0), 1);

    second->add<NamedCurve>("ease", Curve({{0, 2, 0, 0}}));
    // The second curve already owns the name, so the end of the first must not take it away.
    first->destroy();
    World::instance().step(.1f);
    ASSERT_NE(NamedCurve::find("ease"), nullptr) << "the later one has taken the name over";
    EXPECT_EQ(NamedCurve::find("ease")->curve().at(0), 2);
    // No step follows before the lookup.
    second->destroy();
    EXPECT_EQ(NamedCurve::find("ease"), nullptr) << "gone at once, not only when its memory is freed";
    World::reset();
}

}  // namespace
}  // namespace engine
