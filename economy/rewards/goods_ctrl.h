#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "economy/rewards/goods_panel.h"
#include "economy/rewards/reward_box.h"
#include "ui/panels/closable_ctrl.h"

namespace HotFixProject::Controller {

/// The reward window. Money falls into the balances first; then each thing comes on a card of its own, after the chest
/// that it lay in. Rewards reach it from everywhere through `showRewards`.
class GoodsCtrl final : public ClosableCtrl {
  public:
    static constexpr const char* ClassName = "GoodsCtrl";
    using BoxInfo = RewardBox;
    /// Carries a shared BoxInfo.
    enum Message { Box = 2 };

    void Init() override;
    void Open() override;
    void Close() override;
    void OnMessage(int msgId, const engine::Data& msg) override;

  protected:
    void Escape() override;

  private:
    void LoadBox(std::shared_ptr<BoxInfo> box);
    /// Coins, diamonds and wool, one after the other.
    void showMoney(std::size_t kind);
    void floatWool(int amount, const std::function<void()>& next);
    void showItems();
    void openChest();
    void nextCard(bool entrance);
    void showItem();
    void GoodReturnEvent();
    void GoodWearEvent();
    /// The step, unless the box has been closed by the time that it is due.
    std::function<void()> whileShown(std::function<void()> step);

    std::unique_ptr<GoodsPanel> view_;
    /// Where the number of wool coins begins to rise.
    engine::Vec2 woolPlace_;
    std::shared_ptr<BoxInfo> box_;
    std::vector<Common::RewardItem> reword_proplist;
    /// How many of them have been shown.
    std::size_t propcount = 0;
};

/// Shows what a server has granted as soon as the player is free to look at it, and takes it over on the client.
/// `boxId` names the box that it came in, which then opens first.
void showRewards(RewardList granted, int boxId = -1);
/// The same for a box whose balances are known.
void showRewards(std::shared_ptr<RewardBox> box);

}  // namespace HotFixProject::Controller
