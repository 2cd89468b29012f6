#pragma once

#include <mutex>
#include <optional>
#include <string>
#include <vector>

namespace localserver {

/// How a server can fail its clients. Tests order it; in play nothing of this happens.
struct Fault {
    enum class How {
        late,   // answers `amount` milliseconds later
        never,  // does not answer at all
        code,   // answers with the result code `amount` and does nothing
        cut,    // the answer ends in its middle
        drop,   // the connection or call breaks
    };
    std::string on;  // an rpc's or socket command's name: "SignIn", "KHeartbeatReport"
    How how = How::never;
    int amount = 0;
    int times = 1;
};

class Faults {
  public:
    void order(Fault fault) {
        const std::lock_guard lock(mutex_);
        faults_.push_back(std::move(fault));
    }
    void clear() {
        const std::lock_guard lock(mutex_);
        faults_.clear();
    }
    /// What is to go wrong this time.
    std::optional<Fault> take(const std::string& name) {
        const std::lock_guard lock(mutex_);
        for (Fault& fault : faults_) {
            if (fault.on != name || fault.times <= 0) continue;
            --fault.times;
            return fault;
        }
        return std::nullopt;
    }

  private:
    std::mutex mutex_;
    std::vector<Fault> faults_;
};

}  // namespace localserver
