#include <SDL.h>

#include <algorithm>
#include <cmath>

#include "engine/base/characters.h"
#include "engine/elements/image.h"
#include "engine/elements/input_field.h"
#include "engine/elements/text.h"

namespace engine {
namespace {

Ref<InputField> writing;
/// Also known while that field dies.
std::uint64_t writingId = 0;

constexpr float BlinkSeconds = .5f, CursorWidth = 3;

std::size_t stepFrom(const std::string& text, std::size_t cursor, int direction) {
    const std::vector<std::size_t> starts = characterStarts(text);
    if (direction > 0) {
        const auto next = std::upper_bound(starts.begin(), starts.end(), cursor);
        return next == starts.end() ? text.size() : *next;
    }
    const auto here = std::lower_bound(starts.begin(), starts.end(), cursor);
    return here == starts.begin() ? 0 : *std::prev(here);
}

/// The start of the character to which a byte belongs.
std::size_t startOfCharacter(const std::string& text, std::size_t place) {
    const std::vector<std::size_t> starts = characterStarts(text);
    return *std::prev(std::upper_bound(starts.begin(), starts.end(), place));
}

}  // namespace

int SoftKeyboard::height = 0;
bool SoftKeyboard::visible = false;

InputField* InputField::active() {
    return writing.get();
}

bool InputField::focused() const {
    return writingId == identity().value();
}

void InputField::created() {
    show();
}

void InputField::disabled() {
    unfocus();
}

void InputField::destroyed() {
    unfocus();
}

void InputField::focus() {
    if (focused()) return;
    if (writing) writing->unfocus();
    // Whoever heard of the other's end may have ended this one too, or have the player go on there.
    if (!alive() || writing) return;
    writing = this;
    writingId = identity().value();
    cursor_ = anchor_ = text_.size();
    SoftKeyboard::visible = true;
    SDL_StartTextInput();
    show();
}

void InputField::unfocus() {
    if (!focused()) return;
    writing = nullptr;
    writingId = 0;
    composed_.clear();
    SoftKeyboard::visible = false;
    SDL_StopTextInput();
    if (!alive()) return;
    show();
    // Given away as a copy, since who hears it may empty the field.
    endEdit.raise(std::string(text_));
}

void InputField::setText(const std::string& text) {
    if (text == text_) return;
    // Whoever puts in a longer form of what was just written wants the next letter behind it.
    const auto kept = [&](std::size_t place) {
        const std::size_t fromEnd = text_.size() - place;
        return startOfCharacter(text, text.size() - std::min(fromEnd, text.size()));
    };
    cursor_ = kept(cursor_);
    anchor_ = kept(anchor_);
    text_ = text;
    show();
    valueChanged.raise(text_);
}

/// Puts `added` in the place of the selection.
void InputField::write(const std::string& added) {
    const std::size_t from = std::min(cursor_, anchor_), to = std::max(cursor_, anchor_);
    std::string piece;
    std::copy_if(added.begin(), added.end(), std::back_inserter(piece),
                 [](unsigned char c) { return c >= ' ' && c != 127; });
    piece = cleanText(piece);
    composed_.clear();
    std::string next = text_;
    next.replace(from, to - from, piece);
    cursor_ = anchor_ = to;
    if (next == text_) return show();
    setText(next);
}

void InputField::compose(const std::string& text) {
    // It takes the selection's place at once.
    if (!text.empty() && cursor_ != anchor_) write("");
    composed_ = cleanText(text);
    show();
}

void InputField::edit(Edit edit, bool select) {
    const std::size_t from = std::min(cursor_, anchor_), to = std::max(cursor_, anchor_);
    const Node* label = node().find("Text");
    const Text* written = label ? label->get<Text>() : nullptr;
    // Arrows go where they point, also in a text that is read from right to left.
    if (written && written->readsRightToLeft() && (edit == Edit::Left || edit == Edit::Right))
        edit = edit == Edit::Left ? Edit::Right : Edit::Left;
    const auto go = [&](std::size_t place) {
        cursor_ = place;
        if (!select) anchor_ = place;
        show();
    };
    switch (edit) {
        case Edit::Backspace:
            if (from == to) anchor_ = stepFrom(text_, cursor_, -1);
            return write("");
        case Edit::Delete:
            if (from == to) anchor_ = stepFrom(text_, cursor_, 1);
            return write("");
        case Edit::Left:
            return go(from != to && !select ? from : stepFrom(text_, cursor_, -1));
        case Edit::Right:
            return go(from != to && !select ? to : stepFrom(text_, cursor_, 1));
        case Edit::Home:
            return go(0);
        case Edit::End:
            return go(text_.size());
        case Edit::SelectAll:
            anchor_ = 0;
            cursor_ = text_.size();
            return show();
        case Edit::Copy:
        case Edit::Cut:
            if (from != to) SDL_SetClipboardText(text_.substr(from, to - from).c_str());
            if (edit == Edit::Cut) write("");
            return;
        case Edit::Paste: {
            char* pasted = SDL_GetClipboardText();
            const std::string text = pasted ? pasted : "";
            SDL_free(pasted);
            return write(text);
        }
        case Edit::Submit: {
            const Ref<InputField> self = this;
            submitted.raise(std::string(text_));
            if (self) unfocus();
            return;
        }
        case Edit::Cancel:
            return unfocus();
    }
}

void InputField::placeCursor(Vec2 local, bool select) {
    const Node* label = node().find("Text");
    if (const Text* text = label ? label->get<Text>() : nullptr)
        cursor_ = startOfCharacter(text_, text->characterAt(label->toLocal(node().toWorld(local))));
    if (!select) anchor_ = cursor_;
    show();
}

void InputField::update(float seconds) {
    if (!focused() || !cursorBar_) return;
    blink_ = std::fmod(blink_ + seconds, 2 * BlinkSeconds);
    cursorBar_->setActive(blink_ < BlinkSeconds);
}

/// Moves a text that is longer than its label so that the cursor can be seen; without one it begins at its start. What
/// lies beyond the label's own place is not shown.
void InputField::scroll(Node& label, Text& text, std::size_t cursor) {
    const Rect field = label.localRect();
    const float left = field.x, right = field.x + field.w;
    const auto [start, end] = std::minmax({text.cursorX(0), text.cursorX(text.text().size())});
    float shift = 0;
    const bool longer = end - start > field.w;
    if (longer) {
        const float seen = text.cursorX(focused() ? cursor : 0);
        shift = std::clamp(scrolled_, left - seen, right - seen);
        shift = std::clamp(shift, right - end, left - start);
    }
    label.setOffset(label.offset() + Vec2{shift - scrolled_, 0});
    scrolled_ = shift;
    text.setWindow(longer ? std::optional(Rect{field.x - shift, field.y, field.w, field.h}) : std::nullopt);
}

/// Brings everything that is seen up to date.
void InputField::show() {
    // What is being composed stands marked at the cursor, as if it had just been written.
    std::string shown = text_;
    shown.insert(cursor_, composed_);
    const std::size_t cursor = cursor_ + composed_.size(), anchor = composed_.empty() ? anchor_ : cursor_;
    for (const auto& child : node().children())
        if (child->name() != "Text" && child->get<Text>()) child->setActive(shown.empty());
    Node* label = node().find("Text");
    if (!label || !label->get<Text>()) return;
    label->setActive(!shown.empty() || focused());
    Text& text = label->need<Text>();
    text.setText(std::move(shown));
    scroll(*label, text, cursor);
    if (focused() || cursorBar_) showCursor(*label, text, cursor, anchor);
}

/// Also shows what is selected between the cursor and `anchor`.
void InputField::showCursor(Node& label, const Text& text, std::size_t cursor, std::size_t anchor) {
    blink_ = 0;
    const auto bar = [&](Ref<Node>& node, const char* name, const Color& color) {
        if (!node) {
            node = Node::make(name);
            node->add<Image>().setColor(color);
            node->need<Image>().setTakesHits(false);
            node->setParent(&label);
        }
        node->setActive(focused());
    };
    bar(selectionBar_, "selection", Color::hex(0x4AACF2, .35f));
    bar(cursorBar_, "cursor", text.color());
    const Rect line = text.characterRect(cursor);
    const float to = text.cursorX(cursor), middle = line.y + line.h / 2;
    float from = text.cursorX(anchor);
    if (const auto& seen = text.window()) from = std::clamp(from, seen->x, seen->x + seen->w);
    cursorBar_->setSize({CursorWidth, line.h});
    cursorBar_->setLocalPosition({to, middle});
    selectionBar_->setSize({std::abs(from - to), line.h});
    selectionBar_->setLocalPosition({(from + to) / 2, middle});
}

std::unique_ptr<Component> InputField::copy() const {
    auto twin = std::make_unique<InputField>();
    twin->text_ = text_;
    twin->interactable_ = interactable_;
    twin->scrolled_ = scrolled_;
    twin->cursorBar_ = cursorBar_;
    twin->selectionBar_ = selectionBar_;
    return twin;
}

void InputField::relink(const Twin& twin) {
    cursorBar_ = twin(cursorBar_);
    selectionBar_ = twin(selectionBar_);
    // The copy is not the one that is being written into.
    show();
}

}  // namespace engine
