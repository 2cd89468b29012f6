#include "lobby/frame/home_pages.h"

#include <utility>

#include "ui/look/ny_spineer.h"
#include "ui/touch/util_button.h"

namespace {

/// The puppets of the play buttons and the letters that their animations begin with.
constexpr struct {
    const char *node, *letter;
} buttons[] = {{"btn_1v1/anmition", "A"}, {"btn_multiplayer/anmition", "B"}};

/// The invitations come with the rooms; until then two lights share the middle.
void leaveOutInvitations(engine::Node& content, engine::Node& lights) {
    content.at("item3").destroy();
    lights.at("light2").destroy();
    lights.at("btn_light2").destroy();
    constexpr float HalfPitch = 28;
    lights.setLocalPosition(lights.localPosition() + engine::Vec2{HalfPitch, 0});
}

}  // namespace

HomePages::HomePages(engine::Node& panel)
    : content_(panel.at("ScrollView/Viewport/Content")), lights_(panel.at("slider")) {
    leaveOutInvitations(*content_, *lights_);
    auto& rect = panel.at("ScrollView").add<engine::ScrollRect>();
    rect.content = content_;
    rect.horizontal = true;
    rect.vertical = false;
    scrollPage = std::make_unique<ScrollPage>(rect, [this](int page) { shown(page); });
    for (int page = 0; page < static_cast<int>(content_->children().size()); ++page)
        Util_Button::Register(lights_->at("btn_light" + std::to_string(page)).need<engine::Button>(),
                              [this, page] { scrollPage->MoveTo(page); });
}

void HomePages::shown(int page) {
    for (int i = 0; i < static_cast<int>(content_->children().size()); ++i) {
        const std::string light = "light" + std::to_string(i);
        lights_->at(light).at("light").setActive(i == page);
        lights_->at("btn_" + light).need<engine::Button>().setInteractable(i != page);
        content_->children().at(static_cast<std::size_t>(i))->at("Mune/text").setActive(false);
    }
    comeIn(*content_->children().at(static_cast<std::size_t>(page)));
}

void HomePages::ResetPage() {
    for (const auto& page : content_->children()) comeIn(*page);
}

void HomePages::comeIn(engine::Node& page) {
    engine::Node& menu = page.at("Mune");
    const engine::Ref<engine::Node> caption = menu.at("text");
    caption->setActive(false);
    playThenWait(menu.at("anmition"), "", "00", [caption] { caption->setActive(true); });
    for (const auto& button : buttons)
        if (engine::Node* puppet = menu.find(button.node)) playThenWait(*puppet, button.letter, "00");
}

void HomePages::playThenWait(engine::Node& puppet, const std::string& letter, const char* first,
                             std::function<void()> arrived) {
    ny_spineer(puppet).Play(letter + first,
                            [node = engine::Ref<engine::Node>(puppet), letter, arrived = std::move(arrived)] {
                                if (arrived) arrived();
                                ny_spineer(*node).Play(letter + "02", {}, true, true);
                            });
}
