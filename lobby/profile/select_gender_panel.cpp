/*
 * Lets the player pick a gender card, sends the choice to UserPart and moves the mark once it is
 * accepted.
 */
#include "lobby/profile/select_gender_panel.h"

#include <string>

#include "account/user_part.h"
#include "engine/elements/controls.h"
#include "ui/look/copied_look.h"
#include "ui/touch/util_button.h"

namespace {

/// The cards are called after their genders.
int genderOf(const engine::Node& card) {
    // A card named "1" gives 1. std::stoi throws if a name doesn't start with a number, so each
    // child of Content needs a numeric name.
    return std::stoi(card.name());
}

}  // namespace

SelectGenderPanel::SelectGenderPanel(engine::Node& root) : gameObject(root) {
    Util_Button::Register(root.at("close").need<engine::Button>(), [this] { Close(); });
    for (const auto& card : root.at("Content").children())
        Util_Button::Register(card->need<engine::Button>(), [this, gender = genderOf(*card)] {
            // The mark moves only after acceptance, and only if the view still exists, as the
            // answer may come later.
            UserPart::SetGender(gender, [this, gender, view = gameObject](bool accepted) {
                if (accepted && view) show(gender);
            });
        });
}

/// Each time anew: by now somebody else may be signed in.
void SelectGenderPanel::Open() {
    show(UserPart::userinfo->basic_info().gender());
    gameObject->setActive(true);
}

void SelectGenderPanel::show(int chosen) {
    for (const auto& card : gameObject->at("Content").children()) {
        const bool on = genderOf(*card) == chosen;
        // The chosen card can't be pressed, so the present gender isn't requested again.
        card->need<engine::Button>().setInteractable(!on);
        card->at("head/yes").setActive(on);
        engine::Node& back = card->at("head/bg");
        copyLook(back.at(on ? "bg2" : "bg1"), back);
    }
}
