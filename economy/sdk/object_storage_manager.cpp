/*
 * Sends files one after another through put_. Uploading adds to uploadlist, and the call that
 * finds the list otherwise empty works through it until nothing is left. UploadFloder passes on
 * the files directly inside a folder, without entering subfolders.
 */
#include "economy/sdk/object_storage_manager.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>

#include "core/tools/guard.h"
#include "core/tools/loger.h"

namespace {

std::string read(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    // On some systems a directory opens like a file, so it is ruled out separately.
    if (!file || std::filesystem::is_directory(path)) throw std::runtime_error(path + " cannot be read");
    return {std::istreambuf_iterator<char>(file), {}};
}

}  // namespace

void ObjectStorageManager::Uploading(const std::string& file, const std::string& name, Finish finish) {
    const auto same = [&](const UploadItem& item) { return item.file == file && item.name == name; };
    // A pair of file and name that is still in the list is not added again, and the second
    // request's finish is not called.
    if (std::ranges::any_of(uploadlist, same)) return;
    uploadlist.push_back({file, name, std::move(finish)});
    // Whoever started the queue sends this one too.
    if (uploadlist.size() > 1) return;
    // The item stays in front until its finish has run, so a finish that calls Uploading only
    // appends, and this loop sends the new item.
    for (; !uploadlist.empty(); uploadlist.pop_front()) {
        const UploadItem& item = uploadlist.front();
        const bool sent = send(item);
        if (item.finish) guarded("upload", item.name, [&] { item.finish(sent); });
    }
}

bool ObjectStorageManager::send(const UploadItem& item) const try {
    put_(item.name, read(item.file));
    Loger::Debug("上传成功！");
    return true;
} catch (const std::exception& error) {
    Loger::Error(std::string("字符串数据上传错误：") + error.what());
    return false;
}

void ObjectStorageManager::UploadFloder(const std::string& folder, const std::string& name) {
    if (!std::filesystem::is_directory(folder)) return;
    // The canonical path has no trailing slash, which would leave filename() empty: "/data/logs/"
    // with name "u1" and a file a.txt gives "u1/logs/a.txt".
    const std::filesystem::path path = std::filesystem::canonical(folder);
    for (const auto& entry : std::filesystem::directory_iterator(path))
        if (entry.is_regular_file())
            Uploading(entry.path(), name + "/" + path.filename().string() + "/" + entry.path().filename().string());
}
