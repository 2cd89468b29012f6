/*
 * Turns a build number into a short tag, and a list of network interfaces into one address without
 * separators.
 */
#include "core/resources/build_info.h"

#include "core/settings/settings.h"

std::string AConst::Version() {
    return buildTag(pVersion, Settings::current().buildTagDigits);
}

// `digits` needs at least two characters. With "01", 11 becomes "1101", its binary digits
// reversed; a number below the base still gets a second digit, so 1 becomes "10".
std::string AConst::buildTag(std::int64_t number, std::string_view digits) {
    const std::size_t base = digits.size();
    auto rest = static_cast<std::size_t>(number);
    std::string tag(1, digits.at(rest % base));
    for (rest /= base; rest >= base; rest /= base) tag += digits[rest % base];
    return tag + digits[rest];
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
