#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/component.h"

namespace nyFramework {

/// Marks a scene object with a type and some values, and tells the type's listeners of its life. They need not be
/// attached to anything, and may speak to all living components of the type at once.
class ny_Behaviour final : public engine::Component {
  public:
    using Listener = std::function<void(ny_Behaviour&)>;

    explicit ny_Behaviour(std::string type = "", std::vector<std::string> values = {})
        : mType(std::move(type)), mValue(std::move(values)) {}
    ~ny_Behaviour() override;

    /// One listener for each type and event, the last one given. Life events are "Awake", "Start", "Enable", "Disable"
    /// and "Destroy".
    static void AddListener(const std::string& mType, const std::string& event, Listener listener);
    static void AwakeListener(const std::string& type, Listener listener) { AddListener(type, "Awake", listener); }
    static void StartListener(const std::string& type, Listener listener) { AddListener(type, "Start", listener); }
    static void EnableListener(const std::string& type, Listener listener) { AddListener(type, "Enable", listener); }
    static void DisableListener(const std::string& type, Listener listener) { AddListener(type, "Disable", listener); }
    static void DestroyListener(const std::string& type, Listener listener) { AddListener(type, "Destroy", listener); }
    static void RemoveListener(const std::string& mType);
    static void RemoveListener(const std::string& mType, const std::string& event);

    static void CallEvent(ny_Behaviour& component, const std::string& event);
    /// Runs the listener once for each living component of the type.
    static void CallEvent(const std::string& mType, const std::string& event);

    std::unique_ptr<engine::Component> copy() const override { return std::make_unique<ny_Behaviour>(mType, mValue); }

    const std::string mType;
    std::vector<std::string> mValue;

  protected:
    void created() override;
    void start() override { CallEvent(*this, "Start"); }
    void enabled() override { CallEvent(*this, "Enable"); }
    void disabled() override { CallEvent(*this, "Disable"); }
    void destroyed() override;

  private:
    struct Tables;
    static Tables& tables();
    void forget();
};

}  // namespace nyFramework
