#include <gtest/gtest.h>
#include <openssl/crypto.h>

int main(int count, char** words) {
    // As in the game: connections may still be made on other threads when a test program ends.
    OPENSSL_init_crypto(OPENSSL_INIT_NO_ATEXIT, nullptr);
    testing::InitGoogleTest(&count, words);
    return RUN_ALL_TESTS();
}
