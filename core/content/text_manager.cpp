/*
 * Hands the text unchanged to the device and keeps nothing itself.
 */
#include "core/content/text_manager.h"

#include "engine/host/device.h"

void TextManager::Copy(const std::string& text) {
    engine::Device::copyText(text);
}
