// The end of a match, while the player is busy with his last move or on his way into the room.
#include "board/rules/moves.h"
#include "board/session/game_swaper.h"
#include "board/session/gskill_hammer.h"
#include "board/session/prop_mgr.h"
#include "tests/board/duel.h"

namespace Game {
namespace {

// The client sits in seat 0, so the player in seat 1 has own_uid + 1 + 1.
constexpr std::int64_t rival = Duel::own_uid + 2;

void swipe() {
    const auto [from, to] = possible_moves(GamePart::board).at(0);
    game_swaper::Start(GamePart::GetStar(from.x, from.y));
    // Thirty units towards the neighbour: from {3, 3} to {4, 3} is a drag of {30, 0}.
    game_swaper::Move({30.f * static_cast<float>(to.x - from.x), 30.f * static_cast<float>(to.y - from.y)});
}

void strike() {
    gSkill_hammer::Show([] {});
    gSkill_hammer::on_down({3, 3});
}

void useProp() {
    gPropMgr::Show(GamePart::GetPlayerInfo(Duel::own_uid)->props().props_kind());
    gPropMgr::on_touch_down({3, 3});
}

TEST(Ending, IsShownThoughTheLastMoveIsRefused) {
    struct Case {
        std::string name;
        PropsKind prop;
        void (*act)();
    };
    std::vector<Case> cases{{"swipe", PkBomb, swipe},
                            {"hammer", PkBomb, strike},
                            {"refresh", PkBomb, [] { GamePart::UseSkill(GameCommon::SkSwap); }}};
    // Each prop gets a case of its own, with a duel in which everybody has that prop charged.
    for (const prop_row& prop : all_props()) cases.push_back({"prop " + std::to_string(prop.kind), prop.kind, useProp});
    for (const auto& [name, prop, act] : cases) {
        SCOPED_TRACE(name);
        Duel duel(1, {.prop = prop});
        duel.run(8);
        // Forgets what was sent on the way in, so the check below sees the act alone.
        duel.sent.clear();
        act();
        ASSERT_FALSE(duel.sent.empty());
        // A direct call, while the act's message is still in the queue: it reaches a match that is
        // over and is refused. The result has to be shown all the same, and the refusal must not
        // reach the player.
        duel.match().leave(rival);
        duel.run(20);
        EXPECT_EQ(duel.result.rank_reward_size(), 2);
        EXPECT_EQ(duel.refused_count, 0);
    }
}

TEST(Ending, IsShownToWhoeverComesTooLateIntoTheRoom) {
    Duel duel(1, {});
    // The constructor's request to enter is still under way, so the server answers it with an
    // error code.
    duel.match().leave(rival);
    duel.run(5);
    EXPECT_EQ(duel.result.rank_reward_size(), 2);
    EXPECT_EQ(duel.refused_count, 0);
}

TEST(Entering, IsAskedForUntilThereIsAnAnswer) {
    Duel duel(1, {});
    duel.lost_answers = 2;
    duel.run(14);
    EXPECT_TRUE(GamePart::CanPlay());
    EXPECT_EQ(duel.entered_count, 1);
    // Two requests without an answer and the one that got through.
    EXPECT_EQ(duel.asked_count, 3);
}

TEST(Entering, TakesOneOfTwoLateAnswers) {
    Duel duel(1, {});
    duel.run(8);
    duel.seated_count = 0;
    // Holds up each way, so an answer takes more than four seconds and the session asks again
    // meanwhile.
    duel.extra_delay = 2000;
    GamePart::EnterRoom();
    duel.run(10);
    // One from the constructor, one from the call above and one repeated. Whoever is seated must
    // be seated once, whatever comes after.
    EXPECT_EQ(duel.asked_count, 3);
    EXPECT_EQ(duel.seated_count, 1);
}

}  // namespace
}  // namespace Game
