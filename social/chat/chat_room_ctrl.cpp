/*
 * Runs the private chat screen on top of ChatRoomPart, which holds the partner, the messages and
 * the unsent texts. Init builds the list, the backpack and the buttons; Open fills them for the
 * current partner, and OnMessage then follows what ChatRoomPart reports. Text goes from the input
 * field through typed, which tidies and stores it under the partner, to send, which hands a
 * message to ChatRoomPart and adds no row itself: the row comes with Appended. Fitting the bar to
 * the keyboard starts in Open and ends in leaveChat, which Close and Destroy share.
 */
#include "social/chat/chat_room_ctrl.h"

#include <algorithm>
#include <vector>

#include "account/user_part.h"
#include "core/content/emoji_codes.h"
#include "core/content/string_part.h"
#include "core/content/text_manage.h"
#include "core/content/util_text.h"
#include "core/hub/frame_hub.h"
#include "core/hub/input_manage.h"
#include "core/names/names.h"
#include "economy/sdk/input_mgr.h"
#include "engine/base/characters.h"
#include "engine/elements/controls.h"
#include "engine/elements/input_field.h"
#include "engine/elements/text.h"
#include "social/chat/chat_item_outher.h"
#include "social/chat/chat_item_text.h"
#include "social/models/invite_room_part.h"
#include "ui/look/copied_look.h"
#include "ui/panels/dialog.h"
#include "ui/touch/go_on_writing.h"
#include "ui/touch/ny_toucher.h"
#include "ui/touch/util_button.h"

