/*
 * Runs tweens on the frame hub. Play ends the run before it and gives the hub two closures that
 * share ownership of the tween, so it must live in a shared_ptr; each step sends the progress
 * through Curve, if set, to _OnUpdate. tweenAlpha gathers its graphics anew on every Play.
 */
#include "ui/look/tweens.h"

#include "core/hub/frame_hub.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"

using nyFramework::ny_tweenType;
using nyFramework::ny_update;

void tweenBase::Play(Finish finish, ny_tweenType type) {
    Stop();
    const auto self = shared_from_this();
    const auto update = [self](float progress) {
        // Its object is gone: nothing is left to move, and nobody waits for the end.
        if (!self->gameObject) return self->Stop();
        self->_OnUpdate(self->Curve ? self->Curve(progress) : progress);
    };
    const auto end = [self, finish = std::move(finish)] {
        if (self->gameObject && finish) finish();
    };
    if (const nyFramework::TweenerPtr tweener = ny_update::Tweener(*this, update, duration, delay, end))
        tweener->Play(type);
}

void tweenBase::Stop() {
    ny_update::ClearTweener(*this);
}

// The type is ignored: a fade runs once.
void tweenAlpha::Play(Finish finish, ny_tweenType) {
    collect();
    tweenBase::Play(std::move(finish), ny_tweenType::ONCE);
}

void tweenAlpha::collect() {
    elements_.clear();
    // Texts first: the first of them tells where the fading begins.
    for (engine::Text* text : gameObject->collect<engine::Text>()) elements_.emplace_back(text);
    for (engine::Image* image : gameObject->collect<engine::Image>()) elements_.emplace_back(image);
}

void tweenAlpha::ResetFrom() {
    collect();
    _OnUpdate(0);
}

void tweenAlpha::MoveTo(float to, Finish finish, float time) {
    if (time > 0) duration = time;
    Play(std::move(finish));
    // Set after Play, whose collect() has just filled elements_, so From is the present alpha of
    // the first one.
    To = to;
    if (!elements_.empty()) From = elements_.front()->alpha();
}

std::shared_ptr<tweenAlpha> tweenAlpha::MOVETO(engine::Node& target, float to, float time, float delay) {
    const auto tween = std::make_shared<tweenAlpha>(target, time);
    tween->delay = delay;
    tween->MoveTo(to);
    return tween;
}

void tweenAlpha::_OnUpdate(float v) {
    // From 1 to 0, a progress of .25 gives an alpha of .75.
    for (const engine::Ref<engine::Graphic>& element : elements_)
        if (element) element->setAlpha(From + (To - From) * v);
}
