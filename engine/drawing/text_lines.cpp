/*
 * Splits text into lines of runs that are measured and placed from left to right. Each paragraph
 * between line breaks first gets its letters with a font for each character, then their
 * directions; wrapping and line building need both. Wrapping measures words in reading order, and
 * only a finished line is put into the order in which it is seen. Positions inside a paragraph
 * count letters, while the results hold bytes of the whole text. Widths are multiples of the font
 * size, so the result does not depend on the size at which it is drawn.
 */
#include "engine/drawing/text_lines.h"

#include <fribidi.h>
#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <numeric>
#include <span>

#include "engine/base/characters.h"
#include "engine/drawing/font_set.h"

namespace engine {
namespace {

/// A run becomes one picture, and phones draw none wider than some thousand pixels.
constexpr std::size_t LongRun = 40, LongestRun = 100;
/// Stands for whatever no font has.
constexpr const char* UnknownSign = "\u25CA";
constexpr std::uint32_t UnknownSignCode = 0x25CA;

// One code point, with its byte in the whole text. Several of them can make up one character, and
// they share a font.
struct Letter {
    std::uint32_t code;
    std::size_t start;
    int font;
    /// Begins a character as people see it.
    bool first;
};

/// The text between two line breaks, with a font and a direction for every letter.
struct Paragraph {
    // Only a reference, so the text must outlive the paragraph. `end` is the byte of the line
    // break, or the text's size.
    const std::string& text;
    std::size_t start, end;
    std::vector<Letter> letters;
    // Types and levels have one entry for each letter and stay empty for an empty paragraph.
    std::vector<FriBidiCharType> types;
    std::vector<FriBidiLevel> levels;
    // Asks FriBidi to find the direction from the letters, and is then overwritten with its
    // answer. An empty paragraph keeps it and counts as left to right.
    FriBidiParType direction = FRIBIDI_PAR_ON;

