/*
 * Turns the pointer's events into signals in canvas units. Drag events only store the newest
 * position in now_; update() passes the way since the last step on as one event_move. The end of a
 * drag tells what is left of the way before event_up, so listeners have had the whole movement by
 * then.
 */
#include "ui/touch/ny_toucher.h"

#include "engine/elements/pointer.h"
#include "engine/scene/world.h"

namespace {

constexpr float ShortestRest = .1f;

}  // namespace

ny_toucher& ny_toucher::of(engine::Node& node) {
    if (ny_toucher* existing = node.get<ny_toucher>()) return *existing;
    return node.add<ny_toucher>();
}

float ny_toucher::ScreenH() {
    return engine::World::instance().canvasSize().y;
}

engine::Vec2 ny_toucher::ViewToCanvas(engine::Vec2 pixels) {
    return pixels * (1 / engine::PointerRouter::instance().scale());
}

void ny_toucher::created() {
    using Kind = engine::PointerHandler::Kind;
    using Event = engine::PointerEvent;
    engine::PointerHandler* existing = node().get<engine::PointerHandler>();
    engine::PointerHandler& handler = existing ? *existing : node().add<engine::PointerHandler>();
    handler.listen(Kind::Down, [this](const Event& event) {
        pressPos = ViewToCanvas(event.press);
        event_down.raise(ViewToCanvas(event.position));
    });
    handler.listen(Kind::DragBegin, [this](const Event& event) {
        pressPos = ViewToCanvas(event.press);
        // Equal positions make the first step start here: the way from the press to this point is
        // not told as movement.
        beginPos = lastPos = now_ = ViewToCanvas(event.position);
        still_ = 0;
        event_mBegin.raise(beginPos);
    });
    handler.listen(Kind::Drag, [this](const Event& event) { now_ = ViewToCanvas(event.position); });
    handler.listen(Kind::DragEnd, [this](const Event& event) {
        // Has to be read before tellStep(), which sets still_ back to zero if the finger has
        // moved.
        rested = still_ > ShortestRest;
        leaving = true;
        tellStep();
        leaving = false;
        event_up.raise(ViewToCanvas(event.position));
    });
    handler.listen(Kind::Up, [this](const Event&) { event_pUp.raise(); });
    handler.listen(Kind::Exit, [this](const Event&) { event_exit.raise(); });
}

void ny_toucher::update(float seconds) {
    still_ += seconds;
    tellStep();
}

void ny_toucher::tellStep() {
    // Without movement still_ goes on growing, which is how a rest is noticed.
    if (now_ == lastPos) return;
    deltaPos = now_ - lastPos;
    lastPos = now_;
    still_ = 0;
    event_move.raise(deltaPos);
}
