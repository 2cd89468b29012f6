#include "engine/host/window.h"
#include "engine/base/clock.h"
#include "engine/drawing/draw_world.h"

#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/drawing/painter.h"
#include "engine/drawing/shape_mesh.h"
#include "engine/drawing/texture.h"
#include "engine/elements/controls.h"
#include "engine/elements/input_field.h"
#include "engine/elements/pointer.h"
#include "engine/host/window_events.h"
#include "engine/scene/canvas.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

constexpr float CanvasWidth = 750, LowestCanvas = 1334, HighestCanvas = 1700;
constexpr Color FieldColor = Color::hex(0xEEE6FC);

[[noreturn]] void fail(const std::string& what) {
    throw std::runtime_error(what + ": " + SDL_GetError());
}

/// A window is never higher than the desk it stands on, but keeps its shape.
void fitToDisplay(int& width, int& height) {
    SDL_Rect desk;
    if (SDL_GetDisplayUsableBounds(0, &desk) != 0) return;
    const float fit = std::min({1.f, .94f * static_cast<float>(desk.h) / static_cast<float>(height),
                                static_cast<float>(desk.w) / static_cast<float>(width)});
    width = static_cast<int>(static_cast<float>(width) * fit);
    height = static_cast<int>(static_cast<float>(height) * fit);
}

/// What lies beside the game: calm felt, a shadow under the game's edge, and a seam.
Mesh makeGround(Vec2 window, const Rect& field) {
    Mesh ground;
    // The finest seam that can be seen; with none at all it would never end.
    const float unit = std::max(field.w / CanvasWidth, .1f);
    const auto grown = [&](float by) {
        return Rect{field.x - by * unit, field.y - by * unit, field.w + 2 * by * unit, field.h + 2 * by * unit};
    };
    const Color shadow = Color::hex(0x4A2756, .1f);
    addRoundRect(ground, {0, 0, window.x, window.y}, 0, {Color::hex(0xCBB9EC), Color::hex(0xDACDF4)}, 0);
    addRoundRect(ground, grown(12), 0, {shadow, shadow}, 24 * unit);
    addStitches(ground, grown(34), 0, Color::hex(0xF3ECFF, .8f), {12 * unit, 9 * unit, 3.5f * unit}, 1);
    return ground;
}

/// To the right of the middle, to the left of it, and so on; where the display ends, a little aside of the last one.
void moveAside(SDL_Window* window, int place) {
    constexpr int Gap = 8, Step = 48;
    int x = 0, y = 0, width = 0, height = 0;
    SDL_GetWindowPosition(window, &x, &y);
    SDL_GetWindowSize(window, &width, &height);
    SDL_Rect display{};
    SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window), &display);
    const int way = (place + 1) / 2 * (width + Gap) * (place % 2 ? 1 : -1);
    const bool fits = x + way >= display.x && x + way + width <= display.x + display.w;
    SDL_SetWindowPosition(window, x + (fits ? way : place * Step), y);
}

struct Awaited {
    std::function<bool()> ready;
    double until;
};
std::vector<Awaited> awaited;
bool isSeen = false;

/// Once a frame: some wait until something has been so for several of them.
void lookForNextPicture() {
    std::erase_if(awaited,
                  [now = monotonicSeconds()](const Awaited& next) { return now > next.until || next.ready(); });
}

/// Nobody presses what he does not see yet.
bool pressesOldPicture(const SDL_Event& event) {
    return event.type == SDL_MOUSEBUTTONDOWN && keepsPicture();
}

}  // namespace

Rect fieldIn(Vec2 window) {
    Vec2 field = window;
    // Rounded down, so that the canvas is never a little too low or too high.
    field.x = std::min(field.x, std::max(std::floor(window.y * CanvasWidth / LowestCanvas), 1.f));
    field.y = std::min(field.y, std::max(std::floor(window.x * HighestCanvas / CanvasWidth), 1.f));
    return {std::floor((window.x - field.x) / 2), std::floor((window.y - field.y) / 2), field.x, field.y};
}

