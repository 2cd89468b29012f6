/*
 * Builds small node trees, paints them with SDL's software renderer into a surface in memory and
 * compares single pixels by colour. A fixture test adds nodes under one canvas, calls draw() and
 * then reads places with at(), which uses the same mapping that draw() hands to the painter.
 * Pictures come from quarters(), whose shared counter shows whether a file was kept or read again.
 * The world, the textures and the background decoding outlive a test, so TearDown resets the first
 * two and tests that switch decoding on switch it off again. The clipper and the window's field
 * are checked without the fixture.
 */
#include <gtest/gtest.h>

#include <SDL.h>

#include <cmath>
#include <set>

#include "engine/drawing/clipper.h"
#include "engine/drawing/draw_world.h"
#include "engine/drawing/painter.h"
#include "engine/drawing/texture.h"
#include "engine/elements/image.h"
#include "engine/elements/prepared_pictures.h"
#include "engine/elements/skeleton.h"
#include "engine/host/window.h"
#include "engine/scene/canvas.h"
#include "engine/scene/world.h"
#include "tests/support/allocations.h"
#include "tests/support/frames.h"
#include "tests/support/pictures.h"

namespace engine {
namespace {

constexpr int Side = 200;
constexpr std::uint32_t Red = 0xFF0000, Green = 0x00FF00, Blue = 0x0000FF, Ground = 0x000000;

/// Draws into memory; places are given from the centre, y up, one unit per pixel.
class Drawing : public testing::Test {
  protected:
    void SetUp() override {
        World::reset();
        canvas = add("canvas", World::instance().sceneRoot());
        canvas->setSize({Side, Side});
        canvas->add<Canvas>();
    }
    // The order matters: textures are dropped while the renderer they were made for still exists,
    // and the surface goes last because the software renderer draws into it.
    void TearDown() override {
        World::reset();
        dropAllTextures();
        SDL_DestroyRenderer(renderer);
        SDL_FreeSurface(surface);
    }

    static Ref<Node> add(const std::string& name, Node& parent) {
        const Ref<Node> node = Node::make(name);
        node->setParent(&parent);
        return node;
    }
    static Ref<Node> addBlock(Node& parent, std::uint32_t color, Vec2 place, Vec2 size) {
        const Ref<Node> node = add("block", parent);
        node->add<Image>().setColor(Color::hex(color));
        node->setSize(size);
        node->setLocalPosition(place);
        return node;
    }
    /// A picture file whose upper left, upper right, lower left and lower right quarters differ.
    SpritePtr quarters(int side, std::shared_ptr<int> reads = std::make_shared<int>()) {
        const std::string file = makePng(side, side, {0xFF0000, 0x00FF00, 0x0000FF, 0xFFFF00});
        // Both values are captured by copy, so the reader stays usable for as long as the texture
        // lives, and the shared counter goes up by one for each reading of the file.
        const auto read = [file, reads] {
            ++*reads;
            return std::make_shared<const std::string>(file);
        };
        const auto texture = std::make_shared<PictureTexture>("quarters", side, side, read);
        // One unit per pixel: a picture with a side of 40 is also 40 units wide, so slices and
        // sizes in the tests can be compared directly with pixels.
        const auto units = static_cast<float>(side);
        return std::make_shared<Sprite>(Sprite{"quarters", texture, {0, 0, 1, 1}, {units, units}});
    }

    void draw() {
        SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
        SDL_RenderClear(renderer);
        // Maps a place (x, y) to the pixel (100 + x, 100 - y): (-40, 0) is painted at column 60,
        // row 100. at() relies on the same numbers, so both have to change together.
        painter.begin({1, 0, 0, -1, Side / 2, Side / 2});
        drawWorld(painter);
        painter.finish();
        // SDL may hold drawing commands back in a batch. Without the flush the surface could still
        // show the frame before when at() reads it.
        SDL_RenderFlush(renderer);
    }
    // Returns 0xRRGGBB without alpha. There is no bounds check: x may run from -100 to 99 and y
    // from -99 to 100, since y = -100 would already be row 200. The pitch counts bytes, so the row
    // is found through a byte pointer before it is read as 32-bit pixels.
    std::uint32_t at(int x, int y) const {
        const auto* row = static_cast<Uint8*>(surface->pixels) + (Side / 2 - y) * surface->pitch;
        Uint8 r = 0, g = 0, b = 0;
        SDL_GetRGB(reinterpret_cast<const Uint32*>(row)[Side / 2 + x], surface->format, &r, &g, &b);
        return static_cast<std::uint32_t>(r << 16 | g << 8 | b);
    }

