/*
 * Runs the gtest suite, or becomes the headless client when the first argument is
 * --steps-from-stdin.
 */
#include <gtest/gtest.h>

#include <string_view>

#include "tests/soak/headless_client.h"

int main(int count, char** arguments) {
    if (count > 1 && std::string_view(arguments[1]) == "--steps-from-stdin") return runHeadlessClient();
    testing::InitGoogleTest(&count, arguments);
    return RUN_ALL_TESTS();
}
