/*
 * The player himself and the nameless get fixed texts; for a real name both are cancelled on the
 * label before it is set and limited.
 */
#include "ui/look/player_name.h"

#include "core/content/content_ids.h"
#include "core/content/text_manage.h"
#include "core/content/util_text.h"

void showPlayerName(engine::Text& label, bool own, const std::string& name) {
    constexpr int OwnName = 125_text, Nameless = 1364_text;
    if (own || name.empty()) return TextManaage::SetTextInfo(own ? OwnName : Nameless, label);
    for (const int id : {OwnName, Nameless}) TextManaage::Cancel(id, label);
    label.setText(name);
    Util_Text::LimitWidth(label);
}
