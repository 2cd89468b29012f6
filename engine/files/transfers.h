#pragma once

#include <cstddef>
#include <functional>
#include <string>

#include "engine/files/web_request.h"

namespace engine {

struct Transfer {
    std::string url;
    /// More bytes than these are a failure.
    std::size_t most = 0;
    /// Called once, on the transfers' own thread, where the others wait meanwhile.
    std::function<void(WebAnswer)> done;
};

/// Fetches an address; any number run side by side on one thread. Only http and https, redirects included.
void startTransfer(Transfer transfer);

}  // namespace engine
