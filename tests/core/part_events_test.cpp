/*
 * Checks who is called, in which order and with what data when PartMgr::Event raises an event. The
 * parts write their names into one shared list, which raise() empties before the event and returns
 * after it. An expected list therefore states both the receivers and their order, and the captured
 * log shows what was reported beside that.
 */
#include <gtest/gtest.h>

#include <memory>
#include <stdexcept>

#include "core/hub/part_base.h"
#include "tests/support/log_lines.h"

namespace {

using Calls = std::vector<std::string>;

struct NamedPart : PartBase {
    NamedPart(std::string own, Calls& all) : name(std::move(own)), calls(all) {}
    void OnPartEvent(PartEvent, const engine::Data& data) override {
        calls.push_back(name + (data.integer() ? std::to_string(*data.integer()) : ""));
    }
    std::function<void()> note(std::string text) {
        return [this, text] { calls.push_back(name + text); };
    }
    std::string name;
    Calls& calls;
};

class PartEvents : public testing::Test {
  protected:
    Calls raise(PartEvent e, const engine::Data& data = {}) {
        calls.clear();
        PartMgr::Event(e, data);
        return calls;
    }
    LogLines log;
    // Built before the parts and destroyed after them, since they hold a reference to it.
    Calls calls;
    NamedPart a{"a", calls}, b{"b", calls}, c{"c", calls};
};

TEST_F(PartEvents, RunsTheLastActionThenTheListener) {
    a.AddPartListner(PartEvent::CHANGE_EXP, a.note("!old"));
    b.AddPartListner(PartEvent::CHANGE_EXP);
    a.AddPartListner(PartEvent::CHANGE_EXP, a.note("!"));
    c.AddPartListner(PartEvent::CHANGE_COIN);
    // The second action of a replaces "!old" but leaves a ahead of b; the 7 reaches OnPartEvent,
    // giving "a7" and "b7".
    EXPECT_EQ(raise(PartEvent::CHANGE_EXP, 7), (Calls{"a!", "a7", "b7"}));
    EXPECT_EQ(log.lines().back().text, "PartEvent: CHANGE_EXP");

    log.clear();
    EXPECT_EQ(raise(PartEvent::GAME_LOADPALYER), Calls{});
    EXPECT_TRUE(log.lines().empty());
}

TEST_F(PartEvents, RemovedListenersKeepTheirPlaceAndClearedOnesDont) {
    for (NamedPart* part : {&a, &b, &c}) part->AddPartListner(PartEvent::CHANGE_MAP);
    PartMgr::RemoveListener(a, PartEvent::CHANGE_MAP);
    PartMgr::ClearListener(b);
    EXPECT_EQ(raise(PartEvent::CHANGE_MAP), Calls{"c"});
    // a was only removed and returns to its first place; b was cleared and goes behind c, although
    // it registers first here.
    for (NamedPart* part : {&b, &a}) part->AddPartListner(PartEvent::CHANGE_MAP);
    EXPECT_EQ(raise(PartEvent::CHANGE_MAP), (Calls{"a", "c", "b"}));
}

TEST_F(PartEvents, FailuresAndChangesDuringADelivery) {
    auto dying = std::make_unique<NamedPart>("dying", calls);
    NamedPart late("late", calls);
    // b is cleared before its turn and late joins too late for this round, so c alone is left: the
    // throw skips a's own OnPartEvent, and dying no longer exists when its action returns.
    a.AddPartListner(PartEvent::CHANGE_NAME, [&] {
        PartMgr::ClearListener(b);
        late.AddPartListner(PartEvent::CHANGE_NAME);
        throw std::runtime_error("broken");
    });
    b.AddPartListner(PartEvent::CHANGE_NAME);
    dying->AddPartListner(PartEvent::CHANGE_NAME, [&] { dying.reset(); });
    c.AddPartListner(PartEvent::CHANGE_NAME);
    EXPECT_EQ(raise(PartEvent::CHANGE_NAME), Calls{"c"});
    EXPECT_TRUE(log.has(engine::LogLevel::Error, "PartEvent Error:(anonymous namespace)::NamedPart"));
    EXPECT_TRUE(log.has(engine::LogLevel::Error, "broken"));
    EXPECT_EQ(log.count("PartEvent: CHANGE_NAME"), 1);

    PartMgr::ClearListener(a);
    EXPECT_EQ(raise(PartEvent::CHANGE_NAME), (Calls{"c", "late"}));
}

}  // namespace
