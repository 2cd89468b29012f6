/*
 * Fills four images that the constructor looks up once by their paths and hides. Each fill
 * switches them on again and then lets SpriteManager choose the pictures.
 */
#include "ui/look/head_panel.h"

#include "ui/look/sprite_manager.h"

HeadPanel::HeadPanel(engine::Node& root)
    : head_(root.at("Mask/icon").need<engine::Image>()),
      country_(root.at("country").need<engine::Image>()),
      segment_(root.at("segment").need<engine::Image>()),
      frame_(root.at("frame").need<engine::Image>()) {
    for (const engine::Ref<engine::Image>& part : {head_, country_, segment_, frame_}) part->node().setActive(false);
}

void HeadPanel::LoadInterface(const Common::UserBasicInfo* info, bool def) {
    for (const engine::Ref<engine::Image>& part : {head_, country_, segment_, frame_})
        if (part) part->node().setActive(true);
    // The default instance stands in for a missing card, so country and frame are read from
    // protobuf defaults without further checks. The head still gets the pointer itself, null
    // included.
    const Common::UserBasicInfo& card = info ? *info : Common::UserBasicInfo::default_instance();
    SpriteManager::GetPalyerHead(info, *head_);
    SpriteManager::GetCountry(card.country(), *country_);
    // A card that tells nothing of the tier keeps the badge as it is.
    if (!info)
        SpriteManager::GetSegment(0, *segment_);
    else if (card.has_level_info())
        SpriteManager::GetSegmentBySeg(card.level_info().exp(), *segment_);
    SpriteManager::GetFrame(def ? 0 : card.avatar_frame(), *frame_);
}
