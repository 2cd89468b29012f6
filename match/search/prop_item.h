#pragma once

#include <memory>

#include "core/content/data_manager.h"
#include "economy/owned/prop_part.h"
#include "engine/elements/controls.h"
#include "ui/lists/base_item.h"
#include "ui/look/tweens.h"

/// A prop's card. It reports its prop's id with what was pressed, and rises when it is chosen.
class PropItem final : public BaseItem {
  public:
    static constexpr const char *Chosen = "click", *Details = "details", *Buy = "buy", *Play = "play",
                                *Changed = "updata", *Taken = "taken";

    void Awake() override;
    void Init(const PropData& prop);
    /// "click": the prop with this id is chosen. "updata": it has changed. "taken": this one goes along already.
    void ReceiveEvent(const std::string& event, const engine::Data& data) override;

    const PropData& data() const { return data_; }
    engine::Node& btn_paly() const { return gameObject->at("play"); }

  private:
    void LoadUIData();
    void choose(bool chosen);
    /// A chosen card offers what the player needs next.
    void showButtons();
    /// A free prop is never locked, and never runs out.
    bool isLocked() const;
    bool canPlay() const;

    PropData data_;
    DataManager::Row<Config::data_01_Prop> info_;
    bool chosen_ = false;
    /// There is nothing left to press then.
    bool taken_ = false;
    engine::Vec2 restPlace_;
    std::shared_ptr<tweenScale> scale_;
    std::shared_ptr<tweenPosition> place_;
};
