/*
 * Starts whole clients against a local server and asks them by text commands what they show. The
 * tests cover a server that goes away during the start, a change of language, broken tables and a
 * table that changes while a client runs. Clients take their time, so a state is awaited before
 * anything is compared with it.
 */
#include <gtest/gtest.h>

#include <iostream>
#include <nlohmann/json.hpp>
#include <regex>

#include "engine/base/clock.h"
#include "tests/support/players.h"

namespace {

TEST(StartUp, OnlyTakesLongerWhenTheServerIsGoneForAWhile) {
    Players players;
    const double begun = engine::monotonicSeconds();
    const Players::Player& player = players.add("anna");
    ASSERT_TRUE(players.awaitAnswer(player, "scene", "scene_main"));
    const double whole = engine::monotonicSeconds() - begun;
    // The worker rests so long after each call.
    constexpr double rest = .1;
    const std::string log = players.readLog(player);
    int calls = 0;
    // ++at steps past the start of the last match, or find would return the same place forever.
    // With 30 calls the line below reports 3 s of rest.
    for (std::size_t at = 0; (at = log.find("<<<<<< ", at)) != log.npos; ++at) ++calls;
    std::cout << "To the lobby: " << whole << " s; its " << calls << " calls rest for " << calls * rest << " s\n";

    const Players::Player& late = players.add("ben");
    // The condition is never met, so this just lets 0.4 s pass. The empty scene after it makes
    // sure that the server goes away in the middle of the start.
    players.await([] { return false; }, .4);
    ASSERT_EQ(late.ask("scene"), "");
    players.all.front().away = true;
    players.server.stop();
    for (int i = 0; i < 50; ++i) late.client->step();
    players.server.start();
    EXPECT_TRUE(players.awaitAnswer(late, "scene", "scene_main"));
}

/// Texts with their numbers left out: those of clocks go on.
std::string readable(const Players::Player& player) {
    // A digit is 0 to 9 or an Arabic-Indic one, which UTF-8 writes as D9 and a byte from A0 to A9.
    // A whole run becomes one sign: 12:05 and 9:41 both turn into #:#.
    return std::regex_replace(player.ask("texts"), std::regex("([0-9]|\xD9[\xA0-\xA9])+"), "#");
}

TEST(Running, EveryVisibleTextFollowsTheLanguage) {
    Players players;
    Players::Player& player = players.add("carl");
    ASSERT_TRUE(players.awaitAnswer(player, "scene", "scene_main"));
    constexpr const char* LastToArrive = "Text_1342:";
    ASSERT_TRUE(players.await([&] { return player.ask("texts").find(LastToArrive) != std::string::npos; }));
    const std::string before = readable(player);
    constexpr const char *Arabic = "language 3", *English = "language 0";
    player.ask(Arabic);
    ASSERT_TRUE(players.await([&] { return readable(player) != before; }));
    const std::string changed = readable(player);

    // A new client has never shown another language.
    Players::kill(player);
    players.start(player);
    ASSERT_TRUE(players.awaitAnswer(player, "scene", "scene_main"));
    // The restarted client comes up in the changed language and serves as the measure: had the
    // running one kept a text in the old language, the two would differ.
    EXPECT_TRUE(players.await([&] { return readable(player) == changed; }, 10)) << changed << '\n' << readable(player);
    player.ask(English);
    EXPECT_TRUE(players.await([&] { return readable(player) == before; }, 10)) << before << '\n' << readable(player);
}

/// What the file host hands out, with tables that a test may change.
struct ChangeableHost : TempFolder {
    // Config is copied because the tests write there; the rest is linked. The links need absolute
    // targets, since a relative one would be looked up from the link's own folder. The process id
    // keeps test processes that run side by side apart.
    ChangeableHost() : TempFolder("host-" + std::to_string(getpid())) {
        const std::filesystem::path packed = BUNDLES "/host";
        std::filesystem::copy(packed / "Config", path / "Config");
        for (const char* same : {"Hot", "Icon"})
            std::filesystem::create_directory_symlink(std::filesystem::absolute(packed / same), path / same);
    }
};

TEST(StartUp, NoBrokenCellKeepsAnybodyOut) {
    using nlohmann::json;
    const struct {
        const char *player, *text, *pairs, *numbers;
    } damages[] = {{"empty", R"("")", "[]", "[]"},
                   {"short", R"("5")", R"([{"value": [5]}])", "[5]"},
                   {"strange", R"("x_|_")", "[{}]", "[-1]"}};
    const ChangeableHost host;
    // The server has read them before they break.
    Players players(host.path);
    // Keeps the kind of the cell and breaks its content. In the round of "short", "abc" becomes
    // "5", [1, 2] becomes [5], and a list of objects becomes one object with a single number in
    // its value. Numbers and empty lists stay.
    const auto damaged = [](const json& cell, const auto& damage) -> json {
        if (cell.is_string()) return json::parse(damage.text);
        if (!cell.is_array() || cell.empty()) return cell;
        return json::parse(cell.front().is_object() ? damage.pairs : damage.numbers);
    };
    for (const auto& damage : damages) {
        // Reads the intact tables each time and not the host's, so that the damages do not add up.
        for (const auto& file : std::filesystem::directory_iterator(std::filesystem::path(BUNDLES "/host/Config"))) {
            json table = json::parse(std::ifstream(file.path()), nullptr, false);
            if (!table.is_object() || !table.contains("value")) continue;
            for (json& row : table["value"])
                for (json& cell : row) cell = damaged(cell, damage);
            host.write("Config" / file.path().filename(), table.dump());
        }
        const Players::Player& player = players.add(damage.player);
        EXPECT_TRUE(players.awaitAnswer(player, "home", "yes")) << damage.player;
        EXPECT_EQ(player.ask("define 10006"), json::parse(damage.text)) << "it has read them";
    }
}

TEST(Running, ATableThatChangesArrivesWithinTwoMinutes) {
    const ChangeableHost host;
    Players players(host.path);
    const Players::Player& player = players.add("dora");
    ASSERT_TRUE(players.awaitAnswer(player, "scene", "scene_main"));

    constexpr const char* Question = "define 10004";
    nlohmann::json table = nlohmann::json::parse(std::ifstream(host.path / "Config/00_define.txt"));
    for (nlohmann::json& row : table.at("value"))
        if (row.at("ID") == 10004) row["Value"] = "4711";
    ASSERT_NE(player.ask(Question), "4711");
    host.write("Config/00_define.txt", table.dump());
    // 480 steps of a quarter second make the two minutes, in the game's time.
    for (float time = 0; time < 120; time += .25f) players.step(.25f);
    EXPECT_TRUE(players.awaitAnswer(player, Question, "4711"));
}

}  // namespace
