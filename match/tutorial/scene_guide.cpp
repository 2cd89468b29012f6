/*
 * Sets up the tutorial's match without a server: a fixed board, fixed tiles to fall and two
 * players, the second of them made up. The order in init() matters, as the players are shown in a
 * view that the wired scene provides, and the logic starts only when board and players are there.
 * At the end game_init tells the waiting script that it may begin.
 */
#include "match/tutorial/scene_guide.h"

#include <string_view>

#include "account/user_part.h"
#include "board/session/game_part.h"
#include "board/session/game_swaper.h"
#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/hub/frame_hub.h"
#include "engine/host/window.h"
#include "match/guide/guide_part.h"
#include "match/play/scene_game.h"
#include "ui/look/picture_loader.h"

namespace {

constexpr int Seats = 2, Rounds = 2;
constexpr int Music = 2_sound;

/// As they are seen: the top row first. Each digit is a colour.
constexpr std::string_view board[] = {"1234351", "2145612", "3356153", "4531254", "5642145", "6123456", "1234561"};
/// What falls from above, the lowest row first.
constexpr std::string_view above[] = {"1234561", "6123566", "5612345", "4561234", "3456123", "2345612", "1234561",
                                      "1234561", "6123456", "5612345", "4561234", "3456123", "2345612", "1234561"};

Game::star_ref tileOf(char colour, Game::cell at) {
    // The digit is the kind itself: '3' becomes kind 3.
    return std::make_shared<Game::game_star>(at, static_cast<Game::BlockKind>(colour - '0'));
}

void layBoard() {
    // What an earlier match left behind goes first, a swap under way included.
    GamePart::LOGIC.Clear();
    Game::game_swaper::Cancel();
    GamePart::isINIT = GamePart::wait = false;
    GamePart::board = {};
    for (int x = 0; x < Game::board_size; ++x) {
        const auto column = static_cast<std::size_t>(x);
        for (int y = 0; y < Game::board_size; ++y) {
            // The text begins with the top row while cells count from the bottom. On the board of
            // 7, the first string fills y = 6 and the last one y = 0.
            const Game::cell at{x, Game::board_size - 1 - y};
            GamePart::board.place(at, tileOf(board[y][column], at));
        }
        // Each column gets 14 tiles in waiting, placed just above the top row. The scripted moves
        // count on exactly this order, so a changed digit here or in the board can spoil a later
        // lesson.
        for (const std::string_view row : above)
            GamePart::Stars_7xN.at(x).push_back(tileOf(row[column], {x, Game::board_size}));
    }
}

void seatPlayers() {
    google::protobuf::RepeatedPtrField<VexMatch3::PlayerInfo> players;
    for (int seat = 0; seat < Seats; ++seat) {
        VexMatch3::PlayerInfo& player = *players.Add();
        player.set_remain_play_times(2);
        player.mutable_props()->set_props_kind(GameCommon::PkBomb);
        // Both seats get the same props and skills; only their basic info differs.
        for (const auto kind : {GameCommon::SkHammer, GameCommon::SkSwap}) {
            VexMatch3::Skills& skill = *player.add_skills_list();
            skill.set_skills_kind(kind);
            skill.set_can_use(true);
        }
    }
    *players[0].mutable_usr_basic_info() = UserPart::userinfo->basic_info();
    Common::UserBasicInfo& rival = *players[1].mutable_usr_basic_info();
    // Not one that a new player has himself.
    rival.set_game_doll(10008_item);
    rival.set_country("US");
    rival.mutable_level_info()->set_exp(100);
    // Before the view, which is given the list that this fills.
    GamePart::InitPlayer(players);
    GamePart::view()->InitPlayer(GamePart::player_list);
    GamePart::link().seated(GamePart::player_list);
}

/// Gifts cost, and this rival has no use for them. What is left of the social bar is one button.
void hideGifts(engine::Node& canvas) {
    for (const char* gifts : {"game_gift", "playerbtn"}) canvas.at(gifts).setActive(false);
    engine::Node& emotes = canvas.at("ExpressionPenel/SetExpression");
    engine::Node &button = emotes.at("btn_select"), &bar = emotes.at("bar");
    // Moved to the middle, over a bar of half the width.
    button.setLocalPosition({0, button.localPosition().y});
    bar.setSize({bar.size().x / 2, bar.size().y});
}

}  // namespace

void scene_guide::init() {
    engine::Node& canvas = scene_game::wire(Seats, Rounds);
    // Whatever opened before the first lesson would lie under its cover for good.
    GuidePart::Ctrl->Open();
    DataManager::PlaySound(Music, -1);
    hideGifts(canvas);
    layBoard();
    seatPlayers();
    // After the board is laid and the players are seated.
    GamePart::LOGIC.Init();
    scene_game::comeFurnished(canvas);
    engine::keepPicture(PictureLoader::untilShown());
    // One second for the scene to settle. Until then the script's first beat keeps waiting.
    nyFramework::ny_update::doLater(
        "scene_guide", [] { GuidePart::game_init = true; }, 1);
    // If the scene goes within that second, the flag must not be raised for a match that is no
    // longer there.
    canvas.onDestroy([] { nyFramework::ny_update::ClearLater("scene_guide"); });
}
