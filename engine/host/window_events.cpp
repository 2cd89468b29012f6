/*
 * Sorts SDL's events by type and hands each to the part of the engine it concerns: the pointer
 * router, the active text field, the list of pressed keys or the world's pause. passOn is the way
 * in and converts mouse places into the field's own coordinates first. Presses gather in a list
 * shared by pressKey and keyDown, so beginKeys has to run before a frame's events are passed on,
 * or presses of the frame before would still count.
 */
#include "engine/host/window_events.h"

#include <algorithm>
#include <optional>
#include <vector>

#include "engine/elements/controls.h"
#include "engine/elements/input_field.h"
#include "engine/elements/pointer.h"
#include "engine/host/window.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

using Edit = InputField::Edit;

// Filled only while no text field is active. Held keys add nothing, because repeats are left out.
std::vector<SDL_Keycode> pressedKeys;

// Gives none for ordinary letters. Their characters arrive separately as SDL_TEXTINPUT.
std::optional<Edit> editFor(const SDL_Keysym& key) {
    struct Binding {
        SDL_Keycode key;
        bool control;
        Edit edit;
    };
    static constexpr Binding bindings[] = {{SDLK_BACKSPACE, false, Edit::Backspace},
                                           {SDLK_DELETE, false, Edit::Delete},
                                           {SDLK_LEFT, false, Edit::Left},
                                           {SDLK_RIGHT, false, Edit::Right},
                                           {SDLK_HOME, false, Edit::Home},
                                           {SDLK_END, false, Edit::End},
                                           {SDLK_RETURN, false, Edit::Submit},
                                           {SDLK_KP_ENTER, false, Edit::Submit},
                                           {SDLK_ESCAPE, false, Edit::Cancel},
                                           {SDLK_AC_BACK, false, Edit::Cancel},
                                           {SDLK_a, true, Edit::SelectAll},
                                           {SDLK_c, true, Edit::Copy},
                                           {SDLK_x, true, Edit::Cut},
                                           {SDLK_v, true, Edit::Paste}};
    // Ctrl and the Command or Windows key count alike. The state must match the binding exactly: a
    // plain "a" does not select all, and Ctrl+Left finds no edit.
    const bool control = key.mod & (KMOD_CTRL | KMOD_GUI);
    for (const Binding& binding : bindings)
        if (binding.key == key.sym && binding.control == control) return binding.edit;
    return {};
}

void pressKey(const SDL_KeyboardEvent& event) {
    if (InputField* field = InputField::active()) {
        // Repeats are let through here, so a held Backspace goes on deleting. Shift is handed on
        // as a flag and plays no part in finding the edit.
        if (const auto edit = editFor(event.keysym)) field->edit(*edit, event.keysym.mod & KMOD_SHIFT);
    } else if (!event.repeat) {
        // A phone's back key is the Escape key of a keyboard.
        pressedKeys.push_back(event.keysym.sym == SDLK_AC_BACK ? SDLK_ESCAPE : event.keysym.sym);
    }
}

/// Only a window that nobody can see pauses the game; one that merely lost the focus plays on.
void changeWindow(Uint8 change) {
    // Other window events leave both flags false and change nothing.
    const bool gone = change == SDL_WINDOWEVENT_MINIMIZED || change == SDL_WINDOWEVENT_HIDDEN;
    const bool back = change == SDL_WINDOWEVENT_RESTORED || change == SDL_WINDOWEVENT_SHOWN;
    // The release of a running press may never reach a window that is gone, so the press is ended
    // here.
    if (gone) PointerRouter::instance().cancel();
    if (gone || back) World::instance().setPaused(gone);
}

}  // namespace

void beginKeys() {
    pressedKeys.clear();
}

bool keyDown(const std::string& name) {
    const SDL_Keycode key = SDL_GetKeyFromName(name.c_str());
    return std::find(pressedKeys.begin(), pressedKeys.end(), key) != pressedKeys.end();
}

void passOn(const SDL_Event& event, const Rect& field, float density) {
    PointerRouter& pointer = PointerRouter::instance();
    // Steps become pixels, then the field's corner is taken off and y is turned to point up. With
    // density 2 and a field of {100, 0, 750, 1334}, the event place (200, 100) becomes (300,
    // 1134).
    const auto place = [&](int x, int y) {
        return Vec2{static_cast<float>(x) * density - field.x, field.y + field.h - static_cast<float>(y) * density};
    };
    switch (event.type) {
        case SDL_MOUSEBUTTONDOWN:
            // What lies beside the phone-shaped field is not the game's.
            if (const Vec2 at = place(event.button.x, event.button.y);
                event.button.button == SDL_BUTTON_LEFT && Rect{0, 0, field.w, field.h}.contains(at))
                pointer.press(at);
            break;
        case SDL_MOUSEMOTION:
            // Unlike a press, moves and releases count outside the field too, so a drag that
            // leaves it can still be followed and ended.
            pointer.move(place(event.motion.x, event.motion.y));
            break;
        case SDL_MOUSEBUTTONUP:
            if (event.button.button == SDL_BUTTON_LEFT) pointer.release(place(event.button.x, event.button.y));
            break;
        case SDL_KEYDOWN:
            pressKey(event.key);
            break;
        case SDL_TEXTINPUT:
            if (InputField* writing = InputField::active()) writing->write(event.text.text);
            break;
        case SDL_TEXTEDITING:
            if (InputField* writing = InputField::active()) writing->compose(event.edit.text);
            break;
        case SDL_TEXTEDITING_EXT:
            if (InputField* writing = InputField::active()) writing->compose(event.editExt.text);
            // SDL allocates this text for the receiver, who must free it even when no field is
            // active.
            SDL_free(event.editExt.text);
            break;
        case SDL_WINDOWEVENT:
            changeWindow(event.window.event);
            break;
        case SDL_APP_WILLENTERBACKGROUND:
            changeWindow(SDL_WINDOWEVENT_HIDDEN);
            break;
        case SDL_APP_DIDENTERFOREGROUND:
            changeWindow(SDL_WINDOWEVENT_SHOWN);
            break;
        default:
            break;
    }
}

}  // namespace engine
