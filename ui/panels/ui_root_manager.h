#pragma once

#include <array>
#include <map>
#include <span>
#include <string>

#include "engine/scene/component.h"
#include "engine/scene/node.h"

/// Keeps the layers on which panels lie: one canvas each, below the scene's "UIRootCanvas". Lives for the whole run.
class UIRootManager final : public engine::Component {
  public:
    /// Compared by address: every layer exists once, in UILayers.
    struct LayerObj {
        std::string lName;
        /// Higher ones lie on top.
        int lLayer;
        LayerObj(std::string name, int layer) : lName(std::move(name)), lLayer(layer) {}
        LayerObj(const LayerObj&) = delete;
    };

    /// Throws when there is none.
    static UIRootManager& Instance();

    void CreateLayer(const LayerObj& layer);
    void CreateLayers(std::span<const LayerObj* const> layers);
    /// None when the layer was never created or its scene is gone.
    engine::Node* GetLayer(const LayerObj& layer) const;

  protected:
    void created() override;

  private:
    engine::Ref<engine::Node> CreatSubRoot(const std::string& name, int order);

    static inline engine::Ref<UIRootManager> _instance;
    std::map<const LayerObj*, engine::Ref<engine::Node>> _layerDict;
    engine::Ref<engine::Node> _tranUIRoot;
};

/// All layers, from the lowest to the highest.
namespace UILayers {

using Layer = const UIRootManager::LayerObj;

inline Layer Layer0{"Layer0", 10};  ///< the lobby's tabs
inline Layer Layer1{"Layer1", 20};  ///< the lobby's frame
inline Layer Layer2{"Layer2", 30};  ///< screens of their own
inline Layer Layer3{"Layer3", 40};  ///< dialogs
inline Layer Layer4{"Layer4", 50};  ///< popups
inline Layer LGameBG{"game_bg", 100};
inline Layer LGameBG_effect{"game_bg_effect", 110};
inline Layer LGame_effect{"game_effect", 120};
inline Layer LGameUI{"game_ui", 130};
inline Layer LGameUI_effect{"game_ui_effect", 140};
inline Layer LGame_Social{"game_social", 150};
inline Layer LGame_Prop{"game_prop", 160};
inline Layer LGame_Skill{"game_skill", 170};
inline Layer LGame_CtrlUI{"game_ctrlui", 180};
inline Layer LayerGuide{"LayerGuide", 200};
inline Layer LayerLoad{"LayerLoad", 210};
inline Layer LayerHint{"LayerHint", 220};

inline const std::array<Layer*, 17>& allLayer() {
    static const std::array<Layer*, 17> all{
        &Layer0,         &Layer1,       &Layer2,     &Layer3,         &Layer4,       &LGameBG,
        &LGameBG_effect, &LGame_effect, &LGameUI,    &LGameUI_effect, &LGame_Social, &LGame_Prop,
        &LGame_Skill,    &LGame_CtrlUI, &LayerGuide, &LayerLoad,      &LayerHint};
    return all;
}

}  // namespace UILayers
