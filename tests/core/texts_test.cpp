/*
 * Follows texts from the language files to the labels: loading a language, binding labels to a
 * text number, turning Arabic around and writing emoji as codes. TextsTest writes three small
 * language files and waits for the first CHANGE_LANGUAGE; after that change() asks for a language
 * and waits until counter hears of it. Index 0 is English and 3 is Arabic, as the expected texts
 * show.
 */
#include "core/content/emoji_codes.h"
#include "core/content/language_label.h"
#include "core/content/text_manage.h"
#include "core/hub/behaviour.h"
#include "core/hub/part_base.h"
#include "engine/elements/text.h"
#include "tests/support/content_fixture.h"

namespace {

using engine::Text;

struct Counter : PartBase {
    Counter() {
        AddPartListner(PartEvent::CHANGE_LANGUAGE, [this] { ++changes; });
    }
    int changes = 0;
};

class TextsTest : public ContentTest {
  protected:
    TextsTest() {
        // CurLan is static and may still hold the language of an earlier test; asking for the
        // current language again brings no change event.
        TextManaage::CurLan = -1;
        // The entry without a name and the bare 5 must not spoil the others. Text 3 is missing in
        // Arabic and the Thai file is no JSON, so that a missing text and a failed load can be
        // tried.
        write("texts/English", R"([{"id": 1, "name": "Play"}, {"id": 2, "name": "Two 2"}, {"id": 3, "name": "Only"},
                                 {"id": 4}, 5])");
        write("texts/Arabic", R"([{"id": 1, "name": "العب"}, {"id": 2, "name": "10 |%|"}])");
        write("texts/Thai", "no texts");
        for (const char* language : {"English", "Arabic", "Thai"}) use(language);
        TextManaage::InitSetLanguage();
        EXPECT_TRUE(stepUntil([&] { return counter.changes == 1; }));
    }
    void use(const std::string& language) const {
        const auto to = folder.path / "assets/ANDROID/ab/text/language.ab/text" / (language + ".json");
        std::filesystem::create_directories(to.parent_path());
        std::filesystem::copy_file(folder.path / "texts" / language, to);
    }
    bool change(int language) {
        const int before = counter.changes;
        TextManaage::SetLanguage(language);
        return stepUntil([&] { return counter.changes > before; });
    }
    static Text& label(const std::string& name, engine::Node* parent = nullptr) {
        engine::Node& node = add(name);
        if (parent) node.setParent(parent);
        return node.add<Text>();
    }

    Counter counter;
};

TEST(ArabicTexts, AreReversedForDrawersThatWriteFromTheLeft) {
    // toArabic turns each Arabic word around where it stands, toAllAravic the whole Arabic run,
    // which swaps its words too. toAllAravic1 reverses everything, Latin letters included, and
    // drops the line break.
    std::string runs = "ab ابج د 12", wide = runs;
    TextManaage::toArabic(runs);
    EXPECT_EQ(runs, "ab جبا د 12");
    TextManaage::toAllAravic(wide);
    EXPECT_EQ(wide, "ab د جبا 12");
    EXPECT_EQ(TextManaage::toAllAravic1("ab ج\n"), "ج ba");
    EXPECT_EQ(TextManaage::toAllAravic1(""), "");
}

TEST_F(TextsTest, LabelsFollowTheLanguage) {
    std::vector<std::string> heard;
    Text &bound = label("bound"), &moved = label("moved"), &english = label("english");
    const engine::Ref<Text> dead(label("dead"));
    TextManaage::SetTextInfo(1, bound, [&](const std::string& text) { heard.push_back(text); });
    TextManaage::SetTextInfo(1, *dead, [&](const std::string& text) { heard.push_back("dead " + text); });
    TextManaage::SetTextInfo(1, moved);
    TextManaage::SetTextInfo(2, moved);
    TextManaage::SetTextInfo(3, english, [&](const std::string& text) { heard.push_back(text); });
    dead->node().destroy();
    // Drops whatever the callbacks heard before, so that only the language change is left to
    // compare.
    heard.clear();
    ASSERT_TRUE(change(3));
    EXPECT_EQ(bound.text(), "العب");
    EXPECT_EQ(moved.text(), "١٠ |%|");
    EXPECT_EQ(english.text(), "Only") << "Arabic has no such text";
    EXPECT_EQ(heard, std::vector<std::string>{"العب"});
    EXPECT_EQ(TextManaage::GetTextInfo(3), "");
    EXPECT_EQ(engine::Preferences::integer("language"), 3);
}

