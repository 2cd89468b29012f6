/*
 * Runs the wardrobe screen, where a list of store rows stands beside a doll for trying them on.
 * Init connects the list, the tabs and the listeners; Open then shows the player as he is dressed
 * and fills the first tab. What is pressed in an item arrives in ListAction with its id: trying on
 * stays in the preview, while buying and dressing wait for the server and then make the items look
 * again. Such answers may come after the screen has gone, so the callbacks hold a copy of
 * gameObject and check it before they touch list or preview.
 */
#include "economy/avatar/avatar_store_ctrl.h"

#include "account/account_link.h"
#include "account/user_part.h"
#include "economy/avatar/avatar_store_part.h"
#include "economy/owned/read_again.h"
#include "economy/shop/store_part.h"
#include "engine/elements/controls.h"
#include "engine/host/window.h"
#include "ui/look/picture_loader.h"

using nyFramework::ny_update;

namespace HotFixProject::Controller {
namespace {

constexpr const char* Dolls = "avatar";
/// The server's clock is a little behind ours: it may still name what has just run out.
constexpr float AskAgainSeconds = 5;

}  // namespace

/// A tab, and the rows of the store that it shows.
struct AvatarStoreCtrl::Tab {
    const char *name, *type;
};
// The second name must equal the Type of the store's rows, as showTab compares the two. The first
// entry is the tab that Open shows.
const AvatarStoreCtrl::Tab AvatarStoreCtrl::tabs[] = {
    {"tg_head", "avatar_head"}, {"tg_body", "avatar_body"}, {"tg_ornament", "avatar_ornament"}, {"tg_suit", Dolls}};

void AvatarStoreCtrl::Init() {
    ScreenCtrl::Init();
    preview_ = std::make_unique<AvatarPreview>(child("AvatarMenu/avatar"), child("AvatarMenu/anmition"));
    list = std::make_unique<ScrollView_Multi<AvatarStoreItem>>(child("StoreMenu/list/Content"),
                                                               &child("StoreMenu/list/item"), true);
    list->setView.paddingleft = 13;
    list->setView.paddingtop = 10;
    // The list reaches under the rounded corners of the tabs.
    list->setView.paddingbottom = 40;
    list->setView.spacing = {12, 12};
    list->setView.ConstrainCout = 3;
    list->itemAction = [this](const std::string& event, const engine::Data& id) {
        ListAction(event, static_cast<int>(id.integer().value()));
    };
    // The listener can keep a reference to its tab because the array is static. The toggle that
    // goes off reports as well, and is ignored.
    for (const Tab& tab : tabs)
        control<engine::Toggle>(std::string("StoreMenu/TgMenu/") + tab.name).changed.add([this, &tab](bool on) {
            if (on) showTab(tab);
        });
    for (const PartEvent event : {PartEvent::UPDATE_USERINFO, PartEvent::CHANGE_DIAMOND, PartEvent::UPDATA_LOGIN})
        AddPartListner(event, [this] { list->ToItemEvent(AvatarStoreItem::CostChange); });
}

void AvatarStoreCtrl::Open() {
    ScreenCtrl::Open();
    if (!gameObject) return;
    preview_->SetAvatarUI();
    showTab(tabs[0]);
    // showTab has already filled the list. Setting the toggle silently keeps its listener from
    // filling it a second time.
    control<engine::Toggle>(std::string("StoreMenu/TgMenu/") + tabs[0].name).setIsOnSilently(true);
}

void AvatarStoreCtrl::Destroy() {
    // A delayed timeout holds this controller, so it must be dropped before the screen goes.
    timers_.clear();
    ScreenCtrl::Destroy();
}

void AvatarStoreCtrl::OnMessage(int msgId, const engine::Data&) {
    if (msgId == Refresh) list->ToItemEvent(AvatarStoreItem::Updata);
}

// --- what there is ---------------------------------------------------------------------------------------------------

void AvatarStoreCtrl::showTab(const Tab& shown) {
    // Tabs are compared by address, so shown has to be an element of this array and not a copy.
    for (const Tab& tab : tabs)
        child(std::string("StoreMenu/TgMenu/") + tab.name + "/Image/icon").setActive(&tab == &shown);
    list->Clear();
    for (const Row& row : DataManager::GetConfigs<Config::data_04_Store>())
        if (row->Type == shown.type && fits(*row)) list->Add()->Init(row);
    engine::keepPicture(PictureLoader::untilShown());
}

bool AvatarStoreCtrl::fits(const Config::data_04_Store& row) {
    constexpr int Boy = 1, Girl = 2;
    const bool boy = UserPart::userinfo->basic_info().gender() == Boy;
    // Whole dolls are judged by their id. A piece fits if it has slots for the player's gender,
    // the same condition under which SetAvatarInfo puts it on.
    if (row.Type == Dolls) return AvatarStorePart::CheckAvatarGen(row.ID, boy ? Boy : Girl);
    const auto part = DataManager::GetConfig<Config::data_07_1_AvatarParts>(row.ID);
    return part && !(boy ? part->SlotsBoy : part->SlotsGirl).empty();
}

// --- what the player does with it ------------------------------------------------------------------------------------

void AvatarStoreCtrl::ListAction(const std::string& event, int id) {
    const Row row = DataManager::GetConfig<Config::data_04_Store>(id);
    if (!row) return;
    if (event == AvatarStoreItem::Test) {
        // Sent to the items with the id, so that the new choice is marked and the former one loses
        // its mark.
        list->ToItemEvent(AvatarStoreItem::Chosen, id);
        preview_->SetAvatar(row->Type == Dolls, id, true);
    }
    if (event == AvatarStoreItem::Buy) buy(row);
    if (event == AvatarStoreItem::Put) dress(row, true);
    if (event == AvatarStoreItem::Off) dress(row, false);
    if (event == AvatarStoreItem::Timeout) timeout(row);
}

// What the player owns is asked for whatever the purchase reported. The callback never reads turn;
// it captures it so that it lives until the new list has been dealt with.
void AvatarStoreCtrl::buy(const Row& row) {
    StorePart::BuyStore(0, row, [this, row, view = gameObject](bool) {
        // Until he is known to own it, its button sells.
        const auto told = [this, row, view, turn = StorePart::purchaseOf(row->ID).running()](bool) {
            if (view) list->ToItemEvent(AvatarStoreItem::Updata, row->ID);
        };
        AvatarStorePart::ins().UpdateAvatarList(told);
    });
}

void AvatarStoreCtrl::dress(const Row& row, bool on) {
    const auto answered = [this, row, on,
                           view = gameObject](const std::shared_ptr<Props::DressUpAvatarDressRsp>& reply) {
        if (!succeeded(reply, NoHead::IsFailure)) toastFailure(reply);
        if (!view) return;
        // With an unknown outcome the dress may or may not have changed, so both lists are read
        // again. A plain failure changes nothing here beyond the message.
        if (isUnknown(reply)) return readAgain(true);
        if (!succeeded(reply, NoHead::IsFailure)) return;
        preview_->SetAvatar(row->Type == Dolls, row->ID, on);
        // Goes out without an id, because a piece put on can displace another, whose button must
        // change too.
        list->ToItemEvent(AvatarStoreItem::Dressed);
    };
    AvatarStorePart& wardrobe = AvatarStorePart::ins();
    on ? wardrobe.ChangePart(row->ID, answered) : wardrobe.CancelPart(row->ID, answered);
}

void AvatarStoreCtrl::timeout(const Row& row) {
    // Keeps the questions at least AskAgainSeconds apart. If one was asked at 100 and another row
    // runs out at 102, wait is 3 and the row tries again at 105. Of two rows waiting until then,
    // the first asks and the second waits until 110. The starting value of askedAt_ lets the first
    // question through at once.
    if (const auto wait = static_cast<float>(askedAt_ + AskAgainSeconds - ny_update::TotalTime); wait > 0)
        return ny_update::doLater(
            timers_, [this, row] { timeout(row); }, wait);
    askedAt_ = ny_update::TotalTime;
    readAgain(AvatarStorePart::ins().isWear(row->ID));
}

void AvatarStoreCtrl::readAgain(bool dressToo) {
    // Counts the answers still to come, which may arrive in either order. With dressToo the first
    // lowers it from 2 to 1 and returns; the second reaches 0 and redraws once, with both lists
    // new.
    const auto missing = std::make_shared<int>(dressToo ? 2 : 1);
    const auto answered = [this, dressToo, missing, view = gameObject](bool) {
        if (--*missing > 0 || !view) return;
        list->ToItemEvent(AvatarStoreItem::Updata);
        if (dressToo) preview_->SetAvatarUI();
    };
    if (dressToo) AvatarStorePart::ins().InitUserAvatar(answered);
    AvatarStorePart::ins().UpdateAvatarList(answered);
}

}  // namespace HotFixProject::Controller
