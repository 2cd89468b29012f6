#include "core/content/util_text.h"

#include "engine/scene/node.h"

namespace {

bool continuesCharacter(char byte) {
    return (byte & 0xC0) == 0x80;
}

/// Where the last character begins.
std::size_t lastCharacter(const std::string& text) {
    std::size_t start = text.size();
    while (start > 0 && continuesCharacter(text[--start])) {
    }
    return start;
}

}  // namespace

std::string Util_Text::LimitWidth(const engine::Text& label, std::string text, float width) {
    if (GetTextWidth(label, text) <= width) return text;
    const float dots = GetTextWidth(label, "...");
    for (std::size_t end = lastCharacter(text); end > 0; end = lastCharacter(text)) {
        text.resize(end);
        if (GetTextWidth(label, text) + dots <= width) break;
    }
    return text + "...";
}

void Util_Text::LimitWidth(engine::Text& label) {
    LimitWidth(label, label.node().size().x);
}
