#pragma once

#include <string>

#include "engine/scene/node.h"
#include "tools/viewer/options.h"

namespace viewer {

/// Everything that widgets need of a running client, on a canvas of its own. Before the window opens.
class ClientWorld {
  public:
    explicit ClientWorld(const Options& options);
    ~ClientWorld();
    ClientWorld(const ClientWorld&) = delete;
    ClientWorld& operator=(const ClientWorld&) = delete;

    /// Made when the window is there.
    static engine::Node& makeCanvas();
    static void runFor(float seconds);
};

/// A file of the project.
std::string readFile(const std::string& path);

}  // namespace viewer
