/*
 * Makes the beats of which the tutorial's match consists. Each function returns a closure that
 * starts something and calls the script's next() once it is over: at once, after a delay, or when
 * a condition holds. Moves come with their outcome, which is turned into the match's own result
 * messages and played by the ordinary game logic. The closures hold the script by reference, so it
 * has to outlive whatever they wait for.
 */
#include "match/tutorial/beats.h"

#include "board/records/block_info.h"
#include "board/session/game_logic_server.h"
#include "board/session/game_part.h"
#include "board/session/game_swaper.h"
#include "board/session/game_timer.h"
#include "board/session/prop_mgr.h"
#include "board/session/rewards.h"
#include "board/session/seat.h"
#include "board/session/test_logic.h"
#include "engine/elements/controls.h"
#include "engine/scene/world.h"
#include "match/guide/guide_part.h"
#include "match/play/chat_part.h"
#include "match/tutorial/tutorial_reward.h"
#include "match_view/match_screen.h"
#include "match_view/pulse.h"
#include "ui/touch/util_button.h"

namespace GameGuide {
namespace {

using Beat = match_script::Beat;
using VexMatch3::PlayerInfo;

/// Long enough that nobody sees the end of it.
constexpr float TurnSeconds = 100;

/// By their seats: the player has the first one.
const PlayerInfo& own() {
    // Looked up at each call, and at() throws if the players have not been seated yet.
    return GamePart::player_list.at(0);
}
const PlayerInfo& rival() {
    return GamePart::player_list.at(1);
}
std::int64_t uidOf(const PlayerInfo& player) {
    return player.usr_basic_info().uid();
}

engine::Node& canvas() {
    engine::Node* node = engine::World::instance().findByName("Canvas");
    return node ? *node : throw std::runtime_error("the tutorial's match has no canvas");
}

void write(const std::vector<tile>& tiles, Game::block_list& blocks) {
    for (const tile& tile : tiles) {
        // Takes what block_at gives for the cell and overwrites only the two kinds. The board is
        // read now, before the move plays.
        VexMatch3::BlockInfo& block = *blocks.Add() = Game::block_at({tile.x, tile.y});
        block.set_block_finct(static_cast<GameCommon::BlockFunct>(tile.kind));
        block.set_second_block_finct(static_cast<GameCommon::BlockFunct>(tile.second));
    }
}

// One result per step, in the order in which they are to play. All are written before the first
// one plays.
Game::result_list resultOf(const std::vector<outcome>& steps) {
    Game::result_list list;
    for (const outcome& step : steps) {
        VexMatch3::BlockMatchResult& result = *list.Add();
        write(step.cleared, *result.mutable_clear_black());
        write(step.made, *result.mutable_special_black());
    }
    return list;
}

void whenTheBoardRests(match_script& script) {
    // Ends at the first look that finds the flag down, so the move must be under way before this
    // is called.
    script.when([] { return !Game::test_logic::is_checking; }, [&script] { script.next(); });
}

void play(match_script& script, const PlayerInfo& mover, const outcome& result) {
    Game::game_logic_server::Init(mover, Game::play_type::normal);
    Game::game_logic_server::Play(resultOf({result}));
    whenTheBoardRests(script);
}

/// Its clock is shown for a moment and then stands still: there is time to learn.
void beginTurn(match_script& script, const PlayerInfo& player) {
    // UpdatePlayer is not told whose turn it is, so this has to be set before it.
    GamePart::Round_Uid = uidOf(player);
    Game::game_timer::ResetTimer();
    GamePart::view()->UpdatePlayer();
    // The clock starts at second 3 and is stopped at second 4, so about one of its 100 seconds
    // passes. Then the beat is over, four seconds after it began.
    script.after(3, [] {
        Game::game_timer::runTimer(TurnSeconds);
        Game::game_timer::Play();
    });
    script.after(4, [&script] {
        GamePart::view()->StopTimer();
        script.next();
    });
}

/// The control is the only one that can be touched.
void tap(engine::Node& target, std::function<void()> tapped) {
    GuidePart::Ctrl->Open();
    GuidePart::Ctrl->CheckClick(
        target,
        [tapped = std::move(tapped)] {
            // Before the callback, because that may go on to the next beat, whose bubble or hand a
            // later Reset would clear away.
            GuidePart::Ctrl->Reset();
            tapped();
        },
        true);
}

}  // namespace

Beat bubble(int step) {
    return [step](match_script& script) {
        GuidePart::Ctrl->ShowTips(step);
        // Does not wait, so the bubble stands while the next beat runs.
        script.next();
    };
}

Beat pause(float seconds) {
    return [seconds](match_script& script) { script.after(seconds, [&script] { script.next(); }); };
}

Beat matchBegins() {
    return [](match_script& script) {
        // The flag goes up a moment after the scene has been furnished; no beat may touch the
        // board before.
        script.when([] { return GuidePart::game_init; },
                    [&script] {
                        // On another kind of view the props are skipped, and the script goes on
                        // all the same.
                        if (const auto screen = std::dynamic_pointer_cast<Game::match_screen>(GamePart::view()))
                            screen->ShowProps(0);
                        script.next();
                    });
    };
}

Beat round(int number) {
    return [number](match_script& script) {
        GamePart::Round = number;
        // Only schedules the call of next(), so the lines below still belong to this beat and run
        // before it ends.
        beginTurn(script, own());
        Game::seat::ResetTurn();
        GamePart::view()->SetRound(number);
        GamePart::view()->PlayRound(number);
    };
}

Beat rivalsTurn() {
    return [](match_script& script) {
        beginTurn(script, rival());
        GamePart::view()->PlayTurn();
    };
}

Beat guided(guided_swap swap) {
    return [swap = std::move(swap)](match_script& script) {
        // The callback keeps its own copy of the swap, as it runs long after this call has
        // returned.
        GuidePart::Ctrl->CheckMoveStar(swap.a, swap.b, swap.both_ways, [&script, swap] {
            GuidePart::Ctrl->Reset();
            // The moves left are given by the script and not counted down, so they must fit the
            // beats before.
            Game::seat::SetTurn(uidOf(own()), swap.moves_left);
            play(script, own(), swap.result);
        });
    };
}

Beat shown(shown_swap swap) {
    return [swap = std::move(swap)](match_script& script) {
        Game::test_logic::is_checking = true;
        Game::seat::SetTurn(uidOf(rival()), swap.moves_left);
        GamePart::view()->PlayHand(swap.a, swap.b);
        // The outcome plays only when the two tiles have changed places.
        Game::game_swaper::SwapeStar(swap.a, swap.b, [&script, swap] { play(script, rival(), swap.result); });
    };
}

Beat guidedBomb(Game::cell at, std::vector<outcome> results) {
    return [at, results = std::move(results)](match_script& script) {
        // The tap does not reach the button's own handler, so everything that using the bomb
        // involves is done here.
        tap(canvas().at("gameUI/top/Player1/skill/btn_use"), [&script, at, results] {
            // What is still on its way to the card comes too late for this bomb.
            Game::rewards::Clear();
            Game::seat::SetTool(uidOf(own()), 0);
            GamePart::view()->UseProp(own());
            VexMatch3::PropsMatchResult played;
            *played.mutable_cur_player() = own();
            *played.mutable_block_match_result_list() = resultOf(results);
            VexMatch3::UsePropsRsp reply;
            reply.set_props_kind(GameCommon::PkBomb);
            *reply.add_black_list() = Game::block_at(at);
            reply.set_data(played.SerializeAsString());
            // Raised before the wait below, which would otherwise take a board that has not
            // started yet for one at rest.
            Game::test_logic::is_checking = true;
            Game::gPropMgr::server_logic(GameCommon::PkBomb, reply);
            whenTheBoardRests(script);
        });
    };
}

Beat applause() {
    return [](match_script& script) {
        VexMatch3::InGameChatRsp tear;
        tear.set_type(VexMatch3::IgctExpression);
        tear.set_uid(uidOf(rival()));
        tear.set_data("4");
        // Handed in as if it had been received, so the rival's expression takes the usual way
        // through the chat.
        ChatPart::ins().ReceiveChatInfo(tear);
        engine::Node& head = canvas().at("gameUI/topUI");
        head.at("turn").setActive(false);
        Game::pulse(head.at("score"), 1.4f, 1);
        // The score swells a second time one second later. It is held by a Ref and checked, as its
        // node may be gone by then.
        script.after(1, [score = engine::Ref(head.at("score"))] {
            if (score) Game::pulse(*score, 1.4f, 1);
        });
        script.after(2, [&script] { script.next(); });
    };
}

Beat victory() {
    return [](match_script& script) {
        GamePart::endMatch(tutorialResult(own(), rival()));
        const engine::Ref<engine::Node> result = canvas().at("game_end");
        // The page comes up some time after the match has ended, and its button can be pointed at
        // only then.
        script.when([result] { return result && result->active(); },
                    [&script, result] {
                        engine::Node& ok = result->at("btn_ok");
                        tap(ok, [&script, &ok] {
                            // The guide has caught the press, so the button's own click is passed
                            // on by hand.
                            Util_Button::onClick(ok.need<engine::Button>());
                            script.next();
                        });
                    });
    };
}

}  // namespace GameGuide