TEST_F(TextsTest, PanelsAreBoundByTheirNamesAndCopiesFollowToo) {
    engine::Node& panel = add("panel");
    // The number in brackets decides, so the first label shows text 2 and not text 0; a name
    // without a number stays unbound.
    Text &named = label("Text_0 (2)", &panel), &other = label("title", &panel), &bare = label("Text_", &panel);
    Text &copied = label("Text_1"), &written = label("Text_1");
    // showText() gives its label a number that follows the language; plain setText() does not,
    // whatever the label is called.
    copied.showText(1, TextManaage::GetTextInfo(1));
    written.setText("Play with Mia");
    panel.setActive(false);
    TextManaage::SetPanelTextInfo(panel);
    EXPECT_EQ(named.text(), "Two 2");
    // As lists make their rows.
    const engine::Ref<engine::Node> row = named.node().clone();
    row->setParent(&panel);
    ASSERT_TRUE(change(3));
    EXPECT_EQ(named.text(), "١٠ |%|");
    EXPECT_EQ(other.text() + bare.text(), "");
    EXPECT_EQ(copied.text(), "العب");
    EXPECT_EQ(row->need<Text>().text(), "١٠ |%|");
    EXPECT_EQ(written.text(), "Play with Mia");
}

TEST_F(TextsTest, TemplatesShowTheLanguage) {
    const auto screen =
        engine::Template::read("screen", R"(<screen name="screen"><text name="Text_2" text="x"/></screen>)");
    EXPECT_EQ(screen->make()->at("Text_2").need<Text>().text(), "Two 2");
}

TEST_F(TextsTest, OnlyTheLastChoiceCounts) {
    TextManaage::SetLanguage(3);
    TextManaage::SetLanguage(0);
    ASSERT_TRUE(stepUntil([&] { return counter.changes == 2; }));
    EXPECT_EQ(TextManaage::GetTextInfo(1), "Play");
    TextManaage::SetLanguage(0);
    settle();
    EXPECT_EQ(counter.changes, 2) << "nothing changed";
}

TEST_F(TextsTest, ALanguageThatCannotBeReadKeepsTheTexts) {
    const auto failures = [this] { return log.count("============== 加载语言失败 =========== "); };
    for (const int broken : {1, 2}) {
        TextManaage::SetLanguage(broken);
        ASSERT_TRUE(stepUntil([&, before = failures()] { return failures() > before; }));
        EXPECT_EQ(TextManaage::GetTextInfo(1), "Play");
        // The choice is stored even though its texts could not be loaded.
        EXPECT_EQ(engine::Preferences::integer("language"), broken);
    }
    EXPECT_EQ(counter.changes, 1);
    EXPECT_TRUE(change(7)) << "English";
    EXPECT_EQ(TextManaage::CurType(), "English");
}

TEST_F(TextsTest, LabelsWithTheirNumberAsAValue) {
    LanguageLabel::Init();
    Text &label = TextsTest::label("a"), &broken = TextsTest::label("b");
    // A label without a value has no number to show and must not disturb the other one.
    broken.node().add<nyFramework::ny_Behaviour>(LanguageLabel::mType);
    label.node().add<nyFramework::ny_Behaviour>(LanguageLabel::mType, std::vector<std::string>{"1"});
    EXPECT_EQ(label.text(), "Play");
    ASSERT_TRUE(change(3));
    EXPECT_EQ(label.text(), "العب");
}

TEST(Emoji, AreWrittenAsCodes) {
    // Code points of one emoji are joined by underscores inside one pair of brackets, including
    // the joiner 200d and the variation selector fe0f; é and the Thai letter stay as they are.
    EXPECT_EQ(TextManaage::DealEmoji("ab😀é\u2764\ufe0f👨‍👩‍👧ไ"),
              "ab[1f600]é[2764_fe0f][1f468_200d_1f469_200d_1f467]ไ");
    // Hex digits are padded to four, as in 00e9, and longer values keep their length.
    EXPECT_EQ(TextManaage::toUnicode("é\U0010FFFF"), "00e9_10ffff");
    EXPECT_EQ(TextManaage::DealEmoji(""), "");
}

TEST(Emoji, ComeBackFromTheirCodes) {
    const std::string text = "ab😀é\u2764\ufe0f👨‍👩‍👧ไ 𝒜";
    EXPECT_EQ(withEmoji(TextManaage::DealEmoji(text)), text);
    // None of these is the code of one emoji: cafe is hexadecimal but no emoji, d83d is half of a
    // surrogate pair, 110000 lies beyond 10ffff, the last code point of Unicode, and 1f600_1f600
    // would be two emoji at once.
    for (const char* same : {"[hello] [] [1f600", "[cafe] [1f600 ] [1f600_]", "[d83d] [110000] [1f600_1f600]", "[[0]"})
        EXPECT_EQ(withEmoji(same), same);
    // Only the inner pair belongs to the code, so the outer brackets stay as text.
    EXPECT_EQ(withEmoji("[[1f600]]"), "[😀]");
}

}  // namespace
