#pragma once

#include <cstdint>
#include <string>

#include "core/content/data_manager.h"
#include "core/hub/frame_hub.h"
#include "engine/elements/text.h"
#include "ui/lists/base_item.h"

/// A cell of the wardrobe: a piece of clothing or a doll, with what the player can do with it.
class AvatarStoreItem final : public BaseItem {
  public:
    using Row = DataManager::Row<Config::data_04_Store>;

    // What it reports, with its row's id.
    static constexpr const char *Test = "test", *Buy = "buy", *Put = "put", *Off = "off", *Timeout = "timeout";
    // What it hears: the balance is another, the dress has changed, the player owns other things than before, and which
    // piece is tried on.
    static constexpr const char *CostChange = "costchange", *Dressed = "wear", *Updata = "updata", *Chosen = "test";

    void Awake() override;
    void Init(const Row& row);
    void ReceiveEvent(const std::string& event, const engine::Data& data) override;
    void OnRecycle() override;
    void Destory() override { timers_.clear(); }

    /// "6d:23:59": days, hours and minutes.
    static std::string timeLeft(std::int64_t seconds);

  private:
    void choose(bool chosen);
    void showKind();
    void showName();
    void showPrice();
    void showOwned();
    void showWorn();
    void countDown(std::int64_t end);

    engine::Text& text(const char* path) const { return gameObject->at(path).need<engine::Text>(); }
    void show(const char* path, bool shown) const { gameObject->at(path).setActive(shown); }

    nyFramework::Timers timers_;
    Row data_;
};
