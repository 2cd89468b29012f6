#pragma once

#include <functional>
#include <map>
#include <vector>

#include "core/hub/part_base.h"
#include "economy/owned/reward_list.h"
#include "net/rpc/one_call.h"
#include "protocol/economy/props.pb.h"

/// A prop for matches, and how many of it the player has.
struct PropData {
    int id = 0, number = 0;
    /// He has never had one.
    bool lockup = true;
};

/// All props by their quality, in the table's order.
struct PropInfo {
    std::vector<PropData> prop_jin_list, prop_yin_list, prop_tong_list, prop_zi_list;

    /// None for a quality that has no list.
    std::vector<PropData>* ofQuality(int quality);
};

/// The player's props. CHANGE_PROP tells of every change: of one prop, or of all when it names none.
class PropPart final : public PartBase {
  public:
    using Done = std::function<void(bool)>;

    static PropPart& ins();

    PropInfo propInfo;
    /// The prop that everybody may take along.
    int IdlePropId = 0;

    /// Reads the table and follows it; the counts come with LoadNetPropdData.
    void InitPropData();
    void LoadPropData();
    /// Asks until the server has told the counts.
    void LoadNetPropdData(std::function<void()> func = {});
    /// The same, and tells everybody.
    void reload();
    void UpdataPropData();
    void OnPartEvent(PartEvent e, const engine::Data& data) override;

    void ChangePropNumber(int id, int count, bool lockup);
    /// Takes over the props of a list that may hold other things too.
    void ChangeProp(const RewardList& granted);
    void ChangeProp(const Props::PropsInfo& bought);

    /// One pack, for coins (1) or diamonds (5). Tells the player what came of it. Until then nothing more is bought.
    void BuyProp(int id, int type, Done finish = {});
    /// Takes the prop into the next match; false when the server refuses.
    void SetGameProp(int id, Done finish = {});

    /// None when there is no such prop. Valid until the table is read again.
    const PropData* GetProp(int id);
    /// How often the server has told all counts.
    int loads() const { return loads_; }

  private:
    std::vector<PropData>* listOf(int id);

    int loads_ = 0;
    /// By the prop.
    std::map<int, OneCall> purchases_;
};
