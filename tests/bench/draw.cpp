// A scene of 300 nodes through the engine, and the same quads with bare SDL: how much does the engine add?
#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <fstream>
#include <iterator>
#include <vector>

#include "engine/drawing/draw_world.h"
#include "engine/drawing/font_set.h"
#include "engine/drawing/painter.h"
#include "engine/drawing/text_pictures.h"
#include "engine/drawing/texture.h"
#include "engine/elements/image.h"
#include "engine/elements/text.h"
#include "engine/files/template.h"
#include "engine/scene/canvas.h"
#include "engine/scene/world.h"
#include "tests/support/pictures.h"

using namespace engine;

namespace {

// One canvas, 119 groups, 150 pictures and 30 texts make the 300 nodes.
constexpr int Groups = 119, Pictures = 150, Texts = 30, Moving = 49, Frames = 300;
constexpr float PictureSize = 96, FontSize = 30;
constexpr Vec2 Screen{750, 1334};

// A grid of 7 columns and 12 rows, 104 apart, around the centre of the screen with y upwards.
// Index 8 is in column 1 and row 1, at (-208, -468). Index 84 begins again at the first place, so
// later pictures lie over earlier ones.
Vec2 placeOf(int index, int frame) {
    const Vec2 place{static_cast<float>(index % 7) * 104 - 312, static_cast<float>(index / 7 % 12) * 104 - 572};
    // The offset depends on nothing but frame and index, so both ways of drawing put a picture at
    // the same place in the same frame.
    return index < Moving ? place + Vec2{0, 20 * std::sin(static_cast<float>(frame + index) * .1f)} : place;
}

// All 25 sprites share one page. They begin .2 of it apart, which is 204.8 pixels, and are 192
// pixels wide, so neighbours do not touch; drawn at 96 they shrink to half.
std::vector<SpritePtr> makeSprites() {
    const auto file = std::make_shared<const std::string>(makePng(1024, 1024));
    // The callback holds the file's bytes, so they live for as long as the texture can ask for
    // them.
    const auto page = std::make_shared<PictureTexture>("page", 1024, 1024, [file] { return file; });
    std::vector<SpritePtr> sprites;
    for (int i = 0; i < 25; ++i) {
        const Rect uv{static_cast<float>(i % 5) * .2f, static_cast<float>(i / 5) * .2f, .1875f, .1875f};
        sprites.push_back(std::make_shared<Sprite>(Sprite{"tile", page, uv, {PictureSize, PictureSize}}));
    }
    return sprites;
}

// The constructor hangs the whole tree under the world's root. Its body already uses the sprites,
// which are ready by then because members are initialised first.
struct Scene {
    std::vector<SpritePtr> sprites = makeSprites();
    std::vector<Ref<Node>> pictures;

