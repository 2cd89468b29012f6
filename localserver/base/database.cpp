#include "localserver/base/database.h"

#include <sqlite3.h>

#include <iostream>
#include <memory>
#include <stdexcept>

namespace localserver {
namespace {

// An empty value matches no branch and stays unbound, which SQLite takes as NULL.
void bind(sqlite3_stmt* statement, int place, const Database::Value& value) {
    if (const auto* number = std::get_if<std::int64_t>(&value)) {
        sqlite3_bind_int64(statement, place, *number);
    } else if (const auto* real = std::get_if<double>(&value)) {
        sqlite3_bind_double(statement, place, *real);
    } else if (const auto* text = std::get_if<std::string>(&value)) {
        // SQLITE_TRANSIENT makes SQLite copy the text, so the value need not outlive this call.
        sqlite3_bind_text(statement, place, text->data(), static_cast<int>(text->size()), SQLITE_TRANSIENT);
    }
}

Database::Value read(sqlite3_stmt* statement, int column) {
    switch (sqlite3_column_type(statement, column)) {
        case SQLITE_INTEGER:
            return static_cast<std::int64_t>(sqlite3_column_int64(statement, column));
        case SQLITE_FLOAT:
            return sqlite3_column_double(statement, column);
        case SQLITE_TEXT:
            return std::string(reinterpret_cast<const char*>(sqlite3_column_text(statement, column)),
                               static_cast<std::size_t>(sqlite3_column_bytes(statement, column)));
        // NULL and blobs both end up as the empty value.
        default:
            return {};
    }
}

}  // namespace

// Real numbers lose their fraction, so 2.9 gives 2; text and NULL give 0. A column that is not
// there throws.
std::int64_t Database::Row::number(size_t column) const {
    const Value& value = values_.at(column);
    if (const auto* real = std::get_if<double>(&value)) return static_cast<std::int64_t>(*real);
    const auto* number = std::get_if<std::int64_t>(&value);
    return number ? *number : 0;
}

double Database::Row::real(size_t column) const {
    const auto* real = std::get_if<double>(&values_.at(column));
    return real ? *real : static_cast<double>(number(column));
}

std::string Database::Row::text(size_t column) const {
    const auto* text = std::get_if<std::string>(&values_.at(column));
    return text ? *text : std::string();
}

Database::Database(const std::string& path) {
    sqlite3* opened = nullptr;
    const int state = sqlite3_open(path.c_str(), &opened);
    // Taken over before the check: even a failed open usually leaves a handle, which holds the
    // message and has to be closed.
    database_.reset(opened);
    if (state != SQLITE_OK) throw std::runtime_error(path + ": " + sqlite3_errmsg(opened));
    run("PRAGMA journal_mode = WAL");
    // Together with WAL this syncs less often: a power cut may cost the last commits but does not
    // corrupt the file.
    run("PRAGMA synchronous = NORMAL");
}

void Database::Close::operator()(sqlite3* database) const {
    sqlite3_close(database);
}

int Database::changes() const {
    return sqlite3_changes(database_.get());
}
std::int64_t Database::lastId() const {
    return sqlite3_last_insert_rowid(database_.get());
}

std::vector<Database::Row> Database::runWith(const char* statement, const std::vector<Value>& values) {
    const auto fail = [&] {
        const std::string file = sqlite3_db_filename(database_.get(), nullptr);
        throw std::runtime_error(file + ": " + sqlite3_errmsg(database_.get()) + " in: " + statement);
    };
    sqlite3_stmt* raw = nullptr;
    // Only the first statement in the text is compiled; others after it would not run.
    if (sqlite3_prepare_v2(database_.get(), statement, -1, &raw, nullptr) != SQLITE_OK) fail();
    const std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)> prepared(raw, sqlite3_finalize);
    // SQLite counts parameters from 1, the vector from 0.
    for (size_t i = 0; i < values.size(); ++i) bind(raw, static_cast<int>(i) + 1, values[i]);

    std::vector<Row> rows;
    int state;
    while ((state = sqlite3_step(raw)) == SQLITE_ROW) {
        std::vector<Value> columns;
        for (int i = 0; i < sqlite3_column_count(raw); ++i) columns.push_back(read(raw, i));
        rows.emplace_back(std::move(columns));
    }
    // The loop also ends on errors, such as a broken constraint; the rows read so far are then
    // given up.
    if (state != SQLITE_DONE) fail();
    return rows;
}

void Database::Transaction::keep() {
    database_.run("COMMIT");
    // Reached only when COMMIT went through; if it throws, the destructor still rolls back.
    open_ = false;
}

Database::Transaction::~Transaction() {
    if (!open_) return;
    // An exception leaving a destructor would end the program, so a failed rollback is only
    // reported.
    try {
        database_.run("ROLLBACK");
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
    }
}

}  // namespace localserver
