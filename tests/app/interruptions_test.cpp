/*
 * Puts one player into a place such as a search, a match, a result or a room, lets an event
 * interrupt him, and checks that he gets back to the lobby and can play again. The test builds a
 * fresh Interruptions for each case and calls the place's step, the event's step and isWell() in
 * that order. The steps steer the client with lines of text through ask() and look at the server's
 * side directly through world(). Waiting means stepping the players until a condition holds, and a
 * wait that runs out fails the test fatally, which turns the waits after it into nothing.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "localserver/game/halls.h"
#include "localserver/game/matches.h"
#include "localserver/players/accounts.h"
#include "tests/support/players.h"

namespace {

using localserver::Fault;

/// A player among robots, who is interrupted in the middle of something. Wherever that leads him: he comes back to the
/// lobby, knows what he has, nobody hears him, and he can play again.
class Interruptions {
  public:
    // The uid is asked for only once the lobby stands. std::stoll throws on an answer that does
    // not begin with a number, so no case goes on with a uid of 0.
    Interruptions() {
        awaitAnswer("scene", "scene_main");
        uid_ = std::stoll(ask("uid"));
    }
    // Keeps the client's log only when something failed. A parameterised test is called something
    // like EndsWhereHeBelongs/SearchRestart, and filename() keeps what follows the slash, so the
    // log becomes SearchRestart.log.
    ~Interruptions() {
        if (!testing::Test::HasFailure()) return;
        player_->client.reset();
        const std::filesystem::path test = testing::UnitTest::GetInstance()->current_test_info()->name();
        std::ofstream(test.filename().string() + ".log") << players_.readLog(*player_);
    }

    // --- what he is doing ---
    void searches() {
        ASSERT_EQ(ask("find-match 2"), "ok");
        run(1);
        // losesLineForAMoment() reads this: only someone who was still searching must be without a
        // match afterwards.
        searches_ = true;
    }
    void plays(int seats) {
        ASSERT_EQ(ask("find-match " + std::to_string(seats)), "ok");
        speaksInMatch();
    }
    void readsResult() {
        plays(2);
        // The rival leaves on the server's side, which brings the result without playing the match
        // out. reads_ then makes isWell() expect the result to be still open after the
        // interruption.
        ASSERT_TRUE(match()->leave(rival()));
        awaitAnswer("result", "yes");
        reads_ = true;
    }
    void waitsForFriend() {
        constexpr std::int64_t Friend = 105;  // a robot who keeps no room of his own
        ASSERT_EQ(ask("open InviteRoomCtrl=" + std::to_string(Friend)), "ok");
        // Waits for the server's countdown, not for the match, so that the event strikes between
        // the two. duels() goes on from here into the match itself.
        await([this] { return world().halls->countsDown(uid_); }, "the next duel");
    }
    void duels() {
        waitsForFriend();
        speaksInMatch();
    }
    void talks() {
        // The same seat shows its "no" part while it is free and its "have" part once he sits
        // there, so the button to talk can only be awaited after the click on btn_up.
        const std::string seat = "VoiceRoomPanel/MicrophoneMenu/UserContent/seat3/";
        ASSERT_EQ(ask("open VoiceRoomCtrl=Good morning!"), "ok");
        awaitAnswer("shown " + seat + "no/btn_up", "yes");
        run(1);
        ASSERT_EQ(ask("click " + seat + "no/btn_up"), "ok");
        awaitAnswer("shown " + seat + "have/btn_talk", "yes");
        speaks(seat + "have/btn_talk");
    }

    // --- what happens ---
    void looksElsewhere(bool untilTheEnd) {
        // The away mark lies within the pause: it is set after the client has paused and taken
        // back before it resumes.
        ask("pause");
        player_->away = true;
        passes(untilTheEnd);
        player_->away = false;
        ask("resume");
    }
    /// Meanwhile his match is found.
    void hearsLateWhereHeIs() {
        constexpr int Late = 12;
        // The answer is held back by 12 * 1000 while 12 + 3 = 15 seconds are run, so it arrives
        // before the scene is checked.
        players_.server->faults().order({.on = "GetUserRoomInfo", .how = Fault::How::late, .amount = Late * 1000});
        ask("pause");
        ask("resume");
        run(Late + 3);
        EXPECT_EQ(ask("scene"), "scene_game");
    }
    void losesLine(bool untilTheEnd) {
        // The fault is ordered before the line is cut, because the client may sign in again at
        // once. clear() removes what is left of the order, so that the sign-ins after it get
        // through.
        players_.server->faults().order({.on = "SignIn", .how = Fault::How::drop});
        players_.server->dropConnection(uid_);
        run(1);
        passes(untilTheEnd);
        players_.server->faults().clear();
    }
    void losesLineForAMoment() {
        players_.server->dropConnection(uid_);
        run(12);
        // Places other than the search leave searches_ false, so a match that goes on there is no
        // failure.
        EXPECT_FALSE(searches_ && match()) << "the server goes on with a search that he does not see any more";
    }
    // The restart goes through the holder of the server. world() and match() look the server up on
    // each call, so nothing from before the restart is kept here.
    void serverRestarts() { players_.server.restart(); }
    // The second device uses the same name but its own log. player_ points into players_.all and
    // is read after emplace_back, so that container must leave its elements in place when it
    // grows. The voice is asked of the old device, before player_ moves on; the new one has no
    // result open, hence reads_ is reset.
    void signsInElsewhere() {
        Players::Player& other = players_.all.emplace_back();
        other.name = player_->name;
        other.log = player_->log + " elsewhere";
        players_.start(other);
        await([&] { return !other.ask("scene").empty(); }, "the other device");
        EXPECT_EQ(ask("voice"), "");
        player_->client.reset();
        player_ = &other;
        reads_ = false;
    }

    // --- afterwards ---
    void isWell() {
        // The twelve seconds give a lost line time to come back before anything is judged. After
        // the lobby is reached, three more show whether something late pulls him out again.
        run(12);
        EXPECT_EQ(ask("result"), reads_ ? "yes" : "no");
        await([this] { return comesHome(); }, "the lobby");
        run(3);
        EXPECT_EQ(ask("scene"), "scene_main") << "he is taken away again";
        EXPECT_EQ(ask("voice"), "");
        // The client's and the server's account are compared as text, and the server's is read
        // anew on each try, since either may still change.
        await([this] { return ask("owns") == localserver::userOf(world(), uid_)->ShortDebugString(); },
              "what he has: " + localserver::userOf(world(), uid_)->ShortDebugString());
        ASSERT_EQ(ask("find-match 2"), "ok");
        await([this] { return match() && !ask("match").empty(); }, "another match");
    }

  private:
    std::string ask(const std::string& line) { return player_->ask(line); }
    localserver::World& world() { return players_.server->world(); }
    localserver::Match* match() { return world().matches->matchOf(uid_); }
    // Holds for two seats only. The bool serves as the index: with players {7, 105} and uid_ 7,
    // the first is himself, second is true, and entry 1 gives 105; with {105, 7} it is entry 0.
    std::int64_t rival() {
        const VexMatch3::Match3Context context = match()->context();
        const bool second = context.player_info_list(0).usr_basic_info().uid() == uid_;
        return context.player_info_list(second).usr_basic_info().uid();
    }

    /// The game's time passes faster than the machine's.
    template <class Done>
    bool until(const Done& done, float seconds) {
        // Each round takes one frame off the game's seconds but sleeps only 10 ms. The condition
        // is asked before each step, so one that already holds costs no time.
        for (; seconds > 0 && !done(); seconds -= Players::frame) {
            players_.step();
            usleep(10'000);
        }
        return seconds > 0;
    }
    void run(float seconds) {
        until([] { return false; }, seconds);
    }
    // ASSERT_TRUE leaves only this function, and the caller goes on. The check at the top lets
    // later waits return at once, so a single missing thing does not cost 90 seconds again and
    // again.
    template <class Done>
    void await(const Done& done, const std::string& what) {
        if (testing::Test::HasFatalFailure()) return;
        ASSERT_TRUE(until(done, 90)) << "missing: " << what << "\nhe has " << ask("owns") << "\nin " << ask("scene")
                                     << " with " << ask("texts");
    }
    void awaitAnswer(const std::string& question, const std::string& answer) {
        await([&] { return ask(question) == answer; }, question + " " + answer);
    }

    void speaksInMatch() {
        await([this] { return !ask("match").empty(); }, "a match");
        speaks("topUI/player1/btn_talk");
        // The phone's question was an interruption of its own.
        await([this] { return !ask("match").empty(); }, "the match again");
    }
    // The first click only brings up the phone's question; the Return key answers it, and the
    // voice starts after that.
    void speaks(const std::string& button) {
        ask("click " + button);
        awaitAnswer("shown PhoneSheet/card/button0", "yes");
        ask("key Return");
        await([this] { return !ask("voice").empty(); }, "his voice");
    }

    // After eight ordinary seconds the rest of the match is hurried through by winding the clock
    // and stepping the server alone. Without a match the loop has nothing to do.
    void passes(bool untilTheEnd) {
        run(8);
        // Nobody waits for his turns, and robots need no time either.
        while (untilTheEnd && match()) {
            players_.server.wind(1000);
            players_.server->step();
        }
    }

    bool leads(const std::string& button) { return ask("shown " + button) == "yes" && ask("click " + button) == "ok"; }
    /// Takes the next step on his way out of wherever he is.
    bool comesHome() {
        // await() calls this again and again, so it acts as well as asks: each call ends a match
        // or presses one button at most. A match of two ends when the rival leaves, a match of
        // four is wound to its end.
        if (match() && match()->context().player_info_list_size() == 2 && !ask("match").empty())
            match()->leave(rival());
        else if (match() && !ask("match").empty())
            passes(true);
        // Taken before a button is pressed, so success is reported only by a later call that finds
        // him free on both sides.
        const bool free = ask("scene") == "scene_main" && !match() && !world().halls->of(uid_);
        for (const char* way : {"game_end/btn_ok", "game_end/btn_play", "InviteRoomPanel/ConfirmMenu/btn_yes",
                                "InviteRoomPanel/UserPanelMenu/btn_quit_l", "VoiceRoomPanel/ConfirmMenu/btn_yes",
                                "VoiceRoomPanel/UpMenu/btn_Return"})
            if (!free && leads(way)) break;
        return free;
    }

    Players players_;
    // Initialised from players_, which therefore has to be declared before it.
    Players::Player* player_ = &players_.add("anna");
    std::int64_t uid_ = 0;
    bool searches_ = false, reads_ = false;
};

using Act = void (*)(Interruptions& player);
struct Place {
    const char* name;
    Act enter;
};
// The same shape as Place but a type of its own, so that std::get can pick either out of a Case by
// type.
struct Event {
    const char* name;
    Act happen;
};
const Place search{"Search", [](Interruptions& player) { player.searches(); }};
const Place matchOfTwo{"MatchOfTwo", [](Interruptions& player) { player.plays(2); }};
const Place matchOfFour{"MatchOfFour", [](Interruptions& player) { player.plays(4); }};
const Place result{"Result", [](Interruptions& player) { player.readsResult(); }};
const Place friendsRoom{"FriendsRoom", [](Interruptions& player) { player.waitsForFriend(); }};
const Place duel{"Duel", [](Interruptions& player) { player.duels(); }};
const Place voiceRoom{"VoiceRoom", [](Interruptions& player) { player.talks(); }};
const Event background{"Background", [](Interruptions& player) { player.looksElsewhere(false); }};
const Event longBackground{"BackgroundUntilTheEnd", [](Interruptions& player) { player.looksElsewhere(true); }};
const Event lateAnswer{"LateAnswer", [](Interruptions& player) { player.hearsLateWhereHeIs(); }};
const Event shortLoss{"ShortLoss", [](Interruptions& player) { player.losesLineForAMoment(); }};
const Event loss{"Loss", [](Interruptions& player) { player.losesLine(false); }};
const Event longLoss{"LossUntilTheEnd", [](Interruptions& player) { player.losesLine(true); }};
const Event restart{"Restart", [](Interruptions& player) { player.serverRestarts(); }};
const Event otherDevice{"OtherDevice", [](Interruptions& player) { player.signsInElsewhere(); }};

using Case = std::tuple<Place, Event>;

/// Those in which most can go wrong, or all when there is time.
std::vector<Case> cases() {
    if (!std::getenv("WHOLE_MATCHES"))
        return {{search, longBackground}, {search, lateAnswer},   {search, shortLoss},     {matchOfTwo, longLoss},
                {result, loss},           {duel, longBackground}, {voiceRoom, otherDevice}};
    std::vector<Case> all{{search, lateAnswer}};
    // Seven places times seven events, and the late answer for the search alone, make 50 cases.
    // The late answer expects a match to be found meanwhile, so it fits no other place.
    for (const Place& place : {search, matchOfTwo, matchOfFour, result, friendsRoom, duel, voiceRoom})
        for (const Event& event : {background, longBackground, shortLoss, loss, longLoss, restart, otherDevice})
            all.emplace_back(place, event);
    return all;
}

class Interrupted : public testing::TestWithParam<Case> {};

TEST_P(Interrupted, EndsWhereHeBelongs) {
    const auto& [place, event] = GetParam();
    Interruptions player;
    place.enter(player);
    // An event means nothing in a place that was not reached.
    if (HasFatalFailure()) return;
    event.happen(player);
    player.isWell();
}

INSTANTIATE_TEST_SUITE_P(Player, Interrupted, testing::ValuesIn(cases()), [](const auto& test) {
    return std::string(std::get<Place>(test.param).name) + std::get<Event>(test.param).name;
});

}  // namespace
