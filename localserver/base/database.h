#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

struct sqlite3;

namespace localserver {

/// Of a long list: only these entries are read.
struct Part {
    std::int64_t begin = 0, count = 0;
};

/// One SQLite file. Values reach it only as parameters, never as part of a statement.
class Database {
  public:
    using Value = std::variant<std::monostate, std::int64_t, double, std::string>;

    class Row {
      public:
        explicit Row(std::vector<Value> values) : values_(std::move(values)) {}
        std::int64_t number(size_t column) const;
        double real(size_t column) const;
        std::string text(size_t column) const;

      private:
        std::vector<Value> values_;
    };

    explicit Database(const std::string& path);
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;

    template <class... Values>
    std::vector<Row> run(const char* statement, const Values&... values) {
        return runWith(statement, {value(values)...});
    }
    /// How many rows the last statement changed.
    int changes() const;
    std::int64_t lastId() const;

    /// What happens while it lives is undone unless it was kept.
    class Transaction {
      public:
        explicit Transaction(Database& database) : database_(database) { database_.run("BEGIN"); }
        ~Transaction();
        Transaction(const Transaction&) = delete;
        Transaction& operator=(const Transaction&) = delete;
        void keep();

      private:
        Database& database_;
        bool open_ = true;
    };

  private:
    static Value value(double number) { return number; }
    static Value value(std::string_view text) { return std::string(text); }
    template <class Number>
    requires std::is_integral_v<Number> || std::is_enum_v<Number>
    static Value value(Number number) { return static_cast<std::int64_t>(number); }

    std::vector<Row> runWith(const char* statement, const std::vector<Value>& values);

    struct Close {
        void operator()(sqlite3* database) const;
    };
    std::unique_ptr<sqlite3, Close> database_;
};

}  // namespace localserver
