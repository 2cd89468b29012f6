/*
 * Drives a text field the way a keyboard does, with edit() for keys, write() for typed text and
 * compose() for text still being composed, and checks its value, its label and the events it
 * sends. The fixture builds a field with a label and a hint beside a hidden window that provides
 * the clipboard. Most edits come after focus(), and which field has the focus is state shared by
 * all of them, so the last tests follow it from one field to another and through a field's
 * removal.
 */
#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/elements/controls.h"
#include "engine/elements/input_field.h"
#include "engine/elements/text.h"
#include "engine/host/window.h"
#include "engine/scene/world.h"
#include "tests/support/fonts.h"

namespace engine {
namespace {

using Edit = InputField::Edit;

/// A field of 300 x 60 with its label and its hint.
class Input : public testing::Test {
  protected:
    void SetUp() override {
        loadFonts();
        World::reset();
        node = add("field", World::instance().sceneRoot());
        label = add("Text", *node);
        add("Text_1269", *node)->add<Text>();
        label->add<Text>();
        // Added last, when the label and the hint already exist as children.
        field = node->add<InputField>();
    }
    void TearDown() override { World::reset(); }
    static Ref<Node> add(const char* name, Node& parent) {
        const Ref<Node> node = Node::make(name);
        node->setParent(&parent);
        node->setSize({300, 60});
        return node;
    }
    std::string shown() const { return label->need<Text>().text(); }
    /// Where the end of the text stands in the field.
    float end() const { return label->localPosition().x + label->need<Text>().cursorX(shown().size()); }

