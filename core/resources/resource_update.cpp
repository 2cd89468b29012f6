#include "core/resources/resource_update.h"

#include <filesystem>
#include <fstream>
#include <utility>

#include "core/resources/app_const.h"
#include "core/resources/bundle_place.h"
#include "core/resources/version_manager.h"
#include "core/tools/loger.h"
#include "core/tools/md5.h"
#include "core/tools/strings.h"
#include "engine/files/web_request.h"

namespace Manager {

namespace fs = std::filesystem;

namespace {

/// The list is written anew after so many bundles or kilobytes.
constexpr int FilesAtOnce = 10;
constexpr float KilobytesAtOnce = 2048;

constexpr const char* Unfinished = ".tmp";

/// The file is there whole, or as it was before.
bool writeWhole(const fs::path& file, const std::string& bytes) {
    const fs::path fresh = file.string() + Unfinished;
    std::error_code error;
    fs::create_directories(file.parent_path(), error);
    std::ofstream stream(fresh, std::ios::binary | std::ios::trunc);
    stream << bytes;
    stream.close();
    if (stream) fs::rename(fresh, file, error);
    if (stream && !error) return true;
    Loger::Error(file.string() + " cannot be written");
    fs::remove(fresh, error);
    return false;
}

}  // namespace

void ResourceUpdate::run(std::string url, VersionFile current, Progress progress, Finish finish) {
    const std::shared_ptr<ResourceUpdate> update(
        new ResourceUpdate(std::move(url), std::move(current), std::move(progress), std::move(finish)));
    engine::getText(update->url_ + VersionManager::CONF_FILE_NAME, [update](const engine::WebAnswer& answer) {
        const std::string text = answer.text.value_or("");
        if (answer.error.empty() && !trimmed(text).empty()) return update->compare(VersionFile(text));
        Loger::Error("no list of resources: " + answer.error);
        update->finish_(false);
    });
}

ResourceUpdate::ResourceUpdate(std::string url, VersionFile current, Progress progress, Finish finish)
    : url_(std::move(url)), list_(std::move(current)), progress_(std::move(progress)), finish_(std::move(finish)) {}

void ResourceUpdate::compare(const VersionFile& server) {
    serverVersion_ = server.fVersion;
    for (const auto& [path, conf] : server.dicAB) {
        const auto known = list_.dicAB.find(path);
        if (known != list_.dicAB.end() && known->second.md5 == conf.md5) continue;
        missing_.push_back(conf);
        all_ += conf.fileSize;
    }
    loadNext();
}

void ResourceUpdate::loadNext() {
    if (next_ == missing_.size()) {
        if (failed_.empty() || secondPass_) return end();
        // What failed gets one more chance.
        secondPass_ = true;
        missing_ = std::exchange(failed_, {});
        next_ = 0;
    }
    const AbConf conf = missing_[next_++];
    engine::getText(url_ + conf.path, [update = shared_from_this(), conf](const engine::WebAnswer& answer) {
        if (answer.error.empty() && update->take(conf, answer.text.value_or(""))) {
            update->loaded_ += conf.fileSize;
            if (update->progress_) update->progress_(update->loaded_, update->all_);
        } else {
            Loger::Error("not updated: " + conf.path + " " + answer.error);
            update->failed_.push_back(conf);
        }
        update->loadNext();
    });
}

bool ResourceUpdate::take(const AbConf& conf, const std::string& bytes) {
    const auto place = placeOfBundle(conf.path);
    if (!place || MD5::Md5String(bytes) != conf.md5 || !writeWhole(*place, bytes)) return false;
    list_.UpdateAbConf(conf);
    unwrittenSize_ += conf.fileSize;
    if (++unwrittenFiles_ >= FilesAtOnce || unwrittenSize_ >= KilobytesAtOnce) writeList();
    return true;
}

void ResourceUpdate::writeList() {
    unwrittenFiles_ = 0;
    unwrittenSize_ = 0;
    writeWhole(AppConst::PersistentDataABPath() + VersionManager::CONF_FILE_NAME, list_.ToString());
}

void ResourceUpdate::end() {
    const bool complete = failed_.empty();
    // Only a whole set may call itself by the new version.
    if (complete) list_.fVersion = serverVersion_;
    writeList();
    finish_(complete);
}

}  // namespace Manager
