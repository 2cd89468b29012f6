/*
 * Sets labels from the text number in their component's first value. Init registers the same
 * function for waking and for the update event, so it must run before UpdateLabel can reach any
 * label.
 */
#include "core/content/language_label.h"

#include "core/content/text_manage.h"
#include "core/hub/behaviour.h"
#include "core/tools/guard.h"
#include "core/tools/number_parser.h"
#include "engine/elements/text.h"
#include "engine/scene/node.h"

using nyFramework::ny_Behaviour;

namespace {

constexpr const char* Update = "UpdateLabel";

void setText(ny_Behaviour& component) {
    guarded(LanguageLabel::mType, component.node().name(), [&] {
        // `at` throws when the component has no value, which is why this happens inside `guarded`.
        const int id = nyFramework::ny_Parser::toInt(component.mValue.at(0));
        component.node().need<engine::Text>().setText(TextManaage::GetTextInfo(id));
    });
}

}  // namespace

void LanguageLabel::Init() {
    ny_Behaviour::AwakeListener(mType, setText);
    ny_Behaviour::AddListener(mType, Update, setText);
}

void LanguageLabel::UpdateLabel() {
    ny_Behaviour::CallEvent(mType, Update);
}
