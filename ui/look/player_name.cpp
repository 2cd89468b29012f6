#include "ui/look/player_name.h"

#include "core/content/content_ids.h"
#include "core/content/text_manage.h"
#include "core/content/util_text.h"

void showPlayerName(engine::Text& label, bool own, const std::string& name) {
    constexpr int OwnName = 125_text;
    if (own) return TextManaage::SetTextInfo(OwnName, label);
    TextManaage::Cancel(OwnName, label);
    label.setText(name);
    Util_Text::LimitWidth(label);
}
