#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "core/resources/asset_bundle_download.h"
#include "engine/scene/component.h"

namespace Manager {

/// Loads everything that comes in bundles: by the bundle's name, whatever its case and with or without ".ab", and the
/// asset's name. Each bundle is opened once, after the bundles that it needs, and stays open.
/// The answers come in a later frame.
class ResourceManager final : public engine::Component {
  public:
    template <class T>
    using Answer = std::function<void(std::shared_ptr<const T>)>;

    ~ResourceManager() override { bundles_.unload(); }

    /// Reads which bundle needs which; whatever is asked for meanwhile waits for it. `finish` does not run when there
    /// is no such list.
    static void InitABManifestData(std::function<void()> finish = {});
    /// Takes the name as it is written. Answers at once when everything is open already.
    static void AsyncLoadAssetBundle(const std::string& name, BundleCallback callback);

    /// T: what engine::Bundle loads. Answers with none when the bundle or the asset is missing.
    template <class T>
    static void LoadAsset(const std::string& abName, const std::string& assetName, Answer<T> func) {
        load<T>(abName, assetName, func, [abName, func](const std::string&) {
            noBundle(abName);
            func(nullptr);
        });
    }

    // These don't answer when there is no such bundle, and with none when only the asset is missing.
    static void LoadAssetSprite(const std::string& abname, const std::string& assetname, Answer<engine::Sprite> func);
    /// A sprite of an atlas.
    static void LoadAssetSprite(const std::string& abname, const std::string& assetname, const std::string& spritename,
                                Answer<engine::Sprite> func);
    static void LoadAssetSprites(const std::string& abname, const std::string& assetname, Answer<engine::Atlas> func);
    static void LoadClip(const std::string& abName, const std::string& assetName, Answer<engine::AudioClip> func);

    /// A new copy of a template, without parent. Does not answer when there is none.
    static void LoadUI(const std::string& abName, const std::string& assetName,
                       std::function<void(engine::Ref<engine::Node>)> func);
    /// When it answers the scene can be opened by its name. `failed`: it cannot.
    static void LoadScene(const std::string& sceneName, std::function<void(const std::string& sceneName)> func,
                          std::function<void()> failed = {});

    /// None when the download failed.
    static void LoadWebText(const std::string& url, std::function<void(const std::optional<std::string>&)> func);
    static void LoadWebSprite(const std::string& url, std::function<void(engine::SpritePtr)> func);

    static std::string GetAbName(const std::string& abname);
    /// Closes all bundles, with everything loaded from them.
    static void Clear();
    static bool exists() { return static_cast<bool>(_instance); }

  protected:
    void created() override;
    void update(float) override { bundles_.UpdateDownloading(); }

  private:
    using Failed = std::function<void(const std::string& error)>;

    static ResourceManager& instance();
    static void noBundle(const std::string& abName);
    static void openFor(const std::string& abName, std::function<void(engine::Bundle&)> opened, Failed failed);
    template <class T>
    static void load(const std::string& abName, const std::string& assetName, Answer<T> func, Failed failed) {
        openFor(
            abName, [assetName, func](engine::Bundle& bundle) { bundle.load<T>(assetName, func); }, std::move(failed));
    }

    static inline engine::Ref<ResourceManager> _instance;
    AssetBundleDownload bundles_;
};

}  // namespace Manager
