/*
 * Lists the season's closing rewards, one pack for each big tier. Every opening clears the list
 * and rebuilds it from the current season's row. A pack chooses its own height while it is filled,
 * so place can stack the packs only after all have been added.
 */
#include "lobby/ladder/season_ctrl.h"

#include "core/content/content_ids.h"
#include "core/content/number_cells.h"
#include "core/content/text_manage.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "progress/season_part.h"
#include "ui/look/sprite_manager.h"
#include "ui/touch/util_button.h"

namespace HotFixProject::Controller {

void SeasonCtrl::Init() {
    engine::Node& content = child("ScrollView/Viewport/Content");
    packs_ = std::make_unique<ScrollView_General<Pack>>(content, &child("ScrollView/Viewport/item"), &content);
    Util_Button::Register(control<engine::Button>("bg/close"), [this] { Close(); });
}

/// Each time anew: another season may have begun.
void SeasonCtrl::Open() {
    ClosableCtrl::Open();
    // The list is missing until Init has made it.
    if (packs_) LoadReword();
}

void SeasonCtrl::LoadReword() {
    packs_->Clear();
    const auto row = SeasonPart::ins().rewards();
    // Without a row for the season the list stays empty, and the layout is not touched.
    if (!row) return;
    for (const Config::Numbers& pack : row->Rewards) {
        const std::shared_ptr<Pack> cell = packs_->Add();
        // The cell's Count serves as the big tier, so the order of the rewards decides which name
        // and icon a pack gets.
        cell->Init(cell->Count, Config::numberIn(pack, 1));
    }
    place();
    packs_->SetResetRect(false);
}

void SeasonCtrl::place() {
    constexpr float Gap = 20;
    engine::Node& content = child("ScrollView/Viewport/Content");
    // Starting at minus one gap cancels the one too many that the loop adds. Packs of 240 and 365
    // give -20 + 260 + 385 = 625.
    float height = -Gap;
    for (const auto& pack : packs_->items()) height += pack->gameObject->size().y + Gap;
    content.setSize({content.size().x, height});
    // Stacks upwards from the lower edge, measured from the centre. In a height of 625 the first
    // pack of 240 is centred at -312.5 + 120 = -192.5.
    float lower = -height / 2;
    for (const auto& pack : packs_->items()) {
        const float own = pack->gameObject->size().y;
        pack->gameObject->setLocalPosition({0, lower + own / 2});
        lower += own + Gap;
    }
}

void SeasonCtrl::Pack::Awake() {
    rewards_ = std::make_unique<SeasonPack>(gameObject->at("Content"), gameObject->at("item"));
    rewards_->setView().paddingleft = 26;
    rewards_->setView().paddingtop = 70;
}

void SeasonCtrl::Pack::Init(int bigTier, int gift) {
    constexpr int FirstName = 128_text;
    constexpr std::size_t InARow = 4;
    constexpr float Low = 240, High = 365;
    TextManaage::SetTextInfo(FirstName + bigTier, gameObject->at("title").need<engine::Text>());
    SpriteManager::GetBigSegment(bigTier, gameObject->at("icon").need<engine::Image>());
    // More than four rewards need a second row: a result of 4 keeps bg1 and a height of 240, while
    // 5 switches to bg2 and 365.
    const bool high = rewards_->show(gift) > InARow;
    gameObject->at("bg1").setActive(!high);
    gameObject->at("bg2").setActive(high);
    gameObject->setSize({gameObject->size().x, high ? High : Low});
}

}  // namespace HotFixProject::Controller
