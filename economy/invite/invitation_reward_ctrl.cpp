/*
 * Runs the invitation screen: it draws what XCoinPart knows and passes the player's presses to it.
 * Init builds the two cash-out menus, which reach each other through callbacks, and Open then
 * decides between real figures and a covering hint that asks for Facebook. Calls to the server
 * come back through lambdas that hold gameObject and redraw only while it exists. Changes of wool
 * or login arrive as part events and redraw the same controls.
 */
#include "economy/invite/invitation_reward_ctrl.h"

#include <fmt/format.h>

#include "account/account_link.h"
#include "account/login_part.h"
#include "account/social_login.h"
#include "account/user_part.h"
#include "core/content/content_ids.h"
#include "core/content/text_manager.h"
#include "core/hub/input_manage.h"
#include "core/tools/loger.h"
#include "economy/owned/read_again.h"
#include "economy/owned/reward_list.h"
#include "economy/sdk/invitation_link.h"
#include "engine/elements/input_field.h"
#include "engine/elements/text.h"
#include "ui/panels/dialog.h"
#include "ui/touch/util_button.h"

using engine::Button;

namespace HotFixProject::Controller {
namespace {

constexpr int InvitedRow = 12005_define, BonusRow = 12004_define, OwnCode = 239_text, CodeAccepted = 240_text;

/// Works, or is covered by its grey look.
void enable(engine::Node& button, bool on) {
    button.need<Button>().setInteractable(on);
    button.at("off").setActive(!on);
}

/// The wool and the invitations as they are, after a call of which nobody knows what became.
void readAgain(std::function<void()> finish) {
    // The callback waits for the invitations only. The balances are asked for alongside, and the
    // wool on the screen is redrawn on CHANGE_XCOIN.
    readBalancesAgain();
    XCoinPart::ins().Init([finish = std::move(finish)](bool) { finish(); });
}

}  // namespace

void InvitationRewardCtrl::write(const char* path, const std::string& text) const {
    control<engine::Text>(path).setText(text);
}

void InvitationRewardCtrl::Init() {
    // A request that was taken, or may have been, makes the known list of requests outdated, so
    // the list menu has to drop it.
    conversionMenu_ = std::make_unique<ConversionMenu>(child("ConversionMenu"), [this] { ListMenu->forgetHistory(); });
    // Both menus must exist before InitUI below, which reaches ListMenu through showWool. The
    // callbacks look up the other menu only when they run, so the order of these two statements is
    // free.
    ListMenu = std::make_unique<CashOutMenu>(child("ListMenu"),
                                             [this](const CashOutTier& tier) { conversionMenu_->Open(tier); });
    AddPartListner(PartEvent::CHANGE_XCOIN, {});
    AddPartListner(PartEvent::UPDATA_LOGIN, {});
    bindButtons();
    InputManage::InputFieldValueChangedListener(&codeField(), [this](const std::string&) { refreshBinding(); });
    InitUI();
    // These two numbers come from the content tables and not from the player's data, so they are
    // written once here and left out of showFigures.
    write("top/number/text", "+" + std::to_string(countGranted(InvitedRow)));
    write("low/update/tx_reword", std::to_string(countGranted(BonusRow)));
}

void InvitationRewardCtrl::bindButtons() {
    const auto bind = [this](const char* path, std::function<void()> click) {
        Util_Button::Register(control<Button>(path), std::move(click));
    };
    bind("UpMenu/btn_Return", [this] { Close(); });
    bind("HintMenu/cancel", [this] { Close(); });
    // Without Facebook there is nothing behind it.
    control<Dialog>("HintMenu").escape = [this] { Close(); };
    bind("HintMenu/binding", [this] { connectFacebook(); });
    bind("UpMenu/btn_wthdrawal", [this] { ListMenu->Open(); });
    bind("low/extract/btn_get", [this] { collect(); });
    bind("low/update/btn_update", [this] { bindInviter(); });
    bind("low/btn_face", SDK::ShareOnFaceBook);
    bind("low/btn_info", SDK::ShareOnWhatsApp);
    bind("low/code/btn", [] { TextManager::Copy(XCoinPart::ins().InviteCode()); });
    bind("low/link/btn", [] { TextManager::Copy(SDK::Firebase::shortLink); });
}

void InvitationRewardCtrl::Open() {
    ClosableCtrl::Open();
    // The base class may leave the screen without a node, and every control below is looked up
    // under it.
    if (!gameObject) return;
    child("HintMenu").setActive(!SDK::isFacebook());
    if (SDK::isFacebook()) {
        // Drawn at once from what is known, because Update runs its callback only when it really
        // reads again. With fresh data this is the only drawing.
        showFigures();
        XCoinPart::ins().Update([this, view = gameObject] {
            if (view) showFigures();
        });
    } else {
        askForFacebook();
    }
    // The balance is asked for at each opening, with Facebook or without; Update does not cover
    // it.
    XCoinPart::ins().UpdateCoin();
}

void InvitationRewardCtrl::OnPartEvent(PartEvent e, const engine::Data&) {
    if (e == PartEvent::CHANGE_XCOIN) showWool();
    if (e == PartEvent::UPDATA_LOGIN) InitUI();
}

// --- what it shows ---------------------------------------------------------------------------------------------------

void InvitationRewardCtrl::InitUI() {
    // An empty code means that no inviter is known, and then the field is open and the button
    // shown. Otherwise the field shows the code and is locked. Either way the field's text is
    // replaced, so a code that was refused is gone after the redraw.
    const std::string inviter = XCoinPart::ins().BindCode();
    child("low/update/btn_update").setActive(inviter.empty());
    codeField().setInteractable(inviter.empty());
    codeField().setText(inviter);
    showFigures();
    showWool();
}

void InvitationRewardCtrl::showFigures() {
    const XCoinPart& wool = XCoinPart::ins();
    write("low/code/bg/number", wool.InviteCode());
    write("low/link/bg/number", SDK::Firebase::shortLink);
    write("low/extract/players", std::to_string(wool.ActivitySubUser()));
    write("low/extract/prifit", fmt::format("{}", wool.WaitReceiveWool()));
    // Any amount above 0 can be collected, even a fraction such as 0.5. Before the server has told
    // anything the amount is 0 and the button stays grey.
    enable(child("low/extract/btn_get"), wool.WaitReceiveWool() > 0);
    refreshBinding();
}

void InvitationRewardCtrl::showWool() {
    write("UpMenu/wool/number/Text", fmt::format("{}", UserPart::XCoin()));
    // The list of tiers shows wool too, so both change together.
    ListMenu->showWool();
}

void InvitationRewardCtrl::refreshBinding() {
    enable(child("low/update/btn_update"), !codeField().text().empty());
}

// --- Facebook --------------------------------------------------------------------------------------------------------

void InvitationRewardCtrl::askForFacebook() {
    // Fills the places of the code, the link and the figures with x while the hint lies over them.
    // showFigures overwrites them once the account is connected.
    for (const char* path : {"low/code/bg/number", "low/link/bg/number"}) write(path, std::string(13, 'x'));
    for (const char* path : {"low/extract/players", "low/extract/prifit"}) write(path, "xx");
}

void InvitationRewardCtrl::connectFacebook() {
    // Three steps, each begun in the answer to the one before: log in, bind the account, read the
    // invitations. A failed login ends the chain and leaves the hint where it is.
    SDK::FaceBook.Login([this, view = gameObject](bool success) {
        if (!success) return;
        LoginPart::ins().BindAccount(Sso::LmtFacebook, [this, view](bool) {
            if (!view) return;
            // Init repeats its question until the server answers, so the hint goes away only when
            // there are figures to show.
            XCoinPart::ins().Init([this, view](bool) {
                if (!view) return;
                showFigures();
                // Behind it there was nothing to read until now.
                child("HintMenu").setActive(false);
            });
        });
    });
}

// --- wool ------------------------------------------------------------------------------------------------------------

void InvitationRewardCtrl::collect() {
    XCoinPart::ins().GetXCoin([this, view = gameObject](const std::shared_ptr<UserCoin::ReceiveInvtRewardResp>& reply) {
        // On success XCoinPart has already set the waiting wool to 0 before this runs, so the
        // redraw shows 0 and greys the button.
        if (!succeeded(reply, NoHead::IsFailure)) toastFailure(reply);
        const auto show = [this, view] {
            if (view) showFigures();
        };
        // Without a certain result the local figures may be wrong, so they are read again first
        // and drawn after that. A known result, good or bad, is drawn at once.
        isUnknown(reply) ? readAgain(show) : show();
    });
}

void InvitationRewardCtrl::bindInviter() {
    const std::string code = codeField().text();
    if (code.empty()) return Loger::Debug("邀请码为空！！");
    // The player's own code is turned down here without asking the server. Before the invitations
    // are loaded InviteCode is empty, which cannot match, since an empty input has already
    // returned.
    if (code == XCoinPart::ins().InviteCode()) {
        AccountLink::instance().toast(OwnCode);
        return codeField().setText("");
    }
    const auto answered = [this, view = gameObject](const std::shared_ptr<Userinfo::BindUserInvtCodeRsp>& reply) {
        const bool accepted = succeeded(reply, NoHead::IsFailure);
        accepted ? AccountLink::instance().toast(CodeAccepted) : toastFailure(reply);
        // InitUI rather than showFigures, since the field and the button depend on the inviter.
        // XCoinPart stores an accepted code before it reports, so BindCode already returns it
        // here.
        const auto show = [this, view] {
            if (view) InitUI();
        };
        isUnknown(reply) ? readAgain(show) : show();
    };
    XCoinPart::ins().BindUserCode(code, answered);
}

}  // namespace HotFixProject::Controller
