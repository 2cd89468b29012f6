#include "match_view/props/eprops.h"

namespace Game {

void eProp_ballnoon::timeline(const prop_play& play) {
    after(1, [this] { show("spine", {0, 500}, "01"); });
    after(2, [=, this] {
        for (std::size_t i = 0; i < play.aims.size(); ++i) rise(play.aims[i].x, "b" + std::to_string(i + 1));
    });
}

/// A balloon goes up its column, and the cells light up behind it.
void eProp_ballnoon::rise(int column, const std::string& balloon) {
    move(put(UnderEffects, balloon, pointOf({column, -2})), pointOf({column, 8}), 1.5f);
    each(board_size, .3f, .15f, [=, this](std::size_t row) {
        put(InBoard, "light", pointOf({column, static_cast<int>(row)}));
    });
}

}  // namespace Game
