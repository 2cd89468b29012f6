/*
 * Shows the pictures of the configured rows in turn, from a random one on. Each finished load
 * moves count_ on and sets a timer for the next load, so the chain keeps itself going until Close.
 */
#include "match/match_slides.h"

#include "core/frame_hub.h"
#include "core/random/ny_random.h"
#include "match/match_part.h"
#include "ui/sprite_manager.h"

using nyFramework::ny_update;

void MatchSlides::Open() {
    Close();
    list_ = DataManager::GetConfigs<Config::data_11_MatchTxt>();
    if (list_.empty()) return;
    // The topmost draws round up to the bound.
    count_ = static_cast<std::size_t>(ny_Random::ins().RangeInt(0, static_cast<int>(list_.size()))) % list_.size();
    MatchPart::ins().Introducid = list_[count_]->ID;
    LoadInterface();
}

void MatchSlides::Close() {
    // The chain waits either in the timer or in a load, so both have to be cancelled.
    ny_update::ClearLater(*this);
    if (icon_) SpriteManager::cancel_load_image(*icon_);
}

void MatchSlides::LoadInterface() {
    constexpr float SecondsEach = 1.3f;
    SpriteManager::GetMatchTex(list_[count_]->ID, *icon_, [this] {
        // With 3 rows, index 2 is followed by 0.
        count_ = (count_ + 1) % list_.size();
        ny_update::doLater(
            *this, [this] { LoadInterface(); }, SecondsEach);
    });
}
