#pragma once

#include <cstddef>

#include "core/content/data_manager.h"
#include "core/hub/frame_hub.h"
#include "engine/elements/image.h"

/// Pictures to look at while the player waits, one after the other.
class MatchSlides {
  public:
    explicit MatchSlides(engine::Image& icon);
    ~MatchSlides() { stop(); }
    MatchSlides(const MatchSlides&) = delete;
    MatchSlides& operator=(const MatchSlides&) = delete;

    /// Begins with any of them. The one that shows last is seen once more at the match's start.
    void Open();
    void Close();

    const engine::Identity& identity() const { return timers_.identity(); }

  private:
    /// Chooses the first picture of the next search and has it loaded by then.
    void prepare();
    void stop();
    void LoadInterface();

    nyFramework::Timers timers_;
    /// A picture is loaded out of sight, so that the one before stays until it is there.
    engine::Ref<engine::Image> icon_, coming_;
    DataManager::Rows<Config::data_11_MatchTxt> list_;
    std::size_t count_ = 0;
};
