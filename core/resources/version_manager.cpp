#include "core/resources/version_manager.h"

#include <filesystem>
#include <memory>

#include "core/hub/frame_hub.h"
#include "core/resources/app_const.h"
#include "core/resources/asset_bundle_download.h"
#include "core/resources/build_info.h"
#include "core/resources/bundle_place.h"
#include "core/resources/download_manager.h"
#include "core/tools/loger.h"
#include "core/tools/strings.h"

namespace Manager {

namespace fs = std::filesystem;

namespace {

void removeFile(const fs::path& file) {
    std::error_code error;
    if (fs::is_regular_file(fs::symlink_status(file, error))) fs::remove(file, error);
    if (error && error != std::errc::no_such_file_or_directory) Loger::Error(file.string() + ": " + error.message());
}

}  // namespace

struct VersionManager::Lists {
    std::optional<VersionFile> persistent, packaged;
    int awaited = 0;
    std::function<void()> finish;
};

VersionManager& VersionManager::Instance() {
    static VersionManager instance;
    return instance;
}

VersionManager::Choice VersionManager::choose(const std::optional<VersionFile>& persistent,
                                              const std::optional<VersionFile>& packaged) {
    if (!persistent) return packaged ? Choice::Packaged : Choice::None;
    if (!packaged) return Choice::Persistent;
    if (trimmed(persistent->fVersion).empty()) return Choice::Packaged;
    if (persistent->fVersion == packaged->fVersion) return Choice::Persistent;
    // A version that cannot be compared is no reason to trust the downloaded set, nor to delete it.
    const auto downloaded = toNumber<std::int64_t>(trimmed(persistent->fVersion));
    const auto own = toNumber<std::int64_t>(trimmed(packaged->fVersion));
    if (!downloaded || !own) return Choice::Packaged;
    return *downloaded < *own ? Choice::PackagedOnly : Choice::Persistent;
}

void VersionManager::LoadLocalConf(std::function<void()> finish) {
    AssetBundleDownloadInfo::AB_PATH.clear();
    const std::string persistent = trimmed(AppConst::PersistentDataABPath()) + CONF_FILE_NAME;
    const std::string packaged = AppConst::StreamingAssetsABPath() + CONF_FILE_NAME;
    Loger::Debug("热更地址：" + persistent);
    Loger::Debug("原始地址：" + packaged);

    const auto lists = std::make_shared<Lists>();
    lists->finish = std::move(finish);
    const auto read = [this, lists](const std::string& path, std::optional<VersionFile> Lists::*list) {
        ++lists->awaited;
        DownLoadManager::loadTXT("file://" + path, [=, this](const std::string& error, const std::string& text) {
            if (error.empty()) {
                VersionFile found(text);
                // An empty list is as good as none.
                if (!trimmed(text).empty()) (*lists).*list = std::move(found);
            }
            if (--lists->awaited == 0) decide(*lists);
        });
    };
    if (fs::exists(persistent))
        read(persistent, &Lists::persistent);
    else
        Loger::Debug("不存在文件:" + persistent);
    read(packaged, &Lists::packaged);
}

void VersionManager::decide(const Lists& lists) {
    if (lists.persistent && lists.packaged) {
        Loger::Debug("热更版本：" + lists.persistent->fVersion);
        Loger::Debug("原始版本：" + lists.packaged->fVersion);
    }
    const Choice choice = choose(lists.persistent, lists.packaged);
    if (choice == Choice::None) {
        Loger::Error("no bundles: neither list could be read");
        nyFramework::ny_update::doLater(
            "VersionManager", [this, finish = lists.finish] { LoadLocalConf(finish); }, 2);
        return;
    }
    if (choice == Choice::PackagedOnly) deletePersistent(*lists.persistent);
    const bool persistent = choice == Choice::Persistent;
    AssetBundleDownloadInfo::AB_PATH =
        persistent ? AppConst::PersistentDataABPath() : AppConst::StreamingAssetsABPath();
    if (lists.finish) lists.finish();
}

void VersionManager::deletePersistent(const VersionFile& list) {
    for (const auto& [path, conf] : list.dicAB) {
        if (const auto file = placeOfBundle(path))
            removeFile(*file);
        else
            Loger::Error("not deleted, since it lies outside the bundles: " + path);
    }
    removeFile(AppConst::PersistentDataABPath() + CONF_FILE_NAME);
}

void VersionManager::CheckGameVersion(std::int64_t /*gv*/, const std::function<void(const Progress*)>& result) {
    Loger::Debug("=============== pVersion:" + std::to_string(AConst::pVersion));
    result(nullptr);
}

}  // namespace Manager
