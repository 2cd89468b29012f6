#pragma once

#include <memory>

#include "engine/elements/controls.h"
#include "ui/lists/base_item.h"
#include "ui/look/ny_spineer.h"

/// A tab of the lobby: its icon moves and its label shows while it is the chosen one.
class LobbyTab final : public BaseItem {
  public:
    enum Index { Store, Segment, Home, Friends, VoiceChat };
    /// Told to all tabs with the index of the one that is to be chosen.
    static constexpr const char* Choose = "open";

    void Awake() override;
    void ReceiveEvent(const std::string& event, const engine::Data& data) override;
    /// The panel that a tab opens.
    static const char* screenOf(int index);

  private:
    void changed(bool on);
    void play(bool on);

    engine::Ref<engine::Toggle> toggle_;
    std::unique_ptr<ny_spineer> icon_;
};