    // Members are initialised in the order of their declaration, and each of these three needs the
    // one before it: the renderer draws into the surface, the painter uses the renderer.
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, Side, Side, 32, SDL_PIXELFORMAT_ARGB8888);
    SDL_Renderer* renderer = SDL_CreateSoftwareRenderer(surface);
    Painter painter{renderer};
    Ref<Node> canvas;
};

TEST_F(Drawing, ChildrenAndLaterOnesLieOnTop) {
    const Ref<Node> parent = addBlock(*canvas, Red, {0, 0}, {100, 100});
    // The green child covers x from -50 to 10 and the blue one from -10 to 50. They overlap around
    // 0, where the later one has to win, while -40 belongs to green alone.
    addBlock(*parent, Green, {-20, 0}, {60, 40});
    addBlock(*parent, Blue, {20, 0}, {60, 40});
    addBlock(*canvas, Green, {0, 50}, {20, 20})->setActive(false);
    addBlock(World::instance().sceneRoot(), Green, {0, -90}, {20, 20});
    draw();
    EXPECT_EQ(at(-40, 0), Green);
    EXPECT_EQ(at(0, 0), Blue) << "the later sibling";
    EXPECT_EQ(at(0, 48), Red) << "a hidden one draws nothing";
    EXPECT_EQ(at(0, -90), Ground) << "outside of every canvas nothing is drawn";
}

// A slot with an empty picture shows nothing until the game sets one. The clip has an empty
// picture keyed at time 0, so the first frame after play() already takes the replacement away.
TEST_F(Drawing, TheGameFillsASlotThatHasNoPictureOfItsOwn) {
    auto& skeleton = add("puppet", *canvas)->add<SkeletonGraphic>(readPuppet(R"({"bones": [{"name": "root"}],
        "slots": [{"name": "prize", "bone": "root", "picture": "", "size": [40, 40]}],
        "animations": {"gone": {"length": 1, "slots": {"prize": {"picture": [[0, ""]]}}}}})"));
    const auto seen = [&] {
        draw();
        return at(-10, 10) == Red;
    };
    EXPECT_FALSE(seen());
    skeleton.replaceSlotPicture("prize", quarters(40));
    EXPECT_TRUE(seen());
    skeleton.play("gone", false);
    EXPECT_FALSE(seen()) << "a clip can empty it";
}

TEST_F(Drawing, CanvasesFollowTheirOrderAndTheirCamera) {
    // The one with the higher order is added first. Going by the tree alone, the later green
    // sibling would cover the red block, and the blue one on the canvas itself would cover both.
    const Ref<Node> upper = add("upper", *canvas), lower = add("lower", *canvas);
    upper->add<Canvas>(5);
    lower->add<Canvas>(2);
    addBlock(*upper, Red, {0, 0}, {20, 20});
    addBlock(*lower, Green, {0, 0}, {60, 60});
    addBlock(*canvas, Blue, {0, 0}, {90, 90});
    const Ref<Node> camera = add("camera", *canvas);
    camera->setLocalPosition({30, 10});
    // With its camera at (30, 10) this canvas is shown moved by (-30, -10), so the red block at
    // its origin appears there. The other canvases have no camera set and stay in place.
    upper->get<Canvas>()->camera = camera;
    draw();
    EXPECT_EQ(at(-30, -10), Red) << "what the camera leaves goes the other way";
    EXPECT_EQ(at(0, 0), Green);
    EXPECT_EQ(at(40, 40), Blue);
}

// A radius of 50 on a square of 100 makes the outer clip a circle. The inner one, 60 x 200 and
// turned by a quarter, covers x from -80 to 120 and y from -30 to 30. So (0, 35) lies in the
// circle but above the inner clip, and (-46, 28) lies in the inner clip but about 54 from the
// centre.
TEST_F(Drawing, ClipsCutOneWithinTheOther) {
    const Ref<Node> outer = add("outer", *canvas), inner = add("inner", *outer);
    outer->setSize({100, 100});
    outer->add<ClipArea>(50);
    inner->setSize({60, 200});
    inner->setLocalPosition({20, 0});
    inner->setTurn(90);
    inner->add<ClipArea>();
    addBlock(*inner, Red, {0, 0}, {400, 400});
    draw();
    EXPECT_EQ(at(-40, 0), Red);
    EXPECT_EQ(at(0, 25), Red);
    EXPECT_EQ(at(0, 35), Ground) << "outside of the turned one";
    EXPECT_EQ(at(-46, 28), Ground) << "outside of the round one";
    EXPECT_EQ(at(54, 0), Ground);
}

TEST(Clips, CutTrianglesStillTouch) {
    // Where the line that two halves of a picture share is cut, both must have the very same points.
    const auto cutsOf = [](Clipper& clipper, const Vertex(&half)[3]) {
        std::vector<Vertex> left;
        clipper.cut(half, left);
        std::set<std::pair<float, float>> points;
        // The tolerance only picks out the points on the diagonal. The set then compares their
        // coordinates exactly, because the smallest difference between the halves would leave a
        // gap or an overlap.
        for (const auto& [at, color, uv] : left)
            if (std::abs(at.x - at.y) < .01f) points.emplace(at.x, at.y);
        return points;
    };
    const Vec2 hole[] = {{10, 50}, {60, 5}, {90, 60}, {40, 95}};
    Clipper clipper;
    clipper.push(hole, false);
    // The square slides from 0 to -6.37 in steps of .13, so the same cut is computed from many
    // different starting values and rounds differently.
    for (int place = 0; place < 50; ++place) {
        const float low = static_cast<float>(place) * -.13f, high = low + 110;
        const Vertex a{{low, low}, {}, {}}, b{{high, low}, {}, {}}, c{{high, high}, {}, {}}, d{{low, high}, {}, {}};
        // The two triangles run through their shared edge in opposite directions, from c to a in
        // the first and from a to c in the second. The cut must not depend on that direction.
        EXPECT_EQ(cutsOf(clipper, {a, b, c}), cutsOf(clipper, {a, c, d})) << low;
    }
}

TEST_F(Drawing, AnEmptyClipShowsNothing) {
    const Ref<Node> clip = add("clip", *canvas);
    clip->add<ClipArea>(10);
    addBlock(*clip, Red, {0, 0}, {60, 60});
    // No area at all, no height, and a negative width: each has to hide the whole child, even
    // though its 60 x 60 block covers the place that is read.
    for (const Vec2 size : {Vec2{0, 0}, Vec2{40, 0}, Vec2{-40, 40}}) {
        clip->setSize(size);
        draw();
        EXPECT_EQ(at(10, 10), Ground) << size.x << " x " << size.y;
    }
}

TEST_F(Drawing, PicturesTurnAndMirrorAboutTheirPivot) {
    const Ref<Node> node = add("picture", *canvas);
    node->add<Image>().setSprite(quarters(40));
    node->setSize({40, 40});
    for (const float turn : {0.f, 90.f, 180.f, 270.f, 5.f})
        for (const float mirror : {1.f, -1.f}) {
            node->setTurn(turn);
            node->setScale(Vec2{mirror, 1});
            draw();
            // Takes a place in the picture through the node's own transform to the nearest pixel,
            // so the same four colours are expected for each turn and mirroring. Unturned but
            // mirrored, (-10, 10) is looked for at (10, 10) and still has to be red.
            const auto seenAt = [&](Vec2 place) {
                const Vec2 world = node->toWorld(place);
                return at(static_cast<int>(std::lround(world.x)), static_cast<int>(std::lround(world.y)));
            };
            SCOPED_TRACE(testing::Message() << "turn " << turn << ", mirror " << mirror);
            EXPECT_EQ(seenAt({-10, 10}), 0xFF0000);
            EXPECT_EQ(seenAt({10, 10}), 0x00FF00);
            EXPECT_EQ(seenAt({-10, -10}), 0x0000FF);
            EXPECT_EQ(seenAt({10, -10}), 0xFFFF00);
        }
}

TEST_F(Drawing, FillingsLeaveTheirPart) {
    using Fill = Image::Fill;
    struct Case {
        Fill fill;
        float amount;
        bool fromEnd, upperLeft, upperRight, lowerLeft, lowerRight;
    };
    // A vertical filling grows from the bottom, and amounts outside of 0 to 1 count as the nearer
    // end: 7 fills everything, -1 nothing. A radial one runs clockwise from the top: .4 is 144
    // degrees, which passes the right-hand places at 45 and 135 degrees but not the left-hand ones
    // at 225 and 315.
    const Case cases[] = {{Fill::Horizontal, .5f, false, true, false, true, false},
                          {Fill::Horizontal, .5f, true, false, true, false, true},
                          {Fill::Vertical, .5f, false, false, false, true, true},
                          {Fill::Vertical, 7, false, true, true, true, true},
                          {Fill::Vertical, -1, false, false, false, false, false},
                          {Fill::Radial, .4f, false, false, true, false, true}};
    const Ref<Node> block = addBlock(*canvas, Red, {0, 0}, {100, 100});
    for (const Case& c : cases) {
        SCOPED_TRACE(testing::Message() << "fill " << static_cast<int>(c.fill) << ", amount " << c.amount);
        block->need<Image>().setFill(c.fill, c.amount, c.fromEnd);
        for (const float radius : {0.f, 20.f}) {
            if (radius > 0 && c.fill == Fill::Radial) continue;
            block->need<Image>().setRadius(radius);
            draw();
            EXPECT_EQ(at(-25, 25) == Red, c.upperLeft);
            EXPECT_EQ(at(25, 25) == Red, c.upperRight);
            EXPECT_EQ(at(-25, -25) == Red, c.lowerLeft);
            EXPECT_EQ(at(25, -25) == Red, c.lowerRight);
        }
        // The radius goes back before the next filling is set, so a radial one is never combined
        // with rounded corners on this block.
        block->need<Image>().setRadius(0);
    }
    // .9 is 324 degrees, well past the lower right corner at 135. If the filled shape went
    // straight from one side to the next without that corner, (47, -47) would be missing.
    block->need<Image>().setFill(Fill::Radial, .9f);
    draw();
    EXPECT_EQ(at(47, -47), Red) << "a corner that the ray has passed is whole";
}

TEST_F(Drawing, SlicedPicturesKeepTheirBorders) {
    const Ref<Node> block = addBlock(*canvas, 0xFFFFFF, {0, 0}, {160, 40});
    Image& image = block->need<Image>();
    image.setSprite(quarters(40));
    draw();
    EXPECT_EQ(at(-10, 10), Red) << "stretched as a whole";
    // The right 30 units are fixed: the picture's middle line lies 20 units from the right end.
    image.setSlices(5, 5, 30, 5);
    draw();
    // The block ends at x = 80, so the picture's middle line lies at 80 - 20 = 60, and 55 and 65
    // fall on either side of it. The height equals the picture's, which leaves the line between
    // the upper and lower quarters at 0.
    EXPECT_EQ(at(55, 10), Red);
    EXPECT_EQ(at(65, 10), Green);
    EXPECT_EQ(at(65, -10), 0xFFFF00u);
}

TEST_F(Drawing, APressedCushionTakesItsLabelDown) {
    const Ref<Node> button = addBlock(*canvas, 0xFFFFFF, {0, 0}, {120, 80});
    addBlock(*button, Green, {0, 0}, {20, 20});
    button->need<Image>().setBox({.look = "coral"});
    draw();
    EXPECT_EQ(at(0, 8), Green);
    EXPECT_NE(at(0, -13), Green);
    // Nothing but the box changes here; the label's own position is not touched. It covers y from
    // -10 to 10 at first, and must then have left 8 and reached -13.
    button->need<Image>().setBox({.look = "coral", .pressed = true});
    draw();
    EXPECT_NE(at(0, 8), Green);
    EXPECT_EQ(at(0, -13), Green);
}

TEST_F(Drawing, LargePicturesSurviveTheSoftwareRenderer) {
    // SDL's own triangles would read far outside of a texture of this size.
    const Ref<Node> window = add("window", *canvas);
    window->setSize({150, 150});
    window->add<ClipArea>(20);
    const Ref<Node> block = addBlock(*window, 0xFFFFFF, {0, 0}, {2000, 2000});
    block->need<Image>().setSprite(quarters(2000));
    // A full turn has to look like none. At 5 degrees a place 57 units from the centre shifts by
    // about 5, so the places that are read stay in their quarters.
    for (const float turn : {0.f, 360.f, 5.f}) {
        block->setTurn(turn);
        draw();
        EXPECT_EQ(at(-40, 40), Red);
        EXPECT_EQ(at(40, 40), Green);
        EXPECT_EQ(at(-40, -40), Blue);
        EXPECT_EQ(at(90, 0), Ground);
    }
    block->setTurn(0);
    block->setScale({-1, 1});
    draw();
    EXPECT_EQ(at(-40, 40), Green) << "mirrored";
    // Without the clip area, the edge of the screen is all that limits the block from here on.
    window->removeComponent(window->need<ClipArea>());
    // At 1e38 the block's size of 2000 no longer fits into a float. For the two largest scales the
    // frame just has to come to an end; colours are compared up to 1e6.
    for (const float scale : {1e3f, 1e6f, 1e30f, 1e38f}) {
        block->setScale(scale);
        block->setTurn(5);
        draw();
        if (scale < 1e7f) {
            EXPECT_EQ(at(-40, 40), Red) << "cut to what lies around the screen: " << scale;
        }
    }
}

TEST_F(Drawing, PicturesAreReadWhenSeenAndAgainForANewRenderer) {
    const auto reads = std::make_shared<int>();
    const Ref<Node> window = add("window", *canvas);
    window->setSize({50, 50});
    window->add<ClipArea>();
    // The block covers x from 80 to 120 and the clip ends at 25, so no part of it can be seen and
    // the file must stay unread.
    const Ref<Node> block = addBlock(*window, 0xFFFFFF, {100, 0}, {40, 40});
    block->need<Image>().setSprite(quarters(40, reads));
    draw();
    EXPECT_EQ(*reads, 0) << "it lies outside of what is shown";
    block->setLocalPosition({0, 0});
    draw();
    draw();
    EXPECT_EQ(*reads, 1);
    dropAllTextures();
    draw();
    EXPECT_EQ(*reads, 2);
    block->setActive(false);
    // With the block hidden nothing draws its picture, so these calls let it grow old. The texture
    // object itself lives on in the sprite and can read its file again.
    for (int i = 0; i < 4000; ++i) dropUnusedTextures();
    block->setActive(true);
    draw();
    EXPECT_EQ(*reads, 3) << "dropped when long unused";
    EXPECT_EQ(at(-10, 10), Red);
}

TEST_F(Drawing, PicturesOfALeftSceneAreGivenBackSoon) {
    struct Picture {
        std::shared_ptr<int> reads = std::make_shared<int>();
        Ref<Node> block;
    };
    Picture left, stays;
    for (Picture* picture : {&left, &stays}) {
        picture->block = addBlock(*canvas, 0xFFFFFF, {0, 0}, {40, 40});
        picture->block->need<Image>().setSprite(quarters(40, picture->reads));
    }
    draw();
    dropUnusedTextures();
    left.block->setActive(false);
    expectOtherPictures();
    // Drawing at each hundredth call keeps the second picture in use, while the first goes 400
    // calls without being drawn. That is a tenth of what the test above allows, and after
    // expectOtherPictures() it has to be enough.
    for (int i = 0; i < 400; ++i) {
        if (i % 100 == 0) draw();
        dropUnusedTextures();
    }
    left.block->setActive(true);
    // The picture that stayed lies exactly over the one that returns, yet the returning one is
    // read again: being covered does not spare a picture its reading.
    draw();
    EXPECT_EQ(*left.reads, 2);
    EXPECT_EQ(*stays.reads, 1);
}

TEST_F(Drawing, APictureThatNobodyDrewIsDecodedOnceMore) {
    const auto reads = std::make_shared<int>();
    const SpritePtr sprite = quarters(40, reads);
    const Ref<Node> block = addBlock(*canvas, 0xFFFFFF, {0, 0}, {40, 40});
    block->setActive(false);
    block->need<Image>().setSprite(sprite);
    // This is the first of the two readings, made ahead of any drawing. The block is hidden, so
    // the picture waits in vain, its pixels are given up and the draw below has to read the file a
    // second time.
    ASSERT_TRUE(dynamic_cast<const PictureTexture&>(*sprite->texture).prepare());
    awaitFirstDrawing(sprite->texture);
    for (int i = 0; i < 400; ++i) dropUnusedTextures();
    block->setActive(true);
    draw();
    EXPECT_EQ(*reads, 2);
    EXPECT_EQ(at(-10, 10), Red);
}

TEST_F(Drawing, APictureThatWasReplacedBeforeItsFirstDrawingGoesAtOnce) {
    auto sprite = quarters(100);
    const std::weak_ptr<const Texture> picture = sprite->texture;
    ASSERT_TRUE(dynamic_cast<const PictureTexture&>(*sprite->texture).prepare());
    awaitFirstDrawing(sprite->texture);
    dropUnusedTextures();
    // The sprite still owns the texture here. Once it is gone, a single call has to release
    // whatever the waiting for a first drawing still holds, instead of hundreds as above.
    EXPECT_FALSE(picture.expired());
    sprite = nullptr;
    dropUnusedTextures();
    EXPECT_TRUE(picture.expired());
}

TEST_F(Drawing, WhatSwellsDoesNotWaitForItsNextSize) {
    decodeInBackground(true);
    // Also when it grows by two sizes at once, or again while the one before has just been made.
    for (const std::vector<float>& sizes : {std::vector{2.f}, {4.f}, {2.f, 4.f}}) {
        // Each round gets a new block with a new texture, so no size decoded in an earlier round
        // can help. At scales 1, 2 and 4 the block is 20, 40 and 80 units wide, still below the
        // picture's 100 pixels.
        const Ref<Node> block = addBlock(*canvas, 0xFFFFFF, {0, 0}, {20, 20});
        block->need<Image>().setSprite(quarters(100));
        draw();
        while (waitForPictures()) draw();
        for (const float size : sizes) {
            block->setScale(size);
            draw();
            EXPECT_EQ(at(-5, 5), Red) << size;
            // A false answer means that the frame just drawn had all it needed. The loop below
            // then lets the background work finish before the block grows again.
            EXPECT_FALSE(waitForPictures()) << size;
            while (othersWork()) std::this_thread::yield();
        }
        block->destroy();
    }
    // The switch holds for the whole program, and most tests here expect a picture to be there
    // after a single draw().
    decodeInBackground(false);
}

TEST_F(Drawing, PicturesDecodedElsewhereAppearInTheFrameAfter) {
    addBlock(*canvas, 0xFFFFFF, {0, 0}, {100, 100})->need<Image>().setSprite(quarters(100));
    decodeInBackground(true);
    // This frame asks for the picture, and further ones follow as long as waitForPictures()
    // reports that there was something to wait for.
    draw();
    while (waitForPictures()) draw();
    decodeInBackground(false);
    EXPECT_EQ(at(-20, 20), Red);
    EXPECT_FALSE(waitForPictures()) << "a frame without new pictures never waits";
}

TEST_F(Drawing, NobodyWaitsForPicturesDecodedAhead) {
    const SpritePtr sprite = quarters(100);
    const Ref<Node> block = addBlock(*canvas, 0xFFFFFF, {0, 0}, {100, 100});
    block->need<Image>().setSprite(sprite);
    block->setActive(false);
    decodeInBackground(true);
    preparePictures(*canvas);
    // The deadline turns decoding that gets stuck into a failed test instead of one that hangs.
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    for (int frames = 0; frames < 2 * (Texture::MostHalvings + 1) && std::chrono::steady_clock::now() < end;) {
        uploadAhead(renderer);
        // A round counts only when no other thread is at work, so the loop ends after a number of
        // quiet rounds, two for the whole picture and two for each possible halving, however long
        // the decoding takes.
        frames += !othersWork();
    }
    block->setActive(true);
    draw();
    EXPECT_FALSE(waitForPictures());
    decodeInBackground(false);
    EXPECT_EQ(at(-20, 20), Red);
}

TEST_F(Drawing, AQuietFrameAsksForNoMemory) {
    const Ref<Node> window = add("window", *canvas);
    window->setSize({150, 150});
    window->add<ClipArea>(30);
    addBlock(*window, 0xFFFFFF, {60, 0}, {100, 100})->need<Image>().setSprite(quarters(40));
    addBlock(*window, 0xFFFFFF, {-60, 0}, {100, 80})->need<Image>().setBox({.look = "coral"});
    // The first frames may ask for memory, as pictures are read and buffers grow to their size.
    // What is counted afterwards is a frame that repeats them.
    for (int i = 0; i < 3; ++i) draw();
    const Allocations allocations;
    painter.begin({1, 0, 0, -1, Side / 2, Side / 2});
    drawWorld(painter);
    dropUnusedTextures();
    // Read before finish(), so the promise covers collecting the frame and looking after the
    // textures, but not the final handing over.
    EXPECT_EQ(allocations.count(), 0);
    painter.finish();
}

TEST(WindowShape, ThePhoneShapedFieldLiesInTheMiddle) {
    struct Case {
        Vec2 window;
        Rect field;
    };
    // The field keeps between 1334 and 1700 units of height to 750 of width. A window of 1920 x
    // 1334 is too wide, which leaves (1920 - 750) / 2 = 585 at each side; one of 750 x 2000 is too
    // tall and leaves 150 above and below. The last case shows that the field keeps at least one
    // pixel of width and starts at a whole pixel, 149 instead of 149.5.
    const Case cases[] = {{{750, 1334}, {0, 0, 750, 1334}},   {{750, 1624}, {0, 0, 750, 1624}},
                          {{375, 667}, {0, 0, 375, 667}},     {{1920, 1334}, {585, 0, 750, 1334}},
                          {{750, 2000}, {0, 150, 750, 1700}}, {{300, 1}, {149, 0, 1, 1}}};
    for (const Case& c : cases) {
        const Rect field = fieldIn(c.window);
        EXPECT_FLOAT_EQ(field.x, c.field.x);
        EXPECT_FLOAT_EQ(field.y, c.field.y);
        EXPECT_FLOAT_EQ(field.w, c.field.w);
        EXPECT_FLOAT_EQ(field.h, c.field.h);
    }
    for (float side = 300; side < 2500; side += 7)
        for (const Vec2 window : {Vec2{3000, side}, Vec2{side, 6000}}) {
            const Rect field = fieldIn(window);
            // Multiplied out instead of divided, so whole numbers are compared exactly. Rounding
            // must not leave the range: a window 300 high allows 168.67 of width, and a field of
            // 169 would fail, as 300 * 750 = 225000 is less than 169 * 1334 = 225446.
            EXPECT_GE(field.h * 750, field.w * 1334);
            EXPECT_LE(field.h * 750, field.w * 1700);
        }
}

}  // namespace
}  // namespace engine
