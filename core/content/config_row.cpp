/*
 * Turns the JSON values of a table row into typed columns. The readers of a single value are
 * strict and throw on a wrong type; the readers by key give an empty value when the column is
 * absent. `readColumn` picks the reader by the column's type and adds the column's name to any
 * error, and `nextName` cuts a list of names into single ones.
 */
#include "core/content/config_row.h"

#include <cmath>
#include <functional>
#include <limits>
#include <stdexcept>

#include "core/tools/util_json.h"

namespace Config {

namespace {

using nlohmann::json;

/// Each element of a list, read by `read`.
template <class List, class Read>
List toList(const json& values, Read read) {
    // Lists must be arrays; a single value is not taken as a list of one.
    if (!values.is_array()) throw std::invalid_argument(values.dump() + " is no list");
    List list;
    for (const json& value : values) list.push_back(read(value));
    return list;
}

/// Says in which column a mistake lies.
template <class Column>
void readNamed(const std::string& name, Column& column, const std::function<Column()>& read) try {
    // Assigned after the read has succeeded, so a failed read leaves the column as it was.
    column = read();
} catch (const std::exception& error) {
    throw std::runtime_error(name + ": " + error.what());
}

/// What an element of a list holds; an element may hold nothing.
const json& valueIn(const json& element) {
    // Static, because a reference to it is returned.
    static const json nothing = json::array();
    if (!element.is_object()) throw std::invalid_argument(element.dump() + " holds no value");
    const auto value = element.find("value");
    // An object without "value" gives an empty list: [{"value": [1, 2]}, {}] is read as two lists,
    // the second one empty.
    return value == element.end() ? nothing : *value;
}

template <class Value>
Value valueOf(const json& row, const std::string& key, Value (*read)(const json& value)) {
    const auto value = row.find(key);
    // Absent gives 0, "" or an empty list. A column that is present but null still goes to the
    // reader, and most kinds throw on it.
    return value == row.end() ? Value{} : read(*value);
}

}  // namespace

int data_base::toInt(const json& value) {
    // Read as a double and cut towards zero: 3.9 gives 3 and -3.9 gives -3.
    const double number = std::trunc(value.get<double>());
    // Tested before the cast, because converting a double outside the range of int is undefined.
    if (number < std::numeric_limits<int>::min() || number > std::numeric_limits<int>::max())
        throw std::out_of_range(value.dump() + " is no number for a table");
    return static_cast<int>(number);
}

std::string data_base::toString(const json& value) {
    // Null counts as empty text; a number is an error here.
    return value.is_null() ? "" : value.get<std::string>();
}

double data_base::toDouble(const json& value) {
    return value.get<double>();
}

Numbers data_base::toInt1(const json& value) {
    // The lambda is needed because `toInt` is overloaded and its bare name could not be deduced.
    return toList<Numbers>(value, [](const json& number) { return toInt(number); });
}

Lists data_base::toInt2(const json& value) {
    return toList<Lists>(value, [](const json& element) { return toInt1(valueIn(element)); });
}

Texts data_base::toString1(const json& value) {
    return toList<Texts>(value, Util_Json::toText);
}

std::vector<Texts> data_base::toString2(const json& value) {
    return toList<std::vector<Texts>>(value, [](const json& element) { return toString1(valueIn(element)); });
}

int data_base::toInt(const json& row, const std::string& key) {
    // The pointer type in `valueOf` selects the overload that takes a value alone, so this does
    // not call itself.
    return valueOf<int>(row, key, toInt);
}
std::string data_base::toString(const json& row, const std::string& key) {
    return valueOf<std::string>(row, key, toString);
}
double data_base::toDouble(const json& row, const std::string& key) {
    return valueOf<double>(row, key, toDouble);
}
Numbers data_base::toInt1(const json& row, const std::string& key) {
    return valueOf<Numbers>(row, key, toInt1);
}
Lists data_base::toInt2(const json& row, const std::string& key) {
    return valueOf<Lists>(row, key, toInt2);
}
Texts data_base::toString1(const json& row, const std::string& key) {
    return valueOf<Texts>(row, key, toString1);
}
std::vector<Texts> data_base::toString2(const json& row, const std::string& key) {
    return valueOf<std::vector<Texts>>(row, key, toString2);
}

// Returns the first name and moves the view past it. Names must be separated by a comma and one
// space: "id, name" gives "id" and skips 4 characters, leaving "name".
std::string data_base::nextName(std::string_view& names) {
    const std::string name(names.substr(0, names.find(',')));
    // The last name has no separator after it; the minimum keeps the view from being cut beyond
    // its end and leaves it empty.
    names.remove_prefix(std::min(names.size(), name.size() + 2));
    return name;
}

void data_base::readColumn(const json& row, const std::string& name, int& column) {
    readNamed<int>(name, column, [&] { return toInt(row, name); });
}

void data_base::readColumn(const json& row, const std::string& name, std::string& column) {
    readNamed<std::string>(name, column, [&] { return toString(row, name); });
}

void data_base::readColumn(const json& row, const std::string& name, Numbers& column) {
    readNamed<Numbers>(name, column, [&] { return toInt1(row, name); });
}

void data_base::readColumn(const json& row, const std::string& name, Lists& column) {
    readNamed<Lists>(name, column, [&] { return toInt2(row, name); });
}

void data_base::readColumn(const json& row, const std::string& name, Texts& column) {
    readNamed<Texts>(name, column, [&] { return toString1(row, name); });
}

}  // namespace Config
