/*
 * Writes a medal's name, picture and season month into its list item, and sets up the grid that
 * MedalMenu fills.
 */
#include "lobby/profile/medal_menu.h"

#include <array>
#include <ctime>
#include <string>

#include "core/content/data_manager.h"
#include "ui/look/sprite_manager.h"

namespace {

/// Where the device is, as "(2025-06)".
std::string monthOf(std::int64_t seconds) {
    const std::time_t time = seconds;
    std::tm date{};
    // The device's time zone decides the month: a start at 23:00 UTC on 31 May reads as June two
    // hours further east.
    localtime_r(&time, &date);
    std::array<char, 32> text{};
    std::strftime(text.data(), text.size(), "(%Y-%m)", &date);
    return text.data();
}

}  // namespace

void MedalItem::show(int medal, std::int64_t seasonStart) {
    const auto row = DataManager::GetConfig<Config::data_00_All>(medal);
    // A medal without a row in the table still gets a name, the general word for a medal.
    gameObject->at("name").need<engine::Text>().setText(row ? row->Name : "勋章");
    gameObject->at("time").need<engine::Text>().setText(monthOf(seasonStart));
    SpriteManager::GetMedal(medal, gameObject->at("icon").need<engine::Image>());
}

MedalMenu::MedalMenu(engine::Node& root)
    : gameObject(root), list_(root.at("ScrollView/Viewport/Content"), &root.at("ScrollView/Viewport/item"), true) {
    list_.setView = {.paddingleft = 26, .paddingtop = 45, .paddingbottom = 90, .spacing = {26, 50}, .ConstrainCout = 3};
}
