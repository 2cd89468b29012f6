#pragma once

#include <string>
#include <vector>

namespace engine {

struct NetworkInterface {
    std::string name, address;
};

/// The facts of the machine that runs the client. Everything that differs between systems stands behind this.
class Device {
  public:
    /// `name` gives a client its own data folder and device id ("" for the usual one).
    static void setUp(const std::string& name, const std::string& dataFolder, const std::string& assetFolder);

    /// The lowest number that no other client on this machine has; it is free again when this one ends.
    static int place();
    static std::string uniqueId();
    static std::string name();
    /// "Handheld", "Desktop" or "Console".
    static std::string type();
    static std::string systemText();
    /// As an English word: "English", "Thai", "Indonesian", "Arabic", "Chinese" ...
    static std::string systemLanguage();
    static std::string locale();
    static std::string timeZone();
    /// The loopback's all-zero address counts as empty.
    static std::vector<NetworkInterface> networkInterfaces();
    /// Puts a text where the player can paste it from.
    static void copyText(const std::string& text);
    /// Where the client may write; ends without a slash.
    static std::string dataFolder();
    /// Where the packaged assets lie; ends without a slash.
    static std::string assetFolder();
};

}  // namespace engine
