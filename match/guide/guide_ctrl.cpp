#include "match/guide/guide_ctrl.h"

#include <algorithm>

#include "core/hub/frame_hub.h"
#include "match_view/pulse.h"
#include "ui/touch/ny_toucher.h"

using nyFramework::ny_update;

namespace HotFixProject::Controller {

void GuideCtrl::Init() {
    toucher = child("toucher");
    hand = child("hand");
    picture_ = hand->children().front()->need<engine::Image>();
    Reset();
}

void GuideCtrl::Close() {
    BasePanelCtrl::Close();
    Reset();
}

void GuideCtrl::Reset() {
    ny_update::ClearTweener(*this);
    ny_update::RemoveUpdate(*this);
    if (hand) hand->setActive(false);
    if (touchTarget) touchTarget->destroy();
}

void GuideCtrl::SetAlpha(float a) {
    picture_->setAlpha(a);
}

void GuideCtrl::CheckClick(engine::Node& target, std::function<void()> click, bool mask) {
    if (touchTarget) touchTarget->destroy();
    toucher->setActive(true);
    toucher->need<engine::Image>().setTakesHits(mask);
    touchTarget = engine::Node::make("touch");
    touchTarget->setParent(toucher.get());
    touchTarget->setSize(target.size());
    ny_toucher::of(*touchTarget).event_down.add([click = std::move(click)](engine::Vec2) { click(); });
    hand->setActive(true);
    hand->setScale(1);
    ny_update::doUpdate(*this, [this, followed = engine::Ref(target)](float) {
        if (!followed || !touchTarget) return;
        touchTarget->setWorldPosition(followed->worldPosition());
        hand->setWorldPosition(followed->worldPosition());
    });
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
    toucher->setActive(false);
    hand->setActive(true);
    picture_->node().setLocalPosition({});
    // It comes down, slides in the middle of the time and rests at the end.
    loop(time, [finger = hand, from, to](float v) {
        if (!finger) return;
        finger->setScale(1.5f - .5f * std::min(v / .2f, 1.f));
        finger->setLocalPosition(from + (to - from) * std::clamp((v - .3f) / .4f, 0.f, 1.f));
    });
}

void GuideCtrl::loop(float seconds, std::function<void(float)> step) {
    ny_update::ClearTweener(*this);
    if (const auto tween = ny_update::Tweener(*this, std::move(step), seconds))
        tween->Play(nyFramework::ny_tweenType::LOOP);
}

}  // namespace HotFixProject::Controller