struct Window::Inside {
    SDL_Window* window = nullptr;
    SDL_Renderer* renderer = nullptr;
    std::unique_ptr<Painter> painter;
    Vec2 pixels;
    Rect field;
    Mesh ground;
    SDL_Rect textPlace{};
    std::string scene;
    bool closed = false, hidden = false;

    ~Inside() {
        isSeen = false;
        dropAllTextures();
        painter.reset();
        if (renderer) SDL_DestroyRenderer(renderer);
        if (window) SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }

    /// The canvas follows the window's shape.
    void measure() {
        int width = 0, height = 0;
        if (SDL_GetRendererOutputSize(renderer, &width, &height) != 0 || width <= 0 || height <= 0) return;
        const Vec2 now{static_cast<float>(width), static_cast<float>(height)};
        if (now == pixels) return;
        pixels = now;
        field = fieldIn(now);
        ground = field.w < now.x || field.h < now.y ? makeGround(now, field) : Mesh{};
        World::instance().setCanvasSize({CanvasWidth, CanvasWidth * field.h / field.w});
        PointerRouter::instance().setScale(field.w / CanvasWidth);
    }

    /// Input methods open their lists beside the field that is being written into.
    void showWhereTextGoes(float density) {
        const InputField* writing = InputField::active();
        if (!writing) return;
        const Rect rect = writing->node().localRect();
        const float scale = field.w / CanvasWidth;
        const auto toWindow = [&](Vec2 local) {
            const Vec2 place = writing->node().toWorld(local) * scale;
            return Vec2{field.center().x + place.x, field.center().y - place.y} * (1 / density);
        };
        const Vec2 from = toWindow({rect.x, rect.y + rect.h}), size = toWindow({rect.x + rect.w, rect.y}) - from;
        const SDL_Rect now{static_cast<int>(from.x), static_cast<int>(from.y), static_cast<int>(size.x),
                           static_cast<int>(size.y)};
        if (SDL_RectEquals(&now, &textPlace)) return;
        textPlace = now;
        SDL_SetTextInputRect(&now);
    }

    /// Without a display nothing makes a graphics driver finish its frames: it would gather them, and memory with them.
    void awaitPixels() {
        constexpr SDL_Rect corner{0, 0, 1, 1};
        Uint32 pixel = 0;
        SDL_RenderReadPixels(renderer, &corner, SDL_PIXELFORMAT_RGBA32, &pixel, sizeof pixel);
    }

    void draw() {
        measure();
        SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
        SDL_RenderClear(renderer);
        if (!ground.indices.empty()) {
            painter->begin({});
            painter->triangles(ground.vertices, ground.indices);
            painter->finish();
        }
        const SDL_Rect part{static_cast<int>(field.x), static_cast<int>(field.y), static_cast<int>(field.w),
                            static_cast<int>(field.h)};
        SDL_RenderSetClipRect(renderer, &part);
        const float scale = field.w / CanvasWidth;
        painter->begin({scale, 0, 0, -scale, field.center().x, field.center().y});
        const Vec2 canvas = World::instance().canvasSize();
        painter->quad({-canvas.x / 2, -canvas.y / 2, canvas.x, canvas.y}, FieldColor);
        drawWorld(*painter);
        painter->finish();
        SDL_RenderSetClipRect(renderer, nullptr);
    }
};

