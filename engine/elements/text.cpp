/*
 * Breaks a label's text into lines, places them in the node's rectangle and paints them run by run
 * from rendered pictures. Line and run widths are kept as multiples of the font size, so one
 * layout serves any letter size and is multiplied by letterSize when used. The layout is built on
 * first need and shared by drawing, measuring and cursor placement; changing text or style drops
 * it, and a new wrapping width replaces it. Drawing and hit testing both start from lineStart, so
 * they agree on where letters are.
 */
#include "engine/elements/text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

#include "engine/base/characters.h"
#include "engine/drawing/font_set.h"
#include "engine/drawing/painter.h"
#include "engine/drawing/text_lines.h"
#include "engine/drawing/text_pictures.h"

namespace engine {
namespace {

/// Both are parts of the font's size: from one baseline to the next, and from a single line's middle to its baseline.
constexpr float LineHeight = 1.2f, BaselineBelowMiddle = .35f;
/// How far a line reaches below its baseline.
constexpr float BelowBaseline = LineHeight / 2 - BaselineBelowMiddle;
// Also a part of the font's size: at size 100 the shadow lies 7 units lower.
constexpr float ShadowDrop = .07f;
constexpr std::uint32_t DisabledLetters = 0x9A88A6;

float longest(const std::vector<TextLine>& lines) {
    float width = 0;
    for (const TextLine& line : lines) width = std::max(width, line.width);
    return width;
}

}  // namespace

/// The text as broken into lines for one width of the node.
struct Text::Layout {
    std::string clean;
    // The width at which lines break, in font sizes; 0 when they are not wrapped.
    float limit = 0;
    std::vector<TextLine> lines;

    std::size_t lineOf(std::size_t index) const;
};

Text::Text() : Graphic(false) {}
Text::~Text() = default;

std::optional<int> textIdOf(std::string_view name) {
    if (name.find("Text_") == std::string_view::npos) return std::nullopt;
    std::string digits;
    // Digits before the marker count as well, so "2_Text_15" gives 215. No digits, or a number too
    // large for an int, gives none.
    std::ranges::copy_if(name, std::back_inserter(digits), [](char sign) { return sign >= '0' && sign <= '9'; });
    int id = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), id);
    return error == std::errc() && !digits.empty() ? std::optional(id) : std::nullopt;
}

void Text::showText(int id, std::string text) {
    setText(std::move(text));
    // Has to follow setText, which forgets the number.
    textId_ = id;
}

void Text::setText(std::string text) {
    // Comes before the comparison, so writing the same text by hand also ends the link to the
    // number.
    textId_.reset();
    if (text == text_) return;
    text_ = std::move(text);
    layout_.reset();
}

void Text::setStyle(const Style& style) {
    if (style == style_) return;
    style_ = style;
    layout_.reset();
}

const Text::Layout& Text::layout() const {
    // A node 260 wide with font 26 gives a limit of 10.
    const float width = style_.wrap ? node().size().x : 0, limit = width / style_.font;
    if (!layout_ || layout_->limit != limit) {
        // A new object rather than a change to the old one, which copies of this label may still
        // share.
        layout_ = std::make_shared<Layout>();
        layout_->clean = cleanText(text_);
        layout_->limit = limit;
        layout_->lines = breakIntoLines(layout_->clean, limit);
    }
    return *layout_;
}

// Shrinks all lines by the factor that makes the longest fit: 300 units of text in a room of 200
// turn font 30 into 20. Lines were broken at the full font size, so shrinking doesn't move the
// breaks.
float Text::letterSize() const {
    const float width = style_.shrink ? longest(layout().lines) * style_.font : 0, room = node().size().x;
    return width > room ? style_.font * room / width : style_.font;
}

// Under left alignment a line read from the right is pushed to the right edge of the longest line:
// with widths of 10 and 6 at size 20, the shorter one starts 80 units in. Right and centre
// alignment use only the spare room.
Vec2 Text::lineStart(std::size_t index) const {
    const std::vector<TextLine>& lines = layout().lines;
    const TextLine& line = lines.at(index);
    const Rect rect = node().localRect();
    const float spare = rect.w - line.width * letterSize();
    // Who reads from the right looks for the next line under the beginning of this one.
    const float left = line.rightToLeft ? (longest(lines) - line.width) * letterSize() : 0;
    const float x = style_.align == Align::Left ? left : style_.align == Align::Right ? spare : spare / 2;
    // Lines above the block's middle, counted so that the block is centred: two lines give .5 and
    // -.5. At size 10 their baselines lie 2.5 above and 9.5 below the middle of the node.
    const float above = static_cast<float>(lines.size() - 1) / 2 - static_cast<float>(index);
    return {rect.x + x, rect.y + rect.h / 2 + letterSize() * (above * LineHeight - BaselineBelowMiddle)};
}

void Text::draw(Painter& painter) {
    if (text_.empty() || color().a <= 0) return;
    if (window_) painter.pushClip(*window_, 0);
    drawLines(painter);
    if (window_) painter.popClip();
}

