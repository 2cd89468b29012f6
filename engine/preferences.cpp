/*
 * Keeps integers and texts in a map that mirrors an SQLite table. Opening loads the table into the
 * map; after that a change alters the map at once and queues a Write, which the store's thread
 * carries out in the same order. The map has no lock and belongs to the calling side, while the
 * queue and the closing flag are shared under `lock_`. Apart from close, calls made before open
 * throw.
 */
#include "engine/preferences.h"

#include <sqlite3.h>

#include <condition_variable>
#include <deque>
#include <filesystem>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <thread>
#include <variant>

#include "engine/log.h"

// Reads answer from memory. Writes go to the disk one after the other on a thread of their own, each in a transaction.
namespace engine {
namespace {

using Value = std::variant<std::int64_t, std::string>;

/// None as a key means all keys, none as a value means to forget it.
struct Write {
    std::optional<std::string> key;
    std::optional<Value> value;
};

// The connection needs no lock: the constructor uses it before the thread starts, then the thread
// alone does, and the destructor closes it after the join.
class Store {
  public:
    explicit Store(const std::string& folder) {
        std::filesystem::create_directories(folder);
        const std::string path = folder + "/preferences.db";
        if (sqlite3_open(path.c_str(), &database_) != SQLITE_OK) throw std::runtime_error("cannot open " + path);
        run("PRAGMA journal_mode=WAL");
        // With FULL, SQLite syncs the log at each commit, so a finished write survives a loss of
        // power.
        run("PRAGMA synchronous=FULL");
        // `value` has no declared type, so SQLite keeps integers and texts as they were bound.
        // load tells them apart by that.
        run("CREATE TABLE IF NOT EXISTS preferences (key TEXT PRIMARY KEY, value)");
        load();
        writer_ = std::thread([this] { writeAll(); });
    }

    // Closing takes as long as the waiting writes need, since the thread empties the queue before
    // it ends.
    ~Store() {
        {
            std::lock_guard guard(lock_);
            closing_ = true;
        }
        wake_.notify_one();
        writer_.join();
        sqlite3_close(database_);
    }

    // Not guarded by `lock_`. The thread must never touch it and gets copies through the queue.
    std::map<std::string, Value> values;

    void write(Write change) {
        {
            std::lock_guard guard(lock_);
            waiting_.push_back(std::move(change));
        }
        // Woken after the lock is released, so the thread need not wait for it again at once.
        wake_.notify_one();
    }

  private:
    using Statement = std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)>;

    // The result is null when the SQL cannot be prepared; callers must expect that.
    Statement prepare(const char* sql) {
        sqlite3_stmt* statement = nullptr;
        if (sqlite3_prepare_v2(database_, sql, -1, &statement, nullptr) != SQLITE_OK)
            log(LogLevel::Error, std::string("preferences: ") + sqlite3_errmsg(database_));
        return {statement, sqlite3_finalize};
    }

    void run(const char* sql) { finish(prepare(sql)); }

    void finish(const Statement& statement) {
        int result = SQLITE_ROW;
        while (statement && result == SQLITE_ROW) result = sqlite3_step(statement.get());
        if (result != SQLITE_DONE) log(LogLevel::Error, std::string("preferences: ") + sqlite3_errmsg(database_));
    }

    void load() {
        const Statement rows = prepare("SELECT key, value FROM preferences");
        // Takes the length from SQLite, so zero bytes inside a text survive. An empty value comes
        // as a null pointer, which std::string must not be given.
        const auto text = [&rows](int column) {
            const auto* bytes = static_cast<const char*>(sqlite3_column_blob(rows.get(), column));
            return std::string(bytes ? bytes : "", static_cast<std::size_t>(sqlite3_column_bytes(rows.get(), column)));
        };
        while (rows && sqlite3_step(rows.get()) == SQLITE_ROW) {
            const bool number = sqlite3_column_type(rows.get(), 1) == SQLITE_INTEGER;
            values[text(0)] = number ? Value(sqlite3_column_int64(rows.get(), 1)) : Value(text(1));
        }
    }

    void writeAll() {
        std::unique_lock guard(lock_);
        while (true) {
            wake_.wait(guard, [this] { return closing_ || !waiting_.empty(); });
            // Looks at the queue and not at `closing_`: with three writes waiting at the end, all
            // three are still applied.
            if (waiting_.empty()) return;
            const Write change = std::move(waiting_.front());
            waiting_.pop_front();
            // The disk is slow, and write would block the caller if the lock were held meanwhile.
            guard.unlock();
            apply(change);
            guard.lock();
        }
    }

    void apply(const Write& change) {
        if (!change.key) return run("DELETE FROM preferences");
        const Statement statement = prepare(change.value ? "INSERT OR REPLACE INTO preferences VALUES (?1, ?2)"
                                                         : "DELETE FROM preferences WHERE key = ?1");
        if (!statement) return;
        bind(statement, 1, *change.key);
        if (change.value) {
            if (const std::int64_t* number = std::get_if<std::int64_t>(&*change.value))
                sqlite3_bind_int64(statement.get(), 2, *number);
            else
                bind(statement, 2, std::get<std::string>(*change.value));
        }
        finish(statement);
    }

    // SQLITE_STATIC makes no copy, so the text must live until the statement is done. Here it lies
    // in the Write that apply was given.
    static void bind(const Statement& statement, int place, const std::string& text) {
        sqlite3_bind_text64(statement.get(), place, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8);
    }

    sqlite3* database_ = nullptr;
    // Started in the constructor's body and not here, because the thread uses the members declared
    // below.
    std::thread writer_;
    std::mutex lock_;
    std::condition_variable wake_;
    std::deque<Write> waiting_;
    bool closing_ = false;
};

std::unique_ptr<Store> store;

Store& opened() {
    if (!store) throw std::logic_error("the preferences are not open");
    return *store;
}

// A value of the other type counts as missing: asking for an integer where the text "12" is stored
// gives `otherwise`.
template <class T>
T read(const std::string& key, const T& otherwise) {
    const auto found = opened().values.find(key);
    const T* value = found == opened().values.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : otherwise;
}

void write(const std::string& key, Value value) {
    Value& now = opened().values[key];
    now = std::move(value);
    opened().write({key, now});
}

}  // namespace

void Preferences::open(const std::string& folder) {
    // The old store must finish its writes and close before the new one loads, as both may use the
    // same folder.
    store.reset();
    store = std::make_unique<Store>(folder);
}

void Preferences::close() {
    store.reset();
}

bool Preferences::has(const std::string& key) {
    return opened().values.contains(key);
}

std::int64_t Preferences::integer(const std::string& key, std::int64_t otherwise) {
    return read(key, otherwise);
}

std::string Preferences::text(const std::string& key, const std::string& otherwise) {
    return read(key, otherwise);
}

void Preferences::set(const std::string& key, std::int64_t value) {
    write(key, value);
}

void Preferences::set(const std::string& key, const std::string& value) {
    write(key, value);
}

void Preferences::remove(const std::string& key) {
    // A key that is not there costs no write. The empty second part means to forget the key.
    if (opened().values.erase(key)) opened().write({key, {}});
}

void Preferences::removeAll() {
    opened().values.clear();
    // A Write with neither key nor value empties the table.
    opened().write({});
}

}  // namespace engine
