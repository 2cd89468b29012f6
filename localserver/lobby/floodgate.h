#pragma once

#include <atomic>
#include <cstddef>
#include <functional>
#include <thread>
#include <vector>

namespace localserver {

/// Watches over the memory and the open files of a server's process. The library that takes the lobby's calls keeps
/// whatever a client begins and never ends, like endless headers, and knows no limit for it. So as long as far more is
/// in use than a server ever needs, all connections to these ports end. The game's clients come back by themselves.
class Floodgate {
  public:
    /// Bytes that are in use.
    using Memory = std::function<std::size_t()>;
    static constexpr std::size_t limit = 200 << 20;

    explicit Floodgate(std::vector<int> ports, Memory used = memoryOfProcess);
    ~Floodgate();

  private:
    static std::size_t memoryOfProcess();
    void watch();

    const std::vector<int> ports_;
    const Memory used_;
    std::atomic<bool> stopping_ = false;
    std::thread thread_;
};

}  // namespace localserver
