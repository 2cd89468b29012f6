/*
 * Lays a sheet with title, text, an optional field and up to three buttons over the game. open()
 * loads the node and lets the caller show the first page; clicks, the field's submit and keys all
 * end in press(), which hands the button to the current page's answer. That answer then closes the
 * sheet or shows another page.
 */
#include "desktop/sheet.h"

#include <utility>

#include "core/hub/input_manage.h"
#include "core/resources/resource_manager.h"
#include "engine/elements/controls.h"
#include "engine/elements/input_field.h"
#include "engine/elements/text.h"
#include "engine/scene/canvas.h"
#include "engine/scene/world.h"

namespace {

constexpr int AboveEverything = 1000;
constexpr std::size_t MostButtons = 3;

std::string buttonName(std::size_t number) {
    return "button" + std::to_string(number);
}

// An empty text hides its label.
void write(engine::Node& label, const std::string& text) {
    label.setActive(!text.empty());
    label.need<engine::Text>().setText(text);
}

}  // namespace

void Sheet::open(std::function<void(Sheet& sheet)> begin) {
    Manager::ResourceManager::LoadUI("desktop/phone.ab", "PhoneSheet", [=](engine::Ref<engine::Node> node) {
        node->add<engine::Canvas>(AboveEverything);
        engine::World::instance().keepAlive(*node);
        begin(node->add<Sheet>());
    });
}

void Sheet::created() {
    engine::Node& card = node().at("card");
    for (std::size_t i = 0; i < MostButtons; ++i)
        card.at(buttonName(i)).need<engine::Button>().clicked.add([this, i] { press(i); });
    card.at("field").need<engine::InputField>().submitted.add([this](const std::string&) { press(First); });
    const auto pressed = [this](int key) {
        // With "Buy" and "Cancel", Escape presses 2 - 1 = 1, the last button; other keys press the
        // first. A page without buttons ignores keys, which also keeps the subtraction from going
        // below zero.
        if (buttons_ > 0) press(key == InputManage::Escape ? buttons_ - 1 : std::size_t{First});
    };
    keys_ = InputManage::Add(pressed, true);
}

void Sheet::show(const Page& page, Answer answer) {
    engine::Node& card = node().at("card");
    write(card.at("title"), page.title);
    write(card.at("text"), page.text);
    card.at("field").setActive(!page.field.empty());
    card.at("field/Text_1226").need<engine::Text>().setText(page.field);
    // Kept for the key handler, which needs to know the last button of the page now shown.
    buttons_ = page.buttons.size();
    for (std::size_t i = 0; i < MostButtons; ++i) {
        engine::Node& button = card.at(buttonName(i));
        button.setActive(i < buttons_);
        if (i < buttons_) write(button.at("Text"), page.buttons[i]);
    }
    // Replaces the former page's answer; without a new one, presses do nothing until the next
    // page.
    answer_ = std::move(answer);
}

void Sheet::press(std::size_t button) {
    // Once: whoever answers decides how it goes on.
    if (const Answer answer = std::exchange(answer_, nullptr)) answer(*this, static_cast<Button>(button));
}

std::string Sheet::written() const {
    return node().at("card/field").need<engine::InputField>().text();
}

void Sheet::close() {
    node().destroy();
}
