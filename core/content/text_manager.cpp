#include "core/content/text_manager.h"

#include "engine/host/clipboard.h"

void TextManager::Copy(const std::string& text) {
    engine::copyToClipboard(text);
}
