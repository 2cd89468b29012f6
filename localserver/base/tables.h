#pragma once

#include <cstdint>
#include <map>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

namespace localserver {

/// The same tables that the clients download: prices, rewards and limits stand in them only. Who reads their rows
/// includes the library of Json himself.
class Tables {
  public:
    using Json = nlohmann::json;

    explicit Tables(const std::string& folder);
    ~Tables();

    /// All rows in their order, by the table's file name without ending. Throws when there is no such table.
    const Json& rows(const std::string& table) const;
    /// None when the table lacks the row.
    const Json* row(const std::string& table, std::int64_t id) const;
    /// A value of the table of single values: "1_400|5_10" is {{1, 400}, {5, 10}}.
    std::vector<std::vector<int>> define(int id) const;

  private:
    std::map<std::string, Json> tables_;
};

}  // namespace localserver
