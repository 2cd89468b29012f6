/*
 * Turns a place between 0 and 1 into the run of data rows that get views, in screen order from the
 * top down.
 */
#include "ui/lists/row_window.h"

#include <algorithm>

RowWindow RowChoice::all() const {
    return upwards() ? RowWindow{count - 1, -1, count} : RowWindow{0, 1, count};
}

RowWindow RowChoice::beginningWith(int row, int step) const {
    return {row, step, std::min(step > 0 ? count - row : row + 1, length)};
}

RowWindow RowChoice::at(float place) const {
    if (count <= length) return all();
    // How many of the window's rows lie before the place: at least one, and at least one after it.
    const float before = place * static_cast<float>(length), after = (1 - place) * static_cast<float>(length);
    const auto atLeastOne = [](float rows) { return static_cast<int>(rows > 0 && rows < 1 ? 1 : rows); };
    const int ahead = before < after ? atLeastOne(before) : length - atLeastOne(after);
    const int there = static_cast<int>(place * static_cast<float>(count));
    // With count 100, length 10 and place .5, ahead is 5 and there is 50, so the window holds rows
    // 45 to 54; counted from the bottom it becomes first 54, step -1.
    const int start = startAt0 ? there - ahead : count - 1 - there + ahead;
    const RowWindow window = beginningWith(std::clamp(start, 0, count - 1), startAt0 ? 1 : -1);
    return fromBottom ? RowWindow{window.row(window.count - 1), -window.step, window.count} : window;
}
