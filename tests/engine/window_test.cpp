/*
 * Checks that system events reach the scene through the Window: presses, keys, typed and composed
 * text, pausing and closing. The helpers put SDL events into the queue, and nothing happens until
 * window->handleEvents takes them out, so several can be gathered for one frame. A target node as
 * large as the canvas lies under a canvas node and receives the presses. The World is reset before
 * the window is made, and again before the window goes. Held pictures are the exception in that
 * they move on with window->draw.
 */
#include "engine/host/window.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/elements/controls.h"
#include "engine/elements/input_field.h"
#include "engine/elements/pointer.h"
#include "engine/elements/text.h"
#include "engine/scene/canvas.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

/// What the system reports reaches the scene. The window is wider than a phone: the game lies in its middle.
class WindowEvents : public testing::Test {
  protected:
    void SetUp() override {
        // The last argument keeps a driver that is already set in the environment; otherwise no
        // display is needed.
        setenv("SDL_VIDEODRIVER", "dummy", 0);
        World::reset();
        window = std::make_unique<Window>(Window::Options{.title = "", .width = 900, .height = 667, .hidden = true});
        // Takes out what making the window has put into the queue, so that a test meets only its
        // own events.
        window->handleEvents();
        const Ref<Node> canvas = Node::make("canvas");
        canvas->setParent(&World::instance().sceneRoot());
        // Anchored to both corners, the canvas fills the scene root.
        canvas->setFrame({.anchorMin = {0, 0}, .anchorMax = {1, 1}});
        canvas->add<Canvas>();
        target = Node::make("target");
        target->setParent(canvas.get());
        target->setSize(World::instance().canvasSize());
    }
    void TearDown() override {
        World::reset();
        window.reset();
    }

    // Also used for SDL_QUIT, which has no place or button; the values are then ignored. SDL
    // copies the event into its queue, so a local one is enough.
    static void send(Uint32 type, int x, int y) {
        SDL_Event event{};
        event.type = type;
        event.button.button = SDL_BUTTON_LEFT;
        event.button.x = x;
        event.button.y = y;
        SDL_PushEvent(&event);
    }
    static void key(SDL_Keycode code, Uint16 modifiers = 0) {
        SDL_Event event{};
        event.type = SDL_KEYDOWN;
        event.key.keysym.sym = code;
        event.key.keysym.mod = modifiers;
        SDL_PushEvent(&event);
    }
    static void type(const char* text) {
        SDL_Event event{};
        event.type = SDL_TEXTINPUT;
        // The event holds its text in a small fixed array, so anything longer would be cut off.
        SDL_strlcpy(event.text.text, text, sizeof event.text.text);
        SDL_PushEvent(&event);
    }
    static void change(Uint8 what) {
        SDL_Event event{};
        event.type = SDL_WINDOWEVENT;
        event.window.event = what;
        SDL_PushEvent(&event);
    }

    std::unique_ptr<Window> window;
    Ref<Node> target;
};

TEST_F(WindowEvents, APictureStaysUntilAllThatIsAwaitedHasCome) {
    keepPicture([] { return false; });
    EXPECT_FALSE(keepsPicture()) << "nobody looks at this window";

    // The fixture's window is hidden and holds no picture, so a visible one takes its place. The
    // old one goes first.
    window.reset();
    window = std::make_unique<Window>(Window::Options{.title = "", .width = 900, .height = 667});
    window->handleEvents();
    int presses = 0;
    target->add<PointerHandler>().listen(PointerHandler::Kind::Down, [&](const PointerEvent&) { ++presses; });
    const auto press = [&] {
        send(SDL_MOUSEBUTTONDOWN, 450, 300);
        send(SDL_MOUSEBUTTONUP, 450, 300);
        window->handleEvents();
    };
    bool pictures = false;
    int frames = 0;
    keepPicture([] { return true; });
    // Two conditions are awaited together. The first is true from the start, yet the picture stays
    // until this one is true as well.
    keepPicture([&] {
        ++frames;
        return pictures;
    });
    press();
    EXPECT_EQ(presses, 0) << "nobody presses what he does not see yet";
    window->draw();
    EXPECT_TRUE(keepsPicture());
    // One condition is still open after the first drawing. Presses made meanwhile are dropped and
    // not kept for later, as the count of 1 below shows.
    press();
    EXPECT_EQ(presses, 0);
    pictures = true;
    window->draw();
    press();
    EXPECT_EQ(presses, 1);
    // Conditions are asked once per drawing, here twice. keepsPicture and handleEvents only use
    // the result.
    EXPECT_EQ(frames, 2) << "however often somebody wants to know";
    // The second argument limits the waiting. With 0 the picture still holds until the next
    // drawing and is then given up, although the condition never becomes true.
    keepPicture([] { return false; }, 0);
    EXPECT_TRUE(keepsPicture()) << "at least until the next frame";
    window->draw();
    EXPECT_FALSE(keepsPicture()) << "what never comes is not awaited for longer than it was said";
}

