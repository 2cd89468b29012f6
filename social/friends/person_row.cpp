/*
 * Fills the parts that the lists' rows have in common, found by the names of their child nodes.
 * Views are used again for other players, so showNobody has to undo what showPerson sets.
 */
#include "social/friends/person_row.h"

#include <string>

#include "core/content/string_part.h"
#include "core/content/util_text.h"
#include "engine/elements/controls.h"
#include "engine/elements/text.h"
#include "lobby/profile/user_info_ctrl.h"
#include "ui/look/copied_look.h"
#include "ui/look/head_panel.h"
#include "ui/touch/util_button.h"

namespace {

// Other values, including an unset gender, get look "2".
constexpr int Boy = 1;

void write(engine::Node& row, const char* label, const std::string& text) {
    row.at(label).need<engine::Text>().setText(text);
}

}  // namespace

void showPerson(engine::Node& row, const Common::UserInfo& player) {
    const Common::UserBasicInfo& card = player.basic_info();
    write(row, "name", StringPart::ins().EditText(card.nick_name()));
    // Follows the writing of the name, since it works on the text the label then holds.
    Util_Text::LimitWidth(row.at("name").need<engine::Text>());
    write(row, "star/number", std::to_string(player.extend_info().game_status().starts_earned()));
    HeadPanel(row.at("Head")).LoadInterface(&card);
    engine::Node& gender = row.at("gender");
    // showNobody may have hidden it.
    gender.setActive(true);
    copyLook(gender.at(card.gender() == Boy ? "1" : "2"), gender);
    // Who picks a friend from a list needs no cards.
    if (engine::Node* head = row.find("btn"))
        Util_Button::Register(head->need<engine::Button>(),
                              [uid = card.uid()] { HotFixProject::Controller::UserInfoCtrl::showPlayer(uid); });
}

void showNobody(engine::Node& row) {
    write(row, "name", "");
    write(row, "star/number", "");
    HeadPanel(row.at("Head")).LoadInterface(nullptr);
    row.at("gender").setActive(false);
    // Otherwise the head would still open the previous player's card. Unlike showPerson, this
    // requires the row to have a "btn".
    Util_Button::Cancel(row.at("btn").need<engine::Button>());
}

void showRelation(engine::Node& row, Common::FollowRelation relation) {
    // Following in one direction alone does not show it.
    row.at("relation").setActive(relation == Common::FollowActionMutualFollow);
}
