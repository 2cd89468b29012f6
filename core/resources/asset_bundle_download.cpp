#include "core/resources/asset_bundle_download.h"

#include <algorithm>
#include <filesystem>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "core/resources/app_const.h"
#include "core/tools/guard.h"
#include "core/tools/loger.h"
#include "engine/drawing/font_set.h"

namespace Manager {

namespace {

/// Downloaded bundles come first; what was never downloaded lies in the package.
std::string fileOf(const std::string& name) {
    const std::string path = AssetBundleDownloadInfo::AB_PATH + name;
    const bool downloaded = AssetBundleDownloadInfo::AB_PATH == AppConst::PersistentDataABPath();
    return downloaded && !std::filesystem::exists(path) ? AppConst::StreamingAssetsABPath() + name : path;
}

}  // namespace

BundlePtr AssetBundleDownload::loaded(const std::string& name) const {
    const auto found = bundles_.find(name);
    return found == bundles_.end() ? nullptr : found->second;
}

bool AssetBundleDownload::complete(const std::string& name) const {
    return loaded(name) &&
           std::ranges::all_of(dependenciesOf(name), [this](const auto& other) { return loaded(other) != nullptr; });
}

const std::vector<std::string>& AssetBundleDownload::dependenciesOf(const std::string& name) const {
    static const std::vector<std::string> none;
    const auto found = manifest_.find(name);
    return found == manifest_.end() ? none : found->second;
}

void AssetBundleDownload::readManifest(const engine::Bundle& bundle) {
    const auto text = bundle.bytes("manifest", "AssetBundleManifest");
    if (!text) throw std::runtime_error("there is no AssetBundleManifest");
    manifest_ = nlohmann::json::parse(*text).get<decltype(manifest_)>();
}

AssetBundleDownload::Info AssetBundleDownload::add(const std::string& name) {
    const Info info = std::make_shared<AssetBundleDownloadInfo>();
    info->bundlename = name;
    downloadInfo_[name] = info;
    return info;
}

void AssetBundleDownload::AddLoadAssetbundle(const std::string& name, BundleCallback callback) {
    if (const Info* pending = downloadInfo_.find(name)) {
        (*pending)->callback.push_back(std::move(callback));
        return;
    }
    const Info info = add(name);
    info->callback.push_back(std::move(callback));
    findDependencies(*info);
}

/// While the list of dependencies is still on its way this waits: a screen that opened without its pictures would stay
/// without them.
void AssetBundleDownload::findDependencies(AssetBundleDownloadInfo& info) {
    if (info.knowsDependencies || (info.bundlename != ManifestBundle && downloadInfo_.find(ManifestBundle))) return;
    info.knowsDependencies = true;
    info.dependencies = dependenciesOf(info.bundlename);
    for (const std::string& name : info.dependencies) {
        if (loaded(name) || downloadInfo_.find(name)) continue;
        // The list holds all levels, so this one waits for nobody.
        const Info dependency = add(name);
        dependency->knowsDependencies = true;
        open(dependency);
    }
}

void AssetBundleDownload::open(const Info& info) {
    info->isDownloading = true;
    // It may have been opened earlier, as a part of another bundle.
    info->Bundle = loaded(info->bundlename);
    if (info->Bundle) return;
    const std::string path = fileOf(info->bundlename);
    engine::Bundle::open(path, [path, waiting = std::weak_ptr(info)](const BundlePtr& bundle) {
        const Info asked = waiting.lock();
        if (!asked) {
            if (bundle) bundle->unload();
            return;
        }
        asked->Bundle = bundle;
        asked->bLoadError = !bundle;
        if (!bundle) Loger::Error("AssetBundle.LoadFromFile Error:" + path);
    });
}

void AssetBundleDownload::advance(const Info& info) {
    findDependencies(*info);
    if (!info->knowsDependencies || info->isDownloading) return;
    bool all = true;
    for (const std::string& name : info->dependencies) {
        if (loaded(name)) continue;
        all = false;
        // Neither there nor coming any more: it has failed.
        if (!downloadInfo_.find(name)) info->bLoadError = true;
    }
    if (all) open(info);
}

void AssetBundleDownload::UpdateDownloading() {
    if (downloadInfo_.size() == 0) return;
    std::vector<Info> pending, finished;
    for (const auto& [name, info] : downloadInfo_) pending.push_back(info);
    for (const Info& info : pending) {
        advance(info);
        if (info->Bundle || info->bLoadError) finished.push_back(info);
    }
    for (const Info& info : finished) report(*info);
}

void AssetBundleDownload::report(AssetBundleDownloadInfo& info) {
    const std::string name = info.bundlename;
    // Gone when an earlier report has closed everything; somebody may have asked for it anew since.
    const Info* entry = downloadInfo_.find(name);
    if (!entry || entry->get() != &info) return;
    downloadInfo_.take(name);
    Loger::Debug("=============== onDown " + name);
    if (info.Bundle) {
        bundles_.emplace(name, info.Bundle);
        // Every screen needs the bundle of the fonts, so they are there before its labels are.
        guarded("fonts", name, [&] { engine::loadFonts(*info.Bundle); });
    } else {
        Loger::Warning("load bundle:" + name + " error, => ");
    }
    for (const BundleCallback& callback : std::exchange(info.callback, {}))
        guarded("bundle", name, [&] { callback(info.Bundle, info.Bundle ? "" : "error"); });
}

void AssetBundleDownload::unload() {
    for (const auto& [name, bundle] : std::exchange(bundles_, {})) bundle->unload();
    for (const auto& [name, info] : downloadInfo_)
        if (info->Bundle) info->Bundle->unload();
    downloadInfo_ = {};
    manifest_.clear();
}

}  // namespace Manager
