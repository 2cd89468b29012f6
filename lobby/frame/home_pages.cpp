/*
 * Runs the pages of the home screen: scrolling, the lights below them and the entrance of the
 * puppets. The table of ways says which button stands on which page, what match it starts and
 * which animations it uses. A light's button moves the ScrollPage, which reports the page back to
 * shown; that sets the lights and lets the page come in. The gates are asked anew at each
 * entrance, so ResetPage is enough to show that one has opened.
 */
#include "lobby/frame/home_pages.h"

#include <utility>

#include "progress/unlock_part.h"
#include "ui/look/ny_spineer.h"
#include "ui/touch/util_button.h"

namespace {

// The first number is the place of the page under Content. A way with a gate needs a closed letter
// as well: the button for four plays B00 and then B02 while open, C00 and then C02 while closed,
// and B03 when pressed.
constexpr WayIntoMatch allWays[] = {
    {0, "btn_1v1", Common::GptIntegral, 2, "A"},
    {0, "btn_multiplayer", Common::GptIntegral, 4, "B", "C", UnLockPart::MatchOfFour},
    {1, "btn_1v1", Common::GptCoin, 2, "A", "D", UnLockPart::CoinMatch},
    {2, "btn_1v1", Common::GptInvitation, 2, "A"},
};

/// Plays an animation once, and then the one for waiting.
void playThenWait(engine::Node& puppet, const std::string& letter, const char* first,
                  std::function<void()> arrived = {}) {
    // The callback runs after this function has returned, so it holds its own reference to the
    // node and its own copy of the letter.
    ny_spineer(puppet).Play(letter + first,
                            [node = engine::Ref<engine::Node>(puppet), letter, arrived = std::move(arrived)] {
                                if (arrived) arrived();
                                ny_spineer(*node).Play(letter + "02", {}, true, true);
                            });
}

}  // namespace

HomePages::HomePages(engine::Node& panel)
    : content_(panel.at("ScrollView/Viewport/Content")), lights_(panel.at("slider")) {
    auto& rect = panel.at("ScrollView").add<engine::ScrollRect>();
    rect.content = content_;
    rect.horizontal = true;
    rect.vertical = false;
    // Made once the rect has its content and direction; its callback works on content_ and
    // lights_, which are set by then.
    scrollPage = std::make_unique<ScrollPage>(rect, [this](int page) { shown(page); });
    for (int page = 0; page < static_cast<int>(content_->children().size()); ++page)
        Util_Button::Register(lights_->at("btn_light" + std::to_string(page)).need<engine::Button>(),
                              [this, page] { scrollPage->MoveTo(page); });
}

std::span<const WayIntoMatch> HomePages::ways() {
    return allWays;
}

engine::Node& HomePages::buttonOf(const WayIntoMatch& way) const {
    return content_->children().at(static_cast<std::size_t>(way.page))->at("Mune").at(way.button);
}

void HomePages::pressed(const WayIntoMatch& way) const {
    playThenWait(buttonOf(way).at("anmition"), way.letter, "03");
}

void HomePages::shown(int page) {
    for (int i = 0; i < static_cast<int>(content_->children().size()); ++i) {
        const std::string light = "light" + std::to_string(i);
        lights_->at(light).at("light").setActive(i == page);
        lights_->at("btn_" + light).need<engine::Button>().setInteractable(i != page);
        // Captions of all pages go out; comeIn brings back the one of the shown page when its
        // puppet has arrived.
        content_->children().at(static_cast<std::size_t>(i))->at("Mune/text").setActive(false);
    }
    comeIn(page);
}

void HomePages::ResetPage() {
    for (int page = 0; page < static_cast<int>(content_->children().size()); ++page) comeIn(page);
}

void HomePages::comeIn(int page) {
    engine::Node& menu = content_->children().at(static_cast<std::size_t>(page))->at("Mune");
    const engine::Ref<engine::Node> caption = menu.at("text");
    caption->setActive(false);
    playThenWait(menu.at("anmition"), "", "00", [caption] { caption->setActive(true); });
    for (const WayIntoMatch& way : allWays) {
        if (way.page != page) continue;
        engine::Node& button = buttonOf(way);
        // Hides a lock left from an earlier entrance. Not every button has one, hence find.
        if (engine::Node* lock = button.find("lock")) lock->setActive(false);
        if (UnLockPart::ins().locked(way.gate))
            comeInClosed(way);
        else
            playThenWait(button.at("anmition"), way.letter, "00");
    }
}

/// The lock falls into place when the puppet has arrived; the gate may have opened by then.
void HomePages::comeInClosed(const WayIntoMatch& way) {
    const engine::Ref<engine::Node> button = buttonOf(way);
    // Keeping a reference to way is sound only because comeIn passes entries of the constant
    // table; a temporary would be gone by the time the puppet arrives.
    ny_spineer(button->at("anmition")).Play(std::string(way.closedLetter) + "00", [button, &way] {
        if (!UnLockPart::ins().locked(way.gate)) return;
        ny_spineer(button->at("anmition")).Play(std::string(way.closedLetter) + "02");
        button->at("lock").setActive(true);
    });
}
