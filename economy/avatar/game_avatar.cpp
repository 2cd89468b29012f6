/*
 * Dresses a doll whose body and pictures arrive at their own times. A chosen piece waits in
 * coming_ until its pictures are loaded; wear then moves it to parts_dict and records each picture
 * in slots_dict. SetAvatar replays slots_dict and skin_ onto whatever body it gets, so pictures
 * may come before or after it. Taking off or replacing a piece goes through giveUp for what is
 * still loading and takeOff for what is worn.
 */
#include "economy/avatar/game_avatar.h"

#include <algorithm>

#include "core/tools/loger.h"
#include "economy/avatar/avatar_manage.h"
#include "ui/look/sprite_manager.h"

using nyFramework::ny_update;

namespace Game {
namespace {

constexpr int Boy = 1;
// TurnSeconds is how long PlayTurn lasts before the doll stands normally again; Shrunk is its
// scale while it is not on turn.
constexpr float TurnSeconds = 1, Above = 115, Shrunk = .8f;
constexpr std::uint32_t Lit = 0xFFFFFF, Shaded = 0x808080;

}  // namespace

void game_avatar::PutInto(engine::Node& holder) {
    node().setParent(&holder);
    node().setLocalPosition({});
    node().setActive(true);
}

// A second call replaces the body: the old node is destroyed first, if it still exists, and
// everything the avatar remembers is put on the new one.
void game_avatar::SetAvatar(engine::Node& body) {
    if (skeleton && skeleton->gameObject) skeleton->gameObject->destroy();
    skeleton = std::make_unique<ny_spineer>(body);
    body.setParent(&node());
    body.setActive(true);
    engine::Node::Frame frame = body.frame();
    frame.pivot = {.5f, .5f};
    body.setFrame(frame);
    body.setLocalPosition({0, Above});
    // SetRound may have been called while there was no body, when it could do no more than store
    // the state; here it takes effect.
    SetRound(isActive);
    PlayNormal();
    for (const auto& [id, worn] : slots_dict) SetSlot(worn.first, worn.second);
    for (const auto& [slot, picture] : skin_) skeleton->SetSlot(slot, picture);
}

// --- how it stands ---------------------------------------------------------------------------------------------------

void game_avatar::SetRound(bool active) {
    isActive = active;
    if (!skeleton || !skeleton->gameObject) return;
    skeleton->gameObject->setScale(active ? 1 : Shrunk);
    skeleton->setColor(engine::Color::hex(active ? Lit : Shaded));
}

// The animation runs once without looping, and the timer then brings back the looping stand.
void game_avatar::PlayTurn() {
    play("03", false);
    ny_update::doLater(
        timers_, [this] { PlayNormal(); }, TurnSeconds);
}

void game_avatar::play(const char* animation, bool loop) {
    if (skeleton) skeleton->Play(animation, {}, false, loop);
}

// --- what it wears ---------------------------------------------------------------------------------------------------

void game_avatar::ChangePart(int part) {
    const Part row = DataManager::GetConfig<Config::data_07_1_AvatarParts>(part);
    if (!row) return;
    // Must come before put, which would drop the waiting piece from coming_ before giveUp could
    // see what else it was to replace. What is worn stays visible until the new pictures are here.
    giveUp(row->Type);
    // Entered before the load starts, so that wear finds it even if the pictures are delivered at
    // once.
    coming_.put(*row);
    // The avatar may be destroyed while the pictures load, so the callback holds a Ref and tests
    // it.
    const auto loaded = [self = engine::Ref(this)](const Part& piece, const std::vector<engine::SpritePtr>& pictures) {
        if (self) self->wear(piece, pictures);
    };
    AvatarManage::LoadPart(part, gen, loaded, this);
}

void game_avatar::wear(const Part& part, const std::vector<engine::SpritePtr>& pictures) {
    // A piece already worn is not taken off again. For a new one, takeOff has to run before put,
    // because put forgets the old ids without resetting their slots.
    if (coming_.has(part->ID) && !parts_dict.has(part->ID)) {
        for (const std::string& type : part->Type) takeOff(parts_dict.at(type));
        parts_dict.put(*part);
    }
    coming_.remove(part->ID);
    // Its pictures may come after those of a piece that was chosen later.
    if (!parts_dict.has(part->ID)) return;
    const Config::Numbers& slots = gen == Boy ? part->SlotsBoy : part->SlotsGirl;
    // Slots and pictures belong together by index, and the shorter list ends the loop: three slots
    // with two pictures leave the third alone. A slot that already shows something keeps it.
    for (std::size_t i = 0; i < slots.size() && i < pictures.size(); ++i)
        if (const Slot slot = DataManager::GetConfig<Config::data_07_2_AvatarSlots>(slots[i]);
            slot && pictures[i] && !slots_dict.contains(slot->ID)) {
            slots_dict[slot->ID] = {slot, pictures[i]};
            SetSlot(slot, pictures[i]);
        }
}

// Its first place is enough, since giveUp and takeOff remove a piece from every place it holds.
void game_avatar::CancelPart(int part) {
    if (const Part row = DataManager::GetConfig<Config::data_07_1_AvatarParts>(part); row && !row->Type.empty())
        CancelPart(row->Type.front());
}

void game_avatar::CancelPart(const std::string& type) {
    giveUp({type});
    takeOff(parts_dict.at(type));
}

// Suppose trousers are worn on "legs" and a dress for "top" and "legs" is still loading. If a
// shirt for "top" is now chosen, the dress is dropped and the trousers go at once, as the dress
// would have replaced them. What is worn on "top" is left to the caller.
void game_avatar::giveUp(const std::vector<std::string>& places) {
    for (const std::string& place : places) {
        const Part late = DataManager::GetConfig<Config::data_07_1_AvatarParts>(coming_.at(place));
        if (!late) continue;
        coming_.remove(late->ID);
        for (const std::string& type : late->Type)
            if (std::ranges::find(places, type) == places.end()) takeOff(parts_dict.at(type));
    }
}

void game_avatar::takeOff(int part) {
    parts_dict.remove(part);
    const Part row = DataManager::GetConfig<Config::data_07_1_AvatarParts>(part);
    if (!row) return;
    Loger::Debug("重置Part；" + std::to_string(part));
    // Slots of both figures are reset, so the result doesn't depend on gen having stayed the same
    // since the piece was put on.
    for (const Config::Numbers* slots : {&row->SlotsBoy, &row->SlotsGirl})
        for (const int slot : *slots)
            if (const Slot shown = DataManager::GetConfig<Config::data_07_2_AvatarSlots>(slot)) ResetSlot(shown);
}

// Both arms share one picture: skin 3 loads "slot-skin-3-arm.png" for each of them and
// "slot-skin-3.png" for the slot "skin".
void game_avatar::ChangeSkin(int skin) {
    constexpr std::pair<const char*, const char*> parts[] = {
        {"skin", ""}, {"arm-left", "-arm"}, {"arm-right", "-arm"}, {"fist", "-fist"}, {"legs", "-legs"}};
    for (const auto& [slot, part] : parts) {
        comingSkin_.insert(slot);
        SpriteManager::load_spriteweb(
            "avatarslot", SpriteManager::iconaddress() + "slot-skin-" + std::to_string(skin) + part + ".png",
            [self = engine::Ref(this), slot = std::string(slot)](const engine::SpritePtr& picture) {
                if (!self) return;
                // Erased even when no picture came, or isDressed would stay false for good; the
                // slot then keeps what it showed.
                self->comingSkin_.erase(slot);
                if (!picture) return;
                // Kept for a body that is set later.
                self->skin_[slot] = picture;
                if (self->skeleton) self->skeleton->SetSlot(slot, picture);
            },
            this);
    }
}

void game_avatar::SetSlot(const Slot& slot, const engine::SpritePtr& picture) {
    if (skeleton) skeleton->SetSlot(slot->slotName, picture);
}

// Forgotten even without a body, so that SetAvatar doesn't bring the picture back.
void game_avatar::ResetSlot(const Slot& slot) {
    slots_dict.erase(slot->ID);
    if (!skeleton) return;
    Loger::Debug("重置Slot:" + slot->slotName);
    skeleton->ResetSlot(slot->slotName);
}

}  // namespace Game
