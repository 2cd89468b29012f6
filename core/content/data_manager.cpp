/*
 * Keeps the tables up to date in memory and on the device. Awake has the list of versions fetched
 * and the changed files downloaded, then reads the tables from Preferences and starts a timer for
 * further checks. A downloaded text goes through readTable into ConfigDic, then to save_file, then
 * to UpdateEvent, so listeners already find the new rows when they ask. The functions share one
 * State without a lock, and its `check` tells which run of CheckVersion is the current one.
 */
#include "core/content/data_manager.h"

#include <map>
#include <stdexcept>

#include "core/content/config_tables.h"
#include "core/hub/frame_hub.h"
#include "core/resources/resource_manager.h"
#include "core/tools/guard.h"
#include "core/tools/loger.h"
#include "core/tools/ordered_map.h"
#include "core/tools/util_json.h"
#include "engine/files/preferences.h"

using nyFramework::ny_update;

namespace {

using Listener = std::shared_ptr<const std::function<void()>>;

/// One look at the list of versions, with the downloads that follow from it. A newer one takes over who waits for it.
struct Check {
    std::vector<std::function<void(bool)>> finish;
    // Files still to come. With three changed files it goes 3, 2, 1, 0, and the download that
    // reaches 0 ends the check.
    std::size_t missing = 0;
};

struct State {
    std::map<std::string, Config::Table, std::less<>> ConfigDic;
    std::map<std::string, OrderedMap<std::string, Listener>, std::less<>> _Listener;
    std::shared_ptr<Check> check;
};

State& state() {
    static State& all = *new State;  // outlives the scene
    return all;
}

// --- tables on the device --------------------------------------------------------------------------------------------

std::string textKey(const std::string& file) {
    return file + "_config";
}
std::string versionKey(const std::string& file) {
    return file + "_version";
}

/// Throws when the text is no table. Files that nobody knows are kept, but not read.
void readTable(const std::string& file, const std::string& text) {
    // The right side is evaluated first, so when `read` throws, the table that was there before
    // stays in use.
    if (Config::data_all::DataFactory(file)) state().ConfigDic[file] = Config::data_all::read(file, text);
}

void loadAll(const std::function<void(float)>& progress) {
    const auto files = Config::data_all::files();
    for (std::size_t i = 0; i < files.size(); ++i) {
        DataManager::load_file(std::string(files[i]));
        // Counts finished files, so with 24 tables the last call is 24/24, the exact 1 that
        // callers wait for.
        if (progress) progress(static_cast<float>(i + 1) / static_cast<float>(files.size()));
    }
}

// --- downloads -------------------------------------------------------------------------------------------------------

struct Version {
    std::string file, version;
};

/// Throws when the text is no list of versions.
std::vector<Version> changedFiles(const std::string& text) {
    const nlohmann::json list = nlohmann::json::parse(text);
    std::vector<Version> changed;
    for (const nlohmann::json& entry : list.at("files")) {
        const Version now{Util_Json::toText(entry.at("name")), Util_Json::toText(entry.at("version"))};
        const std::string key = versionKey(now.file);
        // A file without a kept version counts as changed. That covers new files and those whose
        // version load_file has removed because their text was unreadable.
        if (!engine::Preferences::has(key) || engine::Preferences::text(key) != now.version) changed.push_back(now);
    }
    return changed;
}

void end(const std::shared_ptr<Check>& check, bool success) {
    // Cleared before the callbacks run, so that one of them may start a new check without its
    // being mistaken for a successor of this one.
    state().check.reset();
    for (const auto& finish : std::exchange(check->finish, {})) finish(success);
}

constexpr const char* Retry = "DataManager.update_config";

/// An error page that arrives as a success is as good as nothing: kept, it would stay for as long as its version does.
void fetch(const std::shared_ptr<Check>& check, const Version& wanted) {
    const std::string url = DataManager::URL() + wanted.file;
    DataManager::update_config(url, [=](const std::string& text) {
        Loger::Debug("更新配置:" + url);
        try {
            readTable(wanted.file, text);
        } catch (const std::exception& error) {
            Loger::Error(url + ": " + error.what());
            return ny_update::doLater(
                Retry, [=] { fetch(check, wanted); }, 2);
        }
        // Reached only once the text has been read as a table, so a broken download never replaces
        // the kept text or its version.
        DataManager::save_file(wanted.file, wanted.version, text);
        DataManager::UpdateEvent(wanted.file);
        // A download that belongs to a replaced check is still kept and announced, but it no
        // longer counts: the newer check has its own `missing` and has taken over the callbacks.
        if (check == state().check && --check->missing == 0) end(check, true);
    });
}

void download(const std::shared_ptr<Check>& check, const std::vector<Version>& changed) {
    // Downloads of an earlier check may have set new retries while the list of versions was on its
    // way. Left alone, they would fetch the same files beside the ones started below.
    ny_update::ClearLater(Retry);
    if (changed.empty()) return end(check, true);
    // Set in full before the first fetch. Counting up inside the loop could reach 0 too early if a
    // download finished at once.
    check->missing = changed.size();
    for (const Version& wanted : changed) {
        Loger::Debug("下载配置：" + DataManager::URL() + wanted.file);
        fetch(check, wanted);
    }
}

}  // namespace

