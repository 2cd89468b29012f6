#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace engine {

/// What the player says when the phone asks whether the game may use something.
enum class Permission { Granted, Denied, NeverAskAgain };

/// The phone's native side. Messages go out as key, method and values, and come back as JSON texts.
class HostBridge {
  public:
    using Values = std::map<std::string, std::string>;
    struct Message {
        std::string key, method;
        Values values;
    };

    virtual ~HostBridge() = default;
    virtual void send(const Message& message) = 0;
    /// Permissions have the phone's names, as "android.permission.RECORD_AUDIO".
    virtual bool isGranted(const std::string& /*permission*/) const { return false; }
    /// Asks the player, if the phone still lets the game ask; answers in a later frame.
    virtual void askFor(const std::string& /*permission*/, std::function<void(Permission)> /*answered*/) {}
    /// Gives the client what the host said; called on the main thread.
    std::function<void(const std::string& json)> receive;

    static HostBridge& instance();
    /// Puts another host in place; none brings back the silent one.
    static void setInstance(std::unique_ptr<HostBridge> bridge);
};

/// Where there is no phone, as in tests: remembers every message and keeps silent, but for the system's locale and time
/// zone, without which no client starts.
class SilentHost : public HostBridge {
  public:
    void send(const Message& message) override;
    /// Answers in the next frame.
    void answer(const std::string& json);
    std::vector<Message> sent;
};

}  // namespace engine
