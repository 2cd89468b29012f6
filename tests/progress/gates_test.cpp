/*
 * Tests how gates open as a player earns stars, and when he is told of it. A test earns stars,
 * starts UnLockPart anew and compares one line of text: left of the bar the gates that are closed
 * now, right of it how far the news of each has come, 0 for not opened so far, 1 for open but
 * untold, 2 for told.
 */
#include "tests/progress/progress_fixture.h"

namespace {

class Gates : public ProgressTest {
  protected:
    Gates() {
        table("10_unlock", R"({"ID": 1, "Type": "Star", "Condition": "3"}, {"ID": 2, "Type": "Star", "Condition": "6"},
            {"ID": 3, "Type": ""}, {"ID": 4, "Type": "Segment", "Condition": "2"})");
    }
    /// As the client starts, with so many stars.
    std::string seenWith(int stars) {
        earn(stars);
        UnLockPart::ins().InitUnLockData();
        return states();
    }
    static void earn(int stars) {
        UserPart::userinfo->mutable_extend_info()->mutable_game_status()->set_starts_earned(stars);
        PartMgr::Event(PartEvent::UPDATE_USERINFO);
    }
    /// The closed gates, and the state of all.
    static std::string states() {
        std::string text;
        for (const int id : UnLockPart::ins().LockPool) text += std::to_string(id) + " ";
        text += "|";
        for (const auto& gate : UnLockPart::ins().LockStatelist) text += " " + std::to_string(gate.state);
        return text;
    }
};

TEST_F(Gates, OpenAtOnceAndAreToldOnce) {
    EXPECT_EQ(seenWith(3), "2 3 4 | 2 0 0 0") << "what is open from the start is no news";
    int opened = 0;
    UnLockPart::ins().AddListener(2, [&] { ++opened; });
    // Gate 2 wants 6 stars: 5 leave its listener silent, 6 call it, and 7 must not call it again.
    earn(5);
    EXPECT_EQ(opened, 0);
    earn(6);
    earn(7);
    EXPECT_EQ(opened, 1);
    UnLockPart::ins().RemoveListener(2);
    EXPECT_EQ(states(), "3 4 | 2 1 0 0") << "other gates open with the next start only";

    UnLockPart::ins().PlayLockAnimation();
    EXPECT_EQ(seenWith(7), "4 | 2 2 1 0");
    UnLockPart::ins().PlayLockAnimation();
    EXPECT_EQ(seenWith(0), "1 2 3 4 | 2 2 2 0") << "closed again, but not told twice";
}

TEST_F(Gates, NotesThatCannotBeReadAreAsNone) {
    // In turn: broken JSON, a number instead of a list, an entry without a state, and an id that
    // is text.
    for (const char* text : {"{", "7", R"([{"id": 1}])", R"([{"id": "x", "state": 0}])"}) {
        engine::Preferences::set("7LockInfo", text);
        EXPECT_EQ(seenWith(3), "2 3 4 | 2 0 0 0") << text;
    }
}

}  // namespace
