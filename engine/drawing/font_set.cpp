#include "engine/drawing/font_set.h"

#include <SDL_ttf.h>
#include <unicode/uchar.h>
#include <unicode/uscript.h>

#include <array>
#include <cmath>
#include <map>
#include <optional>
#include <set>
#include <stdexcept>
#include <tuple>
#include <utility>
#include <vector>

#include "engine/base/guarded.h"
#include "engine/base/log.h"

namespace engine {
namespace {

struct Writing {
    std::string fontName;
    std::string script;
    /// By how much of its size a font without a bold cut is thickened.
    float thicken = 0;
};
/// What the game itself speaks, in the order in which they are asked for a character.
const std::array<Writing, 4> writings{{{"Quicksand", "Latn"},
                                       {"NotoSansThai", "Thai"},
                                       {"NotoSansArabic", "Arab"},
                                       {"DroidSansFallback", "Hani", 1 / 22.f}}};

constexpr const char* EmojiFont = "NotoColorEmoji";

/// Whose font is to be fetched for a character that the game's own fonts lack; empty for signs that belong to no
/// script.
std::string scriptOf(std::uint32_t character) {
    UErrorCode error = U_ZERO_ERROR;
    switch (const UScriptCode script = uscript_getScript(static_cast<UChar32>(character), &error)) {
        case USCRIPT_COMMON:
        case USCRIPT_INHERITED:
        case USCRIPT_UNKNOWN:
            return "";
        // One font has the letters of all three.
        case USCRIPT_LATIN:
        case USCRIPT_GREEK:
            return uscript_getShortName(USCRIPT_CYRILLIC);
        default:
            return uscript_getShortName(script);
    }
}

/// "Hebr.ttf" is for Hebrew.
std::optional<Writing> writingOfScript(const std::string& fileName) {
    const std::string script = fileName.substr(0, fileName.find('.'));
    if (script.size() != 4 || u_getPropertyValueEnum(UCHAR_SCRIPT, script.c_str()) == UCHAR_INVALID_CODE) return {};
    return Writing{script, script};
}

/// Widths are measured once at this size and scaled, so that a layout does not depend on the window.
constexpr int MeasuredPixels = 256;
/// More than the sizes of two screens; a window that is being resized asks for ever new ones.
constexpr std::size_t MostOpenSizes = 96;

struct CloseFont {
    void operator()(TTF_Font* font) const { TTF_CloseFont(font); }
};
using Font = std::unique_ptr<TTF_Font, CloseFont>;

/// SDL_ttf takes whole points only; eighths of a pixel come from a low resolution.
Font open(const std::string& file, int eighths, const Writing& writing) {
    SDL_RWops* bytes = SDL_RWFromConstMem(file.data(), static_cast<int>(file.size()));
    Font font(TTF_OpenFontDPIRW(bytes, 1, eighths, 9, 9));
    if (!font) throw std::runtime_error(writing.fontName + ": " + TTF_GetError());
    TTF_SetFontHinting(font.get(), TTF_HINTING_NONE);
    TTF_SetFontScriptName(font.get(), writing.script.c_str());
    return font;
}

void setDirection(TTF_Font* font, bool rightToLeft) {
    TTF_SetFontDirection(font, rightToLeft ? TTF_DIRECTION_RTL : TTF_DIRECTION_LTR);
}

}  // namespace

struct FontSet::Inside {
    struct Face {
        Writing writing;
        std::shared_ptr<const std::string> file;
        Font measuring;
    };
    /// The game's own, and behind them what was fetched.
    std::vector<Face> faces;
    std::set<std::string> fetched;
    std::shared_ptr<const std::string> emojiFile;
    Font emoji;
    float emojiWidth = 0;
    std::map<std::tuple<int, int, int>, Font> sizes;