    std::size_t byteOf(std::size_t letter) const { return letter < letters.size() ? letters[letter].start : end; }
    // Relies on letters being in the order of their bytes. The paragraph's end gives the number of
    // letters.
    std::size_t letterAt(std::size_t byte) const {
        const auto found = std::lower_bound(letters.begin(), letters.end(), byte,
                                            [](const Letter& letter, std::size_t at) { return letter.start < at; });
        return static_cast<std::size_t>(found - letters.begin());
    }
};

// Joiners and variation marks, for example, need no glyph, so a font that lacks them is still good
// enough.
bool leavesNoMark(std::uint32_t code) {
    return u_hasBinaryProperty(static_cast<UChar32>(code), UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
}

/// Whether people see a coloured picture: for some signs that is so only when a mark behind them asks for it.
bool isEmoji(std::span<const Letter> character) {
    constexpr std::uint32_t AsPicture = 0xFE0F;
    const auto first = static_cast<UChar32>(character.front().code);
    // The heart U+2764 alone is drawn as text, but as a picture with the mark behind it. Digits
    // have the wider property too, so it must not be asked without the mark.
    const bool asked = std::ranges::count(character, AsPicture, &Letter::code) > 0;
    return u_hasBinaryProperty(first, asked ? UCHAR_EMOJI : UCHAR_EMOJI_PRESENTATION);
}

/// One font for a whole character, so that accents meet their letters. Spaces stay with the word before them.
int chooseFont(std::span<const Letter> character, int before) {
    FontSet& fonts = FontSet::instance();
    const std::uint32_t first = character.front().code;
    // Keeping the font of the word avoids a new run at every space.
    if (u_isUWhiteSpace(static_cast<UChar32>(first)) && fonts.has(before, first)) return before;
    const auto all = [&](auto holds) { return std::all_of(character.begin(), character.end(), holds); };
    if (all([](const Letter& letter) { return leavesNoMark(letter.code); })) return before;
    if (isEmoji(character)) return FontSet::emoji;
    // Each letter proposes a font, but it is taken only if it has the whole character. So when the
    // font for a base letter lacks the accent, the font for the accent gets its turn.
    for (const Letter& letter : character) {
        const int font = fonts.fontFor(letter.code, before);
        const auto has = [&](const Letter& other) { return leavesNoMark(other.code) || fonts.has(font, other.code); };
        if (font != FontSet::none && all(has)) return font;
    }
    // No single font has it all. Signs that can be pictures try the emoji font; the rest are
    // replaced when their run is made.
    return u_hasBinaryProperty(static_cast<UChar32>(first), UCHAR_EMOJI) ? FontSet::emoji : FontSet::none;
}

/// Appends the letters between two bytes, which are one character as people see it.
void readCharacter(Paragraph& paragraph, std::size_t start, std::size_t end) {
    const auto* bytes = reinterpret_cast<const uint8_t*>(paragraph.text.data());
    for (std::size_t at = start; at < end;) {
        // The macro below moves `at` on, so the start is noted before. Damaged bytes become
        // U+FFFD.
        const std::size_t first = at;
        UChar32 code;
        U8_NEXT_OR_FFFD(bytes, at, end, code);
        paragraph.letters.push_back({static_cast<std::uint32_t>(code), first, FontSet::none, first == start});
    }
}

void readLetters(Paragraph& paragraph) {
    const std::string_view part(paragraph.text.data() + paragraph.start, paragraph.end - paragraph.start);
    const std::vector<std::size_t> starts = characterStarts(part);
    std::vector<Letter>& letters = paragraph.letters;
    // Before the first word there is no font to stay with, so the one for a space stands in.
    int font = FontSet::instance().fontFor(' ');
    for (std::size_t i = 0; i + 1 < starts.size(); ++i) {
        const std::size_t first = letters.size();
        readCharacter(paragraph, paragraph.start + starts[i], paragraph.start + starts[i + 1]);
        // Taken only after the letters are appended, since growing the vector may move them.
        const std::span<Letter> character = std::span(letters).subspan(first);
        const int chosen = chooseFont(character, font);
        for (Letter& letter : character) letter.font = chosen;
        // A character without a font does not change the font that the next one prefers.
        if (chosen >= 0) font = chosen;
    }
}

void findDirections(Paragraph& paragraph) {
    const std::size_t count = paragraph.letters.size();
    std::vector<FriBidiChar> codes(count);
    std::transform(paragraph.letters.begin(), paragraph.letters.end(), codes.begin(),
                   [](const Letter& letter) { return letter.code; });
    paragraph.types.resize(count);
    paragraph.levels.resize(count);
    std::vector<FriBidiBracketType> brackets(count);
    const auto length = static_cast<FriBidiStrIndex>(count);
    // The order matters: bracket types need the character types, and the levels need both.
    fribidi_get_bidi_types(codes.data(), length, paragraph.types.data());
    fribidi_get_bracket_types(codes.data(), length, paragraph.types.data(), brackets.data());
    // It fails only without memory; then everything reads from left to right.
    if (!fribidi_get_par_embedding_levels_ex(paragraph.types.data(), brackets.data(), length, &paragraph.direction,
                                             paragraph.levels.data()))
        std::fill(paragraph.levels.begin(), paragraph.levels.end(), FriBidiLevel(0));
}

// The letters must share one font and one level, and there must be at least one. `start` and `end`
// keep naming the original bytes even when other letters are shown for them.
TextRun makeRun(const Paragraph& paragraph, std::size_t first, std::size_t last, bool rightToLeft) {
    TextRun run;
    run.start = paragraph.byteOf(first);
    run.end = paragraph.byteOf(last);
    run.rightToLeft = rightToLeft;
    run.font = paragraph.letters[first].font;
    run.letters = paragraph.text.substr(run.start, run.end - run.start);
    // A replacement stands for the whole run. That is right because unknown characters are never
    // joined with each other.
    if (run.font == FontSet::none) {
        const bool space = u_isUWhiteSpace(static_cast<UChar32>(paragraph.letters[first].code));
        run.letters = space ? " " : UnknownSign;
        run.font = FontSet::instance().fontFor(space ? ' ' : UnknownSignCode);
    }
    if (run.font != FontSet::none) run.width = FontSet::instance().width(run.font, run.letters, rightToLeft);
    return run;
}

/// Whether letter `next` can be drawn together with `letter`, the one before or after it.
bool belongTogether(const Paragraph& paragraph, const std::vector<FriBidiLevel>& levels, std::size_t letter,
                    std::size_t next, std::size_t length) {
    const Letter &a = paragraph.letters[letter], &b = paragraph.letters[next];
    if (levels[letter] != levels[next] || a.font != b.font) return false;
    // The pair can come in either order, since a line is walked as it is seen. Whether a character
    // begins is decided by the later letter in the text.
    const std::size_t later = std::max(letter, next);
    // A character is never split, however long its run already is.
    if (!paragraph.letters[later].first) return true;
    if (a.font < 0) return false;
    // Up to 39 letters a run just grows. From 40 on it ends behind the next space, and at 100
    // before the next character even within a word.
    return length < LongRun || (length < LongestRun && paragraph.letters[later - 1].code != ' ');
}

/// The letters from `first` to `last` side by side as they are seen.
TextLine makeLine(const Paragraph& paragraph, std::size_t first, std::size_t last) {
    TextLine line;
    line.start = paragraph.byteOf(first);
    line.end = paragraph.byteOf(last);
    line.rightToLeft = FRIBIDI_IS_RTL(paragraph.direction);
    // An empty line has no letters to look at, but keeps its bytes and direction.
    if (first == last) return line;

    // This also sets the levels of spaces at the line's end, so each line gets its own.
    std::vector<FriBidiLevel> levels = paragraph.levels;
    // Covers the whole paragraph, since FriBidi counts from its start and changes only the line's
    // part.
    std::vector<FriBidiStrIndex> seen(paragraph.letters.size());
    std::iota(seen.begin(), seen.end(), 0);
    // Without the flag for marks, a stretch from right to left is reversed as a whole. Letters
    // that are neighbours in the text so remain neighbours on the line.
    if (!fribidi_reorder_line(FRIBIDI_FLAGS_DEFAULT & ~FRIBIDI_FLAG_REORDER_NSM, paragraph.types.data(),
                              static_cast<FriBidiStrIndex>(last - first), static_cast<FriBidiStrIndex>(first),
                              paragraph.direction, levels.data(), nullptr, seen.data()))
        std::iota(seen.begin(), seen.end(), 0);

    for (std::size_t place = first; place < last;) {
        const auto letter = [&](std::size_t at) { return static_cast<std::size_t>(seen[at]); };
        std::size_t end = place + 1;
        while (end < last && belongTogether(paragraph, levels, letter(end - 1), letter(end), end - place)) ++end;
        // A run from right to left is met backwards: letters 7, 6, 5 give low 5 and high 7. The
        // run still gets its text in reading order, 5 to 7, together with its direction.
        const std::size_t low = std::min(letter(place), letter(end - 1)),
                          high = std::max(letter(place), letter(end - 1));
        TextRun run = makeRun(paragraph, low, high + 1, FRIBIDI_LEVEL_IS_RTL(levels[low]));
        run.x = line.width;
        line.width += run.width;
        line.runs.push_back(std::move(run));
        place = end;
    }
    return line;
}

float widthOf(const Paragraph& paragraph, std::size_t first, std::size_t last) {
    float width = 0;
    // Joins letters by the same rule as a finished line, but in reading order; the sum of the
    // widths does not depend on how runs are ordered.
    for (std::size_t start = first; start < last;) {
        std::size_t end = start + 1;
        while (end < last && belongTogether(paragraph, paragraph.levels, end - 1, end, end - start)) ++end;
        width += makeRun(paragraph, start, end, FRIBIDI_LEVEL_IS_RTL(paragraph.levels[start])).width;
        start = end;
    }
    return width;
}

// Gives `first` when there is nothing but spaces.
std::size_t withoutSpaces(const Paragraph& paragraph, std::size_t first, std::size_t last) {
    while (last > first && u_isUWhiteSpace(static_cast<UChar32>(paragraph.letters[last - 1].code))) --last;
    return last;
}

/// The end of as many characters as fit, at least one.
std::size_t cutWord(const Paragraph& paragraph, std::size_t first, std::size_t last, float limit) {
    std::size_t fits = first;
    for (std::size_t end = first + 1; end <= last; ++end) {
        if (end < last && !paragraph.letters[end].first) continue;
        // The first character is taken even when it is too wide. Otherwise the caller would cut at
        // the same place forever.
        if (fits > first && widthOf(paragraph, first, end) > limit) break;
        fits = end;
    }
    return fits;
}

void wrap(const Paragraph& paragraph, float limit, std::vector<TextLine>& lines) {
    const std::string_view part(paragraph.text.data() + paragraph.start, paragraph.end - paragraph.start);
    std::size_t lineStart = 0, wordStart = 0;
    float width = 0;
    // `end` is where the next line begins. The spaces before it are neither drawn nor moved to the
    // next line.
    const auto endLine = [&](std::size_t end) {
        lines.push_back(makeLine(paragraph, lineStart, withoutSpaces(paragraph, lineStart, end)));
        lineStart = end;
        width = 0;
    };
    for (const std::size_t place : lineBreaks(part)) {
        const std::size_t wordEnd = paragraph.letterAt(paragraph.start + place);
        // Spaces behind a word do not count for whether it fits, but they do count in `width` once
        // another word follows.
        const float word = widthOf(paragraph, wordStart, withoutSpaces(paragraph, wordStart, wordEnd));
        // With limit 10, a width of 5 takes a word of 4; with its space that makes 10, so the next
        // word starts a new line. The second condition prevents an empty line before a word that
        // is too wide.
        if (width + word > limit && wordStart > lineStart) endLine(wordStart);
        // Such a word already starts its line here, since the step above ended the one before.
        // Full pieces become lines, and the rest stays open for the words that follow.
        if (word > limit)
            for (std::size_t cut; (cut = cutWord(paragraph, lineStart, wordEnd, limit)) < wordEnd;) endLine(cut);
        // After a cut, only the part behind the last cut is on the current line.
        width += widthOf(paragraph, std::max(wordStart, lineStart), wordEnd);
        wordStart = wordEnd;
    }
    lines.push_back(makeLine(paragraph, lineStart, paragraph.letters.size()));
}

}  // namespace

std::vector<TextLine> breakIntoLines(const std::string& text, float limit) {
    std::vector<TextLine> lines;
    // `<=` gives a text that ends in a line break one more, empty line, and an empty text a single
    // one.
    for (std::size_t start = 0; start <= text.size();) {
        const std::size_t end = std::min(text.find('\n', start), text.size());
        Paragraph paragraph{text, start, end, {}, {}, {}};
        if (end > start) {
            readLetters(paragraph);
            findDirections(paragraph);
        }
        if (limit > 0 && end > start)
            wrap(paragraph, limit, lines);
        else
            lines.push_back(makeLine(paragraph, 0, paragraph.letters.size()));
        start = end + 1;
    }
    return lines;
}

CharacterPlace placeInLine(const std::string& text, const TextLine& line, std::size_t at) {
    for (const TextRun& run : line.runs) {
        if (at < run.start || at >= run.end) continue;
        // Finds where the character at `at` ends, within its run.
        const std::vector<std::size_t> starts = characterStarts(std::string_view(text).substr(at, run.end - at));
        const std::size_t next = starts.size() > 1 ? at + starts[1] : run.end;
        const auto upTo = [&](std::size_t end) {
            // Both ends are known without measuring. This also gives a replaced character the full
            // width of the sign shown for it.
            if (end == run.start) return 0.f;
            if (end == run.end) return run.width;
            // Measures everything from the run's start, not the character alone, since neighbours
            // can change its shape.
            return FontSet::instance().width(run.font, text.substr(run.start, end - run.start), run.rightToLeft);
        };
        // A longer piece can turn out narrower when letters join, so the width is kept from being
        // negative.
        const float before = upTo(at), after = std::max(before, upTo(next));
        // From right to left, the run begins at its right edge: with width 10, `before` 2 and
        // `after` 5, the character lies from 5 to 8.
        return {run.x + (run.rightToLeft ? run.width - after : before), after - before, run.rightToLeft};
    }
    // Behind the last character, or in the spaces that a wrapped line lost.
    return {line.rightToLeft ? 0 : line.width, 0};
}

}  // namespace engine
