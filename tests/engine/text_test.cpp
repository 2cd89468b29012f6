/*
 * Checks the layout and drawing of text: direction, line breaks, shrinking, cursor places, fonts
 * that are fetched on demand, and where ink lands on a surface. The fixture keeps one label under
 * the scene root, and show gives it a style and a text and returns it for measuring. Places in a
 * text are byte offsets into UTF-8, not counts of letters. Other tests call breakIntoLines
 * directly or draw the label through inkOf and look at the pixels. Fonts and their fetch hooks sit
 * in the shared FontSet.
 */
#include "engine/elements/text.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <random>

#include "engine/drawing/painter.h"
#include "engine/drawing/text_lines.h"
#include "engine/drawing/text_pictures.h"
#include "engine/scene/world.h"
#include "tests/support/fonts.h"

namespace engine {
namespace {

class Label : public testing::Test {
  protected:
    Label() {
        loadFonts();
        node_ = Node::make("label");
        node_->setParent(&World::instance().sceneRoot());
        node_->setSize({Size.x, Size.y});
        node_->add<Text>();
    }
    ~Label() override { World::reset(); }
    // Returns the same Text each time, so a later call changes what an earlier reference shows.
    // The style is set anew as well: without one, the label goes back to size 40 with no
    // shrinking, wrapping or outline carried over.
    Text& show(const std::string& text, const Text::Style& style = {.font = 40}) {
        Text& label = node_->need<Text>();
        label.setStyle(style);
        label.setText(text);
        return label;
    }

