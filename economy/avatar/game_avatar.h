#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "core/content/data_manager.h"
#include "core/hub/frame_hub.h"
#include "economy/avatar/worn_parts.h"
#include "engine/scene/node.h"
#include "ui/look/ny_spineer.h"

namespace Game {

/// A player's dressed doll. It waits, cheers and mourns, and stands in the shade while others are on turn. AvatarManage
/// makes it; body and clothes come later, in any order. It lives and dies with its node.
class game_avatar final : public engine::Component {
  public:
    /// Whose dress it wears; 0 for none.
    std::int64_t uid = 0;
    /// 1 is a boy, all others are girls.
    int gen = 1;

    /// Puts the avatar somewhere. The doll stands 115 above that place.
    void PutInto(engine::Node& holder);
    /// Gives it its body, which is dressed at once in all that it wears.
    void SetAvatar(engine::Node& body);
    /// It has its body and all that it wears: until then it looks like somebody else.
    bool isDressed() const { return skeleton && coming_.empty() && comingSkin_.empty(); }

    void SetRound(bool active);
    void PlayNormal() { play("01", true); }
    void PlayTurn();
    void PlayWin() { play("03", true); }
    void PlayLose() { play("04", true); }

    /// Puts a piece on when its pictures have come, unless it was taken off or replaced by then.
    void ChangePart(int part);
    /// Takes it off, wherever it sits.
    void CancelPart(int part);
    void CancelPart(const std::string& type);
    /// Gives it another skin than its body's own.
    void ChangeSkin(int skin);

  private:
    using Slot = DataManager::Row<Config::data_07_2_AvatarSlots>;
    using Part = DataManager::Row<Config::data_07_1_AvatarParts>;

    void wear(const Part& part, const std::vector<engine::SpritePtr>& pictures);
    /// Nobody waits any more for what was to come in these places; what it would have replaced in others goes now.
    void giveUp(const std::vector<std::string>& places);
    void takeOff(int part);
    void SetSlot(const Slot& slot, const engine::SpritePtr& picture);
    void ResetSlot(const Slot& slot);
    void play(const char* animation, bool loop);

    nyFramework::Timers timers_;
    std::unique_ptr<ny_spineer> skeleton;
    bool isActive = true;
    /// What every slot shows, by the slot's row.
    std::map<int, std::pair<Slot, engine::SpritePtr>> slots_dict;
    /// What it wears, and what is still loading.
    WornParts parts_dict, coming_;
    /// Slots whose pictures of its skin are still loading.
    std::set<std::string> comingSkin_;
    /// The pictures of another skin, by their slots.
    std::map<std::string, engine::SpritePtr> skin_;
};

}  // namespace Game
