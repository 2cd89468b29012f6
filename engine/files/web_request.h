#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/drawing/sprite.h"

namespace engine {

struct WebAnswer {
    /// Empty when the request succeeded; every status other than 2xx is a failure.
    std::string error;
    /// None when nothing arrived; an empty text is a text.
    std::optional<std::string> text{};
    long status = 0;
};

/// Only http and https, redirects included. Answers arrive in a later frame, on the main thread.
void getText(const std::string& url, std::function<void(const WebAnswer&)> done);
/// The same, but also "file://" addresses.
void getTextOrFile(const std::string& url, std::function<void(const WebAnswer&)> done);
/// A picture whose pixels are units; none with a reason when it is missing, too large or no picture.
void getSprite(const std::string& url, std::function<void(SpritePtr, const std::string& error)> done);

}  // namespace engine
