#pragma once

#include <map>

#include "desktop/store.h"
#include "engine/host/host_bridge.h"

/// Plays the phone on a desktop, in the game's own window. What it sells, shows and knows comes from the local server;
/// nothing here counts as done before that server has said so.
class DesktopPhone final : public engine::HostBridge {
  public:
    /// `inviter`: the code of the friend by whose link the game was installed, or "".
    explicit DesktopPhone(std::string inviter);

    void send(const Message& message) override;
    bool isGranted(const std::string& permission) const override;
    void askFor(const std::string& permission, std::function<void(engine::Permission)> answered) override;

  private:
    using Service = std::function<void(const Message& message)>;

    Store store_;
    std::string inviter_;
    /// By key and method; "" as method takes all of the key.
    std::map<std::pair<std::string, std::string>, Service> services_;
};
