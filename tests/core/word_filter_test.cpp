/*
 * Tests the replacing, shortening and starring of text, measured in UTF-16 units or widths and not
 * in bytes. The WordFilter fixture packs a keyword file, and its constructor waits until the
 * loaded words take effect.
 */
#include "core/content/string_part.h"
#include "core/tools/utf16.h"
#include "tests/support/content_fixture.h"

namespace {

TEST(ReplaceText, TakesTheTextLiterally) {
    EXPECT_EQ(ReplaceTextFunc::ReplaceText(u"Hello", u"L", u"*", false), u"He**o");
    EXPECT_EQ(ReplaceTextFunc::ReplaceText(u"Hello", u"L", u"*", true), u"Hello");
    EXPECT_EQ(ReplaceTextFunc::ReplaceText(u"a.b", u".", u"", false), u"ab");
    EXPECT_EQ(ReplaceTextFunc::ReplaceText(u"abc", u"", u"*", false), u"abc");
}

TEST(StringPart, CutsToAWidth) {
    struct Case {
        const char* text;
        int count;
        const char* cut;
    };
    // A Thai letter is 2 wide and the emoji 4: after `a` a width of 4 leaves room for 3, so the
    // emoji is dropped whole.
    for (const auto& [text, count, cut] :
         {Case{"abcdefghijklmn", 12, "abcdefghijkl"}, Case{"ไทยไทยไทย", 12, "ไทยไทย"}, Case{"abไc", 3, "ab"},
          Case{"a😀b", 4, "a"}, Case{"a😀b", 5, "a😀"}, Case{"", 5, ""}})
        EXPECT_EQ(StringPart::GetTransCharNum(text, count), cut) << text;
    EXPECT_EQ(StringPart::starnumber("a😀"), "***");
}

class WordFilter : public ContentTest {
  protected:
    WordFilter() {
        // Blanks inside a word are dropped and blank lines skipped, so `b ad` catches `bad`.
        packaged("text/violate.ab/text/keyword.txt", "b ad\r\n\r\n \t\nadd\nÉTÉ\n坏😀\n");
        StringPart::ins().InitData();
        EXPECT_FALSE(StringPart::ins().DetectionViolate("bad")) << "not loaded yet";
        EXPECT_TRUE(stepUntil([] { return StringPart::ins().DetectionViolate("bad"); }));
    }
};

TEST_F(WordFilter, StarsEachUnitAndKeepsBlanksInPlace) {
    struct Case {
        const char *text, *edited;
    };
    // Starred letters are used up: in `badd` the hit on `bad` leaves a lone d, although `add` is a
    // keyword too.
    for (const auto& [text, edited] : {
             Case{"my b ad name", "my * ** name"},
             Case{"BADBAD", "******"},
             Case{"badd", "***d"},
             Case{" a\td\nd ", " *\t*\n* "},
             Case{"İ été", "İ ***"},
             Case{"😀 坏 😀!", "😀 * **!"},
             Case{"good", "good"},
             Case{"", ""},
         }) {
        EXPECT_EQ(StringPart::ins().EditText(text), edited);
        EXPECT_EQ(StringPart::ins().DetectionViolate(text), std::string(text) != edited) << text;
    }
}

}  // namespace
