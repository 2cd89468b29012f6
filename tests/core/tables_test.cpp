/*
 * Covers the path of the configuration tables from JSON text to typed rows and from the host to
 * the device. The TableRows tests call the readers directly, partly on the game's real tables. The
 * Tables fixture serves version.txt and table files from a local host, starts DataManager with
 * awake() and steps until the progress reaches 1; after that rows are asked for by ID. What is to
 * be found has to be on the host before the steps that look for it.
 */
#include <fstream>
#include <nlohmann/json.hpp>

#include "core/content/config_tables.h"
#include "core/content/data_manager.h"
#include "tests/support/content_fixture.h"
#include "tests/support/file_host.h"

namespace {

using Config::data_08_Sound;
using Config::data_all;
using nlohmann::json;

const std::string realTables = std::string(TEST_DATA) + "/../../assets/tables/";

std::string readFile(const std::string& path) {
    std::ifstream file(path);
    return {std::istreambuf_iterator<char>(file), {}};
}

/// Every column of the game's own tables has a member, and every member a column.
template <class... Row>
void expectAllColumns(const std::tuple<Row...>*) {
    const auto check = [](std::string_view name, std::string_view columns) {
        const json rows = json::parse(readFile(realTables + std::string(name))).at("value");
        std::string found;
        std::vector<std::string> keys;
        for (const auto& [key, value] : rows.at(0).items()) keys.push_back(key);
        // Separators on both sides make whole names match: ID must not be found inside propsID.
        for (const std::string& key : keys)
            EXPECT_NE((", " + std::string(columns) + ",").find(", " + key + ","), std::string::npos) << name << key;
        EXPECT_EQ(std::ranges::count(columns, ',') + 1, static_cast<long>(keys.size())) << name;
        // Reading drops rows it cannot convert, so an equal number of rows means that none was
        // lost.
        EXPECT_EQ(data_all::read(name, rows.empty() ? "" : json{{"value", rows}}.dump()).rows.size(), rows.size());
    };
    (check(Row::file, Row::columns), ...);
}

TEST(TableRows, HoldAllColumnsOfTheRealTables) {
    LogLines log;
    // The null pointer is not followed; it just carries the tuple type from which the row types
    // are deduced.
    expectAllColumns(static_cast<const Config::AllRows*>(nullptr));
    EXPECT_EQ(data_all::files().size(), 24u);
    EXPECT_TRUE(
        std::ranges::none_of(log.lines(), [](const auto& line) { return line.level == engine::LogLevel::Error; }));
}

template <class Row>
std::shared_ptr<const Row> readRow(const char* row) {
    const Config::Table table = data_all::read(Row::file, std::string(R"({"value": [)") + row + "]}");
    // The cast relies on Row::file choosing the reader that makes rows of this type. Null tells
    // that the row was rejected.
    return table.rows.empty() ? nullptr : std::static_pointer_cast<const Row>(table.rows[0]);
}

TEST(TableRows, ReadEveryKindOfColumn) {
    // 300.0 is accepted as the integer 300, an entry without "value" becomes an empty list, and
    // null or absent columns take the empty value of their type.
    const auto prop =
        readRow<Config::data_01_Prop>(R"({"ID": 7, "Cost": [{"value": [1, 300.0]}, {"value": []}, {}], "Icon": null})");
    EXPECT_EQ(prop->ID, 7);
    EXPECT_EQ(prop->Cost, (Config::Lists{{1, 300}, {}, {}}));
    EXPECT_EQ(prop->Icon, "");
    EXPECT_EQ(prop->number, 0);
    // Fractions are cut towards zero: 3.7 gives 3 and -2.5 gives -2.
    EXPECT_EQ(readRow<Config::data_01_2_PropRate>(R"({"ID": 1, "propsID": [3.7, -2.5]})")->propsID,
              (Config::Numbers{3, -2}));
    EXPECT_EQ(readRow<Config::data_07_1_AvatarParts>(R"({"ID": 1, "Type": ["head", 5]})")->Type,
              (Config::Texts{"head", "5"}));
    // One column of the wrong kind rejects the whole row. 3000000000 is a number, but lies above
    // 2147483647, the largest signed 32-bit integer.
    for (const char* bad : {R"({"ID": "1"})", R"({"ID": 1, "Cost": 5})", R"({"ID": 1, "Cost": [[1, 2]]})",
                            R"({"ID": 1, "number": 3000000000})", R"({"ID": true})", "5"})
        EXPECT_EQ(readRow<Config::data_01_Prop>(bad), nullptr) << bad;
}

TEST(TableRows, SingleValuesAreReadByTheirKind) {
    using Config::data_base;
    const json row = {{"half", 7.5}, {"text", "a"}, {"pairs", json::array({{{"value", {1, 2}}}, json::object()})}};
    EXPECT_EQ(data_base::toInt(row, "half"), 7);
    EXPECT_EQ(data_base::toDouble(row, "half"), 7.5);
    EXPECT_EQ(data_base::toString(row, "text"), "a");
    EXPECT_EQ(data_base::toInt2(row, "pairs"), (Config::Lists{{1, 2}, {}}));
    EXPECT_EQ(data_base::toInt(row, "absent"), 0);
    EXPECT_TRUE(data_base::toString2(row, "absent").empty());
    // An absent column gives a default, but one of the wrong kind throws.
    EXPECT_ANY_THROW(data_base::toInt(row, "text"));
    EXPECT_ANY_THROW(data_base::toInt1(row, "half"));
}

TEST(TableRows, FirstOfTwoEqualIdsStays) {
    const Config::Table table =
        data_all::read("08_Sound.txt", R"({"value": [{"ID": 2, "Name": "a"}, {"ID": 2}, {"ID": 1}]})");
    ASSERT_EQ(table.rows.size(), 2u);
    EXPECT_EQ(table.byId.at(2), table.rows[0]);
}

TEST(TableRows, PairNotation) {
    using Config::Lists;
    // A bar separates the lists and an underscore the numbers within them. What is not a number
    // counts as 0, and an empty part, such as the one after a trailing bar, gives {0, 0}.
    EXPECT_EQ(DataManager::arrylist("10_20|30_40"), (Lists{{10, 20}, {30, 40}}));
    EXPECT_EQ(DataManager::arrylist("1_2|"), (Lists{{1, 2}, {0, 0}}));
    EXPECT_EQ(DataManager::arrylist(" +5 "), (Lists{{5}}));
    EXPECT_EQ(DataManager::arrylist(""), (Lists{{0, 0}}));
    EXPECT_EQ(DataManager::arrylist("x_1"), (Lists{{0, 1}}));
}

class Tables : public ContentTest {
  protected:
    Tables() { DataManager::config_url = host.address(); }