Window::Window(const Options& options) : inside_(std::make_unique<Inside>()) {
    // Without a display SDL can still draw into memory; who sets the driver himself knows better.
    inside_->hidden = options.hidden;
    isSeen = !options.hidden;
    if (options.hidden) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) fail("no display");
    int width = options.width, height = options.height;
    if (!options.hidden) fitToDisplay(width, height);
    const Uint32 kind = options.hidden ? SDL_WINDOW_HIDDEN : SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    inside_->window =
        SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, kind);
    if (!inside_->window) fail("no window");
    // The best renderer that works: a graphics card first, the software last.
    inside_->renderer = SDL_CreateRenderer(inside_->window, -1, options.hidden ? 0 : SDL_RENDERER_PRESENTVSYNC);
    if (!inside_->renderer) inside_->renderer = SDL_CreateRenderer(inside_->window, -1, SDL_RENDERER_SOFTWARE);
    if (!inside_->renderer) fail("nothing can draw");
    // Not before: some renderers make the window anew, in the middle.
    if (options.place > 0) moveAside(inside_->window, options.place);
    SDL_StopTextInput();
    // Pictures without a display show the same every time.
    decodeInBackground(!options.hidden);
    inside_->painter = std::make_unique<Painter>(inside_->renderer);
    inside_->measure();
}

Window::~Window() = default;

bool Window::handleEvents() {
    beginKeys();
    int width = 1, height = 1;
    SDL_GetWindowSize(inside_->window, &width, &height);
    const float density = inside_->pixels.x / static_cast<float>(width);
    for (SDL_Event event; SDL_PollEvent(&event);) {
        if (event.type == SDL_QUIT && !inside_->closed) {
            inside_->closed = true;
            World::instance().quit();
        } else if (event.type == SDL_RENDER_DEVICE_RESET || event.type == SDL_RENDER_TARGETS_RESET) {
            dropAllTextures();
        } else if (inside_->hidden || !pressesOldPicture(event)) {
            passOn(event, inside_->field, density);
        }
    }
    inside_->measure();
    inside_->showWhereTextGoes(density);
    return !inside_->closed;
}

bool Window::draw() {
    lookForNextPicture();
    if (keepsPicture()) return false;
    inside_->draw();
    // The second time for pictures that are needed in another size as well.
    bool waited = false;
    for (int round = 0; round < 2 && waitForPictures(); ++round) {
        inside_->draw();
        waited = true;
    }
    if (inside_->hidden) inside_->awaitPixels();
    SDL_RenderPresent(inside_->renderer);
    uploadAhead(inside_->renderer);
    if (const std::string& scene = World::instance().activeScene(); inside_->scene != scene) {
        inside_->scene = scene;
        expectOtherPictures();
    }
    dropUnusedTextures();
    return waited;
}

void Window::savePicture(const std::string& path) {
    // Drawn anew: after it was shown, a frame's pixels need not be there any more.
    do inside_->draw();
    while (waitForPictures());
    const int width = static_cast<int>(inside_->pixels.x), height = static_cast<int>(inside_->pixels.y);
    const std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> picture(
        SDL_CreateRGBSurfaceWithFormat(0, width, height, 24, SDL_PIXELFORMAT_RGB24), SDL_FreeSurface);
    SDL_RWops* file = SDL_RWFromFile(path.c_str(), "wb");
    if (!file) fail(path + " cannot be written");
    const bool drawn =
        picture &&
        SDL_RenderReadPixels(inside_->renderer, nullptr, SDL_PIXELFORMAT_RGB24, picture->pixels, picture->pitch) == 0 &&
        IMG_SavePNG_RW(picture.get(), file, false) == 0;
    // A full disk may show only now.
    if (SDL_RWclose(file) != 0 || !drawn) fail(path + " cannot be written");
}

Vec2 Window::screenSize() const {
    return {inside_->field.w, inside_->field.h};
}

bool Window::closed() const {
    return inside_->closed;
}

int Window::drawCalls() const {
    return inside_->painter->drawCalls();
}

void keepPicture(std::function<bool()> ready, double longestSeconds) {
    if (isSeen) awaited.push_back({std::move(ready), monotonicSeconds() + longestSeconds});
}

bool keepsPicture() {
    return !awaited.empty();
}

}  // namespace engine
