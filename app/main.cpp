#include <iostream>

#include "app/client.h"

int main(int count, char** words) {
    try {
        return runClient(ClientOptions::read(count, words));
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
