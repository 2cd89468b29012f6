#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/geometry.h"

namespace engine {

/// The client's window, or a picture of it where there is no display.
class Window {
  public:
    struct Options {
        std::string title;
        int width = 750, height = 1334;
        /// Draws into memory; pictures can still be taken.
        bool hidden = false;
        /// Windows with different places open beside each other, the first one in the middle.
        int place = 0;
    };
    /// Throws when neither the graphics card nor the software can draw.
    explicit Window(const Options& options);
    ~Window();

    /// Reads the system's events and passes them on: pointer, keys, texts, pause, quit. False when it was closed.
    bool handleEvents();
    /// True when the frame had to wait for its pictures: that time is nobody's, least of all an animation's.
    bool draw();
    /// Throws when the file cannot be written.
    void savePicture(const std::string& path);
    /// The field in which the game is shown, in pixels: the client's screen.
    Vec2 screenSize() const;
    /// The system closed the window or asked for the end.
    bool closed() const;
    /// How many calls the last frame took.
    int drawCalls() const;

  private:
    struct Inside;
    std::unique_ptr<Inside> inside_;
};

/// What is on the screen stays there until `ready` says that the next picture is worth showing, but not for long: for
/// panels that are still on their way, and for their pictures. It is asked once a frame, when the window draws. Several
/// may wait; windows that nobody sees don't.
void keepPicture(std::function<bool()> ready, double longestSeconds = 3);
/// Whether the next picture is still waited for.
bool keepsPicture();

/// The field of a window in which the game is shown: all of it on a phone, else the nearest shape of a phone.
Rect fieldIn(Vec2 window);

/// Key presses of the running frame, for those who ask ("Escape", "Return"). A text field keeps its keys to itself.
bool keyDown(const std::string& name);

}  // namespace engine
