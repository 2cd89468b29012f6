#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "engine/elements/image.h"
#include "lobby/ladder/rank_board.h"
#include "social/models/voice_chat_part.h"

/// Who has given the most in this voice room, today and this week.
class VoiceRoom_RankingListMenu {
  public:
    explicit VoiceRoom_RankingListMenu(engine::Node& menu);

    /// With today's givers.
    void Open();
    void Close() { root_->setActive(false); }
    /// Asks for the givers who show once more if there are none, as after a lost line.
    void readMissing();
    engine::Image& img_bg() const;

  private:
    using Day = GameHallCommon::RankDateTypeInRoom;
    /// What the server has told last.
    struct Known {
        std::string room;
        /// Of the server, in nanoseconds.
        std::int64_t asked = 0;
        VoiceChatPart::Ranks rows{};
    };

    void bindTab(const char* tab, Day type);
    Known& known(Day type) { return type == GameHallCommon::RdtWeek ? week_ : day_; }
    /// Does not ask again for some seconds.
    void LoadRankList(Day type);
    void LoadListData(const VoiceChatPart::Ranks& rows);

    engine::Ref<engine::Node> root_;
    RankBoard board_;
    /// The tab that shows.
    Day shown_ = GameHallCommon::RdtDay;
    Known day_, week_;
};
