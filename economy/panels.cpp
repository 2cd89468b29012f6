/*
 * Registers the economy windows with the UIManager, each with its layer, bundle and panel name.
 * For the reward window and the piece window it also adds an opener to PanelContents, which turns
 * a text into something to show. The first builds a sample box from item numbers, the second picks
 * an entry from the backpack.
 */
#include "economy/panels.h"

#include <algorithm>

#include "core/tools/strings.h"
#include "economy/avatar/avatar_store_ctrl.h"
#include "economy/invite/invitation_reward_ctrl.h"
#include "economy/rewards/goods_ctrl.h"
#include "economy/rewards/goods_describe_ctrl.h"
#include "economy/sdk/first_pay_ctrl.h"
#include "economy/shop/exchange_coin_ctrl.h"
#include "economy/shop/store_ctrl.h"
#include "ui/panels/panel_contents.h"
#include "ui/panels/ui_manager.h"

using namespace HotFixProject;

namespace {

/// Items by their numbers, as "4001,107"; a box among them opens first. They are only shown: nobody has granted them.
void openRewards(const std::string& contents) {
    RewardList items;
    int box = -1;
    for (const std::string& text : split(contents.empty() ? "107" : contents, ',')) {
        // Text that is no number becomes 0 and is still looked up like any other id.
        const int id = toNumber<int>(text).value_or(0);
        if (itemType(id) == "gift") {
            // A box is not listed as an item; if the text names several, the last one is opened.
            box = id;
            continue;
        }
        Common::RewardItem& item = *items.Add();
        item.set_id(id);
        item.set_count(3);
    }
    const auto sample = std::make_shared<RewardBox>(std::move(items), box);
    // Has to come before the box is shown, because the window takes over what a box holds as it
    // goes along.
    sample->leaveToOthers();
    Controller::showRewards(sample);
}

/// The pieces in the backpack that have this number, or the first ones.
void openPieces(const std::string& contents) {
    const auto& all = PackagePart::ins().PackList;
    // Empty text or text that is no number gives 0, which lets the first prop piece of any kind
    // match.
    const int kind = toNumber<int>(contents).value_or(0);
    const auto entry = std::ranges::find_if(all, [kind](const PackagePart::Entry& candidate) {
        const Common::PkgContent& content = candidate->pkg_content();
        // The type is checked as well as the kind, so map pieces are passed over even if their
        // number is the same.
        return content.pkg_typ() == Common::PptpropPieces && (kind == 0 || content.kind() == kind);
    });
    // Without a match no window opens, since it would have no entry to show.
    if (entry == all.end()) return;
    Manager::UIManager::Instance().Open<Controller::GoodsDescribeCtrl>();
    Manager::UIManager::Instance().OnMessage<Controller::GoodsDescribeCtrl>(Controller::GoodsDescribeCtrl::PropFragment,
                                                                            *entry);
}

}  // namespace

void registerEconomyPanels() {
    Manager::UIManager& panels = Manager::UIManager::Instance();
    panels.Register<Controller::GoodsCtrl>(UILayers::Layer4, "ui/goods.ab", "GoodsPanel");
    panels.Register<Controller::GoodsDescribeCtrl>(UILayers::Layer3, "ui/propdescribe.ab", "GoodsDescribePanel");
    panels.Register<Controller::FirstPayCtrl>(UILayers::Layer4, "ui/firstpay.ab", "FirstPayPanel");
    panels.Register<Controller::StoreCtrl>(UILayers::Layer0, "ui/store.ab", "StorePanel");
    panels.Register<Controller::ExchangeCoinCtrl>(UILayers::Layer3, "ui/exchangecoin.ab", "ExchangeCoinPanel");
    panels.Register<Controller::AvatarStoreCtrl>(UILayers::Layer3, "ui/avatarstore.ab", "AvatarStorePanel");
    panels.Register<Controller::InvitationRewardCtrl>(UILayers::Layer2, "ui/invitationreward.ab",
                                                      "InvitationRewardPanel");

    PanelContents::add(Controller::GoodsCtrl::ClassName, openRewards);
    PanelContents::add(Controller::GoodsDescribeCtrl::ClassName, openPieces);
}
