/*
 * Runs the cash-out page, which shows either the amounts on offer or the history of requests. The
 * amounts come from a config row and become cells in the same order, so a cell's place is also its
 * index in tiers_. A click returns from the cell through giftlist to click, which compares the
 * price with the player's balance and calls choose_ or shows a toast. The history is read when its
 * tab opens on an empty list or when the list is pulled, one load at a time.
 */
#include "economy/invite/cash_out_menu.h"

#include <fmt/chrono.h>
#include <fmt/format.h>

#include "account/account_link.h"
#include "account/user_part.h"
#include "core/content/data_manager.h"
#include "core/content/text_manage.h"
#include "core/startup/app_link.h"
#include "core/tools/loger.h"
#include "engine/elements/controls.h"
#include "engine/elements/text.h"
#include "ui/touch/util_button.h"

namespace {

constexpr int TiersRow = 12009_define, TooDear = 72_text, AppliedText = 247_text, FailedText = 245_text,
              IssuedText = 246_text;
// Sent in place of a cell's place; it matches no cell, so every cell shows itself as not chosen.
constexpr int NoTier = -1;

void write(const engine::Node& root, const char* path, const std::string& text) {
    root.at(path).need<engine::Text>().setText(text);
}

/// A state of a request, from the one code up to the other.
struct OrderState {
    // The child node shown for this state; both ends of the range are inclusive.
    const char* mark;
    int first, last, text;
};
// Codes up to 2, negative ones included, count as applied, 3 as failed and 4 as issued. A code of
// 5 or more matches no range, and then no mark is shown.
constexpr OrderState States[] = {
    {"applied", INT32_MIN, 2, AppliedText}, {"fail", 3, 3, FailedText}, {"issued", 4, 4, IssuedText}};

}  // namespace

// Each pair is wool and dollars: "5000_5" is 5000 wool for 5 dollars. The built-in list serves
// when the row is missing. An entry without exactly two numbers is left out and takes up no place.
std::vector<CashOutTier> CashOutTier::all() {
    const auto row = DataManager::GetConfig<Config::data_00_define>(TiersRow);
    std::vector<CashOutTier> tiers;
    for (const Config::Numbers& pair :
         DataManager::arrylist(row ? row->Value : "5000_5|10000_10|20000_20|50000_50|100000_100|200000_200"))
        if (pair.size() == 2) tiers.push_back({pair[0], pair[1]});
    return tiers;
}

// --- cells -----------------------------------------------------------------------------------------------------------

void CashOutTierItem::Awake() {
    Util_Button::Register(gameObject->need<engine::Button>(), [this] { SendEvent(Click, Count); });
}

void CashOutTierItem::Init(const CashOutTier& tier) {
    write(*gameObject, "money", "$ " + std::to_string(tier.dollars));
    write(*gameObject, "wool/number/Text", std::to_string(tier.wool));
    // A new cell starts as not chosen by hearing the same event that clears the others.
    ReceiveEvent(Click, NoTier);
}

// Every cell compares the reported place with its own, so one broadcast both marks the new cell
// and clears the old one.
void CashOutTierItem::ReceiveEvent(const std::string& event, const engine::Data& data) {
    if (event != Click) return;
    const bool chosen = data.integer() == Count;
    gameObject->at("bg1").setActive(!chosen);
    gameObject->at("bg2").setActive(chosen);
}

// The order is handed to the constructor, so the cell can fill itself as soon as its node exists.
void CashOutOrderItem::Awake() {
    write(*gameObject, "money/Text", "$" + std::to_string(data_.amount()));
    write(*gameObject, "wool/number/Text", std::to_string(data_.exchange_amount()));
    // Shown in the device's own time zone.
    write(*gameObject, "time", fmt::format("{:%H:%M:%S  %Y-%m-%d }", fmt::localtime(data_.created_unix())));
    for (const OrderState& state : States) {
        engine::Node& mark = gameObject->at(state.mark);
        // Each mark is switched explicitly, on or off, so the prefab's initial state doesn't
        // matter.
        mark.setActive(data_.review_status() >= state.first && data_.review_status() <= state.last);
        TextManaage::SetTextInfo(state.text, mark.at("Text").need<engine::Text>());
    }
}

// --- the page --------------------------------------------------------------------------------------------------------

