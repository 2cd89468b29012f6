/*
 * Raises one signal twice while its listeners remove themselves and each other, add new ones and
 * throw.
 */
#include "engine/base/signal.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <string>

namespace engine {
namespace {

TEST(Signal, ListenersMayAddAndRemoveEachOtherWhileItIsRaised) {
    Signal<> signal;
    std::string heard;
    std::uint64_t itself = 0, later = 0;
    auto owner = std::make_unique<std::string>("owner");
    // Its captures must live until it returns, although it removes itself. The one it adds waits
    // for the next raise, and the one it removes is skipped in this one, where it would read a
    // null owner.
    itself = signal.add([&, own = std::string("still there after removing itself")] {
        signal.remove(itself);
        signal.remove(later);
        owner.reset();
        signal.add([&] { heard += "new "; });
        heard += own.substr(0, 5) + " ";
    });
    later = signal.add([&] { heard += *owner; });
    signal.add([] { throw std::runtime_error("a mistake of this one"); });
    signal.add([&] { heard += "last "; });
    signal.raise();
    EXPECT_EQ(heard, "still last ") << "a removed listener's owner may be gone";
    signal.raise();
    EXPECT_EQ(heard, "still last last new ");
}

}  // namespace
}  // namespace engine
