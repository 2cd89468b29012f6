#pragma once

#include <functional>
#include <list>
#include <string>

/// Sends files to a bucket of an object storage, one after the other, and comes back when all are through.
class ObjectStorageManager {
  public:
    /// Stores one file's contents under its name in the bucket; throws when it can't.
    using Put = std::function<void(const std::string& name, const std::string& contents)>;
    using Finish = std::function<void(bool success)>;

    explicit ObjectStorageManager(Put put) : put_(std::move(put)) {}

    /// A file that waits already is not sent twice, and its second `finish` never runs.
    void Uploading(const std::string& file, const std::string& name, Finish finish = {});
    /// All files of a folder, without those in folders below, as NAME/FOLDER/FILE.
    void UploadFloder(const std::string& folder, const std::string& name);

  private:
    struct UploadItem {
        std::string file, name;
        Finish finish;
    };
    bool send(const UploadItem& item) const;

    Put put_;
    std::list<UploadItem> uploadlist;
};
