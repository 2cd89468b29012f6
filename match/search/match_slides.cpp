#include "match/search/match_slides.h"

#include "core/hub/frame_hub.h"
#include "engine/base/clock.h"
#include "match/search/match_part.h"
#include "ui/look/sprite_manager.h"

using nyFramework::ny_update;

MatchSlides::MatchSlides(engine::Image& icon) : icon_(icon) {
    const engine::Ref<engine::Node> copy = icon.node().clone();
    copy->setParent(icon.node().parent());
    copy->setActive(false);
    coming_ = copy->need<engine::Image>();
    prepare();
}

void MatchSlides::prepare() {
    list_ = DataManager::GetConfigs<Config::data_11_MatchTxt>();
    if (list_.empty()) return;
    // Matches count on their own chances.
    count_ = static_cast<std::size_t>(engine::visualRandomInt(0, static_cast<int>(list_.size())));
    SpriteManager::GetMatchTex(list_[count_]->ID, *coming_);
}

void MatchSlides::Open() {
    stop();
    // What was shown last time would only flash up, and an empty card is no sight.
    icon_->node().parent()->setActive(false);
    if (!list_.empty()) LoadInterface();
}

void MatchSlides::Close() {
    stop();
    prepare();
}

void MatchSlides::stop() {
    ny_update::ClearLater(*this);
    if (coming_) SpriteManager::cancel_load_image(*coming_);
}

void MatchSlides::LoadInterface() {
    constexpr float SecondsEach = 1.3f;
    SpriteManager::GetMatchTex(list_[count_]->ID, *coming_, [this] {
        if (icon_) {
            icon_->setSprite(coming_->sprite());
            icon_->node().parent()->setActive(true);
            MatchPart::ins().Introducid = list_[count_]->ID;
        }
        count_ = (count_ + 1) % list_.size();
        ny_update::ClearLater(*this);  // a picture may come although it had been given up
        ny_update::doLater(
            *this, [this] { LoadInterface(); }, SecondsEach);
    });
}
