/*
 * Shows the voice rooms page by page as cards, and lets the player join one or build his own.
 * Refresh starts over with page 1 and AddData continues at the far end; both fetch through read,
 * whose loading flag keeps them from overlapping. Joining and building first pass through
 * returnToHeldRoomOr, and a successful answer opens VoiceRoomCtrl by way of enter. Callbacks hold
 * a reference to the view and test it before they touch the panel, which may be gone by then.
 */
#include "social/rooms/voice_chat_ctrl.h"

#include <string>

#include "account/account_link.h"
#include "account/timer_part.h"
#include "account/user_part.h"
#include "core/content/content_ids.h"
#include "core/content/filled_text.h"
#include "core/content/string_part.h"
#include "core/content/util_text.h"
#include "core/hub/input_manage.h"
#include "core/names/names.h"
#include "core/startup/app_link.h"
#include "engine/elements/controls.h"
#include "engine/elements/image.h"
#include "engine/elements/input_field.h"
#include "engine/elements/text.h"
#include "engine/host/window.h"
#include "social/models/held_room.h"
#include "social/models/player_lookup.h"
#include "social/rooms/voice_room_ctrl.h"
#include "ui/look/picture_loader.h"
#include "ui/look/sprite_manager.h"
#include "ui/panels/hint_ctrl.h"
#include "ui/panels/ui_manager.h"
#include "ui/touch/util_button.h"

namespace HotFixProject::Controller {
namespace {

using engine::Button;
using engine::Image;
using engine::InputField;
using engine::Text;

// Besides being the size of a request, this tells AddData whether the last page is full and where
// new rooms begin in it.
constexpr std::size_t PageSize = 20;
constexpr const char *Title = "BindRoom/InputField", *Confirm = "BindRoom/confirm";

/// A room's card. It reports "open" with the room.
class VoiceCahtItem final : public BaseItem {
  public:
    // The card keeps a copy of the room, since the list it comes from belongs to the answer and
    // does not outlast it.
    explicit VoiceCahtItem(const VoiceChatPart::Room& room) : info(std::make_shared<VoiceChatPart::Room>(room)) {}

    void Awake() override {
        Text& name = gameObject->at("name").need<Text>();
        name.setText(info->title());
        Util_Text::LimitWidth(name);
        SpriteManager::GetRoomBg(info->map_id(), gameObject->at("room/picture").need<Image>());
        // The head comes later, and its rim with it: the room's picture has no hole meanwhile.
        for (const char* part : {"rim", "head"}) gameObject->at(part).setActive(false);
        lookup_.card(info->owner_id(), [this](const Common::UserBasicInfo& owner) {
            gameObject->at("head").setActive(true);
            SpriteManager::GetPalyerHead(&owner, gameObject->at("head").need<Image>(),
                                         [rim = engine::Ref(gameObject->at("rim"))] {
                                             // The picture may arrive after the card has gone, so
                                             // the closure holds the rim by a reference it can
                                             // test, and nothing of the card itself.
                                             if (rim) rim->setActive(true);
                                         });
        });
        Util_Button::Register(gameObject->at("open").need<Button>(), [this] { SendEvent("open", info); });
    }
    void OnRecycle() override {
        BaseItem::OnRecycle();
        // The lookup's callback uses this card's cell and must not run after the card is put away.
        lookup_.forget();
    }

