#pragma once

#include <memory>
#include <utility>

/// Gives a list's cells their own type, so that screens need no casts.
template <class List, class T>
class TypedList : public List {
  public:
    template <class... Arguments>
    explicit TypedList(Arguments&&... arguments)
        : List(std::forward<Arguments>(arguments)..., [] { return std::make_shared<T>(); }) {}

    std::shared_ptr<T> Add() { return std::static_pointer_cast<T>(List::Add()); }
    /// The first cell in use that fits.
    template <class Fits>
    std::shared_ptr<T> GetItem(Fits fits) const {
        for (const auto& item : List::items())
            if (auto typed = std::static_pointer_cast<T>(item); fits(*typed)) return typed;
        return nullptr;
    }
};
