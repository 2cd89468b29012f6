#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/hub/frame_hub.h"
#include "core/hub/part_base.h"
#include "economy/owned/reward_list.h"
#include "protocol/account/userinfo.pb.h"
#include "protocol/economy/props.pb.h"

/// The player's wardrobe: what he owns and what he wears. It also asks what others wear.
class AvatarStorePart final : public PartBase {
  public:
    using Done = std::function<void(bool)>;
    using Dress = Userinfo::UserAvatarDressInfo;
    using Item = Props::GetMyAvatarDressItem;
    /// None when the server did not answer.
    using Changed = std::function<void(const std::shared_ptr<Props::DressUpAvatarDressRsp>& reply)>;

    /// The place of a doll that is worn whole; all others are places of single pieces.
    static constexpr const char* WholeDoll = "avatar";
    /// When something ends that lasts for ever.
    static constexpr std::int64_t Never = -1;

    static AvatarStorePart& ins();

    void Init();
    /// Asks until the server has told what the player wears.
    void InitUserAvatar(Done finish = {});
    /// The same for what he owns.
    void UpdateAvatarList(Done finish = {});

    /// None when he doesn't own it.
    std::optional<Item> GetPartInfo(int part) const;
    /// 0 for an empty place.
    int GetSlotPart(const std::string& type) const;
    /// Puts a piece there; what it replaces goes off everywhere.
    void SetSlotPart(const std::string& type, int part);
    void SetSlotParts(const std::vector<std::string>& types, int part);
    bool isWear(int part) const;
    /// There is such a doll, and it fits that gender.
    static bool CheckAvatarGen(int avatar, int gen);

    /// Puts on what he owns, or takes it off, as soon as the server agrees. No answer for what can't be worn.
    void ChangePart(int part, Changed finish = {});
    void CancelPart(int part, Changed finish = {});
    void CancelPart(const std::string& type, Changed finish = {});

    /// Of any player. Questions that come close together travel as one; for a stranger there is no answer.
    void LoadUserAvatar(std::int64_t uid, std::function<void(const Dress&)> finish);
    void LoadUserAvatars(std::vector<std::int64_t> uids,
                         std::function<void(const std::shared_ptr<Userinfo::GetBatchUserAvatarDressRsp>&)> finish);

    /// Looks again at what he owns, and tells the wardrobe.
    void readAgain();
    /// The same when a reward holds something to wear.
    void AddAvatar(const RewardList& rewards);

    void OnPartEvent(PartEvent e, const engine::Data& data) override;

    /// None until the server has told.
    std::shared_ptr<Dress> avatarInfo;
    std::map<int, Item> part_dict;

  private:
    using Waiting = std::map<std::int64_t, std::vector<std::function<void(const Dress&)>>>;

    void dressUp(int part, bool on, Changed finish);
    void wear(int part, bool on);
    void TimeoutPart(const Item& item);
    void askForAll();

    nyFramework::Timers timers_;
    /// Who waits for the next question about others.
    Waiting loading;
};
