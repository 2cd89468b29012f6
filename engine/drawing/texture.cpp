/*
 * Decodes pictures into pixels, on the calling thread or on others, makes textures of them with
 * the renderer, and destroys those that go unused. Decoded pixels wait in decoding_, which has one
 * place for the coloured and one for the grey picture, until use or uploadAhead lets take move
 * them into sizes_. A background job touches its own Decoding and the shared Waiting, not the
 * picture itself. Ages are counted in frames by the counter that dropUnusedTextures advances, so
 * that has to run once per frame. Two of the static lists keep their pictures alive;
 * decodedTextures holds bare pointers, which the destructor takes out.
 */
#include "engine/drawing/texture.h"

#include <SDL.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <utility>
#include <vector>

#include "engine/base/guarded.h"
#include "engine/drawing/pixels.h"
#include "engine/drawing/text_pictures.h"
#include "engine/scene/background.h"

namespace engine {
namespace {

// Both are counted in frames, not in time: 3600 and 300, which is a minute and five seconds at 60
// frames a second.
constexpr std::uint64_t FramesUnused = 60 * 60, FramesToArrive = 5 * 60;
// A screen that comes late is better than one with holes.
constexpr auto LongestWait = std::chrono::seconds(1);

std::uint64_t frame = 0, sceneBegan = 0;

std::vector<const PictureTexture*>& decodedTextures() {
    static std::vector<const PictureTexture*> all;
    return all;
}

/// Pictures that nobody has needed yet.
std::vector<std::shared_ptr<const PictureTexture>>& decodedAhead() {
    static std::vector<std::shared_ptr<const PictureTexture>> all;
    return all;
}

/// Pictures that came ready for drawing, since when.
struct Undrawn {
    std::shared_ptr<const PictureTexture> texture;
    std::uint64_t since;
};

std::vector<Undrawn>& undrawnTextures() {
    static std::vector<Undrawn> all;
    return all;
}

/// What is being decoded on other threads.
struct Waiting {
    std::mutex lock;
    std::condition_variable changed;
    // Counts the jobs on other threads, whichever picture they are for; read and changed under the
    // lock.
    int running = 0;
};

Waiting& waiting() {
    // Never destroyed: at the program's end a thread may still come back with a picture.
    static Waiting& instance = *new Waiting;
    return instance;
}

bool anybodyDraws = false, background = false, anyMissing = false;

}  // namespace

struct PictureTexture::Decoding {
    // The index is the number of halvings, as in sizes_; a size that wasn't made or has been taken
    // is null.
    std::vector<Pixels> sizes;
    // Set after sizes is filled, so a thread that sees true may read them without the lock.
    std::atomic<bool> done = false;
    bool awaited = false;  // by somebody who wants to draw it
};

PictureTexture::PictureTexture(std::string name, int width, int height, Read read)
    : name_(std::move(name)), width_(width), height_(height), read_(std::move(read)) {}

PictureTexture::~PictureTexture() {
    // One that was never drawn may end on another thread, where the list is out of reach.
    if (drop([](const Sized&) { return true; })) std::erase(decodedTextures(), this);
}

// Needs no renderer: the pixels stay in decoding_ until the first use makes textures of them.
bool PictureTexture::prepare() const {
    decoding_[false] = decode(false, 0, false);
    return !decoding_[false]->sizes.empty();
}

SDL_Texture* PictureTexture::use(SDL_Renderer* renderer, bool grey, int halvings) const {
    halvings = std::clamp(halvings, 0, MostHalvings);
    prepared_ = false;
    Sized& wanted = sizes_[grey][static_cast<std::size_t>(halvings)];
    wanted.lastUse = frame;
    if (wanted.texture || broken_) return wanted.texture;
    std::shared_ptr<Decoding>& decoding = decoding_[grey];
    if (!decoding) decoding = decode(grey, halvings, background);
    // Begun ahead, on another thread.
    if (!background) awaitDecoding(*decoding);
    // Read once, because the job may finish at any moment: the code below relies on decoding being
    // still there exactly when this is false.
    const bool done = decoding->done;
    if (done) {
        take(*decoding, renderer, grey, MostHalvings + 1);
        decoding.reset();
    }
    // Something that swells need not wait for its next size: meanwhile a smaller one will do.
    const auto smaller = std::find_if(sizes_[grey].begin() + halvings, sizes_[grey].end(),
                                      [](const Sized& size) { return size.texture != nullptr; });
    if (smaller != sizes_[grey].end()) return smaller->texture;
    // A decoding asks for another drawing of the frame only the first time it is missed; otherwise
    // one slow picture would hold up every frame until it came.
    if (!done && !std::exchange(decoding->awaited, true)) anyMissing = true;
    return nullptr;
}

/// Since decoding is the slow part, all sizes from the first wanted one on are made together.
std::shared_ptr<PictureTexture::Decoding> PictureTexture::decode(bool grey, int first, bool elsewhere) const {
    const auto decoding = std::make_shared<Decoding>();
    // Name and reader are copied, and the Decoding is shared, so the job can finish even if the
    // picture is destroyed meanwhile.
    const auto run = [decoding, name = name_, read = read_, grey, first] {
        const std::shared_ptr<const std::string> file = read();
        decoding->sizes = decodeSizes(name, file ? *file : "", grey, first, MostHalvings);
    };
    if (!elsewhere) {
        run();
        decoding->done = true;
        return decoding;
    }
    {
        std::lock_guard guard(waiting().lock);
        ++waiting().running;
    }
    inBackground([run, decoding]() -> std::function<void()> {
        guarded(run);
        decoding->done = true;
        {
            // Taking the lock after done is set keeps the wake-up from being lost: a waiter has
            // either seen done already or is asleep when notify_all comes.
            std::lock_guard guard(waiting().lock);
            --waiting().running;
        }
        waiting().changed.notify_all();
        return nullptr;
    });
    return decoding;
}

void PictureTexture::awaitDecoding(const Decoding& decoding) {
    std::unique_lock guard(waiting().lock);
    waiting().changed.wait(guard, [&] { return decoding.done.load(); });
}

bool PictureTexture::take(Decoding& decoding, SDL_Renderer* renderer, bool grey, int most) const {
    // The vector keeps its length while its sizes are taken out one by one, so a second call for
    // the rest doesn't mistake the picture for a broken one.
    broken_ = decoding.sizes.empty();
    for (std::size_t i = 0; i < decoding.sizes.size() && most > 0; ++i) {
        Sized& size = sizes_[grey][i];
        // Moves the surface out, so it is freed at the end of this round, even when the size has a
        // texture already. Such a size doesn't count towards most.
        const Pixels pixels = std::exchange(decoding.sizes[i], Pixels(nullptr, SDL_FreeSurface));
        if (size.texture || !pixels) continue;
        --most;
        size = {SDL_CreateTextureFromSurface(renderer, pixels.get()), frame};
        if (!size.texture) continue;
        SDL_SetTextureBlendMode(size.texture, SDL_BLENDMODE_BLEND);
        SDL_SetTextureScaleMode(size.texture, SDL_ScaleModeLinear);
    }
    std::vector<const PictureTexture*>& all = decodedTextures();
    if (!broken_ && std::find(all.begin(), all.end(), this) == all.end()) all.push_back(this);
    return std::ranges::none_of(decoding.sizes, [](const Pixels& pixels) { return pixels != nullptr; });
}

void awaitFirstDrawing(const std::shared_ptr<Texture>& picture) {
    if (auto texture = std::dynamic_pointer_cast<const PictureTexture>(picture))
        undrawnTextures().push_back({std::move(texture), frame});
}

void decodeAhead(const std::shared_ptr<Texture>& picture) {
    const auto texture = std::dynamic_pointer_cast<const PictureTexture>(picture);
    if (!texture || !anybodyDraws) return;
    texture->prepared_ = true;
    // One size with a texture is enough, since use can put up with a smaller one; a decoding under
    // way or a damaged file also makes a new start pointless.
    bool ready = texture->broken_ || texture->decoding_[false];
    for (auto& size : texture->sizes_[false]) {
        size.lastUse = frame;
        ready = ready || size.texture;
    }
    if (ready) return;
    texture->decoding_[false] = texture->decode(false, 0, true);
    decodedAhead().push_back(texture);
}

void uploadAhead(SDL_Renderer* renderer) {
    for (std::size_t i = 0; i < decodedAhead().size(); ++i) {
        const PictureTexture& texture = *decodedAhead()[i];
        std::shared_ptr<PictureTexture::Decoding>& decoding = texture.decoding_[false];
        // One that is still being decoded doesn't hold up those behind it in the list.
        if (decoding && !decoding->done) continue;
        // It may have been drawn since.
        const bool complete = !decoding || texture.take(*decoding, renderer, false, 1);
        if (!complete) return;
        // The reference points into the picture, which the erase below may destroy, so the reset
        // comes first and nothing is touched afterwards.
        decoding.reset();
        decodedAhead().erase(decodedAhead().begin() + static_cast<std::ptrdiff_t>(i));
        return;
    }
}

void decodeInBackground(bool inBackground) {
    anybodyDraws = true;
    background = inBackground;
}

bool waitForPictures() {
    if (!std::exchange(anyMissing, false)) return false;
    std::unique_lock guard(waiting().lock);
    // Waits for all running jobs, not just the missed pictures, so that the repeated frame shows
    // as many as possible; after a second it goes on regardless.
    waiting().changed.wait_for(guard, LongestWait, [] { return waiting().running == 0; });
    return true;
}

/// Whether anything had been decoded.
template <class Which>
bool PictureTexture::drop(Which which) const {
    // Tells what was there before, not what remains: a picture that loses its last texture now
    // still gives true, and leaves decodedTextures at the next call.
    bool any = false;
    for (auto& sizes : sizes_)
        for (Sized& size : sizes) {
            if (!size.texture) continue;
            any = true;
            if (!which(size)) continue;
            SDL_DestroyTexture(size.texture);
            size.texture = nullptr;
        }
    return any;
}

void expectOtherPictures() {
    sceneBegan = frame;
}

void dropUnusedTextures() {
    ++frame;
    std::erase_if(undrawnTextures(), [](const Undrawn& undrawn) {
        // Nobody else has it any more, so nobody will ever draw it.
        if (undrawn.texture.use_count() == 1) return true;
        if (frame - undrawn.since < FramesToArrive) return false;
        std::shared_ptr<PictureTexture::Decoding>& decoding = undrawn.texture->decoding_[false];
        // Frees pixels that nobody asked for in time; use decodes them again if it needs them
        // after all.
        if (decoding && !decoding->awaited) decoding.reset();
        return true;
    });
    // True in a single frame for each scene, so this stricter clearing happens once.
    const bool arrived = frame == sceneBegan + FramesToArrive;
    std::erase_if(decodedTextures(), [&](const PictureTexture* texture) {
        // What was made ready while the new scene loaded is still waiting to be seen.
        const std::uint64_t loading = texture->prepared_ ? FramesToArrive : 0;
        // With a scene begun at frame 1000, this happens at 1300: a size last used at 999 goes,
        // but a prepared one from 800 counts as 1100 and stays.
        return !texture->drop([&](const auto& size) {
            return frame - size.lastUse > FramesUnused || (arrived && size.lastUse + loading < sceneBegan);
        });
    });
}

void dropAllTextures() {
    // These lists go first: clearing them may destroy pictures, whose destructors erase from
    // decodedTextures, and that must not happen during the loop over it.
    decodedAhead().clear();
    undrawnTextures().clear();
    for (const PictureTexture* texture : decodedTextures()) texture->drop([](const auto&) { return true; });
    decodedTextures().clear();
    dropTextPictures();
}

}  // namespace engine
