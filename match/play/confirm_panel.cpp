/*
 * Runs the question about leaving a match: Open shows it, Refresh sets the yes button by
 * MatchPart's LeaveGame, and an answer hides it again.
 */
#include "match/play/confirm_panel.h"

#include "core/content/content_ids.h"
#include "core/content/text_manage.h"
#include "engine/elements/controls.h"
#include "engine/elements/text.h"
#include "match/search/match_part.h"
#include "ui/look/copied_look.h"
#include "ui/touch/util_button.h"

ConfirmPanel::ConfirmPanel(engine::Node& root) : gameObject(root) {
    TextManaage::SetPanelTextInfo(root);
    TextManaage::SetTextInfo(118_text, root.at("tx_content").need<engine::Text>());
    // Binds both buttons without an answer, so they close the panel even before somebody sets one.
    SetButton({});
}

void ConfirmPanel::SetButton(std::function<void()> yes, std::function<void()> cancel) {
    const auto bind = [this](const char* button, std::function<void()> answer) {
        Util_Button::Register(gameObject->at(button).need<engine::Button>(),
                              [root = gameObject, answer = std::move(answer)] {
                                  // The answer runs while the panel is still active. The handler
                                  // captures root and not this, so it doesn't depend on the
                                  // ConfirmPanel object.
                                  if (answer) answer();
                                  root->setActive(false);
                              });
    };
    bind("btn_yes", std::move(yes));
    bind("btn_cancel", std::move(cancel));
}

void ConfirmPanel::Open() {
    // The literal has to match the state's spelling letter by letter; while the state has this
    // value the panel stays hidden.
    gameObject->setActive(MatchPart::ins().LeaveGame != "unkonw");
    Refresh();
}

void ConfirmPanel::Refresh() {
    const std::string& state = MatchPart::ins().LeaveGame;
    // In any other state the button keeps its last look.
    if (state == "true") allow(true);
    if (state == "2v2") allow(false);
}

void ConfirmPanel::allow(bool leaving) {
    engine::Node& yes = gameObject->at("btn_yes");
    yes.need<engine::Button>().setInteractable(leaving);
    copyLook(yes.at(leaving ? "on" : "off"), yes);
}
