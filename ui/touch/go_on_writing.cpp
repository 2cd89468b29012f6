/*
 * Gives a field the focus again when an edit ends by sending; a shared flag carries the news from
 * submitted to endEdit, so submitted has to be raised first.
 */
#include "ui/touch/go_on_writing.h"

#include <memory>
#include <string>
#include <utility>

void goOnWriting(engine::InputField& field) {
    const auto sent = std::make_shared<bool>(false);
    field.submitted.add([sent](const std::string&) { *sent = true; });
    field.endEdit.add([sent, &field](const std::string&) {
        // Sending may also have closed the chat.
        if (std::exchange(*sent, false) && engine::SoftKeyboard::height == 0 && field.node().shown()) field.focus();
    });
}
