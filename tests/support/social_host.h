#pragma once

#include "engine/host/host_bridge.h"

/// A phone whose player has social accounts, for as long as a test needs it.
class SocialHost {
  public:
    SocialHost() { engine::HostBridge::setInstance(std::make_unique<Phone>()); }
    ~SocialHost() { engine::HostBridge::setInstance(nullptr); }
    SocialHost(const SocialHost&) = delete;
    SocialHost& operator=(const SocialHost&) = delete;

  private:
    struct Phone final : engine::SilentHost {
        void send(const Message& message) override {
            SilentHost::send(message);
            if (message.method == "login")
                answer(R"({"key": ")" + message.key +
                       R"(", "method": "login", "userid": "7", "id": 7, "token": "social"})");
        }
    };
};
