#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

struct _TTF_Font;

namespace engine {

/// The typefaces of all texts. Each character is drawn by the first one that has it.
class FontSet {
  public:
    static FontSet& instance();
    ~FontSet();

    /// `name` is the file's name; it says which writing the font is for: by the font's own name, or by the four letters
    /// that stand for a script, such as "Hebr".
    void add(const std::string& name, std::shared_ptr<const std::string> file);
    bool empty() const;

    /// The font that has this character; `none` when no font has it. Where several have it, the game's own fonts come
    /// first, then the one of the letters before.
    static constexpr int none = -1;
    int fontFor(std::uint32_t character, int before = none);
    /// Players write in many more scripts than the game speaks. Each one's font is fetched with the first letter that
    /// needs it, by the script's four letters, and is there at once or never.
    std::function<void(const std::string& script)> fetchScript;
    /// Emoji are coloured pictures of one size, each drawn in the room of two letters. Their font is large, so it is
    /// fetched when the first of them is to be drawn; until it is added they leave their room empty.
    static constexpr int emoji = -2;
    std::function<void()> fetchEmoji;
    /// None while it is not there.
    _TTF_Font* emojiFont();
    bool has(int font, std::uint32_t character) const;
    /// Width of a text of one direction, as a multiple of the font's size.
    float width(int font, const std::string& text, bool rightToLeft) const;
    /// How much thicker its strokes are to be drawn, as a part of the size, to go with the bold fonts.
    float thickening(int font) const;
    /// The font at a size and with an outline in pixels, ready to draw in that direction.
    _TTF_Font* sized(int font, float pixels, int outline, bool rightToLeft);

  private:
    FontSet();
    int firstWith(std::uint32_t character, std::size_t from, std::size_t end) const;

    struct Inside;
    std::unique_ptr<Inside> inside_;
};

}  // namespace engine