    // The clipboard belongs to the window's system; this one needs no graphics driver, which would keep memory.
    int system = setenv("SDL_VIDEODRIVER", "dummy", 0);
    // Has to stand below the member that sets the environment variable: members are initialised in
    // this order, and SDL picks its video driver when it starts.
    Window window{{.title = "", .width = 300, .height = 600, .hidden = true}};
    Ref<Node> node, label;
    Ref<InputField> field;
};

TEST_F(Input, IsEditedInCharactersAsPeopleSeeThem) {
    constexpr const char* Family = "\U0001F468\u200D\U0001F469\u200D\U0001F467";
    struct Case {
        std::string text;
        std::vector<Edit> edits;
        std::string typed, result;
    };
    // The cursor starts at the end, so Left and Backspace turn felt into fet. Backspace at the
    // very start does nothing. The family is five code points but goes as one character, and a
    // Thai consonant goes together with its vowel sign. In the Arabic word the end is on the left:
    // Left has nowhere to go, two Rights pass the last two letters, and Backspace takes the middle
    // one. Of the last input, the line break and the control character are dropped and the invalid
    // byte becomes a question mark.
    for (const Case& c : {Case{"felt", {Edit::Left, Edit::Backspace}, "", "fet"},
                          {"felt", {Edit::Home, Edit::Delete, Edit::Backspace}, "m", "melt"},
                          {std::string("a") + Family, {Edit::Backspace}, "", "a"},
                          {"สวัสดี", {Edit::Backspace}, "", "สวัส"},
                          {"wool", {Edit::SelectAll}, "felt", "felt"},
                          {"wool", {Edit::SelectAll, Edit::Left}, "a ", "a wool"},
                          {"wool", {Edit::SelectAll, Edit::Cut, Edit::Paste, Edit::Paste}, "", "woolwool"},
                          {"wool", {Edit::SelectAll, Edit::Copy, Edit::End, Edit::Paste}, "", "woolwool"},
                          {"مرحبا", {Edit::Left, Edit::Right, Edit::Right, Edit::Backspace}, "", "مربا"},
                          {"wool", {}, "\n\x01\xFF", "wool?"}}) {
        field->setText(c.text);
        field->focus();
        for (const Edit edit : c.edits) field->edit(edit);
        field->write(c.typed);
        EXPECT_EQ(field->text(), c.result);
        field->unfocus();
    }
}

TEST_F(Input, TellsChangesOnceAndMayBeWrittenBackTo) {
    std::vector<std::string> heard;
    field->valueChanged.add([&](const std::string& text) {
        heard.push_back(text);
        // The next letter belongs behind it, as long as it is.
        if (text.starts_with("w")) field->setText("éééé");
    });
    field->endEdit.add([&](const std::string&) { heard.push_back("end"); });
    field->submitted.add([&](const std::string&) { heard.push_back("submitted"); });
    field->focus();
    field->write("woo");
    field->setText("éééé");
    field->write("l");
    // Writing "woo" makes the listener set a new text, which is told as well; setting the same
    // text again is not. The new text has 8 bytes, and a cursor left at byte 3 would stand inside
    // its second letter, so the l must land at the end.
    EXPECT_EQ(heard, (std::vector<std::string>{"woo", "éééé", "éééél"}));
    heard.clear();
    // Cancel ends the editing without submitting, and the field needs the focus again before
    // Submit, which tells of the submission first and of the end second.
    field->edit(Edit::Cancel);
    field->focus();
    field->edit(Edit::Submit);
    EXPECT_EQ(heard, (std::vector<std::string>{"end", "submitted", "end"}));
}

TEST_F(Input, ShowsItsHintOnlyWhileItHoldsNothing) {
    const auto hint = [this] { return node->at("Text_1269").active(); };
    EXPECT_TRUE(hint());
    EXPECT_FALSE(label->active());
    // active() gives a node's own switch, not that of its parents, so label and hint can be
    // checked while the whole field is hidden.
    node->setActive(false);
    field->setText("wool");
    EXPECT_FALSE(hint()) << "also while hidden";
    EXPECT_TRUE(label->active());
    EXPECT_EQ(shown(), "wool");
}

TEST_F(Input, WhatIsBeingComposedIsShownButNotYetWritten) {
    field->setText("ab");
    field->focus();
    field->edit(Edit::Left);
    field->compose("ni");
    // The cursor stands between a and b, and the composed letters appear there. write() replaces
    // them with the final character, while losing the focus throws them away.
    EXPECT_EQ(shown(), "anib");
    EXPECT_EQ(field->text(), "ab");
    field->write("你");
    EXPECT_EQ(shown(), "a你b");
    field->compose("hao");
    field->unfocus();
    EXPECT_EQ(shown(), "a你b");
    field->focus();
    field->edit(Edit::SelectAll);
    field->compose("ni");
    EXPECT_EQ(shown(), "ni") << "in place of what was selected";
}

TEST_F(Input, ALongTextMovesWithItsCursor) {
    field->focus();
    field->write(std::string(60, 'w'));
    // Sixty letters are far wider than the field, which reaches from -150 to 150. The label moves
    // left until the cursor at its end stands on the right edge; after Home the start stands on
    // the left one.
    EXPECT_NEAR(end(), 150, .1f);
    const Rect seen = label->need<Text>().window().value();
    EXPECT_FLOAT_EQ(label->localPosition().x + seen.x, -150) << "only within its own place";
    EXPECT_EQ(seen.w, 300);
    field->edit(Edit::Home);
    EXPECT_NEAR(label->localPosition().x + label->need<Text>().cursorX(0), -150, .1f);
    field->setText("wool");
    EXPECT_FLOAT_EQ(label->localPosition().x, 0);
}

TEST_F(Input, WhoHearsItsEndMayEmptyItOrHaveThePlayerGoOn) {
    std::string sent;
    field->submitted.add([&](const std::string& text) {
        field->setText("");
        // Read on purpose after the field has been emptied: the text handed to a listener must not
        // change along with the field.
        sent = text;
    });
    field->focus();
    field->write("wool");
    field->edit(Edit::Submit);
    EXPECT_EQ(sent, "wool");

    InputField& other = add("other", World::instance().sceneRoot())->add<InputField>();
    field->endEdit.add([&](const std::string&) { field->focus(); });
    field->focus();
    // Focusing the other field ends the editing of the first, whose listener takes the focus back
    // in the middle of that call. The later wish has to win.
    other.focus();
    EXPECT_EQ(InputField::active(), field.get());
}

TEST_F(Input, ItsEndPutsTheKeyboardAway) {
    for (const bool whole : {true, false}) {
        // Each round needs a field of its own, since the one before has been destroyed or has lost
        // its component.
        SetUp();
        field->focus();
        EXPECT_TRUE(SoftKeyboard::visible);
        whole ? node->destroy() : node->removeComponent(*field);
        EXPECT_FALSE(SoftKeyboard::visible);
        EXPECT_EQ(InputField::active(), nullptr);
    }
}

}  // namespace
}  // namespace engine
