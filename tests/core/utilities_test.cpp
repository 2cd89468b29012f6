/*
 * Holds small helpers to exact results, above all at their edges: digests, colours, hexadecimal
 * text, numbers, containers and label texts. The tests feed in literal values and compare the
 * answers, and where bad input matters they also check the message or the log line it causes. The
 * last test differs: a label can measure nothing before fonts are loaded, so it starts from an
 * empty world, loads them, and empties the world again.
 */
#include <gtest/gtest.h>

#include <limits>
#include <map>

#include "core/content/util_text.h"
#include "core/tools/list2.h"
#include "core/tools/md5.h"
#include "core/tools/multi_key_dictionary.h"
#include "core/tools/number_parser.h"
#include "core/tools/util_array.h"
#include "core/tools/util_color.h"
#include "core/tools/util_dict.h"
#include "core/tools/util_hex.h"
#include "core/tools/util_json.h"
#include "engine/drawing/font_set.h"
#include "engine/files/bundle.h"
#include "engine/scene/world.h"
#include "tests/support/log_lines.h"
#include "tests/support/temp_folder.h"

using nyFramework::ny_Parser;

namespace {

TEST(Utilities, Digests) {
    const TempFolder folder("digest");
    const std::string path = folder.write("digest", "abc");
    EXPECT_EQ(MD5::Md5String("abc"), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(MD5::Md5File(path), MD5::Md5String("abc"));
    // The path is valid until here; removing the file makes the same call fail, and the system's
    // own wording has to end up in the message.
    std::filesystem::remove(path);
    try {
        MD5::Md5File(path);
        FAIL();
    } catch (const std::exception& error) {
        EXPECT_EQ(std::string(error.what()), "md5file() fail, error:No such file or directory");
    }
}

TEST(Utilities, Colours) {
    // Six digits give an opaque colour, and a further two set alpha: 80 is 128, so 128 / 255. A
    // seventh digit alone and digits after the eighth are ignored. Fewer than six, or a character
    // that is no hex digit, give the default colour.
    const std::map<std::string, engine::Color> colours{{"FFFD95", {1, 253 / 255.f, 149 / 255.f, 1}},
                                                       {"ff000080", {1, 0, 0, 128 / 255.f}},
                                                       {"", {}},
                                                       {"fff", {}},
                                                       {"fffd9", {}},
                                                       {"fffd9x", {}},
                                                       {"-ffd95", {}},
                                                       {"ff00ff80ff", {1, 0, 1, 128 / 255.f}},
                                                       {"fffd950", {1, 253 / 255.f, 149 / 255.f, 1}}};
    for (const auto& [text, colour] : colours) EXPECT_EQ(Util_Color::nColor(text), colour) << text;
    EXPECT_EQ(Util_Color::colorR("01fd9580"), 1);
    EXPECT_EQ(Util_Color::colorG("01fd9580"), 253);
    EXPECT_EQ(Util_Color::colorB("01fd9580"), 149);
    EXPECT_EQ(Util_Color::colorA("01fd9580"), 128);
}

TEST(Utilities, HexadecimalBytes) {
    EXPECT_EQ(Util_Hex::UnHex("0a, 1B\\\n00"), std::string("\x0a\x1b\0", 3));
    EXPECT_EQ(Util_Hex::UnHex(""), "");
    const std::map<std::string, std::string> errors{{"abc", "hex is not a valid number!"},
                                                    {"zz", "hex is not a valid hex number!"},
                                                    {"1z", "hex is not a valid hex number!"},
                                                    {"-1", "hex is not a valid hex number!"}};
    for (const auto& [text, message] : errors) try {
            Util_Hex::UnHex(text);
            ADD_FAILURE() << text;
        } catch (const std::invalid_argument& error) {
            EXPECT_EQ(error.what(), message);
        }

    // Bytes below 16 get one digit: J is 4a and the line feed is a, which join to 4aa.
    EXPECT_EQ(Util_Hex::ToHex("J\n", "utf-8", false), "4aa");
    // Evenness is judged by characters, not bytes: `Jé!` has three characters but four bytes in
    // UTF-8 and still gets the space, while `é!` has two and gets none.
    EXPECT_EQ(Util_Hex::ToHex("Jé!", "utf-8", true), "4a,c3,a9,21,20") << "a space makes the length even";
    EXPECT_EQ(Util_Hex::ToHex("é!", "iso-8859-1", true), "e9,21");
    EXPECT_THROW(Util_Hex::ToHex("a", "no such thing", true), std::invalid_argument);
}

TEST(Utilities, TolerantNumbers) {
    struct Case {
        const char* text;
        std::int64_t whole;
        int errors;
    };
    // The number passes through a double, so 2^53 + 1 comes back as 2^53, and a fraction is cut
    // towards zero. Text that is no finite number, or one too large for 64 bits, gives 0 and one
    // line in the log.
    for (const Case& c : {Case{"3.9", 3, 0},
                          {"-2.5", -2, 0},
                          {" 42\t", 42, 0},
                          {"+7", 7, 0},
                          {"1e3", 1000, 0},
                          {"9007199254740993", 9007199254740992, 0},
                          {"abc", 0, 1},
                          {"", 0, 1},
                          {"12 apples", 0, 1},
                          {"nan", 0, 1},
                          {"1e999", 0, 1},
                          {"1e19", 0, 1},
                          {"-9223372036854775808", std::numeric_limits<std::int64_t>::min(), 0}}) {
        LogLines log;
        EXPECT_EQ(ny_Parser::toLong(c.text), c.whole) << c.text;
        EXPECT_EQ(log.count("Double格式转换失败:" + std::string(c.text)), c.errors) << c.text;
    }
    EXPECT_EQ(ny_Parser::toInt("2147483647"), 2147483647);
    // One above the largest int gives 0 and does not wrap round.
    EXPECT_EQ(ny_Parser::toInt("2147483648"), 0);
    EXPECT_EQ(ny_Parser::toFloat("0.1"), 0.1f);
    EXPECT_EQ(ny_Parser::toFloat("1e39"), 0);
}

TEST(Utilities, Lists) {
    const int array[] = {1, 2};
    std::vector list = Util_Array::arrayToList(array);
    EXPECT_EQ(Util_Array::Pop(list), 2);
    EXPECT_EQ(Util_Array::Pop(list), 1);
    EXPECT_EQ(Util_Array::Pop(list), 0);

    const std::vector<std::vector<int>> grid{{1, 2, 3}, {4, 5, 6}};
    EXPECT_EQ(Util_Array::copyArray2(grid, 2, 2), (std::vector<std::vector<int>>{{1, 2}, {4, 5}}));
    EXPECT_THROW(Util_Array::copyArray2(grid, 3, 3), std::out_of_range);

    std::map<int, int> dict{{1, 1}, {2, 2}, {3, 3}};
    Util_Dict::LimitCount(dict, 5);
    EXPECT_EQ(dict.size(), 3u);
    Util_Dict::LimitCount(dict, 2);
    EXPECT_EQ(dict.size(), 2u);
    Util_Dict::LimitCount(dict, 0);
    EXPECT_TRUE(dict.empty());
    // Pairs are taken by position: the second 1 overwrites 10 with 30, and 3 stays out because no
    // fourth value goes with it.
    Util_Dict::Add(dict, {1, 2, 1, 3}, {10, 20, 30});
    EXPECT_EQ(dict, (std::map<int, int>{{1, 30}, {2, 20}}));
    EXPECT_EQ(Util_Dict::Get(dict, 3), 0);

    MultiKeyDictionary<int, std::string, int> values;
    values[1]["a"] = 5;
    EXPECT_TRUE(values.ContainsKey(1, "a"));
    EXPECT_FALSE(values.ContainsKey(1, "b"));
    EXPECT_FALSE(values.ContainsKey(2, "a"));
    EXPECT_EQ(Util_Json::toJson({{"b", "\""}, {"a", "1"}}), R"({"a":"1","b":"\""})");
}

TEST(Utilities, ListsOfLists) {
    nyFramework::List2<int> lists;
    lists.add(std::make_shared<std::vector<int>>(std::vector{1, 2, 1}));
    lists.add(nullptr);
    EXPECT_EQ(lists.Count(), 2);
    // A null list is a legal entry: addRange leaves it null, while add creates the list it needs.
    lists.addRange({7}, 1);
    EXPECT_EQ(lists.get(1), nullptr);
    lists.add(5, 1);
    EXPECT_EQ(lists.get(1, 0), 5);
    // remove takes the value and then the list; removeAt takes the list and then the position.
    // Together they leave just the 2 in list 0.
    lists.remove(1, 0);
    lists.removeAt(0, 1);
    lists.addRange({8, 9}, 0);
    EXPECT_EQ(*lists.get(0), (std::vector{2, 8, 9}));
    // -1 and 2 lie just outside the two lists. Calls with them change nothing, and reading gives
    // null or 0.
    for (const int nowhere : {-1, 2}) {
        lists.add(1, nowhere);
        lists.remove(1, nowhere);
        lists.removeAt(nowhere, 0);
        lists.removeAt(1, nowhere);
        lists.remoteAt(nowhere);
        EXPECT_EQ(lists.get(nowhere), nullptr);
        EXPECT_EQ(lists.get(nowhere, 0) + lists.get(1, nowhere), 0);
    }
    EXPECT_EQ(lists.Count(), 2);
    lists.remoteAt(0);
    EXPECT_EQ(lists.get(0, 0), 5);
}

TEST(Utilities, NamesFitTheirLabels) {
    engine::World::reset();
    engine::loadFonts(*engine::Bundle::openNow(BUNDLES "/ANDROID/ab/font.ab"));
    engine::Text& label = engine::Node::make("label")->add<engine::Text>();
    const std::string name = "Äöü 你好 Wool";
    const float full = label.preferredWidth(name), dots = label.preferredWidth("...");
    EXPECT_EQ(Util_Text::LimitWidth(label, name, full), name);
    EXPECT_EQ(Util_Text::LimitWidth(label, name, 0), "Ä...");
    EXPECT_EQ(Util_Text::LimitWidth(label, "", 0), "");
    // One unit more than the cut text needs, so that rounding cannot cost a letter.
    const std::string cut = Util_Text::LimitWidth(label, name, label.preferredWidth("Äöü 你") + dots + 1);
    EXPECT_EQ(cut, "Äöü 你...");
    label.setText(name);
    // One unit too narrow for the name, so the overload that reads the label's own text and size
    // has to shorten it.
    label.node().setSize({full - 1, 30});
    Util_Text::LimitWidth(label);
    EXPECT_LT(label.preferredWidth(label.text()), full);
    engine::World::reset();
}

}  // namespace
