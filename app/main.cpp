#include <openssl/crypto.h>

#include <iostream>

#include "app/client.h"

/// Graphics drivers keep memory until the end; a sanitized game need not complain about them.
extern "C" int __lsan_is_turned_off() {
    return 1;
}

int main(int count, char** words) {
    // Connections are still being made on other threads when the program ends: what they encrypt with must stay.
    OPENSSL_init_crypto(OPENSSL_INIT_NO_ATEXIT, nullptr);
    try {
        return runClient(ClientOptions::read(count, words));
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