namespace HotFixProject::Controller {
namespace {

using engine::Button;
using engine::InputField;
using nyFramework::ny_update;

constexpr const char *Bar = "LowMenu", *Input = "LowMenu/view/InputField", *Send = "LowMenu/view/btn_send",
                     *Bag = "LowMenu/view/btn_gift", *CloseBag = "closegift", *TooOften = "error";

/// As much of the text as the server takes, without half a character or half an emoji's code at its end.
std::string sendable(const std::string& text) {
    // Counts bytes, not characters: a text of exactly 2000 bytes passes untouched, one of 2001 is
    // rebuilt below.
    constexpr std::size_t MostBytes = 2000;
    if (text.size() <= MostBytes) return text;
    // Codes become emoji first, so that the loop handles an emoji as a whole; DealEmoji then turns
    // it back into its code, whose bytes are what counts.
    const std::string written = withEmoji(text);
    const std::vector<std::size_t> starts = engine::characterStarts(written);
    std::string beginning;
    // A character reaches from its start to the next entry. Writing i + 1 on the left avoids
    // size() - 1, which would wrap round for an empty list.
    for (std::size_t i = 0; i + 1 < starts.size(); ++i) {
        const std::string next = TextManaage::DealEmoji(written.substr(starts[i], starts[i + 1] - starts[i]));
        // With 1998 bytes kept, a piece of 3 would make 2001, so the loop ends and 1998 are
        // returned. Stopping here, instead of trying smaller pieces further on, keeps the result
        // an unbroken beginning.
        if (beginning.size() + next.size() > MostBytes) break;
        beginning += next;
    }
    return beginning;
}

}  // namespace

void ChatRoomCtrl::Init() {
    list_ = std::make_unique<ny_Scrollview>(
        child("ChatMenu"), ny_Scrollview::SVConfig{.spacing = 0, .top = 40, .bottom = 40, .init_count = 20});
    // In the order of the rows' kinds.
    for (const char* row : {"outher_Adverse", "outher_Self", "Text_Adverse", "Text_Self"})
        list_->AddItem(child("ChatMenu").at(row));

    backpack_ = std::make_unique<BackPackPanel>(child("PackMenu"));
    // An entry that holds no PersonalPkgBase gives null here and is passed over.
    backpack_->list.itemAction = [this](const std::string&, const engine::Data& piece) {
        if (const auto entry = piece.object<Props::PersonalPkgBase>()) give(entry);
    };
    // Changes while the screen is closed can be ignored, because Open loads the backpack anyway.
    AddPartListner(PartEvent::CHANGE_PACKAGE, [this] {
        if (isOpen) backpack_->LoadInterface();
    });
    // The full size, taken before a keyboard has shrunk the bar. fitKeyboard reckons from it anew,
    // so that repeated shrinking does not add up.
    barSize_ = child(Bar).size();

    Util_Button::Register(control<Button>("TopMenu/btn_close"), [this] { Close(); });
    Util_Button::Register(control<Button>("invite"), [this] { invite(); });
    // Both buttons toggle, and both go by whether PackMenu is active at the press, so there is no
    // second flag that could get out of step.
    for (const char* button : {Bag, CloseBag})
        Util_Button::Register(control<Button>(button), [this] { showBackpack(!child("PackMenu").active()); });
    control<Dialog>("PackMenu").escape = [this] { showBackpack(false); };
    bindInput();
}

void ChatRoomCtrl::Open() {
    ClosableCtrl::Open();
    ChatRoomPart& chats = ChatRoomPart::ins();
    // What the partner wrote before counts as read from here on; OnMessage repeats this for what
    // arrives while the screen receives messages.
    chats.ReadMessage(chats.chatPartner());
    showBackpack(false);
    backpack_->LoadInterface();
    // Registered under this object, which is also what leaveChat removes it by.
    ny_update::doUpdate(*this, [this](float) { fitKeyboard(); });
    SDK::InputMgr::SetInputTalk();
    showFriend();
    showUnsent();
    showMessages();
    chats.Chating = true;
}

void ChatRoomCtrl::Close() {
    leaveChat();
    ClosableCtrl::Close();
}

// Leaves the chat as well, since a panel may be destroyed without having been closed. After a
// Close, leaveChat therefore runs a second time and must bear that.
void ChatRoomCtrl::Destroy() {
    leaveChat();
    ClosableCtrl::Destroy();
    list_.reset();
    backpack_.reset();
}

void ChatRoomCtrl::leaveChat() {
    ChatRoomPart::ins().Chating = false;
    ny_update::RemoveUpdate(*this);
}

void ChatRoomCtrl::OnMessage(int msgId, const engine::Data& msg) {
    // Null when msg carries something other than a message, hence the check before Appended uses
    // it.
    const ChatMessage message = msg.object<EventInformData>();
    if (msgId == ChatRoomPart::Reordered) showMessages();
    if (msgId == ChatRoomPart::NewRoom) list_->SendMsgToItem(ChatItem_Outher::Changed, msg, true);
    // The field is filled from InputInfo again, so the refused text has to be back there before
    // this message is sent.
    if (msgId == ChatRoomPart::Refused) showUnsent();
    if (msgId == ChatRoomPart::Appended && message)
        if (const auto row = rowOf(message)) list_->AddData(row, message->isOwn());
    ChatRoomPart::ins().ReadMessage(ChatRoomPart::ins().chatPartner());
}

// --- what the two have written ---------------------------------------------------------------------------------------

void ChatRoomCtrl::showFriend() {
    // ChatUser is read without a check: a partner must have been chosen before the screen opens.
    const Common::UserBasicInfo& card = ChatRoomPart::ins().ChatUser->user_info().basic_info();
    auto& name = control<engine::Text>("TopMenu/name");
    name.setText(StringPart::ins().EditText(card.nick_name()));
    Util_Text::LimitWidth(name);
    engine::Node& gender = child("TopMenu/gender");
    // The looks are children named by the gender's number. A number without such a child leaves
    // the present look in place.
    if (const engine::Node* look = gender.find(std::to_string(card.gender()))) copyLook(*look, gender);
}

void ChatRoomCtrl::showMessages() {
    std::vector<ny_Scrollview::ItemPtr> rows;
    for (const ChatMessage& message : ChatRoomPart::ins().GetChatInfoList(ChatRoomPart::ins().chatPartner()))
        if (auto row = rowOf(message)) rows.push_back(std::move(row));
    list_->SetDatas(std::move(rows), 1);
}

/// None for kinds of messages that are not shown.
ny_Scrollview::ItemPtr ChatRoomCtrl::rowOf(const ChatMessage& message) {
    const auto& partner = ChatRoomPart::ins().ChatUser;
    // The partner's pointer shares ownership of the whole ChatUser record but points at the
    // user_info inside it. So a row keeps the record alive without copying it.
    const std::shared_ptr<const Common::UserInfo> sender =
        message->isOwn() ? UserPart::userinfo : std::shared_ptr<const Common::UserInfo>(partner, &partner->user_info());
    // Only the end of the type decides: "chat" gives a text row, "invite" and "prop" the other
    // kind, and the rest yields null, which both callers skip.
    const std::string type = message->GetType();
    if (type.ends_with("chat")) return std::make_shared<ChatItem_Text>(message, sender);
    if (type.ends_with("invite") || type.ends_with("prop")) return std::make_shared<ChatItem_Outher>(message, sender);
    return nullptr;
}

// --- writing ---------------------------------------------------------------------------------------------------------

void ChatRoomCtrl::bindInput() {
    InputField& input = control<InputField>(Input);
    InputManage::InputFieldValueChangedListener(&input, [this](const std::string& text) { typed(text); });
    InputManage::OnSubmit(&input, [this](const std::string& text) { send(text); });
    goOnWriting(input);
    // Submitting brings its text along; the button has none and reads the field when it is
    // pressed.
    Util_Button::Register(control<Button>(Send), [this] { send(control<InputField>(Input).text()); });
}

void ChatRoomCtrl::typed(const std::string& text) {
    InputField& input = control<InputField>(Input);
    // The length is limited last, because turning emoji into codes changes the number of bytes.
    // Blank text is left in the field as typed.
    if (!isBlank(text)) input.setText(sendable(TextManaage::DealEmoji(StringPart::ins().EditText(text))));
    // Keeps what the field holds after tidying, not the raw text, so that showUnsent later brings
    // back the same words.
    ChatRoomPart::ins().InputInfo[ChatRoomPart::ins().chatPartner()] = input.text();
    showSendButton(text);
}

void ChatRoomCtrl::showUnsent() {
    // A copy, not a reference: should setText report a change, typed would assign to this very
    // entry.
    const std::string text = ChatRoomPart::ins().InputInfo[ChatRoomPart::ins().chatPartner()];
    control<InputField>(Input).setText(text);
    showSendButton(text);
}

void ChatRoomCtrl::showSendButton(const std::string& text) {
    engine::Node& button = child(Send);
    copyLook(button.at(isBlank(text) ? "1" : "2"), button);
    button.need<Button>().setInteractable(!isBlank(text));
}

void ChatRoomCtrl::send(const std::string& text) {
    // Needed although the button is disabled for blank text, since submitting from the keyboard
    // does not pass through the button.
    if (isBlank(text)) return;
    const auto message =
        std::make_shared<EventInformData>(EventInformData{.senduid = UserPart::Uid,
                                                          .receiveuid = ChatRoomPart::ins().chatPartner(),
                                                          .id = -1,
                                                          .contenttype = Proto::Msg::PlainText,
                                                          .content = text});
    // The message has its own copy of the text by now. Emptying the field before sending matters
    // too: if a refusal came at once, clearing afterwards would wipe out the text that showUnsent
    // had just put back.
    control<InputField>(Input).setText("");
    ChatRoomPart::ins().SendChatToNet(message);
}

void ChatRoomCtrl::fitKeyboard() {
    // The bar's upper edge stands still, so it becomes shorter by what the keyboard covers.
    constexpr float Spare = 58;
    // On a screen 1000 high with a ratio of 0.4 the keyboard is 400, so a bar of 600 becomes 600 -
    // (400 - 58) = 258. A keyboard of 58 or less, or a hidden one, leaves the full height.
    const float keyboard =
        engine::SoftKeyboard::visible ? InputManage::GetKeyboardHeightRatio() * ny_toucher::ScreenH() : 0;
    const engine::Vec2 size{barSize_.x, barSize_.y - std::max(keyboard - Spare, 0.f)};
    // Runs with each update, so the size is set only when it differs.
    if (child(Bar).size() != size) child(Bar).setSize(size);
}

// --- playing together, and gifts -------------------------------------------------------------------------------------

void ChatRoomCtrl::invite() {
    auto& button = control<Button>("invite");
    // Stays disabled until the answer, so that a second press cannot send another invitation
    // meanwhile. The answer enables it again whatever its result, provided the button still
    // exists.
    button.setInteractable(false);
    InviteRoomPart::ins().ChatInvite(ChatRoomPart::ins().chatPartner(), [button = engine::Ref(button)](bool) {
        if (button) button->setInteractable(true);
    });
}

// Keeps three things in step: the panel, the button that closes it, and the look of the gift
// button, "2" while open and "1" while closed.
void ChatRoomCtrl::showBackpack(bool open) {
    open ? backpack_->Open() : backpack_->Close();
    child(CloseBag).setActive(open);
    copyLook(child(Bag).at(open ? "2" : "1"), child(Bag));
}

void ChatRoomCtrl::give(const PackagePart::Entry& piece) {
    const auto type = piece->pkg_content().pkg_typ();
    // Other kinds of pieces cannot be given away; tapping them does nothing.
    if (type != Common::PptpropPieces && type != Common::PptmapFragement) return;
    PackagePart::ins().GiveGift(piece, [this, view = gameObject](PackagePart::GiftOutcome outcome) {
        // The view is tested first, because isOpen is read through this, which may be gone once
        // the view is.
        if (!view || !isOpen) return;
        if (outcome == PackagePart::GiftOutcome::Given) showBackpack(false);
        if (outcome != PackagePart::GiftOutcome::TooOften) return;
        child(TooOften).setActive(true);
        ny_update::doLater(
            *this,
            [notice = engine::Ref(child(TooOften))] {
                if (notice) notice->setActive(false);
            },
            1);
    });
}

}  // namespace HotFixProject::Controller
