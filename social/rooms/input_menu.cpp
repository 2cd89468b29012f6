/*
 * Connects the writing field, the send and request buttons and the backpack of a voice room to
 * VoiceChatPart. The constructor wires the controls once; Open then starts a timer callback that
 * fits the bar to the keyboard and keeps the request button in step with the cooldown, and Close
 * ends it. Typed text passes through InputChange, which filters it and switches the send button,
 * and leaves through SendInfo. A piece chosen in the backpack goes to the model, and the backpack
 * shuts.
 */
#include "social/rooms/input_menu.h"

#include <fmt/format.h>

#include <algorithm>

#include "account/timer_part.h"
#include "core/content/string_part.h"
#include "core/content/text_manage.h"
#include "core/hub/input_manage.h"
#include "core/names/names.h"
#include "engine/elements/text.h"
#include "social/models/voice_chat_part.h"
#include "ui/look/copied_look.h"
#include "ui/panels/dialog.h"
#include "ui/touch/go_on_writing.h"
#include "ui/touch/ny_toucher.h"
#include "ui/touch/util_button.h"

using nyFramework::ny_update;

VoiceRoom_InputMenu::VoiceRoom_InputMenu(engine::Node& bar, engine::Node& backpack)
    : bar_(bar),
      pack_(backpack),
      input(bar.at("view/InputField").need<engine::InputField>()),
      btn_send(bar.at("view/btn_send").need<engine::Button>()),
      btn_deman(bar.at("view/btn_deman").need<engine::Button>()),
      mBackPackPanel(backpack),
      size_(bar.size()) {
    InputManage::InputFieldValueChangedListener(input.get(), [this](const std::string& text) { InputChange(text); });
    InputManage::OnSubmit(input.get(), [this](const std::string& text) { SendInfo(text); });
    goOnWriting(*input);
    Util_Button::Register(*btn_send, [this] { SendInfo(input->text()); });
    Util_Button::Register(*btn_deman, [this] { DemanEvent(); });
    Util_Button::Register(backpack.at("close").need<engine::Button>(), [this] { CloseBackEvent(); });
    backpack.need<Dialog>().escape = [this] { CloseBackEvent(); };
    mBackPackPanel.list.itemAction = [this](const std::string& event, const engine::Data& data) {
        const auto entry = data.object<Props::PersonalPkgBase>();
        if (event != "click" || !entry) return;
        const Common::PkgContent& content = entry->pkg_content();
        // Only pieces lead to a request; a click on another kind of entry just closes the
        // backpack.
        if (content.pkg_typ() == Common::PptpropPieces) VoiceChatPart::ins().GetPropfragment(content.kind());
        CloseBackEvent();
    };
    LoadPropFrame();
}

void VoiceRoom_InputMenu::Open() {
    input->setText("");
    InputChange("");
    ny_update::doUpdate(timers_, [this](float) {
        FitexScreen();
        GetPropCountDown();
    });
}

void VoiceRoom_InputMenu::Close() {
    timers_.clear();
    CloseBackEvent();
}

// --- the chat --------------------------------------------------------------------------------------------------------

void VoiceRoom_InputMenu::InputChange(const std::string& info) {
    const bool blank = isBlank(info);
    if (!blank) input->setText(TextManaage::DealEmoji(StringPart::ins().EditText(info)));
    copyLook(btn_send->node().at(blank ? "1" : "2"), btn_send->node());
    btn_send->setInteractable(!blank);
}

void VoiceRoom_InputMenu::SendInfo(const std::string& data) {
    // Submitting from the keyboard comes here without the send button, so its disabled state
    // cannot keep blank text out; this test does.
    if (isBlank(data)) return;
    VoiceChatPart::ins().CHatText(data);
    input->setText("");
}

void VoiceRoom_InputMenu::FitexScreen() {
    constexpr float Margin = 58;
    const bool visible = engine::SoftKeyboard::visible;
    // Skips only while the keyboard is hidden and was hidden before. The first pass after it
    // vanishes still runs, with nothing covered, and gives the bar its full size back.
    if (!visible && !Keybiardopen) return;
    Keybiardopen = visible;
    // With a ratio of 0.4 on a height of 1000, 400 - 58 = 342 is taken off the bar. A ratio of
    // 0.05 gives -8, which the maximum below turns into 0, so the bar never grows beyond size_.
    const float covered = visible ? InputManage::GetKeyboardHeightRatio() * ny_toucher::ScreenH() - Margin : 0;
    bar_->setSize({size_.x, size_.y - std::max(covered, 0.f)});
}

// --- pieces of props -------------------------------------------------------------------------------------------------

void VoiceRoom_InputMenu::DemanEvent() {
    if (TimerPart::SERVICE_TIME_SECOND() >= VoiceChatPart::ins().GetPropTime) showBackpack(!pack_->active());
}

void VoiceRoom_InputMenu::showBackpack(bool open) {
    open ? mBackPackPanel.Open() : mBackPackPanel.Close();
    copyLook(btn_deman->node().at(open ? "2" : "1"), btn_deman->node());
}

void VoiceRoom_InputMenu::GetPropCountDown() {
    constexpr std::int64_t Day = TimerPart::DAY_SECONDS, Hour = 3600, Minute = 60;
    const std::int64_t left = VoiceChatPart::ins().GetPropTime - TimerPart::SERVICE_TIME_SECOND();
    // A button that can still be pressed marks the first pass of a new cooldown, so the backpack
    // is closed once and not on each pass. This has to come before the next line, which changes
    // that mark.
    if (left > 0 && btn_deman->interactable()) CloseBackEvent();
    btn_deman->setInteractable(left <= 0);
    engine::Text& time = btn_deman->node().at("time").need<engine::Text>();
    time.node().setActive(left > 0);
    const std::int64_t shown = left % Day % Hour;
    // 125 seconds left read "2:05": 125 / 60 is 2, and the remainder 5 is padded to two digits.
    if (left > 0) time.setText(fmt::format("{}:{:02}", shown / Minute, shown % Minute));
}
