/*
 * Runs the hand, the speech bubbles and the touch blocker of a tutorial overlay. CheckClick and
 * CheckMoveStar point at something, listen for the player's touches and report back through a
 * callback. Two sets of timers keep the parts apart: moving_ drives the hand, typing_ the text.
 * Init has to come first, as it looks up the nodes; Reset takes back what a step has set up, and
 * Close calls it. The busy condition only hides the panel and resets nothing.
 */
#include "match/guide/guide_ctrl.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <memory>

#include "board/session/board_points.h"
#include "board/session/game_part.h"
#include "board/session/game_swaper.h"
#include "core/content/config_rows.h"
#include "core/content/data_manager.h"
#include "core/content/text_manage.h"
#include "core/tools/loger.h"
#include "engine/base/characters.h"
#include "engine/elements/text.h"
#include "match_view/pulse.h"
#include "ui/touch/ny_toucher.h"

using nyFramework::ny_update;

namespace HotFixProject::Controller {
namespace {

/// The beginning of a text, with as many lines as the whole will have: what is written already stays where it is.
std::string beginning(const std::string& text, std::size_t end, const engine::Text& label) {
    const auto height = [&label](const std::string& part) {
        return label.preferredHeight(part, label.node().size().x);
    };
    std::string written = text.substr(0, end);
    // A word that will stand in the next line begins there.
    const std::size_t word = written.rfind(' ') + 1;
    // Measures up to the end of the word being written. If the whole word does not fit into the
    // line, it is moved down now and not halfway: of "go home", the beginning "go h" gets its
    // break before the "h" when "home" will not fit.
    if (height(text.substr(0, text.find(' ', end))) > height(text.substr(0, word))) written.insert(word, "\n");
    const float line = height("");
    // Half a line of tolerance takes up rounding. With lines of 30 and 60 missing, two breaks are
    // added, and the loop ends at 0.
    float missing = height(text) - height(written);
    for (; missing > line / 2; missing -= line) written += '\n';
    return written;
}

}  // namespace

void GuideCtrl::Init() {
    toucher = child("toucher");
    tips = child("tips");
    hand = child("hand");
    picture_ = hand->children().front()->need<engine::Image>();
    Reset();
}

void GuideCtrl::Open() {
    BasePanelCtrl::Open();
    giveWay();
}

void GuideCtrl::Close() {
    BasePanelCtrl::Close();
    Reset();
}

void GuideCtrl::HideWhile(std::function<bool()> busy) {
    busy_ = std::move(busy);
    // Runs under the panel itself and not under moving_, so Reset does not stop the asking.
    ny_update::doUpdate(*this, [this](float) { giveWay(); });
}

void GuideCtrl::giveWay() {
    if (gameObject) gameObject->setActive(isOpen && !busy_());
}

void GuideCtrl::Reset() {
    moving_.clear();
    swipe_.clear();
    // It does not belong to the panel's nodes, so it is emptied even when they are gone; otherwise
    // finish could still be called after a Reset.
    Game::game_swaper::OnSwapSuc = nullptr;
    if (!gameObject) return;
    ShowTips(-1);
    hand->setActive(false);
    if (touchTarget) touchTarget->destroy();
}

void GuideCtrl::SetAlpha(float a) {
    picture_->setAlpha(a);
}

void GuideCtrl::SetToucher(bool on) {
    if (toucher) toucher->setActive(on);
}

// --- bubbles ---------------------------------------------------------------------------------------------------------

void GuideCtrl::ShowTips(int step) {
    // Comes first, or the old tween would go on writing into its bubble.
    typing_.clear();
    if (!tips) return;
    const std::string wanted = "guide_" + std::to_string(step);
    for (const auto& bubble : tips->children()) bubble->setActive(bubble->name() == wanted);
    engine::Node* bubble = tips->find(wanted);
    const auto row = bubble ? DataManager::GetConfig<Config::data_12_Guide>(step) : nullptr;
    if (row) type(*bubble, TextManaage::GetTextInfo(row->tipsID));
}

void GuideCtrl::ShowTips(const std::string& text, bool left, float y) {
    constexpr float MiddleOfTheBubble = 119;
    if (text.empty() || !tips) return;
    engine::Node& bubble = tips->at(left ? "guide_left" : "guide_right");
    bubble.setLocalPosition({bubble.localPosition().x, y + MiddleOfTheBubble});
    bubble.setActive(true);
    typing_.clear();
    type(bubble, text);
}

void GuideCtrl::type(engine::Node& bubble, const std::string& text) {
    // The last one is the text's end.
    const std::vector<std::size_t> starts = engine::characterStarts(text);
    engine::Text& letters = bubble.at("Text").need<engine::Text>();
    // Each language begins at its own side.
    letters.setText(text);
    // The direction is read from the letters, so the whole text must be set before this.
    engine::Text::Style style = letters.style();
    style.align = letters.readsRightToLeft() ? engine::Text::Align::Right : engine::Text::Align::Left;
    letters.setStyle(style);
    const auto write = [=, label = engine::Ref(letters)](float v) {
        // v runs from 0 to 1 and picks the start of a character, so none is cut in two: of 10
        // characters, 0.5 shows five. A long text takes no more time than a short one.
        const auto written = static_cast<std::size_t>(static_cast<float>(starts.size() - 1) * v);
        if (label) label->setText(beginning(text, starts[written], *label));
    };
    // The tween begins in the next frame only.
    write(0);
    ny_update::Tweener(typing_, write, 1);
}

// --- the hand --------------------------------------------------------------------------------------------------------

void GuideCtrl::CheckClick(engine::Node& target, std::function<void()> click, bool mask) {
    constexpr float HandHeight = 120;
    if (touchTarget) touchTarget->destroy();
    SetToucher(true);
    toucher->need<engine::Image>().setTakesHits(mask);
    touchTarget = engine::Node::make("touch");
    touchTarget->setParent(toucher.get());
    touchTarget->setSize(target.size());
    ny_toucher::of(*touchTarget).event_down.add([click = std::move(click)](engine::Vec2) { click(); });
    hand->setActive(true);
    hand->setScale(1);
    const auto follow = [this, followed = engine::Ref(target)](float) {
        if (!followed || !touchTarget) return;
        const engine::Vec2 place = followed->worldPosition();
        touchTarget->setWorldPosition(place);
        hand->setWorldPosition(place);
        // Below the screen's edge nobody would see more than a fingertip.
        const bool atTheEdge = place.y < HandHeight - ny_toucher::ScreenH() / 2;
        hand->setScale({1, atTheEdge ? -1.f : 1.f});
    };
    follow(0);
    ny_update::doUpdate(moving_, follow);
    play_touch();
}

void GuideCtrl::play_touch() {
    constexpr float Depth = 50;
    loop(1, [finger = engine::Ref(picture_->node())](float v) {
        if (finger) finger->setLocalPosition({0, -Depth * Game::thereAndBack(v)});
    });
}

void GuideCtrl::PlayDrag(engine::Vec2 from, engine::Vec2 to, float time) {
    Open();
    hand->setActive(true);
    // play_touch may have left the picture off its place.
    picture_->node().setLocalPosition({});
    // It comes down, slides in the middle of the time and rests at the end.
    loop(time, [finger = hand, from, to](float v) {
        if (!finger) return;
        // In a loop of 2 seconds the hand shrinks from 1.5 to 1 within the first 0.4, slides from
        // 0.6 to 1.4 and then stays until the loop begins again.
        finger->setScale(1.5f - .5f * std::min(v / .2f, 1.f));
        finger->setLocalPosition(from + (to - from) * std::clamp((v - .3f) / .4f, 0.f, 1.f));
    });
}

void GuideCtrl::loop(float seconds, std::function<void(float)> step) {
    ny_update::ClearTweener(moving_);
    // As it begins, from this frame on.
    step(0);
    if (const auto tween = ny_update::Tweener(moving_, std::move(step), seconds))
        tween->Play(nyFramework::ny_tweenType::LOOP);
}

// --- a swap ----------------------------------------------------------------------------------------------------------

engine::Vec2 GuideCtrl::placeOf(Game::cell at) {
    constexpr float BoardBelowMiddle = 195;
    const Game::board_point point = Game::posToPoint(at);
    return {point.x, point.y - BoardBelowMiddle};
}

void GuideCtrl::CheckMoveStar(Game::cell a, Game::cell b, bool fromBoth, std::function<void()> finish) {
    constexpr float LoopSeconds = 2;
    PlayDrag(placeOf(a), placeOf(b), LoopSeconds);
    SetToucher(true);
    toucher->need<engine::Image>().setTakesHits(true);

    /// How far the finger has come from one tile towards the other.
    struct Drag {
        engine::Vec2 way{};
        float done = 0;
    };
    const auto drag = std::make_shared<Drag>();
    ny_toucher& touches = ny_toucher::of(*toucher);
    swipe_ = {touches.event_down.hear([=](engine::Vec2 position) {
                  // Moves the origin from the corner to the middle of the screen, as placeOf has
                  // it: (375, half the height) becomes (0, 0).
                  const engine::Vec2 finger = position - engine::Vec2{375, ny_toucher::ScreenH() / 2};
                  Loger::Debug(fmt::format("检测移动:({}, {}) ({}, {})", position.x, position.y, finger.x, finger.y));
                  const auto touched = [finger](Game::cell tile) {
                      constexpr float Near = 50;
                      const engine::Vec2 off = finger - placeOf(tile);
                      return std::abs(off.x) < Near && std::abs(off.y) < Near;
                  };
                  const bool first = touched(a);
                  *drag = {};
                  // The drag has been emptied by now: after a touch elsewhere its way stays zero,
                  // and the moves that follow add up to nothing.
                  if (!first && !(fromBoth && touched(b))) return;
                  const Game::cell from = first ? a : b, to = first ? b : a;
                  drag->way = {static_cast<float>(to.x - from.x), static_cast<float>(to.y - from.y)};
                  Game::game_swaper::Start(GamePart::GetStar(from.x, from.y));
                  Loger::Debug("移动开始");
              }),
              touches.event_move.hear([=](engine::Vec2 step) {
                  // Only what leads to the other tile counts: its neighbours may fit, too, and would spoil the lesson.
                  const float before = drag->done;
                  // Adds the step's share along the way, but does not go back beyond the start.
                  // With a way of (1, 0) a step of (10, 5) counts as (10, 0), and a following
                  // (-15, 0) takes only those 10 back.
                  drag->done = std::max(0.f, before + step.x * drag->way.x + step.y * drag->way.y);
                  const engine::Vec2 counted = drag->way * (drag->done - before);
                  Game::game_swaper::Move({counted.x, counted.y});
              })};
    // Replaces any former callback. finish waits for the swapper's success, not for the end of the
    // touch.
    Game::game_swaper::OnSwapSuc = [finish = std::move(finish)](const auto&, const auto&) {
        Loger::Debug("移动成功");
        finish();
    };
}

}  // namespace HotFixProject::Controller
