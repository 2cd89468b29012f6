#include "economy/avatar/game_avatar.h"

#include <algorithm>

#include "core/tools/loger.h"
#include "economy/avatar/avatar_manage.h"

using nyFramework::ny_update;

namespace Game {
namespace {

constexpr int Boy = 1;
constexpr float TurnSeconds = 1, Above = 115, Shrunk = .8f;
constexpr std::uint32_t Lit = 0xFFFFFF, Shaded = 0x808080;

void remove(std::map<std::string, int>& places, int part) {
    std::erase_if(places, [part](const auto& place) { return place.second == part; });
}

}  // namespace

void game_avatar::PutInto(engine::Node& holder) {
    node().setParent(&holder);
    node().setLocalPosition({});
    node().setActive(true);
}

void game_avatar::SetAvatar(engine::Node& body) {
    if (skeleton && skeleton->gameObject) skeleton->gameObject->destroy();
    skeleton = std::make_unique<ny_spineer>(body);
    body.setParent(&node());
    body.setActive(true);
    engine::Node::Frame frame = body.frame();
    frame.pivot = {.5f, .5f};
    body.setFrame(frame);
    body.setLocalPosition({0, Above});
    SetRound(isActive);
    PlayNormal();
    for (const auto& [id, worn] : slots_dict) SetSlot(worn.first, worn.second);
}

// --- how it stands ---------------------------------------------------------------------------------------------------

void game_avatar::SetRound(bool active) {
    isActive = active;
    if (!skeleton || !skeleton->gameObject) return;
    skeleton->gameObject->setScale(active ? 1 : Shrunk);
    skeleton->setColor(engine::Color::hex(active ? Lit : Shaded));
}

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
    // Whatever was to come to these places comes no more.
    for (const std::string& type : row->Type) {
        if (const auto other = coming_.find(type); other != coming_.end()) remove(coming_, other->second);
        coming_[type] = part;
    }
    AvatarManage::LoadPart(
        part, gen, [self = engine::Ref(this)](const Part& loaded, const std::vector<engine::SpritePtr>& pictures) {
            if (self) self->wear(loaded, pictures);
        });
}

void game_avatar::wear(const Part& part, const std::vector<engine::SpritePtr>& pictures) {
    const bool wanted = std::ranges::any_of(coming_, [&](const auto& place) { return place.second == part->ID; });
    remove(coming_, part->ID);
    if (!wanted) return;
    for (const std::string& type : part->Type) {
        if (const auto worn = parts_dict.find(type); worn != parts_dict.end() && worn->second == part->ID) return;
        takeOff(type);
        parts_dict[type] = part->ID;
    }
    const Config::Numbers& slots = gen == Boy ? part->SlotsBoy : part->SlotsGirl;
    for (std::size_t i = 0; i < slots.size() && i < pictures.size(); ++i)
        if (const Slot slot = DataManager::GetConfig<Config::data_07_2_AvatarSlots>(slots[i]); slot && pictures[i]) {
            slots_dict[slot->ID] = {slot, pictures[i]};
            SetSlot(slot, pictures[i]);
        }
}

void game_avatar::CancelPart(int part) {
    if (const Part row = DataManager::GetConfig<Config::data_07_1_AvatarParts>(part); row && !row->Type.empty())
        CancelPart(row->Type.front());
}

void game_avatar::CancelPart(const std::string& type) {
    if (const auto other = coming_.find(type); other != coming_.end()) remove(coming_, other->second);
    takeOff(type);
}

void game_avatar::takeOff(const std::string& type) {
    const auto worn = parts_dict.find(type);
    if (worn == parts_dict.end()) return;
    const int id = worn->second;
    remove(parts_dict, id);
    const Part part = DataManager::GetConfig<Config::data_07_1_AvatarParts>(id);
    if (!part) return;
    Loger::Debug("重置Part；" + std::to_string(id));
    for (const Config::Numbers* slots : {&part->SlotsBoy, &part->SlotsGirl})
        for (const int slot : *slots)
            if (const Slot row = DataManager::GetConfig<Config::data_07_2_AvatarSlots>(slot)) ResetSlot(row);
}

void game_avatar::SetSlot(const Slot& slot, const engine::SpritePtr& picture) {
    if (skeleton) skeleton->SetSlot(slot->slotName, picture);
}

void game_avatar::ResetSlot(const Slot& slot) {
    slots_dict.erase(slot->ID);
    if (!skeleton) return;
    Loger::Debug("重置Slot:" + slot->slotName);
    skeleton->ResetSlot(slot->slotName);
}

}  // namespace Game