void DataManager::update_config(const std::string& url, std::function<void(const std::string&)> finish) {
    Manager::ResourceManager::LoadWebText(url, [=](const std::optional<std::string>& text) {
        if (text && !text->empty()) return finish(*text);
        ny_update::doLater(
            Retry, [=] { update_config(url, finish); }, 2);
    });
}

void DataManager::save_file(const std::string& file, const std::string& version, const std::string& text) {
    // Text first, version second: if only the first is kept, the old version still differs from
    // the host's and the file is downloaded again. The other way round, an old text would pass for
    // the new one.
    engine::Preferences::set(textKey(file), text);
    engine::Preferences::set(versionKey(file), version);
}

void DataManager::load_file(const std::string& file) {
    if (!engine::Preferences::has(textKey(file))) return;
    try {
        readTable(file, engine::Preferences::text(textKey(file)));
    } catch (const std::exception& error) {
        Loger::Error(file + ": " + error.what());
        engine::Preferences::remove(versionKey(file));  // so that it is downloaded again
    }
    UpdateEvent(file);
}

void DataManager::UpdateEvent(const std::string& file) {
    Loger::Debug("========= 更新配置：" + file);
    const auto listeners = state()._Listener.find(file);
    if (listeners == state()._Listener.end()) return;
    // A copy, because a listener may itself add or replace listeners. The shared pointers keep a
    // function alive even if its key gets another one while it runs.
    std::vector<std::pair<std::string, Listener>> now(listeners->second.begin(), listeners->second.end());
    for (const auto& [key, listener] : now) guarded("table listener", key, *listener);
}

void DataManager::CheckVersion(std::function<void(bool)> finish) {
    ny_update::ClearLater(Retry);
    const auto check = std::make_shared<Check>();
    // The earlier check's files were waiting for the retries that have just ended.
    if (state().check) check->finish = std::exchange(state().check->finish, {});
    if (finish) check->finish.push_back(std::move(finish));
    // Set before the request goes out, so that the answer finds its own check as the current one,
    // even if it comes at once.
    state().check = check;

    const std::string url = URL() + "version.txt";
    Loger::Debug("配置版本文件:" + url);
    Manager::ResourceManager::LoadWebText(url, [=](const std::optional<std::string>& text) {
        // A newer check has taken over everybody who waited, and its own answer will serve them.
        if (check != state().check) return;
        std::vector<Version> changed;
        try {
            // Thrown so that a missing answer takes the same way as bad JSON or a missing key:
            // logged, then reported as false.
            if (!text || text->empty()) throw std::runtime_error("nothing has come");
            changed = changedFiles(*text);
        } catch (const std::exception& error) {
            Loger::Error(url + ": " + error.what());
            return end(check, false);
        }
        download(check, changed);
    });
}

void DataManager::Awake(std::function<void(float)> progress) {
    Loger::Debug("----------------- 初始化配置表 ------------");
    CheckVersion([progress = std::move(progress)](bool success) {
        if (!success)
            return ny_update::doLater(
                "DataManager.Awake", [progress] { Awake(progress); }, 2);
        loadAll(progress);
        const auto check = [](int) {
            Loger::Debug("========== 检测更新配置 ===========");
            CheckVersion({});
        };
        // Starts only after the first successful check, since a failed one has returned above and
        // runs Awake again.
        ny_update::doInterval("DataManager.check_version", check, 120, -1);
    });
}

DataManager::AnyRow DataManager::find(std::string_view file, int ID, bool err) {
    if (const auto table = state().ConfigDic.find(file); table != state().ConfigDic.end())
        if (const auto row = table->second.byId.find(ID); row != table->second.byId.end()) return row->second;
    if (ID > 0 && err) {
        // "08_Sound.txt" is cut to "08_Sound", and the log names "Config.data_08_Sound".
        const std::string name(file.substr(0, file.find('.')));
        engine::log(engine::LogLevel::Error, "Config.data_" + name + " NoHaveID:" + std::to_string(ID));
    }
    return nullptr;
}

const std::vector<DataManager::AnyRow>& DataManager::all(std::string_view file) {
    // Gives unknown tables something to refer to. A reference to real rows lasts only until
    // readTable assigns that table anew, so callers copy what they want to keep, as GetConfigs
    // does.
    static const std::vector<AnyRow> none;
    const auto table = state().ConfigDic.find(file);
    return table == state().ConfigDic.end() ? none : table->second.rows;
}

void DataManager::addListener(std::string_view file, const std::string& key, std::function<void()> listener) {
    state()._Listener[std::string(file)][key] = std::make_shared<const std::function<void()>>(std::move(listener));
}
