/*
 * Builds a match screen without a server for tests to inspect. QuietLink stands where the session
 * talks to the lobby and does nothing or gives simple answers; a test can change its set of locks.
 * ScreenTest loads the resources and installs the link in its constructor, then open() loads the
 * scene, makes the screen, seats the players and fills the board, and pass() moves time on.
 * GamePart keeps board, players and link in static members, so the destructor has to clear them
 * for the next test.
 */
#pragma once

#include <set>

#include "board/session/game_part.h"
#include "board/session/game_timer.h"
#include "core/resources/scene_mgr.h"
#include "engine/elements/text.h"
#include "match_view/match_screen.h"
#include "tests/support/content_fixture.h"
#include "ui/panels/panels.h"

/// Nothing of the match but its players: no server hears the session.
class QuietLink final : public Game::match_link {
  public:
    // The same uid that open() gives to the first player, so the test plays from that seat.
    static constexpr std::int64_t own = 1;

    std::int64_t Uid() const override { return own; }
    bool locked(int id) const override { return locks.contains(id); }
    std::optional<int> prop_cost(GameCommon::PropsKind) const override { return 10; }
    bool has_room() const override { return true; }
    // The callback is dropped, so whatever waits for the room's answer does not go on.
    void enter_room(std::function<void(const Room::EnterRoomRsp&)>) override {}
    void exit_room() override {}
    void SendGameMsg(GameCommon::Match3SEL, const google::protobuf::Message&) override {}
    void entering() override {}
    void entered() override {}
    void refused() override {}
    void seated(const std::vector<VexMatch3::PlayerInfo>&) override {}
    bool take_new_match() override { return false; }
    void match_over() override {}
    void show_result(const VexMatch3::GameOverRsp&) override {}
    bool tutorial() const override { return false; }
    bool can_show_hint() const override { return false; }
    void show_hint(const Game::hint&) override {}
    void hide_hint() override {}
    void run_in_background(std::function<void()>) override {}
    void prop_used(GameCommon::PropsKind) override {}
    void match_started() override {}
    void big_move(std::int64_t) override {}
    void last_move(std::int64_t) override {}

    std::set<int> locks;
};

/// The designed scene with its players and a full board, in which time passes only when the test says so.
class ScreenTest : public ContentTest {
  protected:
    ScreenTest() {
        registerUiParts();
        useRealBundles();
        Manager::ResourceManager::InitABManifestData();
        GamePart::LINK = link;
    }
    ~ScreenTest() override {
        // The reference and the screen go before the world, because the screen was built on nodes
        // that the reset takes away.
        canvas = nullptr;
        screen.reset();
        engine::World::reset();
        GamePart::board = {};
        GamePart::player_list.clear();
        GamePart::isINIT = false;
        GamePart::LINK = nullptr;
    }

    /// The players have the numbers 1, 2 and so on, in the order of their seats.
    void open(int seats) {
        bool opened = false;
        HotFixProject::Manager::SceneMgr::LoadScene(seats == 2 ? "scene_game" : "scene_game4",
                                                    [&](bool) { opened = true; });
        ASSERT_TRUE(stepUntil([&] { return opened; }));
        canvas = engine::World::instance().findByName("Canvas");
        canvas->at("loading").setActive(false);
        screen = std::make_shared<Game::match_screen>(*canvas, seats);
        GamePart::VIEW = screen;

        // The server names partners two places apart.
        google::protobuf::RepeatedPtrField<VexMatch3::PlayerInfo> players;
        // Four seats are sent as 1, 3, 2, 4, so 1 and 2 are partners, and so are 3 and 4.
        for (const int uid : seats == 2 ? std::vector{1, 2} : std::vector{1, 3, 2, 4})
            players.Add()->mutable_usr_basic_info()->set_uid(uid);
        GamePart::InitPlayer(players);
        screen->InitPlayer(GamePart::player_list);
        for (const Game::cell at : Game::cells::all()) {
            // Kinds run from 1 to 6 and begin again: index 5 gives 6, index 6 gives 1.
            const auto star = std::make_shared<Game::game_star>(at, static_cast<Game::BlockKind>(at.index() % 6 + 1));
            GamePart::board.place(at, star);
            screen->CreateStar(*star);
            star->SetToPos();
        }
        GamePart::isINIT = true;
    }

    static void pass(float seconds) {
        constexpr float Frame = .02f;
        // The half frame taken off keeps rounding from adding a step: .1 seconds end at the limit
        // of .09, after 5 steps.
        for (float passed = 0; passed < seconds - Frame / 2; passed += Frame) engine::World::instance().step(Frame);
    }
    std::string text(const std::string& path) const { return canvas->at(path).need<engine::Text>().text(); }
    bool shown(const std::string& path) const { return canvas->at(path).shown(); }

    /// Tiles that lie on their cells, in their own size.
    int tilesInPlace() const {
        int found = 0;
        for (const Game::cell at : Game::cells::all()) {
            const auto picture = Game::pictureOf(GamePart::board.GetStar(at));
            // The picture is tested first because it may be null; a tile counts as 1 when all the
            // conditions hold.
            found += picture && picture->parent() == &canvas->at("game/view/StarNode") &&
                     (picture->localPosition() - Game::pointOf(at)).length() < .01f &&
                     (picture->scale() - engine::Vec2{1, 1}).length() < .01f;
        }
        return found;
    }

    const std::shared_ptr<QuietLink> link = std::make_shared<QuietLink>();
    engine::Ref<engine::Node> canvas;
    std::shared_ptr<Game::match_screen> screen;
};
