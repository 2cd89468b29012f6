/*
 * Starts skeletal and animator states and passes on their completion. A player shares a slot for
 * its finish with the running animation, so the call survives the player; timed finishes go
 * through ny_update under the player's key instead. The list runner chains its animations by
 * starting the next one from each completion.
 */
#include "ui/look/ny_spineer.h"

#include <utility>

#include "core/hub/frame_hub.h"
#include "core/tools/loger.h"
#include "engine/elements/skeleton.h"

using nyFramework::ny_update;

ny_spineer::ny_spineer(engine::Node& target) : gameObject(target), graphic(target.get<engine::SkeletonGraphic>()) {
    if (!graphic) Loger::Error(target.name() + " has no skeleton");
}

void ny_spineer::play(const std::string& name, bool loop) {
    graphic->play(name, loop, [complete = onComplete] {
        // The slot is emptied before the call, so a finish runs once even in a loop, and one that
        // sets a new finish does not lose it.
        if (const Finish finish = std::exchange(*complete, nullptr)) finish();
    });
}

void ny_spineer::Play(const std::string& name, Finish finish, bool clear, bool loop) {
    if (!graphic) return;
    if (clear) {
        graphic->resetToSetup();
        graphic->advance(0);
    }
    play(name, loop);
    // Without a finish this still empties the slot, so one left from an earlier animation is
    // dropped.
    SetOnComplete(std::move(finish));
}

std::unique_ptr<ny_spineer> ny_spineer::Play(engine::Node& target, const std::string& name, Finish finish) {
    auto player = std::make_unique<ny_spineer>(target);
    player->Play(name, std::move(finish));
    return player;
}

void ny_spineer::Play(const std::string& name, float seconds, Finish finish) {
    if (!graphic) return;
    play(name, true);
    if (!finish) return;
    // By its key, not by its address: the call and the object may outlive this player.
    if (!std::exchange(clearsWithObject_, true))
        gameObject->onDestroy([key = engine::Key(*this)] { ny_update::ClearLater(key); });
    ny_update::doLater(*this, std::move(finish), seconds);
}

void ny_spineer::clear() {
    if (graphic) graphic->resetToSetup();
    ny_update::ClearLater(*this);
    SetOnComplete(nullptr);
}

void ny_spineer::setColor(const engine::Color& color) {
    if (graphic) graphic->setColor(color);
}

void ny_spineer::SetSlot(const std::string& slot, engine::SpritePtr picture) {
    if (!graphic || !graphic->hasSlot(slot)) return Loger::Error("没有Slot:" + slot);
    graphic->replaceSlotPicture(slot, std::move(picture));
    replaced_.insert(slot);
}

void ny_spineer::ResetSlot(const std::string& slot) {
    // The name stays in the set, so ClearSlots can walk it while calling this.
    if (graphic && replaced_.contains(slot)) graphic->giveBackSlotPicture(slot);
}

void ny_spineer::ClearSlots() {
    for (const std::string& slot : replaced_) ResetSlot(slot);
}

// --- animator --------------------------------------------------------------------------------------------------------

void ny_animator::Play(const std::string& state, float speed, float offset) {
    // Backwards with offset .25 begins at .75 of the state.
    if (animator) animator->play(state, speed < 0 ? 1 - offset : offset, speed);
}

void ny_animator::Stop() {
    if (animator) animator->play(animator->playing(), animator->normalizedTime(), 0);
}

// --- lists of animations ---------------------------------------------------------------------------------------------

void spine_runer::play(std::size_t index) {
    if (index >= Anis.size()) return finish();
    // A reference, because the component may be gone when the animation ends.
    const engine::Ref<spine_runer> self = this;
    node().need<engine::SkeletonGraphic>().play(Anis[index], false, [self, index] {
        if (self) self->play(index + 1);
    });
}

void spine_runer::finish() {
    if (sp_type == "once") return node().destroy();
    // With an empty list, "loop" would otherwise go from here to play and back without end.
    if (Anis.empty()) return;
    if (sp_type == "loop") return play(0);
    if (sp_type == "loop_end") node().need<engine::SkeletonGraphic>().play(Anis.back(), true);
}