  private:
    std::shared_ptr<VoiceChatPart::Room> info;
    PlayerLookup lookup_;
};

void enter(bool inside) {
    if (inside) Manager::UIManager::Instance().Open<VoiceRoomCtrl>();
}

}  // namespace

void VoiceChatCtrl::Init() {
    const SetView twoInARow{
        .paddingleft = 50, .paddingtop = 60, .paddingbottom = 150, .spacing = {80, 60}, .ConstrainCout = 2};
    list = std::make_unique<ScrollView_Dynamic>(child("list/Content"), child("list/item"), twoInARow);
    list->itemAction = [this](const std::string& event, const engine::Data& data) {
        const auto room = data.object<VoiceChatPart::Room>();
        if (event == "open" && room) join(*room);
    };
    list->PullDownAction = [this](bool farEnd) { farEnd ? AddData() : Refresh(); };
    Util_Button::Register(control<Button>("build"), [this] { OnClick_Build(); });
    Util_Button::Register(control<Button>("BindRoom/bg/close"), [this] { child("BindRoom").setActive(false); });
    Util_Button::Register(
        control<Button>(Confirm), [this] { ConfirmEvent(); }, 1);
    InputManage::InputFieldValueChangedListener(&control<InputField>(Title),
                                                [this](const std::string& text) { InputChange(text); });
    AddPartListner(PartEvent::NET_RECONNECT, [this] {
        // Calls build directly, so the two seconds that Refresh demands between readings do not
        // hold up an empty list.
        if (isOpen && list->items().empty()) build();
    });
}

void VoiceChatCtrl::Open() {
    BasePanelCtrl::Open();
    Refresh();
    // An answer takes a moment; the tab before is the better picture until then.
    constexpr double Moment = .5;
    // The wait ends when the reading is over, and after half a second at the latest. The view is
    // tested before loading, which is a member of the panel.
    engine::keepPicture([this, view = gameObject] { return !view || !loading; }, Moment);
}

void VoiceChatCtrl::OnMessage(int msgId, const engine::Data&) {
    if (msgId == CameBack && isOpen) Refresh();
}

// --- the list --------------------------------------------------------------------------------------------------------

void VoiceChatCtrl::Refresh() {
    constexpr std::int64_t FreshSeconds = 2;
    const std::int64_t now = TimerPart::SERVICE_TIME();
    // A reading under way or one begun less than two seconds ago is recent enough, so opening the
    // panel again at once keeps the list as it is.
    if (loading || TimerPart::timeToSeconds(now - updatatime) < FreshSeconds) return;
    updatatime = now;
    page = 1;
    build();
}

void VoiceChatCtrl::read(std::function<void(const Rooms& rooms)> show) {
    loading = true;
    VoiceChatPart::ins().GetRoomList(page, PageSize,
                                     [this, view = gameObject, show = std::move(show)](const Rooms& rooms) {
                                         // With its view the panel itself is gone.
                                         if (view) loading = false;
                                         // The callback is called even when the view has gone, but
                                         // with no rooms. So build can still take back the loading
                                         // sign, and then returns before it touches a member.
                                         show(view ? rooms : std::nullopt);
                                     });
}

void VoiceChatCtrl::build() {
    child("none").setActive(false);
    AppLink::instance().loading(true);
    read([this](const Rooms& rooms) {
        // Comes before the test for rooms, so that the sign also goes away after a failed reading.
        AppLink::instance().loading(false);
        if (!rooms) return;
        // Cleared only now that the new rooms are here: the old cards stay visible during the
        // reading, and remain if it fails.
        if (page == 1) list->Clear();
        append(*rooms, 0, page > 1);
        engine::keepPicture(PictureLoader::untilShown());
    });
}

void VoiceChatCtrl::AddData() {
    if (loading) return;
    // With 40 cards on page 2, 40 >= 2 * 20 holds and page 3 is read. With 33 the page is not
    // full, so page 2 is read again below.
    if (list->items().size() >= static_cast<std::size_t>(page) * PageSize) {
        ++page;
        return build();
    }
    // The last page was short: there may be more by now.
    read([this](const Rooms& rooms) {
        // For 33 cards, 33 % 20 = 13: the first 13 rooms of the page are on show already, and only
        // those from index 13 on are added. If the page has not grown, nothing is.
        if (rooms) append(*rooms, list->items().size() % PageSize, true);
    });
}

void VoiceChatCtrl::append(const std::vector<VoiceChatPart::Room>& rooms, std::size_t first, bool refresh) {
    std::vector<ScrollView_Dynamic::ItemPtr> cards;
    for (std::size_t i = first; i < rooms.size(); ++i) cards.push_back(std::make_shared<VoiceCahtItem>(rooms[i]));
    list->AddList(cards, refresh);
    child("none").setActive(list->items().empty());
}

void VoiceChatCtrl::join(const VoiceChatPart::Room& room) {
    // The room is captured by value, so joining does not depend on the card it came from.
    returnToHeldRoomOr([room] { VoiceChatPart::ins().JoinRoom(room, enter); });
}

// --- a room of his own -----------------------------------------------------------------------------------------------

void VoiceChatCtrl::OnClick_Build() {
    returnToHeldRoomOr([this, view = gameObject] {
        const int stars = VoiceChatPart::ins().BuildStar;
        // Exactly the required number is enough. This needs nothing of the panel and may therefore
        // stand before the test of the view.
        if (UserPart::STAR() < stars) return showToast(filledText(121_text, std::to_string(stars)));
        if (!view || !isOpen) return;
        // The field may still hold a title from before, so the confirm button is set to match it
        // before the form appears.
        InputChange(control<InputField>(Title).text());
        child("BindRoom").setActive(true);
    });
}

void VoiceChatCtrl::InputChange(const std::string& info) {
    constexpr int Longest = 20;
    // The title is shortened and written back into the field, so what the player sees is what
    // ConfirmEvent will read.
    const std::string title = StringPart::GetTransCharNum(info, Longest);
    control<InputField>(Title).setText(title);
    const bool blank = isBlank(title);
    control<Button>(Confirm).setInteractable(!blank);
    child(Confirm).at("no").setActive(blank);
}

void VoiceChatCtrl::ConfirmEvent() {
    const std::string title = control<InputField>(Title).text();
    // Such a title is not sent; the form stays open with its text, ready to be changed.
    if (StringPart::ins().DetectionViolate(title)) return AccountLink::instance().toast(175_text);
    // Once he has his room, a second one would be refused.
    control<Button>(Confirm).setInteractable(false);
    VoiceChatPart::ins().CreateRoom(title, [this, view = gameObject](bool inside) {
        // Comes before the test of the view because it uses nothing of this panel: the new room
        // opens even if the panel has gone meanwhile.
        enter(inside);
        if (!view) return;
        // After a failure the form stays open, and InputChange frees the button again if the title
        // is not blank.
        if (!inside) return InputChange(control<InputField>(Title).text());
        child("BindRoom").setActive(false);
        control<InputField>(Title).setText("");
    });
}

}  // namespace HotFixProject::Controller
