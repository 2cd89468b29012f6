/*
 * Turns board coordinates into bit numbers, so that a set of cells is one 64-bit word and union,
 * intersection and difference are single operations. index() numbers the cells column by column,
 * at() reverses it, and the iterator takes bits from the lowest up, which gives the walking order.
 * Checks differ: adding or removing a cell off the board throws, asking for one gives false, and
 * plain [] access leaves the range to the caller.
 */
#pragma once

#include <array>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <stdexcept>

namespace Game {

constexpr int board_size = 7;
constexpr int cell_count = board_size * board_size;

/// Column from the left, row from the bottom.
struct cell {
    int x = 0;
    int y = 0;

    constexpr bool on_board() const { return x >= 0 && x < board_size && y >= 0 && y < board_size; }
    // {2, 3} becomes 2 * 7 + 3 = 17, and at(17) gives {2, 3} back. Off the board numbers collide,
    // {0, 7} and {1, 0} are both 7, so on_board() has to be asked first.
    constexpr int index() const { return x * board_size + y; }
    static constexpr cell at(int index) { return {index / board_size, index % board_size}; }
    constexpr cell operator+(cell step) const { return {x + step.x, y + step.y}; }
    constexpr bool operator==(const cell&) const = default;
};

/// An array that is counted with int, as columns, rows and cells are.
template <class T, std::size_t room>
struct counted : std::array<T, room> {
    using places = std::array<T, room>;

    constexpr T& operator[](int i) { return places::operator[](static_cast<std::size_t>(i)); }
    constexpr const T& operator[](int i) const { return places::operator[](static_cast<std::size_t>(i)); }
    // A negative index turns into a huge unsigned one, so it throws std::out_of_range like one
    // that is too large.
    constexpr T& at(int i) { return places::at(static_cast<std::size_t>(i)); }
    constexpr const T& at(int i) const { return places::at(static_cast<std::size_t>(i)); }
};

/// Something for every cell: [column][row].
template <class T>
struct by_cell : counted<counted<T, board_size>, board_size> {
    using columns = counted<counted<T, board_size>, board_size>;

    using columns::operator[];
    constexpr T& operator[](cell c) { return (*this)[c.x][c.y]; }
    constexpr const T& operator[](cell c) const { return (*this)[c.x][c.y]; }
};

/// A set of board cells. Walking it goes column by column, bottom to top: the order in which the rules look at a board.
class cells {
  public:
    class iterator {
      public:
        // The iterator holds its own copy of the bits, so changing the set during a walk does not
        // alter that walk.
        constexpr explicit iterator(std::uint64_t rest) : rest_(rest) {}
        constexpr cell operator*() const { return cell::at(std::countr_zero(rest_)); }
        constexpr iterator& operator++() {
            // Clears the lowest set bit: 1100 & 1011 leaves 1000.
            rest_ &= rest_ - 1;
            return *this;
        }
        constexpr bool operator!=(const iterator& other) const { return rest_ != other.rest_; }

      private:
        std::uint64_t rest_;
    };

    constexpr cells() = default;
    constexpr cells(std::initializer_list<cell> list) {
        for (cell c : list) add(c);
    }
    // Bits 0 to 48 are set; the higher ones must stay 0, as size(), empty() and the walk read the
    // whole word.
    static constexpr cells all() { return cells((std::uint64_t{1} << cell_count) - 1); }
    // Seven adjacent bits: column 1 takes 7 to 13. x must be 0 to 6.
    static constexpr cells column(int x) { return cells(std::uint64_t{0x7f} << (x * board_size)); }
    static constexpr cells row(int y) {
        cells result;
        for (int x = 0; x < board_size; ++x) result.add({x, y});
        return result;
    }

    constexpr void add(cell c) { bits_ |= bit(c); }
    constexpr void remove(cell c) { bits_ &= ~bit(c); }
    /// Cells off the board are in no set.
    constexpr bool has(cell c) const { return c.on_board() && (bits_ >> c.index() & 1) != 0; }
    constexpr int size() const { return std::popcount(bits_); }
    constexpr bool empty() const { return bits_ == 0; }
    // Needs a set that is not empty: with no bit left, the count of zeros is 64 and the result {9,
    // 1}, off the board.
    constexpr cell first() const { return *begin(); }

    constexpr cells operator|(cells other) const { return cells(bits_ | other.bits_); }
    constexpr cells operator&(cells other) const { return cells(bits_ & other.bits_); }
    constexpr cells operator-(cells other) const { return cells(bits_ & ~other.bits_); }
    constexpr cells& operator|=(cells other) { return *this = *this | other; }
    constexpr cells& operator-=(cells other) { return *this = *this - other; }
    constexpr bool operator==(const cells&) const = default;

    constexpr iterator begin() const { return iterator(bits_); }
    constexpr iterator end() const { return iterator(0); }

  private:
    constexpr explicit cells(std::uint64_t bits) : bits_(bits) {}
    static constexpr std::uint64_t bit(cell c) {
        if (!c.on_board()) throw std::out_of_range("cell off the board");
        return std::uint64_t{1} << c.index();
    }

    std::uint64_t bits_ = 0;
};

/// A list with room for everything that one cascade step can hold, so that playing a step allocates nothing.
template <class T, int room>
class short_list {
  public:
    void push_back(const T& item) {
        // Checked before the write, so a full list is left as it was.
        if (size_ == room) throw std::length_error("short_list is full");
        items_[size_++] = item;
    }
    int size() const { return size_; }
    bool empty() const { return size_ == 0; }
    const T& operator[](int index) const { return items_[index]; }
    const T* begin() const { return items_.data(); }
    const T* end() const { return items_.data() + size_; }

  private:
    int size_ = 0;
    counted<T, static_cast<std::size_t>(room)> items_;
};

}  // namespace Game