    const Face& face(int font) const { return faces.at(static_cast<std::size_t>(font)); }
    Face* faceOf(const std::string& fileName) {
        for (Face& face : faces)
            if (fileName.starts_with(face.writing.fontName)) return &face;
        const std::optional<Writing> writing = writingOfScript(fileName);
        return writing ? &faces.emplace_back(*writing) : nullptr;
    }
};

FontSet::FontSet() : inside_(std::make_unique<Inside>()) {
    for (const Writing& writing : writings) inside_->faces.emplace_back(writing);
    if (TTF_Init() != 0) throw std::runtime_error(TTF_GetError());
}

FontSet::~FontSet() = default;

FontSet& FontSet::instance() {
    static FontSet fonts;
    return fonts;
}

void FontSet::add(const std::string& name, std::shared_ptr<const std::string> file) {
    if (name.starts_with(EmojiFont)) {
        inside_->emoji = open(*file, MeasuredPixels, {EmojiFont, "Zsye"});
        inside_->emojiFile = std::move(file);
        return;
    }
    Inside::Face* const face = inside_->faceOf(name);
    if (!face) return log(LogLevel::Warning, "no writing uses the font " + name);
    inside_->sizes.clear();
    face->measuring = open(*file, MeasuredPixels * 8, face->writing);
    face->file = std::move(file);
}

bool FontSet::empty() const {
    for (const Inside::Face& face : inside_->faces)
        if (face.measuring) return false;
    return true;
}

bool FontSet::has(int font, std::uint32_t character) const {
    if (font < 0) return false;
    const Font& measuring = inside_->face(font).measuring;
    return measuring && TTF_GlyphIsProvided32(measuring.get(), character);
}

int FontSet::fontFor(std::uint32_t character, int before) {
    const std::size_t known = inside_->faces.size();
    if (const int own = firstWith(character, 0, writings.size()); own != none) return own;
    if (has(before, character)) return before;
    if (const int other = firstWith(character, writings.size(), known); other != none) return other;
    const std::string script = scriptOf(character);
    if (script.empty() || !fetchScript || !inside_->fetched.insert(script).second) return none;
    guarded("font", script, [&] { fetchScript(script); });
    return firstWith(character, known, inside_->faces.size());
}

int FontSet::firstWith(std::uint32_t character, std::size_t from, std::size_t end) const {
    while (from < end && !has(static_cast<int>(from), character)) ++from;
    return from < end ? static_cast<int>(from) : none;
}

_TTF_Font* FontSet::emojiFont() {
    // Only once, whatever comes of it.
    if (!inside_->emoji)
        if (const auto fetch = std::exchange(fetchEmoji, nullptr)) fetch();
    return inside_->emoji.get();
}

float FontSet::width(int font, const std::string& text, bool rightToLeft) const {
    if (font == emoji) {
        if (inside_->emojiWidth == 0) inside_->emojiWidth = width(firstWith('?', 0, writings.size()), "??", false);
        return inside_->emojiWidth;
    }
    TTF_Font* measuring = inside_->face(font).measuring.get();
    setDirection(measuring, rightToLeft);
    int width = 0, height = 0;
    TTF_SizeUTF8(measuring, text.c_str(), &width, &height);
    return static_cast<float>(width) / MeasuredPixels;
}

float FontSet::thickening(int font) const {
    return inside_->face(font).writing.thicken;
}

TTF_Font* FontSet::sized(int font, float pixels, int outline, bool rightToLeft) {
    const int eighths = std::max(8, static_cast<int>(std::lround(pixels * 8)));
    auto place = inside_->sizes.find({font, eighths, outline});
    if (place == inside_->sizes.end()) {
        if (inside_->sizes.size() >= MostOpenSizes) inside_->sizes.clear();
        const Inside::Face& face = inside_->face(font);
        Font opened = open(*face.file, eighths, face.writing);
        TTF_SetFontOutline(opened.get(), outline);
        place = inside_->sizes.emplace(std::tuple(font, eighths, outline), std::move(opened)).first;
    }
    setDirection(place->second.get(), rightToLeft);
    return place->second.get();
}

}  // namespace engine
