#include "engine/files/preferences.h"

#include <sqlite3.h>

#include <atomic>
#include <condition_variable>
#include <filesystem>
#include <memory>
#include <mutex>
#include <stdexcept>
#include <stop_token>
#include <thread>
#include <unordered_map>
#include <variant>

#include "engine/base/guarded.h"
#include "engine/base/log.h"

namespace engine {
namespace {

using Value = std::variant<std::int64_t, std::string>;

/// The file holds no preferences any more, or never did.
struct DamagedError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// The file. A write lands in the system's cache within the call, so that it outlives a crash of the client;
/// a second thread forces it onto the disk, which may take long, so that it outlives a power cut.
class Database {
  public:
    explicit Database(const std::string& path) : path_(path) {
        sqlite3* opened = nullptr;
        const int result = sqlite3_open(path.c_str(), &opened);
        database_.reset(opened);
        check(result);
        // Another client that begins or ends with the same file holds it for a moment.
        sqlite3_busy_timeout(opened, 5000);
        // Writes go to the log only; it moves into the main file at the end, or when it has become long.
        run("PRAGMA journal_mode=WAL");
        run("PRAGMA synchronous=NORMAL");
        run("PRAGMA wal_autocheckpoint=0");
        const auto noteLength = [](void* self, sqlite3*, const char*, int pages) {
            static_cast<Database*>(self)->pagesOfLog_ = pages;
            return SQLITE_OK;
        };
        sqlite3_wal_hook(opened, noteLength, this);
        run("CREATE TABLE IF NOT EXISTS preferences(key TEXT PRIMARY KEY, value) WITHOUT ROWID");
        run("PRAGMA wal_checkpoint(TRUNCATE)");
        // The first write after a checkpoint waits for the disk, so it is made here.
        run("PRAGMA user_version=1");
        sqlite3_busy_timeout(opened, 200);
    }

    std::unordered_map<std::string, Value> readAll() {
        std::unordered_map<std::string, Value> values;
        const Statement rows = prepare("SELECT key, value FROM preferences");
        while (step(rows)) {
            if (sqlite3_column_type(rows.get(), 1) == SQLITE_INTEGER)
                values[text(rows, 0)] = static_cast<std::int64_t>(sqlite3_column_int64(rows.get(), 1));
            else
                values[text(rows, 0)] = text(rows, 1);
        }
        return values;
    }

    void write(const std::string& key, const Value& value) {
        const Statement change = prepare("INSERT OR REPLACE INTO preferences VALUES(?, ?)");
        bind(change, 1, key);
        if (const auto* number = std::get_if<std::int64_t>(&value))
            check(sqlite3_bind_int64(change.get(), 2, *number));
        else
            bind(change, 2, std::get<std::string>(value));
        finish(change);
    }
    void remove(const std::string& key) {
        const Statement change = prepare("DELETE FROM preferences WHERE key=?");
        bind(change, 1, key);
        finish(change);
    }
    void removeAll() { finish(prepare("DELETE FROM preferences")); }

  private:
    using Statement = std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)>;

    void check(int result) {
        if (result == SQLITE_OK) return;
        const std::string reason = path_ + ": " + sqlite3_errmsg(database_.get());
        if (const int kind = result & 0xFF; kind == SQLITE_CORRUPT || kind == SQLITE_NOTADB) throw DamagedError(reason);
        throw std::runtime_error(reason);
    }
    void run(const char* command) { check(sqlite3_exec(database_.get(), command, nullptr, nullptr, nullptr)); }
    Statement prepare(const char* command) {
        sqlite3_stmt* statement = nullptr;
        check(sqlite3_prepare_v2(database_.get(), command, -1, &statement, nullptr));
        return {statement, sqlite3_finalize};
    }
    void bind(const Statement& statement, int place, const std::string& text) {
        check(sqlite3_bind_text64(statement.get(), place, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8));
    }
    static std::string text(const Statement& row, int column) {
        const auto* start = reinterpret_cast<const char*>(sqlite3_column_text(row.get(), column));
        return start ? std::string(start, static_cast<std::size_t>(sqlite3_column_bytes(row.get(), column))) : "";
    }
    bool step(const Statement& statement) {
        const int result = sqlite3_step(statement.get());
        if (result != SQLITE_ROW && result != SQLITE_DONE) check(result);
        return result == SQLITE_ROW;
    }
    void finish(const Statement& change) {
        step(change);
        {
            std::lock_guard lock(lock_);
            written_ = true;
        }
        wake_.notify_one();
    }
    /// Runs on the second thread; one go takes all writes that came meanwhile.
    void syncWrites(const std::stop_token& stop) {
        std::unique_lock lock(lock_);
        while (wake_.wait(lock, stop, [this] { return written_; })) {
            written_ = false;
            lock.unlock();
            sync();
            if (pagesOfLog_ > MostPagesOfLog) foldLogIn();
            lock.lock();
        }
    }
    void sync() {
        sqlite3_file* log = nullptr;
        sqlite3_file_control(database_.get(), "main", SQLITE_FCNTL_JOURNAL_POINTER, &log);
        if (log && log->pMethods) log->pMethods->xSync(log, SQLITE_SYNC_NORMAL);
    }

