/*
 * Writes a player's message into the labels under one root node; show does it all at once, while
 * head, name and gender can also be renewed singly after a change.
 */
#include "lobby/profile/player_facts.h"

#include <string>

#include "core/content/string_part.h"
#include "core/content/util_text.h"
#include "engine/elements/text.h"

namespace {

constexpr int Boy = 1;

}  // namespace

PlayerFacts::PlayerFacts(engine::Node& root) : gameObject(root), head_(root.at("Head")) {}

void PlayerFacts::show(const Common::UserInfo& player) {
    const Common::UserBasicInfo& card = player.basic_info();
    const Common::GameInfo& games = player.extend_info().game_status();
    showHead(card);
    showName(card.nick_name());
    showGender(card.gender());
    write("txt_uid", "uid:" + std::to_string(card.uid()));
    write("star/number", std::to_string(games.starts_earned()));
    write("charm/number", std::to_string(games.charm()));
    write("wealth/number", std::to_string(games.wealth()));
}

void PlayerFacts::showName(const std::string& name) {
    // The name passes through EditText first, and its width is limited once the label holds the
    // result.
    write("txt_name", StringPart::ins().EditText(name));
    Util_Text::LimitWidth(gameObject->at("txt_name").need<engine::Text>());
}

void PlayerFacts::showGender(int gender) {
    // Exactly one of the two signs is on: any value but 1, even 0, turns on the second.
    gameObject->at("gender/1").setActive(gender == Boy);
    gameObject->at("gender/2").setActive(gender != Boy);
}

void PlayerFacts::write(const char* label, const std::string& text) {
    gameObject->at(label).need<engine::Text>().setText(text);
}
