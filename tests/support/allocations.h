#pragma once

#include <cstddef>

/// Of the address sanitizer, whose own header Debian does not install; absent in a build without it.
extern "C" [[gnu::weak]] int __sanitizer_install_malloc_and_free_hooks(void (*allocated)(const volatile void*,
                                                                                         std::size_t),
                                                                       void (*freed)(const volatile void*));

/// Counts the pieces of memory that this thread has asked for while the object lives.
class Allocations {
  public:
    Allocations() {
        static const int hooked =
            __sanitizer_install_malloc_and_free_hooks != nullptr &&
            __sanitizer_install_malloc_and_free_hooks([](const volatile void*, std::size_t) { ++total(); },
                                                      [](const volatile void*) {});
        before_ = total();
        works_ = hooked != 0;
    }
    /// Below 0 when nothing can be counted.
    long count() const { return works_ ? total() - before_ : -1; }

  private:
    static long& total() {
        static thread_local long count = 0;
        return count;
    }

    long before_ = 0;
    bool works_ = false;
};
