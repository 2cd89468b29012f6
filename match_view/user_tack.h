#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/hub/frame_hub.h"
#include "engine/scene/node.h"
#include "protocol/common/common.pb.h"

/// Whether the voice of a seat is open: the button shows it, a press changes it, and the device remembers it: others by
/// the seat's place, whoever sits there, and the own microphone wherever it is. The own voice goes out while its seat
/// is open; others are heard while theirs is.
class UserTack {
  public:
    /// In a match the player is heard only when he has opened his voice in it, or in the friends' room that it came
    /// from.
    struct Match {
        std::function<std::string()> room;
        std::function<bool()> amongFriends;
        /// Seen, besides the button's own mark, while the player speaks.
        engine::Ref<engine::Node> speaking;
    };

    /// Of a room's seat, or of one in a match.
    UserTack(engine::Node& toggle, int place, std::optional<Match> match = {});
    ~UserTack();
    UserTack(const UserTack&) = delete;
    UserTack& operator=(const UserTack&) = delete;

    /// Somebody sits here.
    void Init(const Common::UserBasicInfo& info);
    /// The seat is empty again.
    void Down();

  private:
    /// What is remembered, with the room in which it was chosen.
    struct Choice {
        std::string room, state;
    };

    void onClickTalk();
    void onPermissionChange(const std::string& permission);
    Choice remembered() const;
    bool countsHere(const Choice& choice) const;
    /// What the seat opens with.
    void open();
    void set_talk(const std::string& state);
    void apply(const std::string& state);
    void show(const std::string& state);
    void showSpeaking();
    bool own() const;
    std::string key() const;

    int p_idx;
    std::optional<Match> match_;
    engine::Ref<engine::Node> btn_talk, go_close, go_open1;
    std::vector<engine::Ref<engine::Node>> go_talker;
    float threshold_;
    /// What the button shows.
    std::string state_;
    /// Nobody's while the seat is empty.
    std::int64_t uid_ = 0;
    nyFramework::Timers timers_;
};