CashOutMenu::CashOutMenu(engine::Node& root, std::function<void(const CashOutTier&)> choose)
    : root_(root),
      choose_(std::move(choose)),
      tiers_(CashOutTier::all()),
      giftlist(root.at("giftlist/Content"), &root.at("giftlist/item"), true),
      recordlist(root.at("recordlist/Content"), root.at("recordlist/item"),
                 {.paddingtop = 50, .paddingbottom = 100, .spacing = {0, 50}}) {
    // This and the callbacks below hold the page's address, so the page must not be moved or
    // destroyed while its nodes can still call them.
    Util_Button::Register(root.at("UpMenu/btn_Return").need<engine::Button>(), [this] { Close(); });
    const auto tab = [&](const char* path, void (CashOutMenu::*show)()) {
        root.at(path).need<engine::Toggle>().changed.add([this, show](bool on) {
            // The toggle reports being switched off too; acting on that would show the page just
            // left.
            if (on) (this->*show)();
        });
    };
    tab("TgMenu/tg_gift", &CashOutMenu::showTiers);
    tab("TgMenu/tg_record", &CashOutMenu::showHistory);

    giftlist.setView.paddingleft = 10;
    giftlist.setView.paddingtop = 30;
    giftlist.setView.spacing = {11, 30};
    giftlist.setView.ConstrainCout = 3;
    giftlist.itemAction = [this](const std::string&, const engine::Data& place) {
        click(static_cast<std::size_t>(place.integer().value()));
    };
    for (const CashOutTier& tier : tiers_) giftlist.Add()->Init(tier);
    // Pulling at the far end asks for the next part of the history, at the near end for a fresh
    // start.
    recordlist.PullDownAction = [this](bool farEnd) { load(farEnd); };
}

void CashOutMenu::Open() {
    Loger::Debug("打开！");
    root_->setActive(true);
    showWool();
    // Set silently so that its listener doesn't run; showTiers is then called once, whether or not
    // the toggle was on before.
    root_->at("TgMenu/tg_gift").need<engine::Toggle>().setIsOnSilently(true);
    showTiers();
}

void CashOutMenu::showWool() {
    write(*root_, "UpMenu/wool/number/Text", fmt::format("{}", UserPart::XCoin()));
}

void CashOutMenu::showTiers() {
    // A choice from an earlier visit is not kept: the tab opens with no amount marked.
    giftlist.ToItemEvent(CashOutTierItem::Click, NoTier);
    root_->at("TgMenu/tg_gift/on").setActive(true);
    root_->at("TgMenu/tg_record/on").setActive(false);
    root_->at("giftlist").setActive(true);
    root_->at("recordlist").setActive(false);
}

void CashOutMenu::showHistory() {
    root_->at("TgMenu/tg_gift/on").setActive(false);
    root_->at("TgMenu/tg_record/on").setActive(true);
    root_->at("giftlist").setActive(false);
    root_->at("recordlist").setActive(true);
    // Rows already read are shown again without a request. After forgetHistory the list is empty,
    // so the next visit reads it anew; a player without requests is asked for each time.
    if (recordlist.items().empty()) load(false);
}

void CashOutMenu::click(std::size_t place) {
    const CashOutTier& tier = tiers_.at(place);
    // Having exactly the price is enough: 10000 wool buys the tier of 10000.
    if (UserPart::XCoin() < tier.wool)
        AccountLink::instance().toast(TooDear);
    else
        choose_(tier);
    // The cell is marked in both cases, also when the amount was too dear.
    giftlist.ToItemEvent(CashOutTierItem::Click, place);
}

void CashOutMenu::load(bool next) {
    // A pull during a running request is ignored, so the same rows can't be added twice.
    if (loading_) return;
    Loger::Debug(std::string("获取提现历史数据:") + (next ? "True" : "False"));
    loading_ = true;
    AppLink::instance().loading(true);
    const auto answered = [this, next, view = root_](const std::vector<XCoinPart::Order>* orders) {
        // Comes before the test of the view, so the loading sign goes away even if the page is
        // gone by then.
        AppLink::instance().loading(false);
        // The copied Ref tells whether the page's node still exists; it has to be tested before
        // any member is touched.
        if (!view) return;
        loading_ = false;
        // Without an answer the rows already shown stay, and since loading_ is reset, the player
        // can pull again.
        if (!orders) return;
        std::vector<ScrollView_Dynamic::ItemPtr> rows;
        for (const XCoinPart::Order& order : *orders) rows.push_back(std::make_shared<CashOutOrderItem>(order));
        // Cleared here and not when the request starts, so the old rows stay visible until the new
        // ones replace them. A next part is added to what is there.
        if (!next) recordlist.Clear();
        recordlist.AddList(rows, next);
        root_->at("recordlist/none").setActive(recordlist.items().empty());
    };
    // What could not be paid has come back.
    if (!next) XCoinPart::ins().UpdateCoin();
    next ? XCoinPart::ins().NextHistory(answered) : XCoinPart::ins().UpdateHistory(answered);
}