    /// Over a connection of its own, so that nobody who writes has to wait.
    void foldLogIn() {
        sqlite3* opened = nullptr;
        sqlite3_open(path_.c_str(), &opened);
        // Only after it has read something does a connection know of the log.
        if (sqlite3_exec(opened, "PRAGMA schema_version", nullptr, nullptr, nullptr) == SQLITE_OK)
            sqlite3_wal_checkpoint_v2(opened, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
        sqlite3_close(opened);
    }

    /// 32 MB.
    static constexpr int MostPagesOfLog = 8192;

    const std::string path_;
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> database_{nullptr, sqlite3_close};
    std::atomic<int> pagesOfLog_ = 0;
    std::mutex lock_;
    std::condition_variable_any wake_;
    bool written_ = false;
    std::jthread syncer_{[this](const std::stop_token& stop) { syncWrites(stop); }};
};

struct Store {
    std::mutex lock;
    std::unordered_map<std::string, Value> values;
    std::unique_ptr<Database> database;

    void openFile(const std::string& path) {
        database = std::make_unique<Database>(path);
        values = database->readAll();
    }
    void openFileOrAFreshOne(const std::string& path) {
        try {
            return openFile(path);
        } catch (const DamagedError& error) {
            log(LogLevel::Error, error.what());
        }
        // A damaged file must not keep the player out for ever, nor be lost for whoever can mend it. Its log goes with
        // it, or the old writes would land in the fresh file.
        database.reset();
        for (const char* part : {"-wal", "-shm", ""})
            if (std::filesystem::exists(path + part)) std::filesystem::rename(path + part, path + ".damaged" + part);
        openFile(path);
    }
};

Store& store() {
    static Store store;
    return store;
}

template <class T>
T valueOr(const std::string& key, const T& otherwise) {
    std::lock_guard lock(store().lock);
    const auto known = store().values.find(key);
    const T* value = known == store().values.end() ? nullptr : std::get_if<T>(&known->second);
    return value ? *value : otherwise;
}

}  // namespace

void Preferences::open(const std::string& folder) {
    close();
    const std::string path = folder + "/preferences.db";
    std::lock_guard lock(store().lock);
    // Without a file everything is remembered until the client ends.
    guarded([&] {
        std::filesystem::create_directories(folder);
        store().openFileOrAFreshOne(path);
    });
}

void Preferences::close() {
    std::lock_guard lock(store().lock);
    store().database.reset();
    store().values.clear();
}

bool Preferences::has(const std::string& key) {
    std::lock_guard lock(store().lock);
    return store().values.contains(key);
}

std::int64_t Preferences::integer(const std::string& key, std::int64_t otherwise) {
    return valueOr(key, otherwise);
}

std::string Preferences::text(const std::string& key, const std::string& otherwise) {
    return valueOr(key, otherwise);
}

void Preferences::write(const std::string& key, Value value) {
    std::lock_guard lock(store().lock);
    const auto known = store().values.find(key);
    if (known != store().values.end() && known->second == value) return;
    if (store().database) guarded([&] { store().database->write(key, value); });
    store().values[key] = std::move(value);
}

void Preferences::remove(const std::string& key) {
    std::lock_guard lock(store().lock);
    if (store().values.erase(key) && store().database) guarded([&] { store().database->remove(key); });
}

void Preferences::removeAll() {
    std::lock_guard lock(store().lock);
    store().values.clear();
    if (store().database) guarded([&] { store().database->removeAll(); });
}

}  // namespace engine
