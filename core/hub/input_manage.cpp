/*
 * Hands key presses to a single listener and connects text callbacks to input fields. Each frame
 * update reads the two keys and gives them to pressed, which picks the newest living listener. The
 * static lists hold weak pointers, so a listener lasts only as long as its owner keeps the result
 * of Add.
 */
#include "core/hub/input_manage.h"

#include <algorithm>

#include "engine/elements/input_field.h"
#include "engine/elements/pointer.h"
#include "engine/host/window.h"
#include "engine/scene/world.h"

engine::Hearing InputManage::Add(KeyAction action, bool aboveAll) {
    const auto listener = std::make_shared<KeyAction>(std::move(action));
    (aboveAll ? aboveAll_ : InputListionList).push_back(listener);
    return listener;
}

void InputManage::pressed(bool escape, bool enter) {
    // The list above all comes first; the ordinary one has its turn only while that is empty.
    for (auto* listeners : {&aboveAll_, &InputListionList}) {
        std::erase_if(*listeners, [](const auto& listener) { return listener.expired(); });
        if (listeners->empty()) continue;
        const auto newest = listeners->back().lock();  // its owner may let it go meanwhile
        // With both keys down in one frame only Escape is told.
        if (escape || enter) (*newest)(escape ? Escape : Return);
        // Ends even when no key went down, as the newest listener shadows the rest.
        return;
    }
}

void InputManage::update(float) {
    pressed(engine::keyDown("Escape"), engine::keyDown("Return"));
}

void InputManage::InputFieldValueChangedListener(engine::InputField* input, TextAction func) {
    if (input) input->valueChanged.add(std::move(func));
}

void InputManage::InputFildEndEditListener(engine::InputField* input, TextAction func) {
    if (input) input->endEdit.add(std::move(func));
}

void InputManage::OnSubmit(engine::InputField* input, TextAction func) {
    if (input) input->submitted.add(std::move(func));
}

int InputManage::GetKeyboardHeight() {
    return engine::SoftKeyboard::height;
}

float InputManage::GetKeyboardHeightRatio() {
    // The scale turns canvas units into pixels: a keyboard of 300 on a canvas 1000 high at scale
    // 1.5 gives 300 / 1500 = 0.2.
    const float screen = engine::World::instance().canvasSize().y * engine::PointerRouter::instance().scale();
    return screen > 0 ? std::clamp(static_cast<float>(GetKeyboardHeight()) / screen, 0.f, 1.f) : 0;
}
