/*
 * Gives each layer a canvas under "UIRootCanvas" and finds it again by the layer's address. The
 * component outlives scenes while the canvases do not, so CreateLayers() has to run again in each
 * new scene; it fills the places that have become empty.
 */
#include "ui/panels/ui_root_manager.h"

#include <stdexcept>

#include "engine/scene/canvas.h"
#include "engine/scene/world.h"

UIRootManager& UIRootManager::Instance() {
    if (!_instance) throw std::logic_error("UIRootManager no instance !!!");
    return *_instance;
}

void UIRootManager::created() {
    // A second component, as when its scene is loaded again, removes itself and leaves the first
    // in charge.
    if (_instance) return node().removeComponent(*this);
    _instance = this;
    engine::World::instance().keepAlive(node());
}

void UIRootManager::CreateLayer(const LayerObj& layer) {
    if (!_tranUIRoot) _tranUIRoot = engine::World::instance().findByName("UIRootCanvas");
    // A reference into the map: a new layer and one whose canvas is gone both show up empty and
    // are filled in place.
    engine::Ref<engine::Node>& canvas = _layerDict[&layer];
    if (!canvas) canvas = CreatSubRoot(layer.lName, layer.lLayer);
}

void UIRootManager::CreateLayers(std::span<const LayerObj* const> layers) {
    for (const LayerObj* layer : layers) CreateLayer(*layer);
}

engine::Node* UIRootManager::GetLayer(const LayerObj& layer) const {
    const auto found = _layerDict.find(&layer);
    return found == _layerDict.end() ? nullptr : found->second.get();
}

engine::Ref<engine::Node> UIRootManager::CreatSubRoot(const std::string& name, int order) {
    // A canvas that the scene already has under this name is used as it is, and `order` is not
    // applied to it.
    if (engine::Node* existing = _tranUIRoot->find(name)) return existing;
    const engine::Ref<engine::Node> root = engine::Node::make(name);
    root->setFrame({.anchorMin = {0, 0}, .anchorMax = {1, 1}});
    root->add<engine::Canvas>(order);
    root->setParent(_tranUIRoot.get());
    return root;
}
