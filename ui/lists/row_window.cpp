#include "ui/lists/row_window.h"

#include <algorithm>
#include <cstdlib>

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
    const int start = startAt0 ? there - ahead : count - 1 - there + ahead;
    const RowWindow window = beginningWith(std::clamp(start, 0, count - 1), startAt0 ? 1 : -1);
    return fromBottom ? RowWindow{window.row(window.count - 1), -window.step, window.count} : window;
}

RowWindow RowChoice::around(int top, int bottom, float off) const {
    if (count <= length) return all();
    const auto most = static_cast<float>(count), between = static_cast<float>(std::abs(top - bottom) + 1);
    const int shift = static_cast<int>(std::clamp(off * between, -most, most));
    const int middle = (top + bottom) / 2, half = length / 2;
    if (upwards()) {
        const int seen = std::clamp(middle - shift, 0, count - 1);
        return beginningWith(std::min(std::max(seen + half, length - 1), count - 1), -1);
    }
    const int seen = std::clamp(middle + shift, 0, count - 1);
    return beginningWith(std::max(std::min(seen - half, count - length), 0), 1);
}
