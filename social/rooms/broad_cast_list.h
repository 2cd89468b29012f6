#pragma once

#include <functional>
#include <map>

#include "core/hub/frame_hub.h"
#include "ui/lists/item_pool.h"
#include "ui/lists/set_view.h"
#include "ui/lists/typed_list.h"

/// Lines that go by themselves some seconds after they came. The newest is always in view.
class BroadCastList : public ItemPool {
  public:
    /// More than `most` lines push the oldest out.
    struct Limits {
        float seconds = 1;
        std::size_t most = 0;
    };
    BroadCastList(engine::Node& content, engine::Node& cell, const SetView& view, const Limits& limits,
                  std::function<ItemPtr()> make);

    /// Runs after a line has gone by itself.
    std::function<void()> ended = [] {};

    /// The line stays for its full time from now.
    void RecycleTime(const BaseItem& item);
    void Clear() override;
    void Destory() override;

  protected:
    void added(BaseItem& item) override;

  private:
    void end(const BaseItem& item);
    void SetViewMethod();

    SetView mSetView;
    Limits limits_;
    std::map<engine::Key, nyFramework::Timers> lives_;
};

template <class T>
using VoiceRoom_BroadCastList = TypedList<BroadCastList, T>;
