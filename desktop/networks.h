#pragma once

#include <string>

#include "protocol/account/sso.pb.h"

/// The phone's programs for social networks.
struct Networks {
    /// Asks for a name, never for a password. Who has logged in once is not asked again.
    static void logIn(Sso::LoginMethodType network);
    /// Shows what friends would read.
    static void share(const std::string& network, const std::string& link);
};
