#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "core/hub/part_base.h"
#include "economy/owned/reward_list.h"
#include "protocol/economy/props.pb.h"

/// The player's backpack: pieces of props and of maps. CHANGE_PACKAGE tells of every change: of one kind of piece, or
/// of all when it names none.
class PackagePart final : public PartBase {
  public:
    /// Shared with the screens that show it: each sees the amount of now.
    using Entry = std::shared_ptr<Props::PersonalPkgBase>;
    enum class GiftOutcome { Given, TooOften, Failed };

    static PackagePart& ins();

    std::vector<Entry> PackList;
    /// Places in the backpack, and in one of its rows.
    static constexpr int PackNumber = 72, PackLineNumber = 4;

    void Init();
    /// Asks until the server has told what is in it.
    void LoadFragmentData(std::function<void()> func = {});
    /// The same, and tells everybody.
    void reload();
    void OnPartEvent(PartEvent e, const engine::Data& data) override;

    /// Takes over the pieces of a list that may hold other things too.
    void ChangeRewardFrogment(const RewardList& granted);
    void ChangeFrogmentAmout(int fragmentid, int amout);
    /// Takes over one entry as the server tells it.
    void ChangeFragment(const Props::PersonalPkgBase& info);
    /// Gives one piece to whom the player chats with.
    void GiveGift(const Entry& data, std::function<void(GiftOutcome)> func);

    /// The entry of a kind of piece, whatever its amount; else none.
    Entry LookPackgeInfo(int id) const;
    /// Some pieces suffice for a prop.
    bool GetHaveCompound() const;
    bool GetHaveFragment(int id) const;
    /// How often the server has told the whole backpack.
    int loads() const { return loads_; }

  private:
    int loads_ = 0;
};
