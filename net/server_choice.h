#pragma once

#include <string>

/// Which server a tester has chosen, kept among the preferences. In other builds there is nothing to choose, and
/// nothing is kept.
struct ServerChoice {
    /// The name of the choice whose address the tester has typed himself.
    static constexpr const char* Own = "zdy";

    /// Once before the first call, so that there is a choice: the test server until the tester makes another one.
    static void Init();
    static std::string name();
    /// What he has typed last.
    static std::string ownAddress();

    static void choose(const std::string& name);
    static void chooseOwn(const std::string& address);
};
