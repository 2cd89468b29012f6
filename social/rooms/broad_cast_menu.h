#pragma once

#include <cstdint>
#include <memory>

#include "social/models/player_lookup.h"
#include "social/rooms/broad_cast_list.h"
#include "ui/look/tweens.h"

/// The gifts that were given a moment ago, each on a line of its own.
class VoiceRoom_BroadCastMenu {
  public:
    struct BroadCastInfo {
        std::int64_t fromuid = 0, touid = 0;
        int number = 1;
        int giftid = 0;

        /// Whatever their numbers.
        bool sameAs(const BroadCastInfo& other) const {
            return fromuid == other.fromuid && touid == other.touid && giftid == other.giftid;
        }
    };

    /// Who has given what to whom. All of it lies on the child "point", which slides in.
    class BroadCastItem final : public BaseItem {
      public:
        ~BroadCastItem() override { stop(); }

        void Awake() override;
        void Init(const BroadCastInfo& gift);
        /// The same again, so many times more.
        void add(int number);
        /// It is there at once.
        void arrive();
        const BroadCastInfo& info() const { return info_; }
        void OnRecycle() override;

      private:
        void LoadInterface();
        void stop();

        BroadCastInfo info_;

        std::shared_ptr<tweenPosition> tween;
        PlayerLookup sender_, receiver_;
    };

    explicit VoiceRoom_BroadCastMenu(engine::Node& menu);

    void LoadItem(std::int64_t fromuid, std::int64_t touid, int giftid);

    VoiceRoom_BroadCastList<BroadCastItem> list;
};
