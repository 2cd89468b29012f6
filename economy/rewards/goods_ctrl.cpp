/*
 * Plays one RewardBox through: its money, then its chest if it has one, then a card for each item.
 * Each step is started by the end of an animation, a timer or a button, so control runs from
 * showMoney to showItems and then between nextCard and showItem until the cards run out. The steps
 * share box_, reword_proplist and propcount, which Close resets. Delayed steps go through
 * whileShown, so that one left over from a closed box does nothing.
 */
#include "economy/rewards/goods_ctrl.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "account/user_part.h"
#include "core/content/content_ids.h"
#include "core/content/data_manager.h"
#include "core/hub/frame_hub.h"
#include "core/hub/native_bridge.h"
#include "ui/look/ny_spineer.h"
#include "ui/look/tweens.h"
#include "ui/panels/pop_manager.h"
#include "ui/touch/util_button.h"

using nyFramework::ny_update;

namespace HotFixProject::Controller {
namespace {

constexpr int MoneySound = 13_sound, CardSound = 20_sound, ChestSound = 27_sound;

/// What falls over the screen for each kind of money.
constexpr struct {
    const char* puppet;
    int (*take)(RewardBox& box);
} money[] = {{"coin", [](RewardBox& box) { return box.takeCoins(); }},
             {"dia", [](RewardBox& box) { return box.takeDiamonds(); }},
             {"xcoin", [](RewardBox& box) { return box.takeWool(); }}};
// The index of "xcoin" in the table above; both have to change together.
constexpr std::size_t Wool = 2;

const char* chestOf(int box) {
    switch (box) {
        case 1013:
            return "xiang_01";
        case 1014:
            return "xiang_02";
        case 1015:
            return "xiang_03";
        case 1016:
        case 1025:
            return "xiang_04";
        default:
            return "xiang_05";
    }
}

bool isChest(int box) {
    constexpr int LastPlainId = 1000;
    // The id is checked first, so the -1 that stands for no box never reaches the table.
    return box > LastPlainId && itemType(box) == "gift";
}

}  // namespace

void showRewards(RewardList granted, int boxId) {
    showRewards(std::make_shared<RewardBox>(std::move(granted), boxId));
}

void showRewards(std::shared_ptr<RewardBox> box) {
    PopManager::ins().ShowPop<GoodsCtrl>(GoodsCtrl::Box, std::move(box));
}

void GoodsCtrl::Init() {
    view_ = std::make_unique<GoodsPanel>(*gameObject);
    // Read once, before anything moves the label. Read later, it could be the place where the last
    // rise ended, 50 higher.
    woolPlace_ = child("xcoin/number").localPosition();
    Util_Button::Register(control<engine::Button>("panel/Button"), [this] { GoodReturnEvent(); });
    Util_Button::Register(control<engine::Button>("panel/bntn_wear"), [this] { GoodWearEvent(); });
}

void GoodsCtrl::Open() {
    ClosableCtrl::Open();
    view_->clear();
}

// Emptying box_ also stops steps under way, because whileShown no longer finds their box. What a
// player who closes early hasn't seen is still taken over; showItems may have called takeRest on
// this box already, so it must bear a second call.
void GoodsCtrl::Close() {
    // Closing may bring the next box, so this one is finished first.
    if (const auto box = std::exchange(box_, nullptr)) box->takeRest();
    // showItems appends without clearing, so items left here would turn up among the next box's
    // cards.
    reword_proplist.clear();
    propcount = 0;
    ny_update::ClearLater(*this);
    ClosableCtrl::Close();
}

void GoodsCtrl::Escape() {
    PopManager::ins().ClosePop();
}

void GoodsCtrl::OnMessage(int msgId, const engine::Data& msg) {
    if (msgId != Box) return;
    // A box whose window was closed before it had loaded counts without being seen.
    if (auto box = msg.object<BoxInfo>(); box && isOpen) LoadBox(std::move(box));
}

std::function<void()> GoodsCtrl::whileShown(std::function<void()> step) {
    // Bound to the box of this moment: a step from an earlier box doesn't run for a later one, and
    // the weak pointer doesn't keep the old box alive.
    return [this, box = std::weak_ptr(box_), step = std::move(step)] {
        if (box_ && box_ == box.lock()) step();
    };
}

void GoodsCtrl::LoadBox(std::shared_ptr<BoxInfo> box) {
    box_ = std::move(box);
    // Spins have no animation among the kinds of money, so they are taken at once.
    box_->takeSpins();
    showMoney(0);
}

// --- money -----------------------------------------------------------------------------------------------------------

void GoodsCtrl::showMoney(std::size_t kind) {
    // Kinds that yield 0 are skipped. With 20 diamonds alone, kind 0 gives 0, kind 1 plays "dia",
    // and the next call starts at 2, finds no wool and goes on to the items. The bound is tested
    // before take, so the table is never read past its end.
    int amount = 0;
    while (kind < std::size(money) && (amount = money[kind].take(*box_)) == 0) ++kind;
    if (kind == std::size(money)) return showItems();

    engine::Node& puppet = child(money[kind].puppet);
    const auto next = whileShown([this, kind, shown = engine::Ref(puppet)] {
        shown->setActive(false);
        showMoney(kind + 1);
    });
    puppet.setActive(true);
    DataManager::PlaySound(MoneySound);
    // Nobody waits for the wool's end: its number says when it is over.
    ny_spineer(puppet).Play("01", kind == Wool ? ny_spineer::Finish() : next);
    if (kind == Wool) floatWool(amount, next);
}

void GoodsCtrl::floatWool(int amount, const std::function<void()>& next) {
    static constexpr float Delay = .5f, Seconds = .3f, Height = 50;
    nyFramework::nyNative::LogToNative("增加羊毛币！！！");
    engine::Text& label = control<engine::Text>("xcoin/number");
    label.setText("+" + std::to_string(amount));
    // Hidden until the delay is over, so the number isn't seen before it rises.
    label.node().setActive(false);

    const auto rise = [this, next, number = engine::Ref(label.node())] {
        const auto fade = std::make_shared<tweenAlpha>(*number, Seconds);
        fade->From = 1;
        fade->To = 0;
        // The last fade ended at alpha 0, so the number has to be made visible again before it
        // rises.
        fade->ResetFrom();
        number->setActive(true);
        number->setLocalPosition(woolPlace_);
        // The captured fade stays alive until the move ends. After .5 of delay, .3 of rising and
        // .3 of fading, next comes about 1.1 seconds after the start.
        tweenPosition::MOVETO(*number, woolPlace_ + engine::Vec2{0, Height}, Seconds, 0, [=] { fade->Play(next); });
    };
    ny_update::doLater(*this, whileShown(rise), Delay);
}

// --- things ----------------------------------------------------------------------------------------------------------

void GoodsCtrl::showItems() {
    // The local pointer keeps the box valid here even if box_ is emptied meanwhile.
    const auto box = box_;
    box->takeRest();
    std::ranges::copy_if(box->datalist, std::back_inserter(reword_proplist), RewardBox::isItem);
    // A box of money alone ends here, without a card.
    if (reword_proplist.empty()) return PopManager::ins().ClosePop();
    if (isChest(box->ID)) return openChest();
    DataManager::PlaySound(CardSound);
    nextCard(true);
}

void GoodsCtrl::openChest() {
    DataManager::PlaySound(ChestSound);
    // The chest serves as the entrance of the first card, hence false.
    view_->play(chestOf(box_->ID), whileShown([this] { nextCard(false); }));
}

void GoodsCtrl::nextCard(bool entrance) {
    if (propcount == reword_proplist.size()) return PopManager::ins().ClosePop();
    view_->clear();
    // The first card has had its sound already, from showItems or from the chest.
    if (propcount > 0) DataManager::PlaySound(CardSound);
    const char* clip = entrance ? GoodsPanel::entranceOf(reword_proplist[propcount]) : nullptr;
    if (!clip) return showItem();
    view_->play(clip, whileShown([this] { showItem(); }));
}

void GoodsCtrl::showItem() {
    // From here on propcount is one past the card on the screen, which GoodWearEvent relies on.
    view_->show(reword_proplist[propcount++]);
}

void GoodsCtrl::GoodReturnEvent() {
    nextCard(true);
}

void GoodsCtrl::GoodWearEvent() {
    // With the second card shown propcount is 2, so index 1 is the frame to wear.
    UserPart::SetFragment(static_cast<int>(reword_proplist.at(propcount - 1).id()));
    nextCard(true);
}

}  // namespace HotFixProject::Controller
