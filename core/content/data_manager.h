#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/content/config_rows.h"

/// The game's tables: downloaded when they have changed, kept on the device, and asked by everybody.
/// Rows are never changed: a table that arrives anew has new rows, and who holds old ones asks again when its listener
/// is called.
class DataManager {
  public:
    template <class T>
    using Row = std::shared_ptr<const T>;
    template <class T>
    using Rows = std::vector<Row<T>>;

    /// The file host; start-up learns it from the server.
    static inline std::string config_url;
    static std::string URL() { return config_url + "Config/"; }

    /// Loads all tables, however long it takes; `progress` gets exactly 1 when they are there. From then on changed
    /// tables arrive by themselves.
    static void Awake(std::function<void(float)> progress);
    /// Downloads what has changed. False when the list of versions could not be read.
    static void CheckVersion(std::function<void(bool)> finish);

    /// Downloads a text, again and again until there is one.
    static void update_config(const std::string& url, std::function<void(const std::string& text)> finish);
    /// Keeps a table's text on the device.
    static void save_file(const std::string& file, const std::string& version, const std::string& text);
    /// Reads a table from the device, if it is there, and tells its listeners.
    static void load_file(const std::string& file);
    /// The same for a table of these rows, whatever its file is called.
    template <class T>
    static void AddConfig(const std::string& file, const std::function<void()>& finish) {
        load_file(file);
        if (finish) finish();
    }
    /// Tells the table's listeners that it has been loaded again.
    static void UpdateEvent(const std::string& file);

    /// None when there is no such row; `err` logs that, except for ids up to 0.
    template <class T>
    static Row<T> GetConfig(int ID, bool err = true) {
        return std::static_pointer_cast<const T>(find(T::file, ID, err));
    }
    /// In the table's order.
    template <class T>
    static Rows<T> GetConfigs() {
        Rows<T> found;
        for (const auto& row : all(T::file)) found.push_back(std::static_pointer_cast<const T>(row));
        return found;
    }
    /// `listener` runs whenever the table has been loaded again. There is one for each key and table, for ever: it must
    /// bear that its owner is gone.
    template <class T>
    static void UpdateListener(const std::string& key, std::function<void()> listener) {
        addListener(T::file, key, std::move(listener));
    }

    /// Reads "10_20|30_40" as {{10, 20}, {30, 40}}; an empty piece is {0, 0}.
    static Config::Lists arrylist(const std::string& info);

    /// The tier that is reached with so much experience; at least the first. None while there are no tiers.
    static Row<Config::data_02_Segment> GetSegment(int exp);
    /// The tier and the one after it, or twice the last.
    struct GradeInfo {
        explicit GradeInfo(int exp);
        Row<Config::data_02_Segment> nowdata, nextdata;
    };

    /// By its row in the table of sounds. With a time above 0 an effect is repeated for so many seconds.
    static void PlaySound(int id, float time = -1);
    /// Effects only.
    static void StopSound(int id);

  private:
    using AnyRow = Row<Config::data_base>;

    static AnyRow find(std::string_view file, int ID, bool err);
    static const std::vector<AnyRow>& all(std::string_view file);
    static void addListener(std::string_view file, const std::string& key, std::function<void()> listener);
};
