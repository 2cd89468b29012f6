#pragma once

#include <array>
#include <functional>
#include <memory>

#include "match/search/prop_buying.h"
#include "match/search/prop_item.h"
#include "ui/lists/scroll_view_multi.h"
#include "ui/lists/scroll_view_rank.h"

/// All props by their grades, to look at, to buy and to take along. The picker before a match shows it, and the room of
/// an invitation. Whoever shows it passes on what changes.
class PropPanel {
  public:
    using List = ScrollView_Multi<PropItem>;
    /// Room above the first grade, and above the cards of each.
    struct Margins {
        float top, cards;
    };

    /// `play` hears which prop the player wants to take along.
    PropPanel(engine::Node& root, const Margins& margins, std::function<void(int prop)> play);

    /// All cards anew. The chosen one stays chosen; at first that is the free prop.
    void BuildView();
    void ChangePropState(int id);
    /// The player has become richer or poorer.
    void ChangeBalance() { buying_.Change(); }
    /// Forgets which prop was chosen.
    void forget() { propid = 0; }
    /// Marks the prop that the player takes along.
    void choose(int id);

    /// From the common to the legendary ones.
    enum Grade { Tong, Yin, Jin, Zi };
    List& list(Grade grade) { return *lists_[grade]; }

  private:
    void GetItemEvent(const std::string& event, int id);
    void tellAll(const char* event, int id);
    void describe(int id);

    engine::Ref<engine::Node> root_;
    std::function<void(int)> play_;
    std::array<std::unique_ptr<List>, 4> lists_;
    ScrollView_Rank manageView;
    PropBuying buying_;
    /// The prop that the player acted on last; 0 for none.
    int propid = 0;
    /// The one that goes along already; 0 where the picker only sends one along.
    int taken_ = 0;
};
