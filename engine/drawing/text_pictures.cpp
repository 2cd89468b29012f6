/*
 * Keeps a texture for each run of text that was drawn lately, so that letters are rendered once
 * and not in every frame. A request looks for the letters and their look; if nothing is found, old
 * pictures are swept out, the new one is rendered and stored, and its time of use is noted. The
 * table and the time of the last sweep are shared without a lock, so requests and clearing belong
 * on one thread.
 */
#include "engine/drawing/text_pictures.h"

#include <SDL.h>
#include <SDL_ttf.h>

#include <algorithm>
#include <functional>
#include <memory>
#include <string_view>
#include <unordered_map>

#include "engine/base/log.h"
#include "engine/drawing/font_set.h"

namespace engine {
namespace {

// Milliseconds.
constexpr Uint64 LongUnused = 10'000, BetweenSweeps = 1'000;

struct DestroyTexture {
    void operator()(SDL_Texture* texture) const { SDL_DestroyTexture(texture); }
};

// `picture` points to the texture that this entry owns, and moving the entry keeps it valid. An
// entry without a texture remembers that rendering failed.
struct Entry {
    RunPicture picture;
    std::unique_ptr<SDL_Texture, DestroyTexture> texture;
    Uint64 lastUse = 0;
};

/// Looking a picture up copies no letters, since it happens in every frame.
template <class Letters>
struct Key {
    // A string in the table, a view for looking up.
    Letters letters;
    RunLook look;
};
struct HashKey {
    using is_transparent = void;
    template <class Letters>
    std::size_t operator()(const Key<Letters>& key) const {
        const RunLook& look = key.look;
        // Font 3 from right to left with outline 2 gives 6 + 1 + 32 = 39. Different looks may
        // share a number; the full comparison tells them apart.
        const auto kind = static_cast<std::size_t>(look.font * 2 + look.rightToLeft + look.outline * 16);
        // Always hashes a view, so that stored and searched keys with the same letters agree.
        return std::hash<std::string_view>()(key.letters) ^
               (std::hash<float>()(look.size) + kind * 0x9E3779B97F4A7C15u);
    }
};
struct SameKey {
    using is_transparent = void;
    template <class A, class B>
    bool operator()(const Key<A>& a, const Key<B>& b) const {
        return a.look == b.look && std::string_view(a.letters) == std::string_view(b.letters);
    }
};

// Entries keep their address when the table grows, so pointers given out last until their entry is
// erased. The renderer is not part of the key.
std::unordered_map<Key<std::string>, Entry, HashKey, SameKey> pictures;
Uint64 lastSweep = 0;

/// Widens every stroke to the right, also by parts of a pixel.
void thicken(SDL_Surface& letters, float pixels) {
    // With 1.5 pixels, the left neighbour counts fully and the one beyond it by half.
    const int whole = static_cast<int>(pixels), reach = whole + 1;
    const float rest = pixels - static_cast<float>(whole);
    for (int y = 0; y < letters.h; ++y) {
        auto* row = reinterpret_cast<Uint32*>(static_cast<Uint8*>(letters.pixels) + y * letters.pitch);
        // From right to left, so that the pixels read on the left are still unchanged. Otherwise
        // strokes would smear across the whole row.
        for (int x = letters.w - 1; x >= 0; --x) {
            Uint32 alpha = row[x] >> 24;
            for (int step = 1; step <= std::min(reach, x); ++step) {
                const Uint32 beside = row[x - step] >> 24;
                alpha =
                    std::max(alpha, step <= whole ? beside : static_cast<Uint32>(static_cast<float>(beside) * rest));
            }
            row[x] = (row[x] & 0xFFFFFF) | alpha << 24;
        }
    }
}

Entry render(SDL_Renderer* renderer, const std::string& letters, const RunLook& look) {
    FontSet& fonts = FontSet::instance();
    const bool emoji = look.font == FontSet::emoji;
    Entry entry;
    TTF_Font* font = emoji ? fonts.emojiFont() : fonts.sized(look.font, look.size, look.outline, look.rightToLeft);
    const std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> surface(
        TTF_RenderUTF8_Blended(font, letters.c_str(), {255, 255, 255, 255}), SDL_FreeSurface);
    // Thickening grows with the size: 0.05 at size 40 makes 2 pixels.
    if (const float more = emoji ? 0 : fonts.thickening(look.font); surface && more > 0)
        thicken(*surface, more * look.size);
    if (surface) entry.texture.reset(SDL_CreateTextureFromSurface(renderer, surface.get()));
    if (!entry.texture) {
        log(LogLevel::Warning, "a text cannot be drawn: " + std::string(SDL_GetError()));
        return entry;
    }
    SDL_SetTextureScaleMode(entry.texture.get(), SDL_ScaleModeLinear);
    entry.picture = {.texture = entry.texture.get(),
                     .width = static_cast<float>(surface->w),
                     .height = static_cast<float>(surface->h),
                     .left = static_cast<float>(look.outline)};
    if (emoji) return entry;
    // High accents make the picture grow upwards, so the baseline is measured from below.
    const TTF_Font* plain = fonts.sized(look.font, look.size, 0, look.rightToLeft);
    // Height minus ascent is the part below the baseline, and the outline adds its width: 50 - 38
    // + 2 = 14.
    entry.picture.baseline = static_cast<float>(TTF_FontHeight(plain) - TTF_FontAscent(plain) + look.outline);
    return entry;
}

void dropUnused(Uint64 now) {
    if (now - lastSweep < BetweenSweeps) return;
    lastSweep = now;
    std::erase_if(pictures, [now](const auto& item) { return now - item.second.lastUse > LongUnused; });
}

}  // namespace

// The pointer stays valid until the picture is swept out after long disuse or all are dropped, so
// ask again in each frame.
const RunPicture* runPicture(SDL_Renderer* renderer, const std::string& letters, const RunLook& look) {
    if (look.font == FontSet::none) return nullptr;
    if (look.font == FontSet::emoji && !FontSet::instance().emojiFont()) return nullptr;
    const Uint64 now = SDL_GetTicks64();
    auto place = pictures.find(Key<std::string_view>{letters, look});
    if (place == pictures.end()) {
        // Must come before the new entry is added: its time of use is still 0, so a sweep could
        // remove it at once.
        dropUnused(now);
        // A failure is stored too, so it is not tried and logged again in every frame.
        place = pictures.emplace(Key<std::string>{letters, look}, render(renderer, letters, look)).first;
    }
    place->second.lastUse = now;
    return place->second.texture ? &place->second.picture : nullptr;
}

// Needed before the renderer is destroyed, since its textures go with it.
void dropTextPictures() {
    pictures.clear();
}

}  // namespace engine
