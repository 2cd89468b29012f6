#include "core/resources/build_info.h"

#include "core/settings/settings.h"

std::string AConst::Version() {
    return buildTag(pVersion, Settings::current().buildTagDigits);
}

std::string AConst::buildTag(std::int64_t number, std::string_view digits) {
    const auto base = static_cast<std::int64_t>(digits.size());
    std::string tag(1, digits.at(number % base));
    for (number /= base; number >= base; number /= base) tag += digits[number % base];
    return tag + digits[number];
}

std::string AConst::macAddress(const std::vector<engine::NetworkInterface>& interfaces) {
    for (const auto& [name, address] : interfaces) {
        std::string digits;
        for (const char letter : address)
            if (letter != ':' && letter != '-') digits += letter;
        if (name == "en0" || !digits.empty()) return digits;
    }
    return "";
}
