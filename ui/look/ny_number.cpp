/*
 * Turns a text into one child image per character and keeps references to them, so that the next
 * change can remove them. A new value is laid out from left to right first and centred afterwards,
 * when the whole width is known.
 */
#include "ui/look/ny_number.h"

#include "engine/elements/image.h"
#include "engine/files/bundle.h"

namespace nyFramework {
namespace {

std::string pictureOf(char character) {
    switch (character) {
        case '+':
            return "plus";
        case '-':
            return "minus";
        default:
            return {character};
    }
}

}  // namespace

std::unique_ptr<engine::Component> ny_number::copy() const {
    auto copied = std::make_unique<ny_number>(atlas_);
    // Set directly, not through setValue, which would build a second row. The references still
    // point to the original's pictures until relink exchanges them for their twins.
    copied->value_ = value_;
    copied->iList = iList;
    return copied;
}

void ny_number::relink(const Twin& twin) {
    for (engine::Ref<engine::Node>& picture : iList) picture = twin(picture);
}

void ny_number::setValue(const std::string& value) {
    if (value == value_) return;
    value_ = value;
    for (const engine::Ref<engine::Node>& picture : iList)
        if (picture) picture->destroy();
    iList.clear();

    float width = 0;
    for (const char character : value) {
        const engine::Ref<engine::Node> picture = engine::Node::make({character});
        picture->setParent(&node());
        engine::Image& image = picture->add<engine::Image>();
        image.setTakesHits(false);
        image.setPlain(false);
        image.setSprite(engine::findSprite(atlas_ + "-" + pictureOf(character)));
        image.setNativeSize();
        const float own = picture->size().x;
        picture->setLocalPosition({width + own / 2, 0});
        width += own;
        iList.push_back(picture);
    }
    // Widths 20 and 30 put the centres at 10 and 35; less half of 50 they end at -15 and 10.
    for (const engine::Ref<engine::Node>& picture : iList)
        picture->setLocalPosition(picture->localPosition() - engine::Vec2{width / 2, 0});
}

}  // namespace nyFramework
