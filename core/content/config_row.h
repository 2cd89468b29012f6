#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>
#include <vector>

namespace Config {

using Numbers = std::vector<int>;
/// Mostly pairs: an item and how many of it, or a currency and a price.
using Lists = std::vector<Numbers>;
using Texts = std::vector<std::string>;

/// A row of one of the tables that the game downloads. Read once, then never changed.
class data_base {
  public:
    virtual ~data_base() = default;
    /// Reads all columns; absent ones are 0 or empty. Throws when one holds another kind of value.
    virtual void init(const nlohmann::json& row) = 0;

    int ID = 0;

    // The readers of single values; each throws when it is given another kind. By a row's key an absent value is 0 or
    // empty.
    using json = nlohmann::json;
    /// Fractions are cut off.
    static int toInt(const json& value);
    static int toInt(const json& row, const std::string& key);
    static std::string toString(const json& value);
    static std::string toString(const json& row, const std::string& key);
    static double toDouble(const json& value);
    static double toDouble(const json& row, const std::string& key);
    static Numbers toInt1(const json& value);
    static Numbers toInt1(const json& row, const std::string& key);
    /// Each element holds its numbers as "value".
    static Lists toInt2(const json& value);
    static Lists toInt2(const json& row, const std::string& key);
    static Texts toString1(const json& value);
    static Texts toString1(const json& row, const std::string& key);
    static std::vector<Texts> toString2(const json& value);
    static std::vector<Texts> toString2(const json& row, const std::string& key);

  protected:
    /// `names` are the columns' names in a row, separated by ", ".
    template <class... Columns>
    static void readColumns(const nlohmann::json& row, std::string_view names, Columns&... columns) {
        (readColumn(row, nextName(names), columns), ...);
    }

  private:
    static std::string nextName(std::string_view& names);
    static void readColumn(const nlohmann::json& row, const std::string& name, int& column);
    static void readColumn(const nlohmann::json& row, const std::string& name, std::string& column);
    static void readColumn(const nlohmann::json& row, const std::string& name, Numbers& column);
    static void readColumn(const nlohmann::json& row, const std::string& name, Lists& column);
    static void readColumn(const nlohmann::json& row, const std::string& name, Texts& column);
};

}  // namespace Config

/// Ties a row's members to the table's file: a column is called like its member.
#define TABLE_COLUMNS(FILE, ...)                                     \
    static constexpr std::string_view file = FILE;                   \
    static constexpr std::string_view columns = "ID, " #__VA_ARGS__; \
    void init(const nlohmann::json& row) override {                  \
        readColumns(row, columns, ID, __VA_ARGS__);                  \
    }