void Text::drawLines(Painter& painter) const {
    const float scale = painter.pixelsPerUnit(), size = letterSize();
    const std::vector<TextLine>& lines = layout().lines;

    const auto drawAll = [&](Color color, int outline, Vec2 shift) {
        for (std::size_t i = 0; i < lines.size(); ++i) {
            const Vec2 start = lineStart(i) + shift;
            for (const TextRun& run : lines[i].runs) {
                // Signs that only steer the direction or join others have nothing to show.
                if (run.width <= 0 || run.font == FontSet::emoji) continue;
                // Letters are rendered at their size in screen pixels, so they stay sharp at any
                // scale; the picture's measures are divided by the scale again below.
                const RunLook look{run.font, run.rightToLeft, size * scale, outline};
                const RunPicture* picture = runPicture(painter.renderer(), run.letters, look);
                if (!picture) continue;
                painter.picture({start.x + run.x * size - picture->left / scale, start.y - picture->baseline / scale,
                                 picture->width / scale, picture->height / scale},
                                color, picture->texture);
            }
        }
    };
    // Emoji lie beneath all the letters and come before the grey branch, so they keep their
    // colours on a disabled label.
    drawEmoji(painter);
    if (grey_) return drawAll(Color::hex(DisabledLetters, color().a), 0, {});
    // Half of the stroke lies outside of the letters. All outlines come first, or they would cover their neighbours.
    const int outline = style_.outline ? static_cast<int>(std::lround(style_.thick / 2 * scale)) : 0;
    const auto faded = [&](Color color) { return Color{color.r, color.g, color.b, color.a * this->color().a}; };
    // The shadow takes the outline's stroke too, so that it has the same shape as what lies above
    // it.
    if (style_.shadow) drawAll(faded(*style_.shadow), outline, {0, -size * ShadowDrop});
    if (outline > 0) drawAll(faded(*style_.outline), outline, {});
    drawAll(color(), 0, {});
}

void Text::drawEmoji(Painter& painter) const {
    const float size = letterSize();
    const std::vector<TextLine>& lines = layout().lines;
    for (std::size_t i = 0; i < lines.size(); ++i)
        for (const TextRun& run : lines[i].runs) {
            if (run.font != FontSet::emoji) continue;
            const RunPicture* picture = runPicture(painter.renderer(), run.letters, {.font = FontSet::emoji});
            if (!picture) continue;
            // The layout decides the width, and the picture's proportions give the height: 20 wide
            // from a picture of 100 by 120 becomes 24 high.
            const float width = run.width * size, height = width * picture->height / picture->width;
            const Vec2 start = lineStart(i);
            const float middle = start.y + size * BaselineBelowMiddle;
            // White leaves the picture's own colours alone; of the label's colour only the opacity
            // counts.
            painter.picture({start.x + run.x * size, middle - height / 2, width, height}, {1, 1, 1, color().a},
                            picture->texture);
        }
}

// --- measures --------------------------------------------------------------------------------------------------------

float Text::preferredWidth(const std::string& text) const {
    return longest(breakIntoLines(cleanText(text), 0)) * style_.font;
}

// Counts rows at the style's full font size, without shrinking. The width matters only when the
// style wraps.
float Text::preferredHeight(const std::string& text, float width) const {
    const auto rows = breakIntoLines(cleanText(text), style_.wrap ? width / style_.font : 0).size();
    return static_cast<float>(rows) * LineHeight * style_.font;
}

// The width is that of the unwrapped text, but the height counts the lines as they are broken now.
Vec2 Text::naturalSize() const {
    return {preferredWidth(text_), static_cast<float>(layout().lines.size()) * LineHeight * style_.font};
}

// Searches from the end for the last line that starts at or before the index, so an index past the
// text falls on the last line. It needs at least one line.
std::size_t Text::Layout::lineOf(std::size_t index) const {
    std::size_t line = lines.size() - 1;
    while (line > 0 && lines[line].start > index) --line;
    return line;
}

Rect Text::characterRect(std::size_t index) const {
    const std::size_t line = layout().lineOf(index);
    const CharacterPlace place = placeInLine(layout().clean, layout().lines[line], index);
    const Vec2 start = lineStart(line);
    const float size = letterSize();
    // Reaches from .25 of the size below the baseline to .95 above it, so the rectangles of
    // neighbouring lines touch without a gap.
    return {start.x + place.x * size, start.y - BelowBaseline * size, place.width * size, LineHeight * size};
}

float Text::cursorX(std::size_t index) const {
    const std::size_t line = layout().lineOf(index);
    return lineStart(line).x + placeInLine(layout().clean, layout().lines[line], index).cursor() * letterSize();
}

bool Text::readsRightToLeft() const {
    return layout().lines.front().rightToLeft;
}

std::size_t Text::characterAt(Vec2 point) const {
    const std::vector<TextLine>& lines = layout().lines;
    // Goes down until the point is no longer below the row's lower edge; points above or below the
    // text fall on the first or last row.
    std::size_t row = 0;
    while (row + 1 < lines.size() && point.y < lineStart(row).y - BelowBaseline * letterSize()) ++row;

    const TextLine& line = lines[row];
    const float x = (point.x - lineStart(row).x) / letterSize();
    std::size_t nearest = line.start;
    float distance = std::numeric_limits<float>::infinity();
    // Every character of the row is tried, since in mixed directions cursor places don't simply
    // grow with the offset. The starts count from the line's beginning, hence the added
    // line.start. At equal distance the earlier one wins.
    for (const std::size_t start : characterStarts(layout().clean.substr(line.start, line.end - line.start))) {
        const float away = std::abs(placeInLine(layout().clean, line, line.start + start).cursor() - x);
        if (away >= distance) continue;
        distance = away;
        nearest = line.start + start;
    }
    return nearest;
}

std::unique_ptr<Component> Text::copy() const {
    auto copied = std::make_unique<Text>();
    copied->text_ = text_;
    copied->textId_ = textId_;
    copied->style_ = style_;
    // Shared, not rebuilt: a finished layout is not changed, and either label replaces only its
    // own pointer when its text, style or width changes.
    copied->layout_ = layout_;
    copied->grey_ = grey_;
    copied->window_ = window_;
    copied->setColor(color());
    copied->setTakesHits(takesHits());
    return copied;
}

}  // namespace engine
