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
    /// Whether players can log in to social accounts here.
    virtual bool hasSocialAccounts() const { return true; }
    /// Permissions have the phone's names, as "android.permission.RECORD_AUDIO".
    virtual bool isGranted(const std::string& /*permission*/) const { return false; }
    /// Asks the player, if the phone still lets the game ask; answers in a later frame.
    virtual void askFor(const std::string& /*permission*/, std::function<void(Permission)> /*answered*/) {}
    /// Gives the client what the host said; called on the main thread.
    std::function<void(const std::string& json)> receive;

    static HostBridge& instance();
    /// Puts another host in place (a phone's, or a test's); none brings back the stand-in.
    static void setInstance(std::unique_ptr<HostBridge> bridge);
};

/// Stands in for the phone: knows the system's locale and time zone and some goods that a store would have, remembers
/// every message, and never pretends that a log-in or a payment went well.
class LocalHost : public HostBridge {
  public:
    void send(const Message& message) override;
    bool hasSocialAccounts() const override { return false; }
    /// Answers in the next frame.
    void answer(const std::string& json);
    std::vector<Message> sent;
};

}  // namespace engine
