#include "core/content/config_row.h"

#include <cmath>
#include <limits>
#include <stdexcept>

#include "core/tools/util_json.h"

namespace Config {

namespace {

using nlohmann::json;

/// Fractions are cut off.
int toInt(const json& value) {
    const double number = std::trunc(value.get<double>());
    if (number < std::numeric_limits<int>::min() || number > std::numeric_limits<int>::max())
        throw std::out_of_range(value.dump() + " is no number for a table");
    return static_cast<int>(number);
}

std::string toString(const json& value) {
    return value.is_null() ? "" : value.get<std::string>();
}

/// Each element of a list, read by `read`.
template <class List, class Read>
List toList(const json& values, Read read) {
    if (!values.is_array()) throw std::invalid_argument(values.dump() + " is no list");
    List list;
    for (const json& value : values) list.push_back(read(value));
    return list;
}

/// Hands the column to `read`, if there is one.
template <class Column, class Read>
void readWith(Read read, const json& row, const std::string& name, Column& column) try {
    const auto value = row.find(name);
    column = value == row.end() ? Column{} : read(*value);
} catch (const std::exception& error) {
    throw std::runtime_error(name + ": " + error.what());
}

}  // namespace

std::string data_base::nextName(std::string_view& names) {
    const std::string name(names.substr(0, names.find(',')));
    names.remove_prefix(std::min(names.size(), name.size() + 2));
    return name;
}

void data_base::readColumn(const json& row, const std::string& name, int& column) {
    readWith(toInt, row, name, column);
}

void data_base::readColumn(const json& row, const std::string& name, std::string& column) {
    readWith(toString, row, name, column);
}

void data_base::readColumn(const json& row, const std::string& name, Numbers& column) {
    readWith([](const json& list) { return toList<Numbers>(list, toInt); }, row, name, column);
}

void data_base::readColumn(const json& row, const std::string& name, Lists& column) {
    const auto inner = [](const json& list) {
        if (!list.is_object()) throw std::invalid_argument(list.dump() + " holds no value");
        const auto values = list.find("value");
        return values == list.end() ? Numbers{} : toList<Numbers>(*values, toInt);
    };
    readWith([&](const json& lists) { return toList<Lists>(lists, inner); }, row, name, column);
}

void data_base::readColumn(const json& row, const std::string& name, Texts& column) {
    readWith([](const json& list) { return toList<Texts>(list, Util_Json::toText); }, row, name, column);
}

}  // namespace Config
