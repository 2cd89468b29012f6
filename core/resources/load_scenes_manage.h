#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/scene/component.h"
#include "engine/scene/node.h"

/// A second way to change scenes: they stay loaded beside each other, and only one shows its canvas.
class LoadScenesManage {
  public:
    using Finish = std::function<void(bool)>;

    static inline std::string scene_anme = "Entrance";
    /// Players of the match whose canvas is registered next.
    static inline int pCout = 0;
    static inline std::map<std::string, engine::Ref<engine::Node>> CanvasList;

    /// The first canvas of a name stays, as long as it lives.
    static void AddCanvas(const std::string& name, engine::Node& canvas);
    /// Shows a scene that is loaded, or loads it beside the others. The running one's canvas, if given, is kept as
    /// `oldname`.
    static void LoadScene(const std::string& name, Finish finish, const std::string& oldname = "",
                          engine::Node* canvas = nullptr);
    static void QuitProject();
};

/// On a scene's canvas: registers it under its scene's name.
class CanvasManage final : public engine::Component {
  public:
    std::unique_ptr<engine::Component> copy() const override { return std::make_unique<CanvasManage>(); }

  protected:
    void created() override;
};
