/*
 * Puts the message's text, or the text with the given id, on the label; data of another kind
 * changes nothing.
 */
#include "ui/panels/forbid_ctrl.h"

#include "core/content/text_manage.h"

namespace HotFixProject::Controller {

void ForbidCtrl::OnMessage(int msgId, const engine::Data& msg) {
    if (msgId == Text && msg.text()) text_->setText(*msg.text());
    if (msgId == TextId && msg.integer()) TextManaage::SetTextInfo(static_cast<int>(*msg.integer()), *text_);
}

}  // namespace HotFixProject::Controller
