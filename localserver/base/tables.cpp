/*
 * Loads a folder of JSON files into memory once, then answers lookups from there. Each file's
 * "value" is kept under its name without ending, and what `rows` and `row` hand out points into
 * that store, which doesn't change after construction.
 */
#include "localserver/base/tables.h"

#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>
#include <sstream>
#include <stdexcept>

namespace localserver {

Tables::Tables(const std::string& folder) {
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        const std::string name = entry.path().stem();
        // Left out, so `rows("version")` throws. Anything else in the folder has to be JSON with a
        // "value", or construction fails with the path in the error.
        if (name == "version") continue;
        std::ifstream file(entry.path());
        try {
            tables_[name] = Json::parse(file).at("value");
        } catch (const std::exception& error) {
            throw std::runtime_error(entry.path().string() + ": " + error.what());
        }
    }
}

Tables::~Tables() = default;

const Tables::Json& Tables::rows(const std::string& table) const {
    return tables_.at(table);
}

const Tables::Json* Tables::row(const std::string& table, std::int64_t id) const {
    for (const Json& row : rows(table))
        if (row.at("ID") == id) return &row;
    return nullptr;
}

std::vector<std::vector<int>> Tables::define(int id) const {
    const Json* row = this->row("00_define", id);
    if (!row) throw std::runtime_error("00_define lacks " + std::to_string(id));
    std::vector<std::vector<int>> result;
    std::istringstream groups(row->at("Value").get<std::string>());
    // An empty Value gives no groups. Text that doesn't start with a number makes `stoi` throw.
    for (std::string group; std::getline(groups, group, '|');) {
        std::istringstream numbers(group);
        result.emplace_back();
        for (std::string number; std::getline(numbers, number, '_');) result.back().push_back(std::stoi(number));
    }
    return result;
}

}  // namespace localserver
