#pragma once

#include <string>

struct SDL_Renderer;
struct SDL_Texture;

namespace engine {

/// White letters on a transparent ground.
struct RunPicture {
    SDL_Texture* texture = nullptr;
    /// Of the picture, in pixels, and how far the letters' start and baseline lie from its lower left corner.
    float width = 0, height = 0, left = 0, baseline = 0;
};

/// How a run of letters is drawn, in pixels. An emoji has one picture for all sizes.
struct RunLook {
    int font = 0;
    bool rightToLeft = false;
    float size = 0;
    int outline = 0;
    friend bool operator==(const RunLook&, const RunLook&) = default;
};

/// All labels share their pictures; those that nobody drew for a while are dropped. None when they cannot be drawn.
const RunPicture* runPicture(SDL_Renderer* renderer, const std::string& letters, const RunLook& look);
/// Before the renderer is destroyed.
void dropTextPictures();

}  // namespace engine
