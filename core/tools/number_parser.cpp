#include "core/tools/number_parser.h"

#include <unicode/numfmt.h>

#include <cmath>
#include <limits>
#include <memory>
#include <optional>

#include "core/tools/loger.h"
#include "core/tools/strings.h"
#include "engine/host/device.h"

namespace nyFramework {

namespace {

std::optional<double> parsePlain(std::string_view text) {
    // from_chars accepts no leading plus. "+-5" is left as it is, so that it fails instead of
    // becoming -5.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    return toNumber<double>(text);
}

std::optional<double> parseAsDevice(const std::string& text) {
    UErrorCode error = U_ZERO_ERROR;
    const icu::Locale locale = icu::Locale::createFromName(engine::Device::locale().c_str());
    const std::unique_ptr<icu::NumberFormat> format(icu::NumberFormat::createInstance(locale, error));
    if (U_FAILURE(error)) return std::nullopt;
    const icu::UnicodeString all = icu::UnicodeString::fromUTF8(text);
    icu::Formattable number;
    icu::ParsePosition stop(0);
    format->parse(all, number, stop);
    // ICU stops at the first character it cannot use without calling that an error: "12abc" ends
    // at 2 of 5 and is refused here.
    if (all.isEmpty() || stop.getIndex() != all.length()) return std::nullopt;
    return number.getDouble(error);
}

void complain(const std::string& text) {
    Loger::Error("Double格式转换失败:" + text);
}

/// The number as T, when its whole part fits.
template <class T>
T converted(const std::string& text) {
    const double number = ny_Parser::toDouble(text);
    using Limits = std::numeric_limits<T>;
    // For int this is 2^31. The upper comparison is strict because the limit itself is one too
    // many: 2147483647.9 is cut to 2147483647 and fits, 2147483648 does not.
    const double limit = std::ldexp(1., Limits::is_integer ? Limits::digits : Limits::max_exponent);
    const double whole = std::trunc(number);
    if (whole >= -limit && whole < limit) return static_cast<T>(number);
    complain(text);
    return 0;
}

}  // namespace

double ny_Parser::toDouble(const std::string& text) {
    const std::string number = trimmed(text);
    std::optional<double> value = parsePlain(number);
    // The plain form goes first so that "1.5" means the same on every device; "1,5" fails there
    // and is 1.5 where the comma marks decimals.
    if (!value) value = parseAsDevice(number);
    // from_chars also reads "inf" and "nan", which are refused here.
    if (value && std::isfinite(*value)) return *value;
    complain(text);
    return 0;
}

float ny_Parser::toFloat(const std::string& text) {
    return converted<float>(text);
}
int ny_Parser::toInt(const std::string& text) {
    return converted<int>(text);
}
std::int64_t ny_Parser::toLong(const std::string& text) {
    return converted<std::int64_t>(text);
}

}  // namespace nyFramework
