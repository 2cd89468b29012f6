/*
 * Counts from 1 atomically; Key uses 0 for no object.
 */
#include "engine/base/identity.h"

#include <atomic>

namespace engine {

std::uint64_t Identity::next() {
    static std::atomic<std::uint64_t> last{0};
    return ++last;
}

}  // namespace engine
