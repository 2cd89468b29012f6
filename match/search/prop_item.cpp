/*
 * Draws a prop's card and keeps it in step with its list. Presses go out as events with the prop's
 * id, and events that come in are compared with that id to choose, refresh or mark the card. Awake
 * has to run before Init, because choose needs the tweens and the resting place.
 */
#include "match/search/prop_item.h"

#include <string>

#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "ui/look/sprite_manager.h"
#include "ui/touch/util_button.h"

namespace {

constexpr float Seconds = .1f;
/// By quality, from 1 on.
constexpr const char* locks[] = {"bg/lock_jin", "bg/lock_yin", "bg/lock_tong", "bg/lock_zi"};

}  // namespace

void PropItem::Awake() {
    engine::Node& card = gameObject->at("bg");
    // Read before any tween has moved the card; each later rise is measured from here.
    restPlace_ = card.localPosition();
    scale_ = std::make_shared<tweenScale>(card, Seconds);
    place_ = std::make_shared<tweenPosition>(card, Seconds);
    constexpr struct {
        const char *path, *event;
    } buttons[] = {{"", Chosen}, {"play", Play}, {"buy", Buy}, {"bg/details", Details}};
    for (const auto& button : buttons)
        Util_Button::Register(gameObject->at(button.path).need<engine::Button>(),
                              [this, event = button.event] { SendEvent(event, data_.id); });
}

void PropItem::Init(const PropData& prop) {
    data_ = prop;
    info_ = DataManager::GetConfig<Config::data_01_Prop>(prop.id);
    SpriteManager::GetPropBg(prop.id, gameObject->at("bg").need<engine::Image>());
    SpriteManager::GetProp(prop.id, gameObject->at("bg/icon").need<engine::Image>());
    choose(false);
    LoadUIData();
}

bool PropItem::isLocked() const {
    return data_.lockup && info_->free != 1;
}

bool PropItem::canPlay() const {
    return data_.number > 0 || info_->free == 1;
}

void PropItem::LoadUIData() {
    const auto show = [this](const char* path, bool shown) { gameObject->at(path).setActive(shown); };
    gameObject->at("bg/number/Text").need<engine::Text>().setText(std::to_string(data_.number));
    show("bg/icon", !isLocked());
    show("bg/number", !isLocked() && info_->free != 1);
    show("bg/lock", isLocked());
    // A locked prop of quality 2 shows the second mark only; an unlocked one shows none.
    for (int i = 0; i < static_cast<int>(std::size(locks)); ++i) show(locks[i], isLocked() && info_->Quality == i + 1);
    if (chosen_) showButtons();
}

void PropItem::showButtons() {
    gameObject->at("bg/details").setActive(chosen_);
    // A chosen card with three pieces offers play, and one with none of a prop that is not free
    // offers buy. Once taken, play is gone.
    btn_paly().setActive(chosen_ && canPlay() && !taken_);
    gameObject->at("buy").setActive(chosen_ && !canPlay());
}

void PropItem::choose(bool chosen) {
    constexpr float Rise = .05f;
    chosen_ = chosen;
    scale_->MoveTo(chosen ? engine::Vec2{1.05f, 1.1f} : engine::Vec2{1, 1});
    // A card 200 high rises by 10.
    place_->MoveTo(restPlace_ + engine::Vec2{0, chosen ? gameObject->at("bg").size().y * Rise : 0});
    showButtons();
}

void PropItem::ReceiveEvent(const std::string& event, const engine::Data& data) {
    if (!info_) return;
    const bool own = data.integer() == data_.id;
    if (event == Chosen) {
        // Pressing a locked card leaves it as it is, while the card chosen before still sinks
        // back.
        if (!own || !isLocked()) choose(own);
    } else if (event == Changed && own) {
        // If the part no longer knows the prop, the last data stay.
        if (const PropData* now = PropPart::ins().GetProp(data_.id)) data_ = *now;
        LoadUIData();
    } else if (event == Taken) {
        taken_ = own;
        showButtons();
    }
}
