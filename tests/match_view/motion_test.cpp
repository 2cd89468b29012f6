/*
 * Runs the animations of a match on a test screen, lets game time pass in chosen steps and then
 * compares the pictures with where they belong. The board changes at once while the pictures
 * follow, so the tests look for a picture left behind when one motion interrupts another or an
 * effect is cut short. The flight of the stars and the hum of the laser are followed to their ends
 * in the same way. Each test opens a match before it touches the board or the canvas.
 */
#include <gtest/gtest.h>

#include "board/session/game_swaper.h"
#include "core/content/data_manager.h"
#include "core/resources/audio_manager.h"
#include "tests/support/screen_fixture.h"

namespace {

using namespace Game;

using Motion = ScreenTest;

/// Two neighbours on the board, and all that moves them. The board is ahead of their pictures.
struct Neighbours {
    const cell left{2, 2}, right{3, 2};

    star_ref at(cell c) const { return GamePart::board.GetStar(c); }
    // Only the pictures move here; the board keeps both tiles in their cells.
    void fall() const {
        for (const cell c : {left, right}) at(c)->go->MoveToY(c.y + 8, .45f);
    }
    void swap(bool refused) const {
        // Taken before the exchange, so that each tile is paired with the cell it leaves. A
        // refused swap gets twice the time and leaves the board as it was.
        const shown_swap shown{at(left), at(right), left, right, refused ? .4f : .2f, refused, false};
        if (!refused) GamePart::board.exchange(left, right);
        GamePart::view()->PlaySwape(shown);
    }
    void shuffle() const {
        GamePart::board.exchange(left, right);
        GamePart::view()->PlayStars(GamePart::board.Stars_7x7, 1);
    }
};

TEST_F(Motion, ATileEndsOnItsCellWhateverElseHasMovedIt) {
    open(2);
    const Neighbours two;
    // Each motion is interrupted by each one, itself included, at three moments: 6 x 6 x 3 = 108
    // runs in one match, each starting from the board that the last one has left.
    const std::pair<const char*, std::function<void()>> motions[] = {
        {"a fall", [&] { two.fall(); }},
        {"a swap", [&] { two.swap(false); }},
        {"a refused swap", [&] { two.swap(true); }},
        {"another player's swap", [&] { game_swaper::SwapeStar(two.left, two.right, {}); }},
        {"a shuffle", [&] { two.shuffle(); }},
        {"its cell", [&] { two.at(two.left)->SetToPos(); }},
    };
    for (const auto& [first, begin] : motions)
        for (const auto& [second, interrupt] : motions)
            for (const float after : {0.f, .1f, .3f}) {
                begin();
                pass(after);
                interrupt();
                pass(1.1f);
                EXPECT_EQ(tilesInPlace(), cell_count) << first << ", and " << second << " after " << after;
            }
}

TEST_F(Motion, AMovedTileLiesAboveTheOther) {
    open(2);
    const Neighbours two;
    // Each swap puts the other tile on the left, so the next pass moves the one that lay below,
    // and it has to rise. With two passes for the merging pair, each of its tiles is the moved one
    // once.
    for (const bool merges : {false, true, true}) {
        for (const cell c : {two.left, two.right}) two.at(c)->ChangeFun(merges ? BkSuperBomb : BfNormal);
        // Held by value, because after the swap the left cell names the other tile.
        const star_ref moved = two.at(two.left), other = two.at(two.right);
        game_swaper::SwapeStar(two.left, two.right, {});
        pass(.9f);
        EXPECT_GT(pictureOf(moved)->siblingIndex(), pictureOf(other)->siblingIndex()) << merges;
        EXPECT_EQ(pictureOf(moved)->localPosition(), pointOf(two.right)) << merges;
    }
}

TEST_F(Motion, AnotherPlayersHandIsSeenWhereItBegins) {
    open(2);
    for (const cell first : {cell{1, 1}, {5, 5}}) {
        screen->PlayHand(first, first + cell{1, 0});
        const engine::Node& hand = canvas->at("_eLayer2/effect_hand");
        // Checked before any time passes: in the second round the hand must already be at the new
        // cell, not where the first round left it.
        EXPECT_EQ(hand.localPosition(), pointOf(first));
        pass(1);
    }
}

TEST_F(Motion, AShakeThatEndsEarlyLeavesEverythingInItsPlace) {
    open(2);
    const engine::Node& camera = *engine::World::instance().findByName("UICamera");
    const engine::Vec2 rest = camera.localPosition();
    screen->PlaySpecial({{3, 3}, BkRed, BkSuperBomb, BfNormal, {}}, 0, .5f);
    bool shaken = false;
    // At most 50 steps of .02, one second in all, to catch the camera more than 2 away from its
    // rest.
    for (int i = 0; i < 50 && !shaken; ++i) {
        pass(.02f);
        shaken = (camera.localPosition() - rest).length() > 2;
    }
    ASSERT_TRUE(shaken);
    screen->ClearAllEffect();
    // No time passes after the clearing, so the camera has to be put back at once and exactly.
    EXPECT_EQ(camera.localPosition(), rest);
}

class Stars : public ScreenTest, public testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(Both, Stars, testing::Values(2, 4));

TEST_P(Stars, FlyToTheCardThatTheyCharge) {
    open(GetParam());
    const star_ref& cleared = GamePart::board.GetStar({3, 3});
    for (int seat = 1; seat <= GetParam(); ++seat) {
        screen->PlayScore(*cleared, GamePart::player_list.at(static_cast<std::size_t>(seat - 1)), .5f, .6f);
        pass(1.2f);
        // The last place in which it was seen.
        const auto& star =
            canvas->at("_eLayer2/effect_score/star").children().at(static_cast<std::size_t>(slotOf(cleared->kind)));
        const engine::Node& card = canvas->at("gameUI/top/Player" + std::to_string(seat) + "/skill/icon");
        // The star and the card hang under different parents, so only their world positions can be
        // compared.
        EXPECT_LT((star->worldPosition() - card.worldPosition()).length(), 1) << seat;
    }
}

/// With the game's sounds.
class Humming : public ScreenTest {
  protected:
    Humming() {
        Manager::AudioManager::isEffect = true;
        // A table with the row of a single sound, loaded before any prop is played.
        DataManager::save_file("08_Sound.txt", "1",
                               R"({"value": [{"ID": 16, "Type": "effect", "Name": "lightning", "volume": 85}]})");
        DataManager::load_file("08_Sound.txt");
    }
    static bool hums() {
        for (const engine::AudioSource* source : audio().collect<engine::AudioSource>())
            if (source->playing()) return true;
        return false;
    }
    static engine::Node& audio() { return *engine::World::instance().findByName("audio"); }
};

TEST_F(Humming, TheLaserHumsBeyondItsHitUnlessTheMatchEnds) {
    open(2);
    add("audio").add<Manager::AudioManager>();
    const prop_play laser{.kind = PkLaser, .aims = {{3, 3}}};
    for (const bool interrupted : {false, true}) {
        screen->PlayProp(laser, *GamePart::GetPlayerInfo(1));
        pass(1.6f);
        // No time of the game passes while the sound is read.
        ASSERT_TRUE(stepUntil(hums, 0));
        // In game time this is 1.6 + 1.1 = 2.7 after the start, and the hum must still be there.
        // Left alone it has ended by 3.3; when the effects are cleared it has to stop at once.
        pass(1.1f);
        EXPECT_TRUE(hums()) << "its picture has gone";
        if (interrupted)
            screen->ClearAllEffect();
        else
            pass(.6f);
        EXPECT_FALSE(hums());
    }
}

}  // namespace