    // The label's own space has its origin in the middle, so x runs from -200 to 200 and y from
    // -50 to 50.
    static constexpr Vec2 Size{400, 100};
    Ref<Node> node_;
};

TEST_F(Label, EachWritingRunsInItsOwnDirection) {
    struct Case {
        const char* text;
        const char* left;
        const char* right;
    };
    // Each case names a piece that must stand further left than another. In "1 فاز 2" the first
    // letter is Arabic, so the whole line runs from the right and the leading 1 stands to the
    // right of the word.
    for (const Case& c : {Case{"ab cd", "ab", "cd"},
                          {"سلام مرحبا", "مرحبا", "سلام"},
                          // Numbers keep their own order, and everything follows the first letter's direction.
                          {"فاز 12", "12", "فاز"},
                          {"1 فاز 2", "فاز", "1"},
                          {"Mia فاز", "Mia", "فاز"},
                          {"فاز Mia", "Mia", "فاز"},
                          {"开始 เริ่ม", "开始", "เริ่ม"}}) {
        const std::string text = c.text;
        const Text& label = show(text);
        EXPECT_LT(label.characterRect(text.find(c.left)).x, label.characterRect(text.find(c.right)).x) << text;
    }
}

TEST_F(Label, AWideTextMayShrinkToItsLabel) {
    const std::string number = "12345678901234567890123";
    const auto right = [&](bool shrink) {
        const Rect last = show(number, {.font = 40, .shrink = shrink}).characterRect(number.size() - 1);
        return last.x + last.w;
    };
    // The text is centred, so its right edge passes 200 when it is too wide and touches 200 once
    // it has shrunk to fit.
    EXPECT_GT(right(false), Size.x / 2 + 1);
    EXPECT_NEAR(right(true), Size.x / 2, 1);
    // Shrinking only ever makes room: a text that already fits keeps its letter height.
    EXPECT_FLOAT_EQ(show("123", {.font = 40, .shrink = true}).characterRect(0).h, show("123").characterRect(0).h);
}

TEST_F(Label, ArabicLettersJoin) {
    const Text& label = show("");
    // The four letters measured one by one have their separate forms, which are wider than the
    // joined ones within a word.
    const float apart =
        label.preferredWidth("س") + label.preferredWidth("ل") + label.preferredWidth("ا") + label.preferredWidth("م");
    EXPECT_LT(label.preferredWidth("سلام"), apart * .9f);
}

TEST_F(Label, WrappedLinesFitAndLoseNothing) {
    // Thai and Chinese have no spaces between words, and the German word is too long for a line,
    // so breaks must also be found where no space stands.
    for (const std::string text :
         {"Selamat! Teruslah bermain untuk mendapatkan hadiah istimewa dari temanmu.",
          "ขอแสดงความยินดีคุณได้เลื่อนระดับแล้วเล่นต่อเพื่อรับรางวัลพิเศษจากเพื่อนของคุณ",
          "恭喜你升級了！繼續遊戲，每天都能從朋友那裡獲得特別獎勵。Wool Duel 真好玩，快來一起玩吧！",
          "تهانينا! لقد ارتقيت إلى المستوى 25 في Wool Duel استمر في اللعب كل يوم",
          "Donaudampfschifffahrtselektrizitätenhauptbetriebswerkbauunterbeamtengesellschaft"}) {
        const std::vector<TextLine> lines = breakIntoLines(text, 10);
        EXPECT_GT(lines.size(), 2u) << text;
        std::string shown;
        for (const TextLine& line : lines) {
            // The small surplus over 10 leaves room for rounding in the sum of widths.
            EXPECT_LE(line.width, 10.05f) << text;
            shown += text.substr(line.start, line.end - line.start);
        }
        // Spaces at a break may be dropped. Everything else must appear once and in its order, so
        // both sides are compared without spaces.
        const auto withoutSpaces = [](std::string all) {
            std::erase(all, ' ');
            return all;
        };
        EXPECT_EQ(withoutSpaces(shown), withoutSpaces(text));
    }
}

TEST_F(Label, ThaiBreaksBetweenWords) {
    const std::string text = "เล่นต่อเพื่อรับรางวัล";
    std::vector<std::size_t> starts;
    for (const TextLine& line : breakIntoLines(text, 2.9f)) starts.push_back(line.start);
    // The text holds no space at all; the expected starts are byte offsets of whole words, so the
    // middle line carries two short ones.
    EXPECT_EQ(starts, (std::vector<std::size_t>{0, text.find("เพื่อ"), text.find("รางวัล")}));
}

TEST_F(Label, CursorsStandBetweenCharactersAsPeopleSeeThem) {
    const std::string text = "aé\U0001F468\u200D\U0001F469\u200D\U0001F467 ที่i";
    const Text& label = show(text);
    std::vector<std::size_t> stops;
    // Walks across the label in steps of one and notes an offset whenever it differs from the one
    // before.
    for (float x = -200; x < 200; x += 1)
        if (const std::size_t at = label.characterAt({x, 0}); stops.empty() || stops.back() != at) stops.push_back(at);
    // The a takes 1 byte and é 2. The family is three signs of 4 bytes with two joiners of 3, so
    // 18 bytes from 3 to 21 without a stop inside. After the space the Thai letter with its two
    // marks takes 9, from 22 to 31.
    EXPECT_EQ(stops, (std::vector<std::size_t>{0, 1, 3, 21, 22, 31, 32}));
    EXPECT_EQ(show("سلام").characterAt({190, 0}), 0u) << "Arabic begins at the right";
}

TEST_F(Label, OtherScriptsComeWithTheirFirstLetter) {
    const std::map<std::string, std::string> files{
        {"Cyrl", "NotoSans"}, {"Hebr", "NotoSansHebrew"}, {"Deva", "NotoSansDevanagari"}, {"Beng", "NotoSansBengali"}};
    std::string asked;
    // The font is added inside the call, so the layout that noticed the missing letters can
    // already use it. A script without an entry in the map stays without a font.
    FontSet::instance().fetchScript = [&](const std::string& script) {
        asked += script + " ";
        if (const auto file = files.find(script); file != files.end())
            addFont("noto/" + file->second + "-Bold.ttf", script + ".ttf");
    };
    // Letters that no font has are replaced by a lozenge, which is looked for among the runs of
    // the first line.
    const auto unknown = [&](const std::string& text) {
        const std::vector<TextLine> lines = breakIntoLines(text, 0);
        return std::ranges::any_of(lines.front().runs, [](const TextRun& run) { return run.letters == "\u25CA"; });
    };
    EXPECT_FALSE(unknown("Mia, 你好 سلام ที่ 12 €!"));
    EXPECT_EQ(asked, "") << "the game speaks these itself";
    for (const char* text : {"Привет, Миа́!", "Γειά σου", "שלום Mia", "नमस्ते। क्षत्रिय", "হ্যালো।"})
        EXPECT_FALSE(unknown(text)) << text;
    EXPECT_TRUE(unknown("ᚠᚢ")) << "nobody writes runes any more";
    EXPECT_TRUE(unknown("ᚦ"));
    // Greek is not asked for, because by then a loaded font has its letters. Runes are asked for
    // once although two texts need them and nothing came.
    EXPECT_EQ(asked, "Cyrl Hebr Deva Beng Runr ") << "each once";

    const Text& label = show("שלום Mia");
    EXPECT_GT(label.characterRect(0).x, label.characterRect(std::string("שלום ").size()).x) << "from the right";
    // Signs are joined as they are written, not set beside each other.
    EXPECT_LT(label.preferredWidth("क्ष"), label.preferredWidth("क") + label.preferredWidth("ष") * .9f);
    // The hook refers to local variables of this test and would be left dangling in the shared
    // FontSet.
    FontSet::instance().fetchScript = nullptr;
}

TEST_F(Label, AnyBytesCanBeShown) {
    // The fixed seed gives the same bytes on each run. Most of them are not valid UTF-8, and the
    // length may be 0.
    std::mt19937 random(7);
    for (int round = 0; round < 300; ++round) {
        std::string bytes(random() % 40, ' ');
        for (char& byte : bytes) byte = static_cast<char>(random());
        const Text& label = show(bytes, {.font = 20, .wrap = round % 2 == 0});
        // Goes one past the end on purpose: the results do not matter, only that no offset breaks
        // the label.
        for (std::size_t i = 0; i <= bytes.size() + 1; ++i) label.characterRect(i);
        EXPECT_LE(label.characterAt({1000, -1000}), bytes.size());
    }
}

/// Draws the label on a surface of its own size and tells where ink is, and whether it is coloured.
struct Ink {
    // -1 means that no ink was found. The bottom is the row after the last one with ink, so it can
    // be compared with a baseline directly.
    int top = -1, bottom = -1;
    bool coloured = false;
};
Ink inkOf(Text& label, Vec2 size, float scale) {
    const int width = static_cast<int>(size.x * scale), height = static_cast<int>(size.y * scale);
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888);
    SDL_Renderer* renderer = SDL_CreateSoftwareRenderer(surface);
    {
        Painter painter(renderer);
        // Puts the origin in the middle of the surface and turns y downwards. At scale 1 on a
        // surface 100 high, y = -14 lands in row 50 + 14 = 64.
        painter.begin({scale, 0, 0, -scale, size.x * scale / 2, size.y * scale / 2});
        label.draw(painter);
        painter.finish();
    }
    Ink ink;
    for (int y = 0; y < height; ++y) {
        const auto* row =
            reinterpret_cast<const Uint32*>(static_cast<const Uint8*>(surface->pixels) + y * surface->pitch);
        // In this format blue is the lowest byte and red the third. White and grey have them
        // equal, so blue below half of red tells a warm colour.
        ink.coloured |=
            std::any_of(row, row + width, [](Uint32 pixel) { return (pixel & 0xFF) < (pixel >> 16 & 0xFF) / 2; });
        if (std::none_of(row, row + width, [](Uint32 pixel) { return (pixel & 0xFF) > 100; })) continue;
        if (ink.top < 0) ink.top = y;
        ink.bottom = y + 1;
    }
    // Text pictures were made for this renderer, and the next call makes another one, so they must
    // go first.
    dropTextPictures();
    SDL_DestroyRenderer(renderer);
    SDL_FreeSurface(surface);
    return ink;
}

TEST_F(Label, LettersStandOnTheBaselineAtEveryScale) {
    for (const float scale : {.7f, 1.f, 2.f}) {
        // A single line's baseline lies .35 of the size below the middle.
        const float baseline = (Size.y / 2 + .35f * 40) * scale;
        EXPECT_NEAR(inkOf(show("HEH"), Size, scale).bottom, baseline, 1.5f);
        EXPECT_NEAR(inkOf(show("HẪH"), Size, scale).bottom, baseline, 1.5f) << "high accents push nothing down";
        // Two lines share the middle, so the last one moves down by half a line distance: 24 at
        // size 40, as lines lie 48 apart.
        EXPECT_NEAR(inkOf(show("HEH\nHEH"), Size, scale).bottom, baseline + .6f * 40 * scale, 1.5f);
        const Text::Style outlined{.font = 40, .outline = Color{}, .thick = 10};
        EXPECT_NEAR(inkOf(show("HEH", outlined), Size, scale).bottom, baseline + 5 * scale, 1.5f)
            << "half of the stroke shows";
    }
}

TEST_F(Label, EmojiAreColouredPicturesInTheRoomOfTwoLetters) {
    const Text& label = show("");
    // A heart with its variation sign, a family joined from three people and a flag made of two
    // letters each count as one picture.
    for (const char* emoji : {"😀", "\u2764\ufe0f", "👨‍👩‍👧", "🇮🇩"})
        EXPECT_FLOAT_EQ(label.preferredWidth(emoji), label.preferredWidth("??")) << emoji;
    EXPECT_LT(label.preferredWidth("1"), label.preferredWidth("??"));

    FontSet& fonts = FontSet::instance();
    int asked = 0;
    fonts.fetchEmoji = [&] { ++asked; };
    EXPECT_FALSE(inkOf(show("a"), Size, 1).coloured);
    EXPECT_EQ(asked, 0);
    // The font is asked for by the first drawing and not again while it is on its way; until then
    // the emoji leaves its place empty.
    for (int frame = 0; frame < 3; ++frame) EXPECT_EQ(inkOf(show("😀"), Size, 1).top, -1) << "nothing is there yet";
    EXPECT_EQ(asked, 1);
    addFont("noto/NotoColorEmoji.ttf");
    EXPECT_TRUE(inkOf(show("😀"), Size, 1).coloured);
}

}  // namespace
}  // namespace engine
