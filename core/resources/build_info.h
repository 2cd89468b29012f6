#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/host/device.h"

/// What the client knows of its build and of its user's place.
class AConst {
  public:
    /// Build numbers: year, month, day, hour and minute.
    static constexpr std::int64_t pVersion = 202208171107, gVersion = 202206161821;

    /// The device's locale, as the phone reports it.
    static inline std::string Locale;
    static inline int TZ = 0;

    /// The build as the settings screen shows it: its number in the digits of the settings, lowest first.
    static std::string Version();
    static std::string buildTag(std::int64_t number, std::string_view digits);

    /// Of the interface "en0", else of the first one that has an address.
    static std::string GetMacAddress() { return macAddress(engine::Device::networkInterfaces()); }
    static std::string macAddress(const std::vector<engine::NetworkInterface>& interfaces);
};
