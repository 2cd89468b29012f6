#include "engine/drawing/font_set.h"

#include <SDL_ttf.h>

#include <array>
#include <cmath>
#include <map>
#include <stdexcept>
#include <tuple>
#include <utility>

#include "engine/base/log.h"

namespace engine {
namespace {

/// In the order in which they are asked for a character.
struct Writing {
    const char* fontName;
    const char* script;
    /// By how much of its size a font without a bold cut is thickened.
    float thicken = 0;
};
constexpr std::array<Writing, 4> writings{{{"Quicksand", "Latn"},
                                           {"NotoSansThai", "Thai"},
                                           {"NotoSansArabic", "Arab"},
                                           {"DroidSansFallback", "Hani", 1 / 22.f}}};

constexpr const char* EmojiFont = "NotoColorEmoji";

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
    if (!font) throw std::runtime_error(std::string(writing.fontName) + ": " + TTF_GetError());
    TTF_SetFontHinting(font.get(), TTF_HINTING_NONE);
    TTF_SetFontScriptName(font.get(), writing.script);
    return font;
}

void setDirection(TTF_Font* font, bool rightToLeft) {
    TTF_SetFontDirection(font, rightToLeft ? TTF_DIRECTION_RTL : TTF_DIRECTION_LTR);
}

}  // namespace

struct FontSet::Inside {
    struct Face {
        std::shared_ptr<const std::string> file;
        Font measuring;
    };
    std::array<Face, writings.size()> faces;
    std::shared_ptr<const std::string> emojiFile;
    Font emoji;
    float emojiWidth = 0;
    std::map<std::tuple<int, int, int>, Font> sizes;

    const Face& face(int font) const { return faces.at(static_cast<std::size_t>(font)); }
};

FontSet::FontSet() : inside_(std::make_unique<Inside>()) {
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
    for (std::size_t i = 0; i < writings.size(); ++i) {
        if (!name.starts_with(writings[i].fontName)) continue;
        inside_->sizes.clear();
        Font measuring = open(*file, MeasuredPixels * 8, writings[i]);
        inside_->faces[i] = {std::move(file), std::move(measuring)};
        return;
    }
    log(LogLevel::Warning, "no writing uses the font " + name);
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

int FontSet::fontFor(std::uint32_t character) const {
    for (int font = 0; font < static_cast<int>(writings.size()); ++font)
        if (has(font, character)) return font;
    return none;
}

_TTF_Font* FontSet::emojiFont() {
    // Only once, whatever comes of it.
    if (!inside_->emoji)
        if (const auto fetch = std::exchange(fetchEmoji, nullptr)) fetch();
    return inside_->emoji.get();
}

float FontSet::width(int font, const std::string& text, bool rightToLeft) const {
    if (font == emoji) {
        if (inside_->emojiWidth == 0) inside_->emojiWidth = width(fontFor('?'), "??", false);
        return inside_->emojiWidth;
    }
    TTF_Font* measuring = inside_->face(font).measuring.get();
    setDirection(measuring, rightToLeft);
    int width = 0, height = 0;
    TTF_SizeUTF8(measuring, text.c_str(), &width, &height);
    return static_cast<float>(width) / MeasuredPixels;
}

float FontSet::thickening(int font) const {
    return writings.at(static_cast<std::size_t>(font)).thicken;
}

TTF_Font* FontSet::sized(int font, float pixels, int outline, bool rightToLeft) {
    const int eighths = std::max(8, static_cast<int>(std::lround(pixels * 8)));
    auto place = inside_->sizes.find({font, eighths, outline});
    if (place == inside_->sizes.end()) {
        if (inside_->sizes.size() >= MostOpenSizes) inside_->sizes.clear();
        Font opened = open(*inside_->face(font).file, eighths, writings[static_cast<std::size_t>(font)]);
        TTF_SetFontOutline(opened.get(), outline);
        place = inside_->sizes.emplace(std::tuple(font, eighths, outline), std::move(opened)).first;
    }
    setDirection(place->second.get(), rightToLeft);
    return place->second.get();
}

}  // namespace engine
