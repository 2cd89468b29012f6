/*
 * Plays the client by text lines: runSteps reads one, answer splits off the name, find looks it up
 * and the command's text goes back as one line. Input commands for the keyboard only queue SDL
 * events, which the next step hands to the window, while pointer commands reach the router at
 * once. A step does not draw; that takes draw or shot.
 */
#include "engine/host/step_door.h"

#include <SDL.h>

#include <algorithm>
#include <istream>
#include <map>
#include <ostream>
#include <sstream>
#include <stdexcept>
#include <utility>

#include "engine/base/characters.h"
#include "engine/elements/pointer.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

// Made on first use, so that commands can be added even while other files' globals are being set
// up.
std::map<std::string, StepCommand>& added() {
    static std::map<std::string, StepCommand> commands;
    return commands;
}

template <class Number>
Number readNumber(std::istream& from) {
    Number number{};
    if (!(from >> number)) throw std::runtime_error("a number is missing");
    return number;
}

void step(Window& window, const std::string& arguments) {
    std::istringstream from(arguments);
    const auto seconds = readNumber<float>(from);
    // "step .02" runs one frame, "step .02 3" three, and "step .02 x" throws, because something
    // follows that is no number.
    const int count = (from >> std::ws).eof() ? 1 : readNumber<int>(from);
    // Events come before each step, as in the ordinary loop. A closed window ends the count early,
    // and the answer is still "ok".
    for (int i = 0; i < count && window.handleEvents(); ++i) World::instance().step(seconds);
}

// Takes the whole rest of the line, since SDL's key names may contain spaces, as "Left Shift".
// Only the press is queued, no release.
void pressKey(const std::string& name) {
    SDL_Event event{.type = SDL_KEYDOWN};
    event.key.keysym.sym = SDL_GetKeyFromName(name.c_str());
    if (event.key.keysym.sym == SDLK_UNKNOWN) throw std::runtime_error("unknown key " + name);
    SDL_PushEvent(&event);
}

/// One event for every character, as a keyboard sends them.
void type(const std::string& text) {
    const std::vector<std::size_t> starts = characterStarts(text);
    // The last entry serves only as the end of the character before it, so n + 1 entries make n
    // events.
    for (std::size_t i = 0; i + 1 < starts.size(); ++i) {
        SDL_Event event{.type = SDL_TEXTINPUT};
        const std::string character = text.substr(starts[i], starts[i + 1] - starts[i]);
        // The event has a small fixed buffer; this copy ends it with a zero and does not cut
        // through a UTF-8 sequence.
        SDL_utf8strlcpy(event.text.text, character.c_str(), sizeof event.text.text);
        SDL_PushEvent(&event);
    }
}

/// The commands that every client knows.
std::map<std::string, StepCommand> commandsFor(Window& window) {
    const auto quiet = [](auto action) {
        return [action](const std::string& arguments) {
            action(arguments);
            return "ok";
        };
    };
    // The inner function copies the member pointer, because it outlives this one in the map of
    // commands.
    const auto pointer = [&](void (PointerRouter::*act)(Vec2)) {
        return quiet([act](const std::string& arguments) {
            std::istringstream from(arguments);
            const auto x = readNumber<float>(from), y = readNumber<float>(from);
            (PointerRouter::instance().*act)({x, y});
        });
    };
    return {{"step", quiet([&](const std::string& arguments) { step(window, arguments); })},
            {"press", pointer(&PointerRouter::press)},
            {"move", pointer(&PointerRouter::move)},
            {"release", pointer(&PointerRouter::release)},
            {"key", quiet(pressKey)},
            {"type", quiet(type)},
            {"draw", quiet([&](const std::string&) { window.draw(); })},
            {"shot", quiet([&](const std::string& file) { window.savePicture(file); })},
            {"pause", quiet([](const std::string&) { World::instance().setPaused(true); })},
            {"resume", quiet([](const std::string&) { World::instance().setPaused(false); })}};
}

const StepCommand& find(const std::map<std::string, StepCommand>& own, const std::string& name) {
    // The built-in commands are searched first, so an added one of the same name does not replace
    // them.
    for (const auto* commands : {&own, &std::as_const(added())})
        if (const auto found = commands->find(name); found != commands->end()) return found->second;
    throw std::runtime_error("unknown command " + name);
}

std::string answer(const std::map<std::string, StepCommand>& own, const std::string& line) {
    const std::size_t space = line.find(' ');
    try {
        // Only the first space divides: "type a b" gives "type" and "a b". Without a space the
        // arguments are empty.
        std::string text = find(own, line.substr(0, space))(space == line.npos ? "" : line.substr(space + 1));
        // A line break inside would look like a second answer to whoever reads them line by line.
        std::replace(text.begin(), text.end(), '\n', ' ');
        return text;
    } catch (const std::exception& error) {
        return std::string("error: ") + error.what();
    }
}

}  // namespace

void addStepCommand(const std::string& name, StepCommand command) {
    // Adding a name again replaces the earlier command.
    added()[name] = std::move(command);
}

void runSteps(Window& window, std::istream& lines, std::ostream& answers) {
    const std::map<std::string, StepCommand> own = commandsFor(window);
    answers << "ready" << std::endl;
    // Each answer is flushed at once, as the other side may wait for it before it sends more. The
    // end of the input counts like "quit".
    for (std::string line; std::getline(lines, line) && line != "quit";) answers << answer(own, line) << std::endl;
    World::instance().quit();
    answers << "ok" << std::endl;
}

}  // namespace engine