TEST_F(WindowEvents, ThePointerCountsFromTheFieldsLowerLeftCorner) {
    // A height of 667 gives a field 375 wide, which leaves 262 whole pixels to its left in a
    // window of 900.
    EXPECT_EQ(window->screenSize(), (Vec2{375, 667}));
    std::vector<Vec2> presses;
    target->add<PointerHandler>().listen(PointerHandler::Kind::Down,
                                         [&](const PointerEvent& event) { presses.push_back(event.position); });
    // SDL counts from the upper left corner of the window: x 272 - 262 = 10, and y 667 - 647 = 20
    // from below. The second press at x = 100 falls into the margin.
    send(SDL_MOUSEBUTTONDOWN, 262 + 10, 667 - 20);
    send(SDL_MOUSEBUTTONUP, 262 + 10, 667 - 20);
    send(SDL_MOUSEBUTTONDOWN, 100, 300);
    send(SDL_MOUSEBUTTONUP, 100, 300);
    window->handleEvents();
    ASSERT_EQ(presses.size(), 1u) << "what lies beside the field is not the game's";
    EXPECT_EQ(presses[0], (Vec2{10, 20}));
}

TEST_F(WindowEvents, KeysLastOneFrameAndATextFieldKeepsItsOwn) {
    key(SDLK_AC_BACK);
    window->handleEvents();
    EXPECT_TRUE(keyDown("Escape")) << "a phone's back key";
    // No event is waiting, but the call begins a new frame and so forgets the key.
    window->handleEvents();
    EXPECT_FALSE(keyDown("Escape"));

    InputField& field = target->add<InputField>();
    std::string submitted;
    field.submitted.add([&](const std::string& text) { submitted = text; });
    field.focus();
    // The left arrow puts the cursor before the l, so the second o goes between: "wo", "o", "l".
    // Events of one frame must therefore be handled in the order they came.
    type("wol");
    key(SDLK_LEFT);
    type("o");
    window->handleEvents();
    EXPECT_EQ(field.text(), "wool");
    // Selects the whole text, so that one backspace empties the field before "felt" is typed.
    key(SDLK_a, KMOD_LCTRL);
    key(SDLK_BACKSPACE);
    type("felt");
    key(SDLK_RETURN);
    window->handleEvents();
    EXPECT_EQ(submitted, "felt");
    // Return was used up by the field: it submits and gives up the focus, and the game does not
    // see the key.
    EXPECT_FALSE(keyDown("Return"));
    EXPECT_FALSE(field.focused());
}

TEST_F(WindowEvents, InputMethodsShowWhatTheyCompose) {
    // The field shows its text in a child with this name, so the label is there before the field
    // is added.
    const Ref<Node> label = Node::make("Text");
    label->setParent(target.get());
    const Text& shown = label->add<Text>();
    target->add<InputField>().focus();
    SDL_Event event{.type = SDL_TEXTEDITING};
    SDL_strlcpy(event.edit.text, "ni", sizeof event.edit.text);
    SDL_PushEvent(&event);
    window->handleEvents();
    EXPECT_EQ(shown.text(), "ni");
    // SDL sends this kind when a composition is too long for the fixed array. Its text is a
    // pointer that the receiver frees with SDL_free, hence the copy made by SDL_strdup.
    event = {.type = SDL_TEXTEDITING_EXT};
    event.editExt.text = SDL_strdup("ni hao");
    SDL_PushEvent(&event);
    window->handleEvents();
    EXPECT_EQ(shown.text(), "ni hao");
    type("你好");
    window->handleEvents();
    // What is composed replaces the earlier composition, and the final text replaces both instead
    // of being added to them.
    EXPECT_EQ(shown.text(), "你好");
}

TEST_F(WindowEvents, OnlyAWindowThatNobodySeesPausesTheGame) {
    struct Case {
        Uint8 event;
        bool paused;
    };
    // The order matters, because each event meets the state the one before has left: gaining focus
    // does not wake a minimized window, only restoring it does.
    const Case cases[] = {{SDL_WINDOWEVENT_FOCUS_LOST, false},  {SDL_WINDOWEVENT_MINIMIZED, true},
                          {SDL_WINDOWEVENT_FOCUS_GAINED, true}, {SDL_WINDOWEVENT_RESTORED, false},
                          {SDL_WINDOWEVENT_HIDDEN, true},       {SDL_WINDOWEVENT_SHOWN, false}};
    for (const Case& c : cases) {
        change(c.event);
        window->handleEvents();
        EXPECT_EQ(World::instance().paused(), c.paused) << "after event " << int(c.event);
    }
}

TEST_F(WindowEvents, ClosingItIsToldOnce) {
    int quits = 0;
    World::instance().onQuit([&] { ++quits; });
    send(SDL_QUIT, 0, 0);
    send(SDL_QUIT, 0, 0);
    // Both events are handled in this one call. It returns false once the window is closed, and
    // the second event raises no further quit.
    EXPECT_FALSE(window->handleEvents());
    EXPECT_TRUE(window->closed());
    EXPECT_EQ(quits, 1);
}

}  // namespace
}  // namespace engine
