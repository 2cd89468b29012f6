#include "core/hub/input_manage.h"

#include <algorithm>

#include "engine/elements/input_field.h"
#include "engine/elements/pointer.h"
#include "engine/host/window.h"
#include "engine/scene/world.h"

void InputManage::Add(const engine::Key& owner, std::function<void(int)> action) {
    InputListionList.emplace_back(owner, std::move(action));
}

void InputManage::Remove(const engine::Key& owner) {
    const auto found = std::ranges::find(InputListionList, owner, [](const auto& entry) { return entry.first; });
    if (found != InputListionList.end()) InputListionList.erase(found);
}

void InputManage::pressed(bool escape, bool enter) {
    if (InputListionList.empty() || !(escape || enter)) return;
    const auto newest = InputListionList.back().second;  // it may remove itself
    newest(escape ? Escape : Return);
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
    const float screen = engine::World::instance().canvasSize().y * engine::PointerRouter::instance().scale();
    return screen > 0 ? std::clamp(static_cast<float>(GetKeyboardHeight()) / screen, 0.f, 1.f) : 0;
}
