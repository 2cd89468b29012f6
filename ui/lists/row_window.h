#pragma once

/// Neighbouring rows of a list, from the top of the screen down, by their positions in the data.
struct RowWindow {
    int first = 0, step = 1, count = 0;
    int row(int place) const { return first + step * place; }
    /// -1 for a row that is not in the window.
    int placeOf(int row) const {
        const int place = (row - first) * step;
        return place >= 0 && place < count ? place : -1;
    }
    bool holds(int row) const { return placeOf(row) >= 0; }
    friend bool operator==(const RowWindow&, const RowWindow&) = default;
};

/// Chooses which rows of a list have views.
struct RowChoice {
    /// Of all rows, and of those that have views.
    int count, length;
    /// Rows follow their numbers, away from the list's starting edge; else the other way round.
    bool startAt0 = true;
    /// The starting edge is the lower one.
    bool fromBottom = false;

    /// Those at a place from 0 to 1.
    RowWindow at(float place) const;

  private:
    RowWindow all() const;
    RowWindow beginningWith(int row, int step) const;
    /// The rows' numbers grow from the bottom of the screen to its top.
    bool upwards() const { return startAt0 == fromBottom; }
};
