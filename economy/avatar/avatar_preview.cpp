/*
 * Shows a doll on its stand and keeps its own notes of what is tried on. SetAvatarUI starts both
 * from what the player wears; SetAvatar changes the notes first and then the figure. SetAvatarUI
 * has to run before a single piece is tried on, as there is no figure until then.
 */
#include "economy/avatar/avatar_preview.h"

#include <utility>

#include "economy/avatar/avatar_manage.h"
#include "economy/avatar/avatar_store_part.h"

AvatarPreview::AvatarPreview(engine::Node& stand, engine::Node& sparkle) : stand_(stand), sp(sparkle) {
    sparkle.setActive(false);
}

void AvatarPreview::show(engine::Ref<Game::game_avatar> doll) {
    if (avatar_) avatar_->node().destroy();
    avatar_ = doll;
    avatar_->PutInto(*stand_);
    avatar_->SetRound(true);
}

void AvatarPreview::SetAvatarUI() {
    show(AvatarManage::CreateAvatar());
    const AvatarStorePart& own = AvatarStorePart::ins();
    doll_ = own.GetSlotPart(AvatarStorePart::WholeDoll);
    avatarList.clear();
    if (!own.avatarInfo) return;
    const auto& places = own.avatarInfo->avatar_info();
    for (const auto& [type, id] : std::map(places.begin(), places.end()))
        if (const auto part = DataManager::GetConfig<Config::data_07_1_AvatarParts>(id, false)) avatarList.put(*part);
}

void AvatarPreview::SetAvatar(bool isavatar, int id, bool wear) {
    // What the player takes off may not be what he tries on here.
    if (!wear && !(isavatar ? doll_ == id : avatarList.has(id))) return;
    if (!isavatar) {
        const auto part = DataManager::GetConfig<Config::data_07_1_AvatarParts>(id);
        if (!part) return;
        wear ? avatarList.put(*part) : avatarList.remove(id);
    }
    // A single piece also ends a whole doll. If doll_ was 10001, it is 0 after this, and before is
    // 10001: the plain figure is built anew from avatarList, which already holds the change made
    // above. Only when no whole doll was there is the standing figure altered.
    const int before = std::exchange(doll_, isavatar && wear ? id : 0);
    if (doll_ > 0)
        show(AvatarManage::CreateAvatarID(id));
    else if (before > 0)
        undressWholeDoll();
    else
        wear ? avatar_->ChangePart(id) : avatar_->CancelPart(id);
    if (wear) glitter();
}

/// The plain figure comes back in the clothes that it wore.
void AvatarPreview::undressWholeDoll() {
    const auto& own = AvatarStorePart::ins().avatarInfo;
    show(AvatarManage::CraeteAvatarGen(own ? own->gender() : 0, avatarList.all()));
}

void AvatarPreview::glitter() {
    // Nothing here hides the sparkle again after the constructor, so "animation" plays the first
    // time and "animation2" after that.
    const bool again = sp.gameObject->active();
    sp.gameObject->setActive(true);
    sp.Play(again ? "animation2" : "animation");
}
