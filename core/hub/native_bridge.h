#pragma once

#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <string>

#include "engine/host/host_bridge.h"
#include "engine/scene/component.h"

namespace nyFramework {

/// The client's side of the bridge to the phone: messages go out as key, method and texts, and come in as JSON that the
/// handler of its "key" reads. Keys are found whatever their case.
class nyNative final : public engine::Component {
  public:
    using Handler = std::function<void(const nlohmann::json& message)>;

    static void SendToNative(const std::string& key, const std::string& method,
                             const engine::HostBridge::Values& values = {});
    /// One handler for each key, the last one given.
    static void AddListener(const std::string& key, Handler handler);
    /// Takes the key in lower case.
    static void RemoveListener(const std::string& key);
    /// What the phone says. A broken message or a failing handler is logged and does no harm.
    static void SendToGame(const std::string& data);
    static void LogToNative(const std::string& log) { SendToNative("log", log); }
    /// The kind of system whose services the client uses.
    static std::string RunningTime() { return "ANDROID"; }

  protected:
    void created() override;

  private:
    static inline engine::Ref<nyNative> ins;
};

}  // namespace nyFramework
