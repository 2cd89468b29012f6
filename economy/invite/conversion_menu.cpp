/*
 * Sends a request to turn a tier's wool into money once two input fields hold the same text. Open
 * stores the tier, each edit passes through refresh, and submit hands the stored wool and the text
 * to XCoinPart. One flag, asking_, spans the request and keeps the button off until the answer
 * arrives.
 */
#include "economy/invite/conversion_menu.h"

#include "account/account_link.h"
#include "account/user_part.h"
#include "core/hub/input_manage.h"
#include "core/tools/loger.h"
#include "engine/elements/input_field.h"
#include "engine/elements/text.h"
#include "ui/touch/util_button.h"

using engine::Button;
using engine::InputField;

ConversionMenu::ConversionMenu(engine::Node& root, std::function<void()> applied)
    : root_(root),
      input1(root.at("input1").need<InputField>()),
      input2(root.at("input2").need<InputField>()),
      applied_(std::move(applied)) {
    for (const engine::Ref<InputField>& input : {input1, input2})
        InputManage::InputFieldValueChangedListener(input.get(), [this](const std::string&) { refresh(); });
    Util_Button::Register(root.at("update").need<Button>(), [this] { submit(); });
    Util_Button::Register(root.at("bg/close").need<Button>(), [this] { Close(); });
}

void ConversionMenu::Open(const CashOutTier& tier) {
    data_ = tier;
    root_->setActive(true);
    root_->at("bg/number").need<engine::Text>().setText("$" + std::to_string(tier.dollars));
    // The fields keep their text after Close, so the button has to be worked out anew at each
    // opening.
    refresh();
}

void ConversionMenu::refresh() {
    const bool ready = !asking_ && !input1->text().empty() && input1->text() == input2->text();
    root_->at("update").need<Button>().setInteractable(ready);
    root_->at("update/off").setActive(!ready);
}

void ConversionMenu::submit() {
    if (input1->text().empty() || input2->text().empty()) return Loger::Debug("有一条数据为空!");
    if (input1->text() != input2->text()) return Loger::Debug("输入的数据不一致！");
    // Nobody is asked without that much wool, and so nobody answers.
    if (UserPart::XCoin() < data_.wool) return;
    // Set before refresh, which reads it to turn the button off.
    asking_ = true;
    refresh();
    const auto answered = [this, view = root_](const std::shared_ptr<UserCoin::ApplyWoolExchangeMoneyResp>& reply) {
        const bool taken = succeeded(reply, NoHead::IsFailure), unknown = isUnknown(reply);
        if (!taken) toastFailureAndReadAgain(reply);
        // The toast above needs no form; from here on members are touched, so the node must still
        // exist.
        if (!view) return;
        asking_ = false;
        if (taken || unknown) applied_();
        Close();
    };
    XCoinPart::ins().ExchangeMoney(data_.wool, input1->text(), answered);
}
