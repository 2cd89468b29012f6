/*
 * Shows the pieces of one prop and has the server make props of them, either one or as many as
 * they allow. A message brings the entry, which LoadPropFragment keeps in data_ for most and
 * Compound. After a successful reply the backpack gets what is left of the pieces, and the new
 * props go to the reward window.
 */
#include "economy/rewards/goods_describe_ctrl.h"

#include <utility>

#include "account/account_link.h"
#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/content/filled_text.h"
#include "economy/owned/economy_link.h"
#include "economy/rewards/goods_ctrl.h"
#include "engine/elements/controls.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "net/clients/props.h"
#include "ui/look/sprite_manager.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/util_button.h"

namespace HotFixProject::Controller {
namespace {

using engine::Button;
using engine::Image;
using engine::Text;

auto pieceOf(const PackagePart::Entry& entry) {
    // Null if the table has no such piece; callers check for it.
    return DataManager::GetConfig<Config::data_01_1_Propfragment>(entry->pkg_content().kind());
}

/// The new props, and what is left of the pieces.
void takeOver(const Props::GetPropsFromPiecesRsp& made) {
    RewardList props;
    Common::RewardItem& prop = *props.Add();
    prop.set_type(Common::KProps);
    prop.set_id(made.props_info().props_base().props_kind());
    prop.set_count(made.props_info().amount());
    PackagePart::ins().ChangeFragment(made.pkg_info());
    // The reward window takes the props over like any other grant, so adding them to PropPart here
    // would count them twice.
    showRewards(std::move(props));
}

}  // namespace

void GoodsDescribeCtrl::Init() {
    Util_Button::Register(control<Button>("bg/close"), [this] { Close(); });
    Util_Button::Register(control<Button>("compound1"), [this] { Compound(1); });
    // most() is asked at the press, since data_ is still empty when the buttons are registered.
    Util_Button::Register(control<Button>("compound2"), [this] { Compound(most()); });
}

void GoodsDescribeCtrl::OnMessage(int msgId, const engine::Data& msg) {
    if (msgId != PropFragment) return;
    if (const auto entry = msg.object<Props::PersonalPkgBase>()) LoadPropFragment(entry);
}

void GoodsDescribeCtrl::Escape() {
    if (!EconomyLink::instance().isGuided()) Close();
}

int GoodsDescribeCtrl::most() const {
    const auto piece = pieceOf(data_);
    // Whole props only: 25 pieces at 10 each make 2. A missing row or a Count of 0 makes none,
    // which also avoids dividing by zero.
    return piece && piece->Count > 0 ? data_->pkg_content().amount() / piece->Count : 0;
}

void GoodsDescribeCtrl::LoadPropFragment(const PackagePart::Entry& entry) {
    const auto piece = pieceOf(entry);
    // Leaves before data_ changes, so an entry without a row is never kept.
    if (!piece) return Close();
    // Has to be set before the buttons below, because most() reads it.
    data_ = entry;
    control<Text>("good/number/Text").setText(std::to_string(entry->pkg_content().amount()));
    control<Text>("describe").setText(filledText(171_text, std::to_string(piece->Count)));
    SpriteManager::GetProp(piece->Prop, control<Image>("good/icon"));
    SpriteManager::GetPropBg(piece->Prop, control<Image>("good/bg"));
    for (const char* button : {"compound1", "compound2"}) {
        control<Button>(button).setInteractable(most() > 0);
        child(std::string(button) + "/none").setActive(most() == 0);
    }
}

void GoodsDescribeCtrl::Compound(int count) {
    // A second press while an answer is due gets no turn and sends nothing.
    const OneCall::Turn turn = making_.begin();
    if (!turn) return;
    Props::GetPropsFromPiecesReq request;
    request.set_id(data_->id());
    request.set_num(count);
    const auto answered = [turn](const std::shared_ptr<Props::GetPropsFromPiecesRsp>& reply) {
        // Closes whatever the reply says, and before the rewards are shown. The callback holds the
        // turn but not this window, hence the way through the UIManager.
        Manager::UIManager::Instance().Close<GoodsDescribeCtrl>();
        if (succeeded(reply, NoHead::IsFailure)) return takeOver(*reply);
        toastFailureAndReadAgain(reply);
    };
    GClientProps::GetPropsFromPieces(std::move(request), answered);
}

}  // namespace HotFixProject::Controller
