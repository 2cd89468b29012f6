#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/tools/ordered_map.h"
#include "engine/files/bundle.h"

namespace Manager {

using BundlePtr = std::shared_ptr<engine::Bundle>;
/// Gets the bundle, or none with an error text.
using BundleCallback = std::function<void(const BundlePtr& bundle, const std::string& error)>;

/// A bundle that is waited for.
struct AssetBundleDownloadInfo {
    /// The folder of the bundles that start-up chose.
    static inline std::string AB_PATH;

    std::string bundlename;
    std::vector<BundleCallback> callback;
    /// What must be there before this bundle is opened.
    std::vector<std::string> dependencies;
    BundlePtr Bundle;
    bool knowsDependencies = false, isDownloading = false, bLoadError = false;
};

/// The queue of bundles that are being opened; each is opened after all that it needs.
class AssetBundleDownload {
  public:
    static constexpr const char* ManifestBundle = "ab";

    /// The bundle and all that it needs are open.
    bool complete(const std::string& name) const;
    BundlePtr loaded(const std::string& name) const;
    void AddLoadAssetbundle(const std::string& name, BundleCallback callback);
    /// Once a frame: starts what can start, and reports what has ended.
    void UpdateDownloading();
    /// Throws when the bundle holds no usable list.
    void readManifest(const engine::Bundle& bundle);
    /// Closes all bundles.
    void unload();

  private:
    using Info = std::shared_ptr<AssetBundleDownloadInfo>;

    const std::vector<std::string>& dependenciesOf(const std::string& name) const;
    Info add(const std::string& name);
    void findDependencies(AssetBundleDownloadInfo& info);
    void advance(const Info& info);
    void open(const Info& info);
    void report(AssetBundleDownloadInfo& info);

    std::map<std::string, std::vector<std::string>> manifest_;
    OrderedMap<std::string, Info> downloadInfo_;
    std::map<std::string, BundlePtr> bundles_;
};

}  // namespace Manager
