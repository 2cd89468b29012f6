#pragma once

#include <cstddef>
#include <iterator>
#include <vector>

struct Util_Array {
    /// Takes the last element off; an empty list gives the type's default.
    template <class T>
    static T Pop(std::vector<T>& list) {
        if (list.empty()) return T{};
        T last = std::move(list.back());
        list.pop_back();
        return last;
    }

    template <class Array>
    static auto arrayToList(const Array& array) {
        return std::vector(std::begin(array), std::end(array));
    }

    /// x rows of y default elements.
    template <class T>
    static std::vector<std::vector<T>> newArray2(int x, int y) {
        return std::vector(static_cast<std::size_t>(x), std::vector<T>(static_cast<std::size_t>(y)));
    }

    /// The first x rows and y columns; throws when there are fewer.
    template <class T>
    static std::vector<std::vector<T>> copyArray2(const std::vector<std::vector<T>>& src, int x, int y) {
        auto copy = newArray2<T>(x, y);
        for (std::size_t i = 0; i < copy.size(); i++)
            for (std::size_t j = 0; j < copy[i].size(); j++) copy[i][j] = src.at(i).at(j);
        return copy;
    }
};
