/*
 * Fills the list of a player's statistics: LoadInterface pairs text ids with values that are
 * already formatted, and a CareerItem writes such a pair into its two labels.
 */
#include "lobby/profile/career_menu.h"

#include <array>
#include <charconv>

#include "core/content/content_ids.h"
#include "core/content/text_manage.h"

namespace {

/// 0.4567 as "45.7%", with a point in every language.
std::string percent(float share) {
    std::array<char, 32> text{};
    // The share is a fraction of 1, hence the factor 100. Shares from 0 to 1 need at most the five
    // characters of "100.0", so the buffer is ample. No terminating null is written, which is why
    // the string is built up to end.ptr.
    const auto end = std::to_chars(text.data(), text.data() + text.size(), share * 100, std::chars_format::fixed, 1);
    return std::string(text.data(), end.ptr) + "%";
}

}  // namespace

void CareerItem::show(int label, const std::string& value) {
    TextManaage::SetTextInfo(label, gameObject->at("txt_name").need<engine::Text>());
    gameObject->at("txt_number").need<engine::Text>().setText(value);
}

CareerMenu::CareerMenu(engine::Node& root)
    : gameObject(root), list_(root.at("ScrollView/Viewport/Content"), &root.at("ScrollView/Viewport/item"), true) {
    list_.setView = {.paddingleft = 63, .paddingtop = 60, .paddingbottom = 90, .spacing = {70, 60}, .ConstrainCout = 2};
}

void CareerMenu::LoadInterface(const Common::GameInfo& gamedata) {
    const struct {
        int label;
        std::string value;
    } cells[] = {
        {23_text, std::to_string(gamedata.current_win_streak())},
        {24_text, std::to_string(gamedata.longest_win_streak())},
        {25_text, std::to_string(gamedata.game_played())},
        {26_text, percent(gamedata.game_win_rate())},
        {27_text, std::to_string(gamedata.highest_rank())},
        {28_text, std::to_string(gamedata.highest_score())},
    };
    // Without this a second call would append its six cells to the old ones.
    list_.Clear();
    for (const auto& cell : cells) list_.Add()->show(cell.label, cell.value);
}
