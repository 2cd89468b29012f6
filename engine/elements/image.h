#pragma once

#include <array>
#include <memory>
#include <string>

#include "engine/drawing/sprite.h"
#include "engine/scene/graphic.h"

namespace engine {

/// A picture, a plain rectangle (no sprite) or a plush box of any size.
class Image final : public Graphic {
  public:
    enum class Fill { None, Horizontal, Vertical, Radial };
    /// A soft cushion with a lip, a shine and stitches; `look` names its colours.
    struct Box {
        std::string look = "cream";
        float radius = 24, lip = 8;
        bool stitch = true, shine = true, pressed = false, shadow = true;
        friend bool operator==(const Box&, const Box&) = default;
    };

    Image();
    ~Image() override;

    const SpritePtr& sprite() const { return sprite_; }
    void setSprite(SpritePtr sprite);
    /// Whether it is a rectangle of its colour as long as it has no picture; otherwise it shows nothing then.
    void setPlain(bool plain) { plain_ = plain; }
    /// Takes the sprite's own size.
    void setNativeSize();
    void setBox(const Box& box);
    const Box* box() const { return box_.get(); }
    /// Of a picture's or a plain rectangle's corners.
    void setRadius(float radius);
    /// Fixed borders (left, top, right, bottom, in units) of a picture that stretches in its middle.
    void setSlices(float left, float top, float right, float bottom);
    void setFill(Fill fill, float amount, bool fromEnd = false);
    /// Clamped between 0 and 1.
    void setFillAmount(float amount);
    float fillAmount() const { return fillAmount_; }
    /// Without colour, as disabled buttons look.
    bool grey() const { return grey_; }
    void setGrey(bool grey);
    /// Sinks, as a button does under a finger.
    void setPressed(bool pressed);

    void draw(Painter& painter) override;
    Vec2 naturalSize() const override;
    Vec2 childrenShift() const override;
    std::unique_ptr<Component> copy() const override;

  private:
    struct Drawn;

    Rect filledPart() const;
    void drawPart(Painter& painter, const Rect& rect, const Rect& part) const;
    void drawMesh(Painter& painter, const Rect& rect);
    void drawSlices(Painter& painter, const Rect& rect) const;
    void drawRadial(Painter& painter, const Rect& rect) const;

    SpritePtr sprite_;
    std::unique_ptr<Box> box_;
    std::shared_ptr<Drawn> drawn_;
    std::array<float, 4> slices_{};
    float radius_ = 0, fillAmount_ = 1;
    Fill fill_ = Fill::None;
    bool fromEnd_ = false, grey_ = false, plain_ = true, sunk_ = false;
};

}  // namespace engine
