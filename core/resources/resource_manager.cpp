/*
 * Loads sprites, sounds, screens and scenes out of bundles by name, and texts and sprites from the
 * web. Bundle requests go to `bundles_`, which answers at once if the bundle and its dependencies
 * are open, and otherwise queues them until its `UpdateDownloading` reports. `InitABManifestData`
 * should come first, because dependencies are known only from the manifest. The bundle methods
 * need the one living instance; the web methods do without it.
 */
#include "core/resources/resource_manager.h"

#include <stdexcept>

#include "core/resources/app_const.h"
#include "core/tools/loger.h"
#include "core/tools/strings.h"
#include "engine/files/web_request.h"
#include "engine/scene/world.h"

namespace Manager {

namespace {

void warn(const std::string& error) {
    Loger::Warning(error);
}

}  // namespace

ResourceManager& ResourceManager::instance() {
    // Thrown when a bundle method is used before the component is created.
    if (!_instance) throw std::runtime_error("there is no ResourceManager");
    return *_instance;
}

void ResourceManager::created() {
    // A second manager removes itself, so the first keeps its open bundles and its queue.
    if (_instance) return node().removeComponent(*this);
    _instance = this;
    engine::World::instance().keepAlive(node());
}

void ResourceManager::Clear() {
    Loger::Debug("===================== 清理");
    // This also forgets the manifest and drops waiting callbacks unanswered, so
    // `InitABManifestData` has to run again before dependencies are known.
    instance().bundles_.unload();
}

std::string ResourceManager::GetAbName(const std::string& abname) {
    // "sound" and "sound.ab" both give "sound.ab", so either spelling finds the same entry.
    return abname.ends_with(AppConst::AB_EXT_NAME) ? abname : abname + AppConst::AB_EXT_NAME;
}

void ResourceManager::InitABManifestData(std::function<void()> finish) {
    // Goes straight to the queue because `GetAbName` would turn the manifest's name "ab" into
    // "ab.ab".
    instance().bundles_.AddLoadAssetbundle(AssetBundleDownload::ManifestBundle,
                                           [finish = std::move(finish)](const BundlePtr& bundle, std::string error) {
                                               try {
                                                   if (bundle) instance().bundles_.readManifest(*bundle);
                                               } catch (const std::exception& broken) {
                                                   // An unreadable manifest ends like a failed load:
                                                   // `error` is a copy that can be overwritten here, a
                                                   // warning follows, and `finish` is not called.
                                                   error = broken.what();
                                               }
                                               if (!error.empty())
                                                   return Loger::Warning("Load assetbundle error:  => " + error);
                                               if (finish) finish();
                                           });
}

void ResourceManager::AsyncLoadAssetBundle(const std::string& name, BundleCallback callback) {
    AssetBundleDownload& bundles = instance().bundles_;
    const std::string file = GetAbName(name);
    // Here the callback runs before this method returns, otherwise in a later update; callers must
    // cope with both.
    if (bundles.complete(file)) return callback(bundles.loaded(file), "");
    bundles.AddLoadAssetbundle(file, std::move(callback));
}

void ResourceManager::openFor(const std::string& abName, std::function<void(engine::Bundle&)> opened, Failed failed) {
    // Captures by copy, since the answer may come after the caller's arguments are gone. Exactly
    // one of `opened` and `failed` is called.
    AsyncLoadAssetBundle(lowerCase(abName), [=](const BundlePtr& bundle, const std::string& error) {
        bundle ? opened(*bundle) : failed(error);
    });
}

void ResourceManager::noBundle(const std::string& abName) {
    Loger::Error("加载AssetBundle失败：" + abName);
}

void ResourceManager::LoadAssetSprite(const std::string& abname, const std::string& assetname,
                                      Answer<engine::Sprite> func) {
    load<engine::Sprite>(abname, assetname, std::move(func), warn);
}

void ResourceManager::LoadAssetSprite(const std::string& abname, const std::string& assetname,
                                      const std::string& spritename, Answer<engine::Sprite> func) {
    LoadAssetSprites(abname, assetname, [=](const std::shared_ptr<const engine::Atlas>& atlas) {
        // A missing atlas reaches `func` as a null sprite.
        func(atlas ? atlas->sprite(spritename) : nullptr);
    });
}

void ResourceManager::LoadAssetSprites(const std::string& abname, const std::string& assetname,
                                       Answer<engine::Atlas> func) {
    load<engine::Atlas>(abname, assetname, std::move(func), warn);
}

void ResourceManager::LoadClip(const std::string& abName, const std::string& assetName,
                               Answer<engine::AudioClip> func) {
    // The warning names the bundle in place of the error text.
    load<engine::AudioClip>(abName, assetName, std::move(func), [abName](const std::string&) {
        warn("Can not load audioClip. Have not this ab:" + abName);
    });
}

void ResourceManager::LoadUI(const std::string& abName, const std::string& assetName,
                             std::function<void(engine::Ref<engine::Node>)> func) {
    load<engine::Template>(
        abName, assetName,
        [func = std::move(func)](const engine::TemplatePtr& found) {
            // If the bundle has no such template, `func` is not called.
            if (found) func(found->make());
        },
        [=](const std::string& error) {
            Loger::Error("Resource.LoadUI error:" + abName + "." + assetName + "\n" + error);
        });
}

void ResourceManager::LoadScene(const std::string& sceneName, std::function<void(const std::string&)> func,
                                std::function<void()> failed) {
    // Shared by both ways to fail: the bundle does not open, or it holds no template of the
    // scene's name.
    const auto missing = [failed = std::move(failed)](const std::string& error) {
        warn(error);
        if (failed) failed();
    };
    load<engine::Template>(
        "scene/" + sceneName, sceneName,
        [sceneName, func = std::move(func), missing](const engine::TemplatePtr& found) {
            if (!found) return missing("there is no scene " + sceneName);
            // The scene is added before `func` hears of it, so `func` may go on to switch to it.
            // The inner function holds its own pointer to the template and keeps it alive.
            engine::World::instance().addScene(sceneName, [found](engine::Node& root) { found->makeInto(root); });
            func(sceneName);
        },
        missing);
}

void ResourceManager::LoadWebText(const std::string& url, std::function<void(const std::optional<std::string>&)> func) {
    engine::getText(url, [url, func = std::move(func)](const engine::WebAnswer& answer) {
        // An empty page arrives as an empty string and a failure as nullopt, so `func` can tell
        // them apart.
        if (answer.error.empty()) return func(answer.text.value_or(""));
        Loger::Error("Resource.load_web_text error:" + answer.error + "\n" + url);
        func(std::nullopt);
    });
}

void ResourceManager::LoadWebSprite(const std::string& url, std::function<void(engine::SpritePtr)> func) {
    engine::getSprite(url, [url, func = std::move(func)](const engine::SpritePtr& sprite, const std::string& error) {
        if (!sprite) Loger::Error("Resource.LoadWeb_Sprite error:" + error + "\n" + url);
        // Runs after a failure too, with a null sprite.
        func(sprite);
    });
}

}  // namespace Manager
