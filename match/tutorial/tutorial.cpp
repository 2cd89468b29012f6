/*
 * Writes down the whole tutorial: which step belongs to which number, and two guides beside them
 * for the map and the welcome. Steps in the lobby are lists of taps for lobby_script, those in the
 * match are lists of beats for match_script. Steps 3 to 9 play on one and the same board, so each
 * outcome counts on the tiles that the moves before it have left. registerTutorial() hands stepOf
 * to GuidePart, which can then ask for a step by its number.
 */
#include "match/tutorial/tutorial.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/content/content_ids.h"
#include "core/resources/scene_mgr.h"
#include "core/startup/app_link.h"
#include "core/tools/loger.h"
#include "match/guide/guide_part.h"
#include "match/tutorial/beats.h"
#include "match/tutorial/lobby_script.h"
#include "match/tutorial/scene_guide.h"
#include "progress/map_part.h"
#include "progress/segment_part.h"
#include "ui/panels/ui_manager.h"

using HotFixProject::Manager::UIManager;

namespace GameGuide {
namespace {

using Game::BfHorizontal;
using Game::BkSuperBomb;

constexpr const char *Frame = "MainCtrl", *Home = "HomeCtrl", *Props = "PropCtrl", *NewTier = "SegmentUpCtrl",
                     *Tiers = "SegmentCtrl";
// Panels that must be registered before the tutorial is switched on.
constexpr const char* needed[] = {Home, Props, NewTier, Tiers, "GuideCtrl"};
/// The way back from the other pages, which can be pressed only there.
constexpr const char* FirstPage = "slider/btn_light0";
constexpr const char* RankedDuel = "ScrollView/Viewport/Content/item1/Mune/btn_1v1";

void loadMatch() {
    AppLink::instance().loading(true);
    // The match is laid out only when the scene has been loaded, since init() works on the active
    // one.
    HotFixProject::Manager::SceneMgr::LoadScene("scene_game", [](bool) { scene_guide::init(); });
}

GuidePart::Step match(std::vector<match_script::Beat> beats) {
    // Made anew for each request, because a script counts its beats and cannot be run twice.
    return std::make_shared<match_script>(std::move(beats));
}

GuidePart::Step lobby(lobby_way way) {
    return std::make_shared<lobby_script>(std::move(way));
}

bool firstTierIsRewarded() {
    const auto& tiers = SegmentPart::ins().SegmentReworadList;
    // A list that is still empty counts as not yet received, so the step goes on.
    return !tiers.empty() && tiers.front()->received();
}

void logFirstTier() {
    const auto& tiers = SegmentPart::ins().SegmentReworadList;
    if (tiers.empty()) return;
    const SegmentPart::SegmentReworadData& tier = *tiers.front();
    Loger::Debug(fmt::format("{},{},{}", tier.Segmentid, tier.Reworadid, tier.Exp));
}

void showTab(int tab) {
    constexpr int ShowTab = 1;
    UIManager::Instance().OnMessage(Frame, ShowTab, tab);
}

void goHome() {
    constexpr int HomeTab = 2;
    showTab(HomeTab);
}

/// With the first tiers in sight.
void goToLeague() {
    constexpr int LeagueTab = 1, ShowStart = 1;
    // The tab first, then the message to the panel that it shows.
    showTab(LeagueTab);
    UIManager::Instance().OnMessage(Tiers, ShowStart);
}

GuidePart::Step stepOf(int number) {
    switch (number) {
        case 1:
            // He may have been faster than the hand.
            return lobby({.taps = {{Home, FirstPage, true}, {Home, RankedDuel, true, 1}},
                          .from = lobby_way::start::with_last,
                          .arrived = [] { return lobby_script::inView(Props); }});
        case 2:
            // The last tap that can be reached wins. With the props open he is led to the play
            // button, otherwise to the duel, and to the first page only while another one is open.
            // Play loads the tutorial's match instead of doing what the button does.
            return lobby(
                {.taps = {{Home, FirstPage, true}, {Home, RankedDuel, true, 1}, {Props, "play", true, 2, loadMatch}},
                 .from = lobby_way::start::with_last});
        case 3:
            // The 1 at {3,3} goes to {4,3}, between the 1s at {4,4} and {4,2}, and the three are
            // cleared. One move is left for the next step.
            return match({matchBegins(), round(1), bubble(3),
                          guided({{3, 3}, {4, 3}, true, 1, {{{4, 4}, {4, 3}, {4, 2}}, {}}})});
        case 4:
            // First the 5 from {3,5} drops to {3,4} and makes four in a row: three go, and the
            // moved one becomes a horizontal special. Then a 3 goes up to {2,4}, where a row and a
            // column of three meet. Four of these go and the corner becomes the super bomb.
            return match(
                {bubble(4), guided({{3, 5}, {3, 4}, true, 0, {{{2, 4}, {4, 4}, {5, 4}}, {{3, 4, BfHorizontal}}}}),
                 guided({{2, 3}, {2, 4}, false, 0, {{{0, 4}, {1, 4}, {2, 5}, {2, 6}}, {{2, 4, BkSuperBomb}}}})});
        case 5:
            // The row and everything within two cells of the bomb.
            return match({bubble(5), guided({{2, 4},
                                             {3, 4},
                                             false,
                                             0,
                                             {{{0, 4},
                                               {1, 4},
                                               {2, 4},
                                               {3, 4, BkSuperBomb, BfHorizontal},
                                               {4, 4},
                                               {5, 4},
                                               {6, 4},
                                               {2, 5},
                                               {3, 5},
                                               {4, 5},
                                               {3, 6},
                                               {2, 3},
                                               {3, 3},
                                               {4, 3},
                                               {3, 2}},
                                              {}}})});
        case 6:
            // The rival's 6 drops to {3,5} beside two others, then his 4 goes to {3,1} between the
            // 4s above and below it. Some of these tiles have only fallen during the lessons
            // before.
            return match({bubble(6), rivalsTurn(), pause(2), shown({{3, 6}, {3, 5}, 1, {{{3, 5}, {4, 5}, {5, 5}}, {}}}),
                          pause(1), shown({{4, 1}, {3, 1}, 0, {{{3, 0}, {3, 1}, {3, 2}}, {}}})});
        case 7:
            // The 1 from {1,6} lands on top of two 1s in the first column.
            return match({bubble(7), round(2), guided({{1, 6}, {0, 6}, true, 1, {{{0, 4}, {0, 5}, {0, 6}}, {}}})});
        case 8:
            // Three steps of one chain. The bomb clears its cell and the four beside it. The tiles
            // that fall make four in row 2, which leaves a horizontal special at {3,2}. That one
            // then fires and takes all seven cells of the row.
            return match(
                {bubble(8),
                 guidedBomb({4, 1}, {{{{3, 1}, {4, 1}, {5, 1}, {4, 0}, {4, 2}}, {}},
                                     {{{4, 2}, {5, 2}, {6, 2}}, {{3, 2, BfHorizontal}}},
                                     {{{3, 2, BfHorizontal}, {0, 2}, {1, 2}, {2, 2}, {4, 2}, {5, 2}, {6, 2}}, {}}}),
                 pause(.5f)});
        case 9:
            return match({bubble(9), applause(), victory()});
        case 10:
            // The tab needs its own action, as it is no button. The last tap only asks for the
            // reward, so the step waits until the first tier counts as received and then brings
            // the player home.
            return lobby({.taps = {{Frame, "DownMenu/Content/tg_segment", false, 0, goToLeague},
                                   {NewTier, "panel/close", false},
                                   {Tiers, "btn_receive", false, 10, {}, logFirstTier}},
                          .from = lobby_way::start::in_lobby,
                          .arrived = firstTierIsRewarded,
                          .waits = true,
                          .end = goHome});
        case 11:
            // Nothing is locked this time: he may touch other things, and the step ends with his
            // press on play.
            return lobby({{{Home, FirstPage, false}, {Home, RankedDuel, false, 11}, {Props, "play", false}}});
        default:
            return nullptr;
    }
}

}  // namespace

GuidePart::Step guide_map() {
    constexpr const char *Maps = "MapCtrl", *Puzzle = "PuzzleCtrl";
    constexpr int NewPiece = 196_text;
    // Gives back a function for later, with the flag already bound: the offer is made when the
    // step begins and withdrawn when it ends.
    const auto offer = [](bool offered) {
        constexpr int OfferMaps = 1;
        return [offered] { UIManager::Instance().OnMessage(Home, OfferMaps, offered); };
    };
    const auto arrived = [] {
        // The open puzzle is enough. So is the open map panel once MapTraverseBind() says no, for
        // then there is nothing left to lead him to.
        return lobby_script::inView(Puzzle) || (lobby_script::inView(Maps) && !MapPart::ins().MapTraverseBind());
    };
    // The map panel has many buttons named btn; the hand picks one beside which "red" is showing.
    return lobby({.taps = {{.panel = Home, .child = "ActivityMune/act_Map", .alone = true, .text = NewPiece},
                           {.panel = Maps, .child = "mapview/pool/btn", .alone = true, .mark = "red"}},
                  .begin = offer(true),
                  .arrived = arrived,
                  .waits = true,
                  .end = offer(false)});
}

GuidePart::Step guide_welcome() {
    constexpr const char* Welcome = "firstsigin";
    return lobby(
        {.taps = {{Frame, "firstsigin/panel/Button", true}}, .from = lobby_way::start::with_last, .arrived = [] {
             const auto frame = UIManager::Instance().GetCtrl(Frame, false);
             // He is through when the welcome no longer shows. A frame that is not there yet does
             // not count as that.
             return frame && frame->gameObject && !frame->gameObject->at(Welcome).shown();
         }});
}

}  // namespace GameGuide

void registerTutorial() {
    const auto known = [](const char* panel) { return UIManager::Instance().isRegistered(panel); };
    // If a panel is not registered, create keeps the value it had. So this has to run after the
    // panels have been registered.
    if (std::ranges::all_of(GameGuide::needed, known)) GuidePart::create = GameGuide::stepOf;
}
