/*
 * Fetches texts and pictures and brings the results back through the World's mailbox. Web requests
 * go through startTransfer, whose callback runs on the transfers' thread: a picture is checked and
 * prepared there, and the caller's function is posted instead of called. Local files are read
 * through inBackground, which gets back a function that delivers the answer.
 */
#include "engine/files/web_request.h"

#include <SDL.h>

#include <algorithm>
#include <memory>
#include <stdexcept>

#include "engine/drawing/picture_size.h"
#include "engine/drawing/texture.h"
#include "engine/files/transfers.h"
#include "engine/scene/background.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

// 32 and 8 MiB, counted in bytes as they arrive.
constexpr std::size_t LargestText = 32u << 20, LargestPicture = 8u << 20;
// In pixels, for the longer side: 4096 by 10 is refused.
constexpr int LargestSide = 2048;
constexpr std::string_view FileScheme = "file://";

/// Through SDL, because packaged files have no place in the file system on every device.
WebAnswer readFile(const std::string& path) {
    std::size_t size = 0;
    // SDL allocated the buffer, so SDL_free has to release it.
    const std::unique_ptr<void, void (*)(void*)> content(SDL_LoadFile(path.c_str(), &size), SDL_free);
    if (!content) return {.error = SDL_GetError(), .text = {}};
    // With the size given, zero bytes inside the file are kept.
    return {.error = "", .text = std::string(static_cast<const char*>(content.get()), size)};
}

/// Throws with a reason when the file is no picture that can be shown.
SpritePtr readPicture(const std::string& url, std::string file) {
    const PictureSize size = readPictureSize(file);
    if (std::max(size.width, size.height) > LargestSide) throw std::runtime_error("the picture is too large");
    // Shared, so the texture can ask for the bytes repeatedly without a copy; they live as long as
    // its function does.
    const auto bytes = std::make_shared<const std::string>(std::move(file));
    const auto texture = std::make_shared<PictureTexture>(url, size.width, size.height, [bytes] { return bytes; });
    if (!texture->prepare()) throw std::runtime_error("the picture is damaged");
    const Vec2 pixels{static_cast<float>(size.width), static_cast<float>(size.height)};
    // At a density of 2, 200 by 100 pixels give a size of 100 by 50.
    return std::make_shared<Sprite>(Sprite{url, texture, {0, 0, 1, 1}, pixels * (1 / size.density)});
}

}  // namespace

void getText(const std::string& url, std::function<void(const WebAnswer&)> done) {
    startTransfer(
        {url, LargestText, [done = std::move(done), mailbox = World::instance().mailbox()](WebAnswer answer) mutable {
             // Moving done out is possible because a transfer calls its callback only once.
             mailbox->post([done = std::move(done), answer = std::move(answer)] { done(answer); });
         }});
}

void getTextOrFile(const std::string& url, std::function<void(const WebAnswer&)> done) {
    if (!url.starts_with(FileScheme)) return getText(url, std::move(done));
    inBackground([path = url.substr(FileScheme.size()), done = std::move(done)]() mutable -> std::function<void()> {
        // The file is read while this capture is made, so still in the background; the returned
        // function only hands over the answer.
        return [answer = readFile(path), done = std::move(done)] { done(answer); };
    });
}

void getSprite(const std::string& url, std::function<void(SpritePtr, const std::string&)> done) {
    startTransfer({url, LargestPicture,
                   [url, done = std::move(done), mailbox = World::instance().mailbox()](WebAnswer answer) mutable {
                       SpritePtr sprite;
                       try {
                           // An empty error means that the transfer has set the text, so it can be
                           // taken out.
                           if (answer.error.empty()) sprite = readPicture(url, std::move(*answer.text));
                       } catch (const std::exception& error) {
                           // The sprite stays null, and the caller gets this reason with it.
                           answer.error = error.what();
                       }
                       mailbox->post(
                           [done = std::move(done), sprite = std::move(sprite), error = std::move(answer.error)] {
                               if (sprite) awaitFirstDrawing(sprite->texture);  // many are for panels nobody opens
                               done(sprite, error);
                           });
                   }});
}

}  // namespace engine
