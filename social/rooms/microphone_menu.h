#pragma once

#include <memory>

#include "economy/avatar/game_avatar.h"
#include "engine/elements/text.h"
#include "match_view/user_tack.h"
#include "social/models/player_lookup.h"
#include "ui/lists/scroll_view_multi.h"

/// The nine places of a voice room, the owner's first, and the names below them. A place reports "up" or "down" with
/// its number when the player wants to sit there or to leave it, and "userinfo" with the uid of whom he has pressed. It
/// understands "up" with a SpeakerInfo, and "down" with the uid of whoever has got up.
class VoiceRoom_MicrophoneMenu {
  public:
    explicit VoiceRoom_MicrophoneMenu(engine::Node& board);

    /// As the model knows them. Who stays where he was keeps his doll.
    void LoadList();
    /// All dolls are dressed.
    bool isComplete() const;
    void Clear();
    void ToItemEvent(const std::string& event, const engine::Data& data);
    /// None for somebody without a seat.
    engine::Ref<Game::game_avatar> GetAvatar(std::int64_t uid) const;

    class MicroItem final : public BaseItem {
      public:
        std::int64_t uid = 0;
        engine::Ref<Game::game_avatar> avatar;

        void Awake() override;
        /// 0 is nobody.
        void Init(std::int64_t player);
        void ReceiveEvent(const std::string& event, const engine::Data& data) override;
        void OnRecycle() override;

      private:
        void showDoll();

        std::unique_ptr<UserTack> mtack;
        PlayerLookup lookup_;
    };

    class NameItem final : public BaseItem {
      public:
        void Awake() override { Init(0); }
        void Init(std::int64_t player);
        void ReceiveEvent(const std::string& event, const engine::Data& data) override;

      private:
        std::int64_t uid = 0;
        PlayerLookup lookup_;
    };

    ScrollView_Multi<MicroItem> list;
    ScrollView_Multi<NameItem> namelist;
};
