/*
 * Turns a table's text into typed rows. `read` tidies and parses the text, has DataFactory make
 * the row type that belongs to the file, and lets init fill it; the file must therefore be one
 * that DataFactory knows.
 */
#include "core/content/config_tables.h"

#include <array>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "core/content/config_rows.h"
#include "core/tools/loger.h"

namespace Config {

namespace {

template <class... Row>
constexpr std::array<std::string_view, sizeof...(Row)> filesOf(const std::tuple<Row...>*) {
    return {Row::file...};
}

template <class... Row>
std::unique_ptr<data_base> make(std::string_view file, const std::tuple<Row...>*) {
    std::unique_ptr<data_base> row;
    ((file == Row::file ? void(row = std::make_unique<Row>()) : void()), ...);
    return row;
}

// Null is enough: filesOf and make take the row types from the pointer's type and never look at
// what it points to.
constexpr const AllRows* all = nullptr;

/// The editor that writes the tables may end whole numbers in ".0".
void dropZeroFractions(std::string& text) {
    constexpr std::string_view fraction = ".0]";
    // "[3,12.0]" becomes "[3,12]". Only a fraction right before a closing bracket is touched.
    for (std::size_t at = 0; (at = text.find(fraction, at)) != std::string::npos; ++at) text.replace(at, 3, "]");
}

}  // namespace

std::span<const std::string_view> data_all::files() {
    static constexpr auto names = filesOf(all);
    return names;
}

std::unique_ptr<data_base> data_all::DataFactory(std::string_view file) {
    return make(file, all);
}

Table data_all::read(std::string_view file, std::string text) {
    dropZeroFractions(text);
    const nlohmann::json json = nlohmann::json::parse(text);
    const nlohmann::json& values = json.at("value");
    if (!values.is_array()) throw std::runtime_error("\"value\" is no list");
    Loger::Debug(values.dump());

    Table table;
    for (const nlohmann::json& value : values) {
        const std::shared_ptr<data_base> row = DataFactory(file);
        try {
            if (!value.is_object()) throw std::runtime_error("it has no columns");
            row->init(value);
            // The first row with an ID wins. ID 0, which a row without that column gets, can also
            // be used just once. Adding to `rows` comes afterwards, so both containers hold the
            // same rows.
            if (!table.byId.emplace(row->ID, row).second) throw std::runtime_error("the ID is taken");
            table.rows.push_back(row);
        } catch (const std::exception& error) {
            Loger::Error(std::string(file) + ": row " + std::to_string(row->ID) + " is left out: " + error.what());
        }
    }
    return table;
}

}  // namespace Config