    Scene() {
        const Ref<Node> canvas = Node::make("Canvas");
        canvas->setParent(&World::instance().sceneRoot());
        canvas->add<Canvas>();
        std::vector<Ref<Node>> groups;
        for (int i = 0; i < Groups; ++i) {
            groups.push_back(Node::make("group"));
            groups.back()->setParent(canvas.get());
        }
        for (int i = 0; i < Pictures; ++i) {
            pictures.push_back(Node::make("picture"));
            // With more pictures than groups the count wraps: groups 0 to 30 get two pictures, the
            // others one.
            pictures.back()->setParent(groups[static_cast<std::size_t>(i % Groups)].get());
            pictures.back()->add<Image>().setSprite(sprites[static_cast<std::size_t>(i) % sprites.size()]);
            pictures.back()->setSize({PictureSize, PictureSize});
            pictures.back()->setLocalPosition(placeOf(i, 0));
        }
        for (int i = 0; i < Texts; ++i) {
            const Ref<Node> text = Node::make("text");
            text->setParent(canvas.get());
            text->add<Text>().setStyle({.font = FontSize, .outline = {}, .shadow = {}});
            text->need<Text>().setText(std::to_string(1000 + i));
            // Frame 0 is used here and in drawBare alike, so the texts stand still in both.
            text->setLocalPosition(placeOf(i * 3, 0));
        }
    }
};

void drawWithEngine(Scene& scene, Painter& painter, int frame) {
    for (int i = 0; i < Moving; ++i) scene.pictures[static_cast<std::size_t>(i)]->setLocalPosition(placeOf(i, frame));
    // The world advances by a sixtieth of a second however long the frame really took, so slow and
    // fast renderers show the same frames.
    World::instance().step(1 / 60.f);
    // Moves the origin to the middle of the screen and turns y upwards: the point (0, 100) lands
    // at (375, 567).
    painter.begin({1, 0, 0, -1, Screen.x / 2, Screen.y / 2});
    drawWorld(painter);
    painter.finish();
}

void drawBare(const Scene& scene, SDL_Renderer* renderer, int frame) {
    // Does by hand what the painter's matrix does, and goes from the centre to the upper left
    // corner that SDL expects: a picture of 96 at (0, 0) begins at (327, 619).
    const auto copy = [&](SDL_Texture* texture, const SDL_Rect* part, Vec2 center, Vec2 size) {
        const SDL_FRect place{Screen.x / 2 + center.x - size.x / 2, Screen.y / 2 - center.y - size.y / 2, size.x,
                              size.y};
        SDL_RenderCopyF(renderer, texture, part, &place);
    };
    for (int i = 0; i < Pictures; ++i) {
        const Sprite& sprite = *scene.sprites[static_cast<std::size_t>(i) % scene.sprites.size()];
        // SDL wants whole pixels, so 204.8 is cut to 204.
        const SDL_Rect part{static_cast<int>(sprite.uv.x * 1024), static_cast<int>(sprite.uv.y * 1024), 192, 192};
        copy(sprite.texture->use(renderer, false), &part, placeOf(i, frame), {PictureSize, PictureSize});
    }
    for (int i = 0; i < Texts; ++i) {
        // Without a source part the whole texture is copied, stretched to the width and height
        // that the picture states.
        const RunPicture* text = runPicture(renderer, std::to_string(1000 + i), {.size = FontSize});
        copy(text->texture, nullptr, placeOf(i * 3, 0), {text->width, text->height});
    }
}

/// Milliseconds of one frame until its last pixel stands. Cut off to a single one, it tells what everything but the
/// filling of pixels takes.
template <class Draw>
double measure(SDL_Renderer* renderer, bool filled, Draw draw) {
    const SDL_Rect corner{0, 0, 1, 1};
    const auto start = std::chrono::steady_clock::now();
    // Set for each frame, because both modes share one renderer and a null rectangle has to lift
    // the clip of an earlier call.
    SDL_RenderSetClipRect(renderer, filled ? nullptr : &corner);
    SDL_RenderClear(renderer);
    draw();
    // A graphics driver draws when it likes, unless somebody asks for a pixel.
    Uint32 pixel = 0;
    // The reading has to come before the present, after which SDL no longer promises what the back
    // buffer holds.
    SDL_RenderReadPixels(renderer, &corner, SDL_PIXELFORMAT_RGBA32, &pixel, sizeof pixel);
    SDL_RenderPresent(renderer);
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// The median, so that a few slow frames, such as the first, do not shift the result. It reorders
// the caller's vector, which must not be empty; of 300 times it takes the one at index 150.
double middleOf(std::vector<double>& times) {
    const auto middle = times.begin() + static_cast<std::ptrdiff_t>(times.size() / 2);
    std::nth_element(times.begin(), middle, times.end());
    return *middle;
}

// Prints two lines for one kind of renderer, with and without the filling of pixels, and none if
// SDL cannot make such a renderer.
void compare(Uint32 kind) {
    SDL_Window* window = SDL_CreateWindow("", 0, 0, static_cast<int>(Screen.x), static_cast<int>(Screen.y), 0);
    SDL_Renderer* renderer = SDL_CreateRenderer(window, -1, kind);
    if (!renderer) return;
    SDL_RendererInfo info;
    SDL_GetRendererInfo(renderer, &info);
    {
        // The inner block ends the scene and the painter before the renderer they draw with is
        // destroyed.
        Scene scene;
        Painter painter(renderer);
        for (const bool filled : {true, false}) {
            // By turns, so that whatever else keeps the machine busy slows both.
            std::vector<double> engineTimes, bareTimes;
            for (int frame = 0; frame < Frames; ++frame) {
                engineTimes.push_back(measure(renderer, filled, [&] { drawWithEngine(scene, painter, frame); }));
                bareTimes.push_back(measure(renderer, filled, [&] { drawBare(scene, renderer, frame); }));
            }
            const double ours = middleOf(engineTimes), bare = middleOf(bareTimes);
            std::printf("%-10s %-14s engine %.3f ms, bare SDL %.3f ms, ratio %.2f, %d draw calls\n", info.name,
                        filled ? "" : "without pixels", ours, bare, ours / bare, painter.drawCalls());
        }
        // The nodes hang under the one shared world; left there, they would be stepped and drawn
        // along with the scene of the next call.
        World::reset();
    }
    // SDL textures belong to their renderer, so they are let go while it still exists.
    dropAllTextures();
    SDL_DestroyRenderer(renderer);
    SDL_DestroyWindow(window);
}

/// A screen of 400 nodes has to be made within one frame, which lasts 16 ms.
void measureTemplate() {
    // Each of the 100 rows is a node with a button, an image and a text, which gives the 400.
    std::string xml = R"(<screen name="large">)";
    for (int i = 0; i < 100; ++i)
        xml += R"(<node name="row" size="600 80"><button name="bg" anchor="fill" box="cream"/>)"
               R"(<image name="icon" anchor="left" at="40 0" size="60 60" color="#F4516C"/>)"
               R"(<text name="Text" size="300 40" text="Mia has sent you a gift"/></node>)";
    // Reading the XML happens before the clock starts, so the time is that of making the nodes
    // alone.
    const TemplatePtr screen = Template::read("large", xml + "</screen>");
    const auto start = std::chrono::steady_clock::now();
    screen->make();
    const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
    std::printf("template   400 nodes made in %.2f ms\n", time.count());
    World::reset();
}

}  // namespace

int main() {
    // SDL picks its video driver in SDL_Init, so the hint has to come before it.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    if (SDL_Init(SDL_INIT_VIDEO) != 0) return 1;
    std::ifstream font("/usr/share/fonts/truetype/quicksand/Quicksand-Bold.ttf", std::ios::binary);
    // The font is added before anything below makes or draws a text.
    FontSet::instance().add(
        "Quicksand-Bold.ttf",
        std::make_shared<const std::string>(std::istreambuf_iterator<char>(font), std::istreambuf_iterator<char>()));
    measureTemplate();
    compare(SDL_RENDERER_SOFTWARE);
    // With no flags SDL chooses the renderer itself and prefers an accelerated one.
    compare(0);
    SDL_Quit();
}