    void put(const std::string& file, const std::string& content) { host.put("/Config/" + file, content); }
    void putVersions(const std::string& files) { put("version.txt", R"({"files": [)" + files + "]}"); }
    // The version goes into the JSON as it stands, so "2" makes a number and "\"3\"" a string.
    void putSounds(const std::string& version, const std::string& name) {
        putVersions(R"({"name": "08_Sound.txt", "version": )" + version + "}");
        put("08_Sound.txt", soundTable(name));
    }
    static std::string soundTable(const std::string& name) {
        return R"({"value": [{"ID": 1, "Name": ")" + name + R"("}]})";
    }
    static std::string sound() {
        // Passing false keeps a missing row from being reported in the log; the name is then
        // empty.
        const auto row = DataManager::GetConfig<data_08_Sound>(1, false);
        return row ? row->Name : "";
    }
    void awake() {
        DataManager::Awake([this](float value) { progress.push_back(value); });
    }
    bool ready() const { return !progress.empty() && progress.back() == 1.0f; }

    FileHost host;
    std::vector<float> progress;
};

TEST_F(Tables, LoadOnceAndAgainWhenTheyChange) {
    putSounds("2", "old");
    awake();
    ASSERT_TRUE(stepUntil([&] { return ready(); }));
    EXPECT_EQ(progress.size(), 24u);
    EXPECT_EQ(sound(), "old");
    const auto held = DataManager::GetConfig<data_08_Sound>(1);

    std::vector<std::string> heard;
    DataManager::UpdateListener<data_08_Sound>("a", [&] { heard.push_back("replaced"); });
    DataManager::UpdateListener<data_08_Sound>("b", [&] { heard.push_back("b"); });
    // The key is the same as at first, so the action is replaced and keeps its place before b. It
    // already reads the new row, and its exception must not keep b from being called.
    DataManager::UpdateListener<data_08_Sound>("a", [&] {
        heard.push_back("a " + sound());
        throw std::runtime_error("a listener's mistake");
    });
    putSounds("\"3\"", "new");
    const double changed = nyFramework::ny_update::TotalTime;
    const auto checks = [this] { return log.count("========== 检测更新配置 ==========="); };
    // The count is taken once, when the lambda is made, so the wait ends with the first check
    // logged after the change.
    ASSERT_TRUE(stepUntil([&, before = checks()] { return checks() > before; }, 0.1f));
    EXPECT_LE(nyFramework::ny_update::TotalTime - changed, 121);
    ASSERT_TRUE(stepUntil([&] { return !heard.empty(); }));
    EXPECT_EQ(heard, (std::vector<std::string>{"a new", "b"}));
    EXPECT_EQ(held->Name, "old") << "rows live as long as somebody holds them";
    // The actions above refer to locals of this test, so they are replaced before those go out of
    // scope.
    DataManager::UpdateListener<data_08_Sound>("a", [] {});
    DataManager::UpdateListener<data_08_Sound>("b", [] {});

    const int downloads = host.asked("/Config/08_Sound.txt");
    // Otherwise the 1 left by the first load would make ready() true at once.
    progress.clear();
    putVersions(R"({"name": "08_Sound.txt", "version": 3})");
    awake();
    ASSERT_TRUE(stepUntil([&] { return ready(); }));
    EXPECT_EQ(host.asked("/Config/08_Sound.txt"), downloads) << "3 and \"3\" are one version";
    EXPECT_EQ(sound(), "new");
}

TEST_F(Tables, NeverKeepAnErrorPage) {
    put("version.txt", "<html>busy</html>");
    awake();
    ASSERT_TRUE(stepUntil([&] { return host.asked("/Config/version.txt") > 1; }, 0.2f));
    putVersions(R"({"name": "08_Sound.txt", "version": 1}, {"name": "unknown.txt", "version": 1})");
    put("unknown.txt", "anything");
    put("08_Sound.txt", "<html>busy</html>");
    ASSERT_TRUE(stepUntil([&] { return host.asked("/Config/08_Sound.txt") > 1; }, 0.2f));
    // A stored version would make a later check take the file as up to date, so it must wait for a
    // readable table.
    EXPECT_FALSE(engine::Preferences::has("08_Sound.txt_version"));
    put("08_Sound.txt", soundTable("good"));
    ASSERT_TRUE(stepUntil([&] { return ready(); }, 0.2f));
    EXPECT_EQ(sound(), "good");
    EXPECT_EQ(engine::Preferences::text("unknown.txt_config"), "anything");
}

TEST_F(Tables, ANewerCheckBringsTheEarlierOneToItsEnd) {
    putVersions(R"({"name": "08_Sound.txt", "version": 1})");
    std::vector<std::string> ended;
    // The sound table is not on the host yet, so this check cannot finish by itself. Being
    // cancelled counts as success and ends it once; the second check then carries the download to
    // its end.
    DataManager::CheckVersion([&](bool success) { ended.push_back(success ? "first" : "failed"); });
    ASSERT_TRUE(stepUntil([&] { return host.asked("/Config/08_Sound.txt") > 0; }));
    settle();
    // The file waits for its next try, which the second check cancels.
    DataManager::CheckVersion([&](bool success) { ended.push_back(success ? "second" : "failed"); });
    put("08_Sound.txt", soundTable("late"));
    ASSERT_TRUE(stepUntil([&] { return ended.size() == 2; }, 0.2f));
    settle();
    EXPECT_EQ(ended, (std::vector<std::string>{"first", "second"}));
}

TEST_F(Tables, ADamagedTableOnTheDeviceIsFetchedAgain) {
    putSounds("1", "mended");
    engine::Preferences::set("08_Sound.txt_config", "<html>");
    // The stored version equals the one on the host, so comparing versions alone would not replace
    // the damaged text.
    engine::Preferences::set("08_Sound.txt_version", "1");
    awake();
    ASSERT_TRUE(stepUntil([&] { return ready() && sound() == "mended"; }));
}

TEST_F(Tables, TiersAndMissingRows) {
    for (const char* name : {"02_Segment.txt", "00_define.txt"}) put(name, readFile(realTables + name));
    putVersions(R"({"name": "02_Segment.txt", "version": 1}, {"name": "00_define.txt", "version": 1})");
    awake();
    ASSERT_TRUE(stepUntil([&] { return ready(); }));
    const auto tiers = DataManager::GetConfigs<Config::data_02_Segment>();
    EXPECT_EQ(DataManager::GetSegment(-5), tiers.front());
    // A tier begins exactly at its Exp: one point less still belongs to the tier before. Values
    // below the first tier get the first one.
    EXPECT_EQ(DataManager::GetSegment(tiers[1]->Exp - 1), tiers[0]);
    EXPECT_EQ(DataManager::GetSegment(tiers[1]->Exp), tiers[1]);
    EXPECT_EQ(DataManager::GradeInfo(tiers[1]->Exp).nextdata, tiers[2]);
    // Above the last tier there is no next one, so nextdata repeats nowdata.
    const DataManager::GradeInfo last(1'000'000);
    EXPECT_EQ(last.nowdata, tiers.back());
    EXPECT_EQ(last.nextdata, last.nowdata);

    // 0 and -1 stay silent, 4711 is reported, and false silences 4712; that leaves one complaint.
    for (const int id : {0, -1, 4711}) EXPECT_EQ(DataManager::GetConfig<Config::data_00_define>(id), nullptr);
    EXPECT_EQ(DataManager::GetConfig<Config::data_00_define>(4712, false), nullptr);
    const auto complaints = std::ranges::count_if(
        log.lines(), [](const auto& line) { return line.text.starts_with("Config.data_00_define NoHaveID:"); });
    EXPECT_EQ(complaints, 1);
    EXPECT_EQ(log.count("Config.data_00_define NoHaveID:4711"), 1);
}

}  // namespace
