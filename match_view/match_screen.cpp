/*
 * Builds the match's view and turns what the session reports into pictures, effects and changes at
 * the seats. The constructor finds the nodes, creates the seats and then binds the touches; later
 * calls look a player up by uid and pass his data to that seat, or do nothing if he has none.
 * Short-lived pictures go through effects_, where the round banner is cleared whenever the board
 * must be seen. Whose turn it is comes from GamePart, so the session has to be up to date before
 * these methods are called.
 */
#include "match_view/match_screen.h"

#include <algorithm>
#include <utility>

#include "board/session/game_part.h"
#include "core/content/data_manager.h"
#include "core/hub/curves.h"
#include "core/hub/frame_hub.h"
#include "core/tools/loger.h"
#include "match_view/banners.h"
#include "match_view/blasts.h"
#include "match_view/props/cards.h"
#include "match_view/props/shown_props.h"
#include "match_view/tile_effects.h"
#include "ui/panels/ui_manager.h"

using nyFramework::ny_update;

namespace Game {

match_screen::match_screen(engine::Node& canvas, int seats)
    : canvas_(canvas),
      hud_(canvas.at("gameUI")),
      board_(canvas.at("game")),
      stars_(board_->at("view/StarNode")),
      waiting_(hud_->at("waiting")),
      effects_(canvas.at("game_effects")),
      bar_(hud_->at("top/slider_turn")) {
    Loger::Debug("=============== init game_ui ==============");
    // Seats are numbered from 1, but stored from 0. They must exist before bindButtons, which
    // takes the first as the player's own, so there has to be at least one.
    for (int seat = 1; seat <= seats; ++seat) seats_.push_back(std::make_unique<seat_panel>(*hud_, seat, seats));
    waiting_->setActive(false);
    // Before the first round no marker is lit, but those that the match needs are already laid
    // out.
    SetRound(0);
    bindTouches();
    bindButtons();
    board_->onDestroy([] { Loger::Debug("======================= destroy View"); });
}

match_screen::~match_screen() = default;

// --- tiles -----------------------------------------------------------------------------------------------------------

void match_screen::CreateStar(game_star& star) {
    const int slot = slotOf(star.kind);
    // The old picture is let go first, so a tile of an unknown kind ends up without one instead of
    // with a wrong one.
    star.go = nullptr;
    const std::string& colour = GameCommon::BlockKind_Name(static_cast<GameCommon::BlockKind>(star.kind));
    if (slot < 0) return Loger::Error("no found kind:" + colour + " >> " + std::to_string(slot));
    // Slots count from 0 and the templates from 1: slot 0 clones "game_stars/1".
    const engine::Ref<engine::Node> view = board_->at("game_stars/" + std::to_string(slot + 1)).clone();
    view->setParent(stars_.get());
    view->setActive(true);
    // It waits out of sight until the tile is given its place, so it does not flash up at the
    // template's position.
    view->setLocalPosition(OutOfSight);
    star.go = std::make_shared<tile_view>(star, *view);
    star.OnCreate();
}

// The loop ends only because destroy takes a node out of its parent's children at once. The parent
// itself may be gone already.
void match_screen::ClearView() {
    while (stars_ && !stars_->children().empty()) stars_->children().back()->destroy();
}

void match_screen::PlayDestroy(const game_star& star) {
    // A prop may have carried it away already.
    if (const auto picture = pictureOf(star); picture && !picture->active()) return;
    effects_.CreateEffect<effect_destroy>().Play(star.pos(), slotOf(star.kind));
}

void match_screen::PlaySpecial(const taken_star& taken, float pause, float time) {
    const firing special{taken, GamePart::GetStar(taken.at.x, taken.at.y), pause, time};
    const auto goesOff = [&taken](BlockFunct kind) { return taken.fun == kind || taken.fun2 == kind; };
    // Two rows or two columns make a cross.
    const bool cross = taken.fun == taken.fun2 && (goesOff(BfHorizontal) || goesOff(BkVertical));
    // Two BfHorizontal play both directions, and so does one of each. Every other effect plays
    // once, even if both functions are the same, and two different functions play one effect each.
    if (cross || goesOff(BkVertical)) effects_.CreateEffect<eSpecial_vertical>().Play(special);
    if (cross || goesOff(BfHorizontal)) effects_.CreateEffect<eSpecial_horizontal>().Play(special);
    if (goesOff(BkSuperBomb)) effects_.CreateEffect<eSpecial_bomb>().Play(special);
    if (goesOff(BkLightning)) effects_.CreateEffect<eSpecial_light>().Play(special);
}

void match_screen::PlayNewSpecial(const game_star& special, const std::vector<star_ref>& region) {
    std::vector<std::shared_ptr<star_view>> gathered;
    // The tiles give up their pictures, so from here on only the effect holds them. The new
    // special tile keeps its own, as it stays on the board.
    for (const star_ref& star : region)
        if (star.get() != &special && star->go) gathered.push_back(std::exchange(star->go, nullptr));
    effects_.CreateEffect<effect_newSpecial>().Play(special.pos(), std::move(gathered));
}

void match_screen::PlayScore(const game_star& star, const player& to, float pause, float flight) {
    // The points fly to the seat's prop button; for a player without a seat nothing is shown.
    if (seat_panel* seat = seatOf(to))
        effects_.CreateEffect<effect_score>().Play(star.pos(), slotOf(star.kind), seat->tool().button().node(), pause,
                                                   flight);
}

void match_screen::PlayCheer(int step) {
    // Steps follow each other faster than a cheer fades, and nobody can read two at once.
    effects_.ClearEffect<effect_cheer>();
    effects_.CreateEffect<effect_cheer>().Play(step);
}

// Unlike PlayCheer, this leaves a running cheer alone, so both can be seen together.
void match_screen::PlayExtraMove(cell at) {
    effects_.CreateEffect<effect_cheer>().PlayExtraMove(at);
}

// --- swapping --------------------------------------------------------------------------------------------------------

void match_screen::PlaySwape(const shown_swap& swap) {
    const auto a = viewOf(*swap.touched), b = viewOf(*swap.second);
    // Both pictures are needed; if one is missing, neither moves.
    if (!a || !b) return;
    a->lift();
    // There, and a short rest; a refused one comes back to its cell.
    const auto curve = [refused = swap.refused](float v) {
        // An accepted swap is half way at .4 and arrives at .8. A refused one is half way at .225,
        // stands on the other cell from .45 to .55 and is back at 1.
        return std::min(1.f, refused ? std::min(v, 1 - v) / .45f : v / .8f);
    };
    // Both tiles are put on their own cells first, so that a refused swap begins and ends there,
    // even if the finger had moved one.
    if (swap.refused)
        for (const star_ref& star : {swap.touched, swap.second}) star->SetToPos();
    a->go(pointOf(swap.to), swap.time, curve);
    // In a merge the second tile stays where it is, and the touched one moves onto it.
    if (!swap.merges) b->go(pointOf(swap.from), swap.time, curve);
}

void match_screen::PlayHand(cell from, cell to) {
    effects_.CreateEffect<effect_hand>().Play(from, to);
}

// --- players ---------------------------------------------------------------------------------------------------------

seat_panel* match_screen::seatOf(std::int64_t uid) const {
    // Null stands for a uid without a seat, and the callers have to check for it.
    for (const auto& seat : seats_)
        if (seat->uid() == uid) return seat.get();
    return nullptr;
}

game_avatar* match_screen::avatarOf(std::int64_t uid) const {
    seat_panel* seat = seatOf(uid);
    return seat ? seat->avatar() : nullptr;
}

// Partners share one total: with 300 and 450 points both seats show 750. Without a partner it is
// the player's own score.
int match_screen::teamScore(const player& info) {
    const player* partner = GamePart::GetTeamerInfo(info.usr_basic_info().uid());
    return info.score() + (partner ? partner->score() : 0);
}

void match_screen::InitPlayer(const std::vector<player>& list) {
    Loger::Debug("初始化玩家");
    // Players and seats are matched by index, so the list must have the own player first, as the
    // first seat's buttons act for him. The shorter of the two sets the end.
    for (std::size_t i = 0; i < seats_.size() && i < list.size(); ++i) {
        prepareProp(effects_, list[i]);
        seats_[i]->bind(list[i]);
        seats_[i]->showScore(teamScore(list[i]));
    }
}

// Everything here is read from GamePart::Round_Uid, which must already name the new player. The
// bar is shown here and set running by PlayTimer.
void match_screen::UpdatePlayer() {
    if (const player* info = GamePart::GetPlayerInfo(GamePart::Round_Uid)) prepareProp(effects_, *info);
    waiting_->setActive(!GamePart::own_turn());
    bar_.Show(turn());
    for (const auto& seat : seats_) seat->highlight(seat->uid() == GamePart::Round_Uid);
    tellSeatsPanel();
}

/// The seats may show in a panel of their own as well.
void match_screen::tellSeatsPanel() {
    constexpr const char* SeatsPanel = "GameUICtrl";
    constexpr int NextPlayer = 1;
    auto& panels = HotFixProject::Manager::UIManager::Instance();
    // With false, GetCtrl is only a question: if the panel is not there, no message is sent.
    if (panels.GetCtrl(SeatsPanel, false)) panels.OnMessage(SeatsPanel, NextPlayer);
}

void match_screen::SetTurn(const player& info) {
    if (seat_panel* seat = seatOf(info)) seat->showTurns(info.remain_play_times());
}

void match_screen::AddTurn(const player& info) {
    // The seat gets the number of turns after the addition, as in SetTurn, and not the difference.
    if (seat_panel* seat = seatOf(info)) seat->addTurn(info.remain_play_times());
}

void match_screen::ResetTurn() {
    for (const auto& seat : seats_) seat->resetTurns();
}

void match_screen::SetTool(const player& info) {
    if (seat_panel* seat = seatOf(info)) seat->tool().set_point(info);
    // The player's data may name another prop now, so it is prepared again before somebody uses
    // it.
    prepareProp(effects_, info);
}

void match_screen::UseProp(const player& info) {
    if (seat_panel* seat = seatOf(info)) seat->tool().UseProp();
}

// The kind is not needed, because the seat draws its skills anew from the player's data.
void match_screen::SetSkill(const player& info, GameCommon::SkillsKind) {
    if (seat_panel* seat = seatOf(info)) seat->showSkills(info);
}

void match_screen::SetAddScore(const player& info, int points) {
    if (seat_panel* seat = seatOf(info)) seat->showAdded(points, true);
}

void match_screen::AddScore(const player& info, int points) {
    // The seat counts up to the team's total, so the player's score must already include the
    // points; they are passed along separately.
    if (seat_panel* seat = seatOf(info)) seat->countUp(teamScore(info), points);
}

void match_screen::PlayEnd(const player& info, bool won) {
    if (seat_panel* seat = seatOf(info)) seat->playEnd(won);
}

// --- turns -----------------------------------------------------------------------------------------------------------

turn_bar::Turn match_screen::turn() const {
    if (GamePart::own_turn()) return turn_bar::Turn::Own;
    const player* partner = GamePart::GetTeamerInfo(GamePart::link().Uid());
    // The partner's turn is told apart from a rival's; in a match without partners every other
    // player is a rival.
    const bool partners = partner && partner->usr_basic_info().uid() == GamePart::Round_Uid;
    return partners ? turn_bar::Turn::Partner : turn_bar::Turn::Rival;
}

void match_screen::SetRound(int round) {
    // A round beyond the last one lights the last marker, and round 0 lights none.
    const int last = std::min(round, GamePart::tRound);
    for (int i = 1; i <= 4; ++i) {
        engine::Node& marker = hud_->at("topUI/turn/" + std::to_string(i));
        marker.setActive(i <= GamePart::tRound);
        // The row is centred with steps of 50: three rounds stand at -50, 0 and 50, four at -75,
        // -25, 25 and 75.
        marker.setLocalPosition({(static_cast<float>(i - 1) - static_cast<float>(GamePart::tRound - 1) / 2) * 50, 0});
        marker.at("enable").setActive(i == last);
    }
}

void match_screen::PlayTimer() {
    bar_.Play(turn());
}

void match_screen::PlayGameStart(float time) {
    const auto& list = GamePart::player_list;
    // The index in the session's list serves as seat index too, so both must have the same order.
    const auto beginner = std::find_if(list.begin(), list.end(), [](const player& info) {
        return info.usr_basic_info().uid() == GamePart::Round_Uid;
    });
    // Handed to the effect, which decides which seat is lit; all others go dark in the same call.
    const auto light = [this](int lit) {
        for (std::size_t seat = 0; seat < seats_.size(); ++seat) seats_[seat]->highlight(static_cast<int>(seat) == lit);
    };
    const int count = static_cast<int>(list.size());
    // If the session names nobody from the list, the first seat begins.
    effects_.CreateEffect<effect_gamestart>().Play(
        beginner == list.end() ? 0 : static_cast<int>(beginner - list.begin()), count, light, time);
    ShowProps(time);
}

void match_screen::ShowProps(float after) {
    const auto& list = GamePart::player_list;
    // Each prop is paired with the root of its seat's tool, and seats without a player are left
    // out.
    std::vector<effect_showProp::Seat> props;
    for (std::size_t i = 0; i < seats_.size() && i < list.size(); ++i)
        props.push_back({seats_[i]->tool().root(), list[i].props().props_kind()});
    effects_.CreateEffect<effect_showProp>().Play(props, after);
}

void match_screen::PlayRound(int round) {
    effects_.CreateEffect<effect_round>().PlayRound(round, turn());
}

void match_screen::PlayTurn() {
    effects_.CreateEffect<effect_round>().PlayTurn(turn());
}

// --- skills ----------------------------------------------------------------------------------------------------------

const engine::Node* match_screen::skillButton(std::int64_t uid, GameCommon::SkillsKind kind) const {
    const seat_panel* seat = seatOf(uid);
    return seat ? seat->skillButton(kind) : nullptr;
}

// The layer has two states: unarmed it shows its sign, and armed it takes the touches that pick a
// tile.
void match_screen::ShowHammer(bool armed) {
    engine::Node& layer = canvas_->at("game_skill/skill_hammer");
    layer.setActive(true);
    liftSkills(armed);
    layer.at("sign").setActive(!armed);
    layer.at("pick").setActive(armed);
    // While it only strikes, everything around the board stays in reach.
    for (const char* beside : {"top", "bottom"}) layer.at(beside).setActive(armed);
    // Who picks a tile needs to see them all.
    if (armed) effects_.ClearEffect<effect_round>();
}

/// Who picks a tile touches nothing else. At work, the hammer is seen above its layer.
void match_screen::liftSkills(bool overEmotesAndGifts) {
    engine::Node& skills = canvas_->at("game_skill");
    // This first step makes the second one reliable. With the board at 2 and the gifts at 5, the
    // skills go to 3; taking index 5 then pushes the gifts down to 4 and leaves the skills above
    // them. Had they been above already, taking the gifts' index would put them below.
    skills.setSiblingIndex(canvas_->at("game").siblingIndex() + 1);
    if (overEmotesAndGifts) skills.setSiblingIndex(canvas_->at("game_gift").siblingIndex());
}

void match_screen::HideHammer() {
    // The whole skill node was lifted, not just the hammer's layer, so it has to go back under the
    // emotes and gifts.
    liftSkills(false);
    canvas_->at("game_skill/skill_hammer").setActive(false);
}

void match_screen::PlayHammer(cell at, std::int64_t uid) {
    // The effect also gets the button of whoever uses the hammer, which is null if he has no seat
    // or no such button.
    effects_.CreateEffect<eSKill_hammer>().Play(at, skillButton(uid, GameCommon::SkHammer));
}

void match_screen::ShowRefresh() {
    canvas_->at("game_skill/skill_refresh").setActive(true);
}

void match_screen::HideRefresh() {
    canvas_->at("game_skill/skill_refresh").setActive(false);
}

void match_screen::PlayRefresh(std::int64_t uid) {
    // The refresh belongs to the swap skill, so it is that skill's button which the effect
    // receives.
    effects_.CreateEffect<eSkill_refresh>().Play(skillButton(uid, GameCommon::SkSwap));
}

void match_screen::PlayStars(const star_grid& grid, float time) {
    // Empty cells and tiles without a picture are skipped. Each of the others travels to the cell
    // where the grid has it now.
    for (const cell at : cells::all())
        if (const auto view = grid[at] ? viewOf(*grid[at]) : nullptr)
            view->go(pointOf(at), time, nyFramework::ny_animationCurve::easing("curve_refresh"));
}

// --- props -----------------------------------------------------------------------------------------------------------

void match_screen::PlayProp(const prop_play& play, const player& user) {
    Loger::Debug("获取玩家: " + std::to_string(user.usr_basic_info().uid()));
    seat_panel* seat = seatOf(user);
    // Both effects need the user's seat, so without one the prop is not shown at all.
    if (!seat) return;
    // Nothing may cover it.
    effects_.ClearEffect<effect_round>();
    // A prop in two stages announces its use only in the first; the second goes straight to the
    // prop's own effect.
    if (!play.second_stage) effects_.CreateEffect<effect_useProp>().play_use(seat->tool().root(), time_of(play).hit);
    createProp(effects_, play).Play(play, seat->turns());
}

// All kinds share one layer, so the kind makes no difference here. HidePick takes the layer away
// again.
void match_screen::ShowPick(PropsKind) {
    canvas_->at("game_props/pick").setActive(true);
    // Who picks a tile needs to see them all.
    effects_.ClearEffect<effect_round>();
}

void match_screen::HidePick() {
    canvas_->at("game_props/pick").setActive(false);
}

void match_screen::PlaySound(int id) {
    DataManager::PlaySound(id, -1);
}

}  // namespace Game
