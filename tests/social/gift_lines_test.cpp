/*
 * Builds by hand the nodes that the gift lists of a voice room look up by name, adds gifts and
 * steps the engine's world to see which lines appear, move and expire. One test is for the banner
 * in the node "list"; the other is for the barrage, where gifts show at the bottom and repeated or
 * multiple ones on top.
 */
#include "account/user_part.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "social/rooms/barrage_view.h"
#include "tests/support/content_fixture.h"

namespace {

constexpr int Rose = 5002;

/// Lines of one height in windows that show four of them.
class GiftLines : public ContentTest {
  protected:
    static constexpr float Height = 88;

    GiftLines() {
        UserPart::Uid = 7;
        UserPart::userinfo = std::make_shared<Common::UserInfo>();
        for (const char* window : {"bottom", "top", "list"}) {
            engine::Node& node = part(*view, window);
            node.setSize({328, 4 * Height});
            part(node, "Content");
        }
        // The banner's window lies one level deeper than those of the barrage, and each of the two
        // needs its own "item" to make lines from.
        part(view->at("list"), "bottom").setSize({328, 4 * Height});
        part(view->at("list/bottom"), "Content");
        makeLine(*view);
        makeLine(view->at("list"));
    }
    ~GiftLines() override {
        UserPart::Uid = 0;
        UserPart::userinfo = nullptr;
    }

    static engine::Node& part(engine::Node& parent, const std::string& name) {
        engine::Node& node = *engine::Node::make(name);
        node.setParent(&parent);
        return node;
    }
    static void makeLine(engine::Node& parent) {
        engine::Node& item = part(parent, "item");
        item.setSize({328, Height});
        engine::Node& point = part(item, "point");
        part(part(point, "head"), "icon").add<engine::Image>();
        part(point, "gift").add<engine::Image>();
        for (const char* label : {"name", "info", "number"}) part(point, label).add<engine::Text>();
    }
    static VoiceRoom_BarrageView::Gift gift(int id, int number = 1) {
        return {.fromuid = UserPart::Uid, .touid = UserPart::Uid, .number = number, .giftid = id};
    }
    /// The counts of the lines that are seen, from the oldest on.
    std::string lines(const std::string& content) const {
        std::vector<std::pair<float, std::string>> seen;
        for (const auto& line : view->at(content).children())
            if (line->active())
                seen.emplace_back(-line->localPosition().y, line->at("point/number").need<engine::Text>().text());
        std::ranges::sort(seen);
        std::string all;
        for (const auto& [place, text] : seen) all += text + " ";
        return all;
    }
    static void pass(float seconds) {
        // The hundredth absorbs rounding: half a second is ten steps, even if the sum of ten times
        // .05 falls a little short of it.
        for (float gone = 0; gone < seconds - .01f; gone += .05f) engine::World::instance().step(.05f);
    }

    engine::Ref<engine::Node> view = add("view");
};

TEST_F(GiftLines, TheNewestLinesStayInViewForThreeSeconds) {
    VoiceRoom_BroadCastMenu banner(*view);
    const engine::Node& content = view->at("list/bottom/Content");
    const auto count = [&] { return banner.list.items().size(); };
    for (int i = 0; i < 8; ++i) banner.LoadItem(UserPart::Uid, UserPart::Uid, Rose);
    EXPECT_EQ(count(), 6u) << "the oldest make room";
    // Six lines less the four that fit leave two above the window, 176 in all.
    EXPECT_FLOAT_EQ(content.offset().y, 2 * Height) << "the last four are in view";
    pass(2);
    banner.LoadItem(UserPart::Uid, UserPart::Uid, Rose);
    // The first lines are now 3.1 seconds old and gone, the last one only 1.1.
    pass(1.1f);
    EXPECT_EQ(count(), 1u);
    EXPECT_FLOAT_EQ(content.offset().y, 0);
    EXPECT_FLOAT_EQ(banner.list.items().front()->gameObject->localPosition().y, -Height / 2);
    // The line cleared here had 1.9 seconds to go. That end falls within the next 2.5 seconds and
    // must not remove the new line.
    banner.list.Clear();
    banner.LoadItem(UserPart::Uid, UserPart::Uid, Rose);
    pass(2.5f);
    EXPECT_EQ(count(), 1u) << "a line that was cleared away takes no other with it";
    pass(.6f);
    EXPECT_EQ(count(), 0u);
}

TEST_F(GiftLines, GiftsThatAreRepeatedGoUpAndCount) {
    VoiceRoom_BarrageView barrage(*view);
    barrage.Add(gift(1));
    EXPECT_EQ(lines("bottom/Content") + "/ " + lines("top/Content"), "X1 / ");
    pass(.5f);
    barrage.Add(gift(1));
    EXPECT_EQ(lines("top/Content"), "X2 ");
    // The bottom line has gone by now, 1.3 seconds after it came, but the upper one was renewed .8
    // seconds ago and still counts on.
    pass(.8f);
    barrage.Add(gift(1));
    EXPECT_EQ(lines("bottom/Content") + "/ " + lines("top/Content"), "/ X3 ") << "it goes on from the last one";
    pass(1.1f);
    EXPECT_EQ(lines("top/Content"), "");
    barrage.Add(gift(1));
    EXPECT_EQ(lines("top/Content"), "") << "too late to go on";

    barrage.Clear();
    // The numbers are 2 to 6. More than one of a gift goes up at once, where four lines fit, so
    // the fifth has to wait.
    for (int i = 1; i <= 5; ++i) barrage.Add(gift(i, i + 1));
    EXPECT_EQ(lines("bottom/Content"), "X4 X5 X6 ");
    EXPECT_EQ(lines("top/Content"), "X2 X3 X4 X5 ") << "no room for the fifth yet";
    pass(.5f);
    // Three of the four upper lines are renewed, from X3, X4, X5 to X4, X5, X6. The X2 is not, so
    // it expires after 1.1 seconds and the waiting X6 takes the free place.
    for (int i = 2; i <= 4; ++i) barrage.Add(gift(i));
    pass(.6f);
    EXPECT_EQ(lines("top/Content"), "X4 X5 X6 X6 ");
}

}  // namespace
