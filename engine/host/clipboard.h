/*
 * Lets other code put text on the system clipboard.
 */
#pragma once

#include <string>

namespace engine {

void copyToClipboard(const std::string& text);

}  // namespace engine
