#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/graphic.h"

namespace engine {

/// A label's name may say which text it shows in the player's language: all digits of "Text_12" together.
std::optional<int> textIdOf(std::string_view name);

/// A label. Mixed Latin, Thai, Chinese and Arabic come out joined and in the right direction; texts are given in the
/// order in which they are read.
class Text final : public Graphic {
  public:
    enum class Align { Left, Center, Right };
    struct Style {
        float font = 26;
        Align align = Align::Center;
        bool wrap = false;
        /// Smaller letters when the text is wider than the label.
        bool shrink = false;
        /// Stroke around the letters, of which half shows; none without a colour.
        std::optional<Color> outline{};
        float thick = 6;
        std::optional<Color> shadow{};
        friend bool operator==(const Style&, const Style&) = default;
    };

    Text();
    ~Text() override;

    const std::string& text() const { return text_; }
    void setText(std::string text);
    /// The number of the text that it shows, as long as nobody has written something else into it.
    std::optional<int> textId() const { return textId_; }
    void showText(int id, std::string text);
    const Style& style() const { return style_; }
    void setStyle(const Style& style);
    /// The look on a disabled control: no colours, no outline.
    void setGrey(bool grey) { grey_ = grey; }
    /// Draws only what lies within this part of the node's space; none shows all.
    void setWindow(const std::optional<Rect>& window) { window_ = window; }
    const std::optional<Rect>& window() const { return window_; }

    /// Of any string in this label's style, on one line.
    float preferredWidth(const std::string& text) const;
    /// Of any string broken at this width.
    float preferredHeight(const std::string& text, float width) const;
    /// Where character `index` (a byte offset into the text) lies, in the node's space: for inline pictures and
    /// cursors.
    Rect characterRect(std::size_t index) const;
    /// Where the cursor stands before that character: at its right edge when it is read from right to left.
    float cursorX(std::size_t index) const;
    /// The direction of its first line as a whole.
    bool readsRightToLeft() const;
    /// The byte offset whose cursor is nearest to a point in the node's space.
    std::size_t characterAt(Vec2 point) const;

    void draw(Painter& painter) override;
    Vec2 naturalSize() const override;
    std::unique_ptr<Component> copy() const override;

  private:
    struct Layout;
    const Layout& layout() const;
    float letterSize() const;
    void drawLines(Painter& painter) const;
    void drawEmoji(Painter& painter) const;
    /// Left end of a line's baseline, in the node's space.
    Vec2 lineStart(std::size_t line) const;

    std::string text_;
    std::optional<int> textId_;
    Style style_;
    bool grey_ = false;
    std::optional<Rect> window_;
    mutable std::shared_ptr<Layout> layout_;
};

}  // namespace engine
