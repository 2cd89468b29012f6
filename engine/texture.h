#pragma once

#include <memory>
#include <string>

#include "engine/sprite.h"

namespace engine {

/// A texture out of a PNG or JPEG file. Only its size is read at once; throws with a reason when that fails.
/// May be called from every thread; drawing it is the main thread's business.
std::shared_ptr<Texture> makeTexture(std::string name, std::shared_ptr<const std::string> file);

}  // namespace engine
