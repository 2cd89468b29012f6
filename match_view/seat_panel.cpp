/*
 * Shows one player of the match: plate, doll, score, turns, skills and talk button. The
 * constructor looks up the scene's nodes for a seat while nobody sits there yet, and bind fills
 * them from the server's data, more than once if need be. Points run through showScore and
 * showAdded, which countUp drives with a tween; bind cancels that tween, so an old count cannot
 * write over the new state. The doll comes only with bind, so the methods that use it first ask
 * whether there is one.
 */
#include "match_view/seat_panel.h"

#include <string>

#include "board/session/game_part.h"
#include "core/hub/frame_hub.h"
#include "core/tools/loger.h"
#include "core/tools/message_dump.h"
#include "economy/avatar/avatar_manage.h"
#include "match_view/player_card.h"
#include "match_view/pulse.h"
#include "net/socket/session_link.h"
#include "progress/guide_progress.h"
#include "protocol/match/room.pb.h"
#include "ui/look/player_name.h"
#include "ui/touch/util_button.h"

using nyFramework::ny_update;

namespace Game {
namespace {

// Handed to talk_ as functions, this and amongFriends look the room up at each call; without a
// room the answers are "0" and false.
std::string matchRoom() {
    const auto room = SessionLink::instance().room();
    return std::to_string(room ? room->room_id() : 0);
}

bool amongFriends() {
    const auto room = SessionLink::instance().room();
    return room && room->game_play_type() == Common::GptInvitation;
}

}  // namespace

seat_panel::seat_panel(engine::Node& hud, int seat, int seats)
    : seat_(seat),
      stand_(hud.at("top/Avatar/0" + std::to_string(seat))),
      head_(hud.at("topUI/player" + std::to_string(seat) + "/Head")),
      tool_(hud.at("top/Player" + std::to_string(seat) + "/skill")),
      turns_(hud.at("top/Player" + std::to_string(seat) + "/turn")),
      talk_(hud.at("topUI/player" + std::to_string(seat) + "/btn_talk"), seat,
            UserTack::Match{matchRoom, amongFriends, hud.at("top/Talker/0" + std::to_string(seat))}) {
    const std::string number = std::to_string(seat);
    // Of four seats, 1 and 2 share tx_Score1, 3 and 4 share tx_Score2: seat 3 gives (3 + 1) / 2 =
    // 2. Partners' panels thus write to the same text.
    const std::string team = std::to_string(seats == 4 ? (seat + 1) / 2 : seat);
    plate_ = hud.at("topUI/player" + number);
    tools_ = hud.at("bottom/Tools/tools_0" + number);
    glow_ = hud.at("top/Light/" + number);
    highlights_ = {plate_->at("img_light"), glow_};

    engine::Node& score = hud.at("topUI/score/tx_Score" + team);
    score_ = score.need<engine::Text>();
    added_ = score.at("add").need<nyFramework::ny_number>();

    // uid_ is read at the press, so one registration serves whoever is bound later.
    Util_Button::Register(plate_->at("btn_data").need<engine::Button>(), [this] { openPlayerCard(uid_); });
    // These calls need tools_, score_ and highlights_, so they follow the lookups above.
    hideLockedSkills();
    showScore(0);
    highlight(false);
}

seat_panel::~seat_panel() = default;

void seat_panel::bind(const player& info) {
    Loger::Debug(AUtils::PrintInfo(info.usr_basic_info()));
    // The score is the server's from now on, whatever still counts up.
    ny_update::ClearTweener(*this);
    // showAvatar tells a newcomer by comparing the doll's uid with uid_, so this is set before it.
    uid_ = info.usr_basic_info().uid();
    showPlayerName(plate_->at("tx_Name").need<engine::Text>(), uid_ == GamePart::link().Uid(),
                   info.usr_basic_info().nick_name());
    head_.LoadInterface(&info.usr_basic_info());
    showAvatar();
    showTurns(info.remain_play_times());
    showSkills(info);
    tool_.init_tool(info);
    showAdded(0, false);
    // Nobody is there who could be heard.
    const bool lesson = GuideProgress::matchRuns();
    plate_->at("btn_talk").setActive(!lesson);
    if (!lesson) talk_.Init(info.usr_basic_info());
}

/// A player who comes back to his seat finds his doll still there.
void seat_panel::showAvatar() {
    // The next test counts on avatar_ being empty once the doll's node is destroyed; only then
    // does the newcomer get a doll of his own.
    if (avatar_ && avatar_->uid != uid_) avatar_->node().destroy();
    if (!avatar_) {
        avatar_ = AvatarManage::CreateAvatar(uid_);
        avatar_->PutInto(*stand_);
    }
    avatar_->PlayNormal();
}

// --- points ----------------------------------------------------------------------------------------------------------

void seat_panel::showScore(int score) {
    score_->setText(std::to_string(score));
}

void seat_panel::showAdded(int points, bool pop) {
    // Zero or less gives an empty text, which is how showAdded(0, false) wipes the number.
    added_->setValue(points > 0 ? "+" + std::to_string(points) : "");
    if (pop) pulse(added_->node(), 1.25f, .1f);
}

void seat_panel::countUp(int teamScore, int points) {
    const auto share = [points](float v) { return static_cast<int>(static_cast<float>(points) * v); };
    ny_update::Tweener(
        *this,
        [=, this](float v) {
            // The same truncated share goes to one text and leaves the other, so both add up to
            // teamScore: with 120 and 30, v = .5 shows 105 and +15.
            showScore(teamScore - points + share(v));
            showAdded(points - share(v), false);
        },
        .3f, 0,
        [=, this] {
            showAdded(0, false);
            showScore(teamScore);
        });
}

// --- the player's turn and skills ------------------------------------------------------------------------------------

void seat_panel::addTurn(int moves) {
    turns_.add_turn_ani(moves);
    if (avatar_) avatar_->PlayTurn();
}

void seat_panel::highlight(bool onTurn) {
    if (avatar_) avatar_->SetRound(onTurn);
    for (const engine::Ref<engine::Node>& picture : highlights_) picture->setActive(onTurn);
}

void seat_panel::showWin() {
    highlight(true);
    if (engine::Node* win = glow_->find("win")) win->setActive(true);
}

void seat_panel::playEnd(bool won) {
    if (avatar_) won ? avatar_->PlayWin() : avatar_->PlayLose();
}

/// What the player does not know yet he sees with nobody.
void seat_panel::hideLockedSkills() {
    bool any = false;
    for (const auto kind : {GameCommon::SkHammer, GameCommon::SkSwap}) {
        engine::Node* button = skillButton(kind);
        if (!button) continue;
        button->setActive(!GamePart::SkillLocked(kind));
        // One unlocked skill is enough to keep the row; with both locked or missing it goes too.
        any = any || button->active();
    }
    tools_->setActive(any);
}

engine::Node* seat_panel::skillButton(int kind) const {
    return tools_->find(std::to_string(kind));
}

void seat_panel::rest() {
    // The buttons stay in sight but take no press; a later showSkills can wake them again.
    for (const auto& button : tools_->children())
        if (engine::Button* skill = button->get<engine::Button>()) skill->setInteractable(false);
    tool_.button().node().setActive(false);
}

void seat_panel::showSkills(const player& info) {
    // Skills the server does not list keep their state.
    for (const auto& skill : info.skills_list())
        if (engine::Node* button = skillButton(skill.skills_kind()))
            button->need<engine::Button>().setInteractable(skill.can_use());
}

}  // namespace Game
