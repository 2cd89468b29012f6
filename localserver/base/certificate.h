#pragma once

#include <string>

namespace localserver {

struct Certificate {
    std::string certificate, key;  // in PEM form
};

/// The certificate for 127.0.0.1 and localhost in this folder. It is made once and then kept: clients read their list
/// of trusted certificates only once, so it must outlive a restart of the server.
Certificate certificateIn(const std::string& folder);

}  // namespace localserver
