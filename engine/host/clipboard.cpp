/*
 * Hands text to the system clipboard through SDL.
 */
#include "engine/host/clipboard.h"

#include <SDL.h>

void engine::copyToClipboard(const std::string& text) {
    SDL_SetClipboardText(text.c_str());
}
