/*
 * Opens an asset archive through PhysFS, indexes its files by type and name, and turns them into
 * typed assets on request. Opening mounts the archive under a folder of its own, lists its files
 * and builds its atlases; after that, shelve puts the sprites and the puppet loaders where
 * templates look for them. The loadNow specializations fetch bytes and parse them, except for
 * sprites and atlases, which exist since opening. The mount is counted per path for the whole
 * process and shared with the page textures, so a picture can still read its file after the bundle
 * is gone.
 */
#include "engine/files/bundle.h"

#include <physfs.h>

#include <mutex>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <unordered_map>

#include "engine/base/log.h"
#include "engine/drawing/font_set.h"
#include "engine/drawing/picture_size.h"
#include "engine/drawing/texture.h"
#include "engine/host/audio.h"

namespace engine {

// Archive::shelve calls this specialization, and C++ wants it declared before the first use that
// would otherwise instantiate the general template.
template <>
std::shared_ptr<const Puppet> Bundle::loadNow(const std::string& name);

namespace {

// Cuts at the last dot: "icons/coin.png" becomes "icons/coin". A name without a dot stays whole,
// because substr takes npos as "to the end".
std::string nameOf(const std::string& file) {
    return file.substr(0, file.find_last_of('.'));
}

/// A file that is in use. It is opened for its first user and closed after its last one, who may be a picture.
class Mount {
  public:
    explicit Mount(const std::string& path) : path_(path) {
        // PhysFS is set up once per process, by whichever Mount comes first. A failure is
        // remembered in `ready` and makes each later first mount of a path throw.
        static const bool ready = PHYSFS_init(nullptr) != 0;
        static int count = 0;
        // Archives open on background threads too, so the table of open files, the counter and the
        // mounting itself share one lock.
        std::lock_guard guard(lock());
        Open& file = open()[path];
        if (file.users == 0) {
            // Each newly mounted file gets a fresh folder, "/1", then "/2", so files of the same
            // name in two archives never hide each other. A second Mount of a path that is still
            // open joins the existing folder instead.
            file.folder = "/" + std::to_string(++count);
            if (!ready || !PHYSFS_mount(path.c_str(), file.folder.c_str(), 1)) {
                // The entry was created by the lookup above. It has to go again, or a later
                // destructor or user would count on a file that is not mounted.
                open().erase(path);
                throw std::runtime_error(PHYSFS_getErrorByCode(PHYSFS_getLastErrorCode()));
            }
        }
        ++file.users;
        folder = file.folder;
    }
    ~Mount() {
        std::lock_guard guard(lock());
        // With two users the first to leave only lowers the count to 1; the second reaches 0 and
        // unmounts. The lock is held to the end, so nobody can mount the same path halfway
        // through.
        if (--open().at(path_).users > 0) return;
        open().erase(path_);
        PHYSFS_unmount(path_.c_str());
    }
    Mount(const Mount&) = delete;
    Mount& operator=(const Mount&) = delete;

    std::string folder;

  private:
    struct Open {
        std::string folder;
        int users = 0;
    };
    // Never freed: the last picture may go after the program's other static objects.
    static std::mutex& lock() {
        static auto& lock = *new std::mutex;
        return lock;
    }
    static std::unordered_map<std::string, Open>& open() {
        static auto& files = *new std::unordered_map<std::string, Open>;
        return files;
    }

    std::string path_;
};

class Archive final : public Bundle {
  public:
    // The index must be complete before the atlases are read, since readAtlas finds its
    // description through files_. An exception from a broken atlas leaves the constructor, so the
    // archive as a whole does not open.
    explicit Archive(const std::string& path) : path_(path), mount_(std::make_shared<Mount>(path)) {
        for (const std::string& type : list(mount_->folder)) listType(type, "");
        for (const auto& [name, file] : files_["atlas"])
            if (file.ends_with(".json")) atlases_[name] = readAtlas(name);
    }

    std::vector<std::string> names(const std::string& type) const override {
        std::vector<std::string> found;
        if (const auto files = files_.find(type); files != files_.end())
            for (const auto& [name, file] : files->second) found.push_back(name);
        return found;
    }

    bool has(const std::string& type, const std::string& name) const override {
        const auto files = files_.find(type);
        return files != files_.end() && files->second.contains(name);
    }

    // Reads the file anew on each call; nothing is cached here. None means an unknown name or a
    // failed read.
    std::shared_ptr<const std::string> bytes(const std::string& type, const std::string& name) const override {
        return has(type, name) ? readFile(files_.at(type).at(name)) : nullptr;
    }

    std::shared_ptr<const Atlas> atlas(const std::string& name) const override {
        const auto found = atlases_.find(name);
        return found == atlases_.end() ? nullptr : found->second;
    }

    // Searches the atlases in the order of their names, so when two hold the same sprite name, the
    // first atlas wins.
    SpritePtr sprite(const std::string& name) const override {
        for (const auto& [atlasName, atlas] : atlases_)
            if (SpritePtr found = atlas->sprite(name)) return found;
        return nullptr;
    }

    // Needs a shared pointer that already owns the archive, because weak_from_this is empty during
    // construction. Sprites are handed over ready-made, while a puppet is read only when its
    // loader is called. The loader holds the bundle weakly: the shelf does not keep it alive, and
    // after its end the loader gives none.
    void shelve() {
        ShelfGoods goods;
        for (const auto& [atlasName, atlas] : atlases_)
            goods.sprites.insert(atlas->sprites().begin(), atlas->sprites().end());
        for (const std::string& name : names("puppet"))
            goods.puppets[name] = [bundle = weak_from_this(), name] {
                const std::shared_ptr<Bundle> open = bundle.lock();
                return open ? open->loadNow<Puppet>(name) : nullptr;
            };
        putOnShelf(identity_, goods);
    }

    // Only the shelf entry goes. The file stays mounted as long as the archive or one of its page
    // textures holds the mount.
    void unload() override { takeFromShelf(identity_); }

  private:
    static std::vector<std::string> list(const std::string& folder) {
        std::vector<std::string> names;
        char** found = PHYSFS_enumerateFiles(folder.c_str());
        // PhysFS ends the list with a null pointer and gives null for the list itself when it
        // fails, which results in no names.
        for (char** name = found; name && *name; ++name) names.emplace_back(*name);
        PHYSFS_freeList(found);
        return names;
    }

    /// An asset's name may hold folders of its own.
    void listType(const std::string& type, const std::string& inner) {
        for (const std::string& file : list(mount_->folder + "/" + type + "/" + inner)) {
            const std::string path = mount_->folder + "/" + type + "/" + inner + file;
            // Folders are walked recursively, with `inner` growing by one part each time. In mount
            // "/1", the file "picture/icons/coin.png" is found with type "picture" and inner
            // "icons/", and is kept under the name "icons/coin".
            PHYSFS_Stat facts{};
            if (PHYSFS_stat(path.c_str(), &facts) && facts.filetype == PHYSFS_FILETYPE_DIRECTORY)
                listType(type, inner + file + "/");
            else
                files_[type][nameOf(inner + file)] = path;
        }
    }

    // Reads the whole file, or at most `most` bytes when that is not negative. A missing file, an
    // unknown length or a short read gives null, never partial content. The file closes on every
    // way out, which matters because PhysFS refuses to unmount an archive with open files.
    static std::shared_ptr<const std::string> readFile(const std::string& path, PHYSFS_sint64 most = -1) {
        const std::unique_ptr<PHYSFS_File, int (*)(PHYSFS_File*)> file(PHYSFS_openRead(path.c_str()), PHYSFS_close);
        PHYSFS_sint64 length = file ? PHYSFS_fileLength(file.get()) : -1;
        if (length < 0) return nullptr;
        if (most >= 0) length = std::min(length, most);
        auto content = std::make_shared<std::string>(static_cast<std::size_t>(length), '\0');
        const PHYSFS_sint64 read = PHYSFS_readBytes(file.get(), content->data(), static_cast<PHYSFS_uint64>(length));
        return read == length ? content : nullptr;
    }

    std::shared_ptr<const Atlas> readAtlas(const std::string& name) const {
        const std::shared_ptr<const std::string> text = readFile(files_.at("atlas").at(name));
        // An unreadable description becomes an empty text, which the parser rejects with an
        // exception, just like malformed JSON.
        const nlohmann::json json = nlohmann::json::parse(text ? *text : "");
        std::vector<std::shared_ptr<Texture>> pages;
        for (const std::string page : json.at("pages")) {
            const std::string file = mount_->folder + "/atlas/" + page;
            // The first 64 bytes are enough to ask for the picture's size, so opening an archive
            // does not load whole pages.
            const std::shared_ptr<const std::string> head = readFile(file, 64);
            const PictureSize size = readPictureSize(head ? *head : "");
            // The texture gets a function that reads the full picture when called. It captures the
            // mount, not the archive, which keeps the file readable without keeping the bundle
            // alive.
            pages.push_back(std::make_shared<PictureTexture>(page, size.width, size.height,
                                                             [mount = mount_, file] { return readFile(file); }));
        }
        std::map<std::string, SpritePtr> sprites;
        for (const auto& [id, place] : json.at("sprites").items()) {
            // `page` is an index into the list of pages; at() throws when it is out of range.
            const std::shared_ptr<Texture>& page = pages.at(place.at("page"));
            const auto width = static_cast<float>(page->width()), height = static_cast<float>(page->height());
            // Turns pixels into fractions of the page. On a page of 1024 by 512, x 256, y 128, w
            // 512, h 256 give {0.25, 0.25, 0.5, 0.5}. With x 768 the right edge would be 0.75 +
            // 0.5 = 1.25, which the check below rejects.
            const Rect uv{float(place.at("x")) / width, float(place.at("y")) / height, float(place.at("w")) / width,
                          float(place.at("h")) / height};
            if (uv.x < 0 || uv.y < 0 || uv.w <= 0 || uv.h <= 0 || uv.x + uv.w > 1 || uv.y + uv.h > 1)
                throw std::runtime_error(id + " lies outside its page");
            sprites[id] = std::make_shared<Sprite>(
                Sprite{id, page, uv, {float(place.at("units").at(0)), float(place.at("units").at(1))}});
        }
        return std::make_shared<Atlas>(std::move(sprites));
    }

    Identity identity_;
    std::string path_;
    std::shared_ptr<Mount> mount_;
    // Type, then name without extension, then the full path inside the mount.
    std::map<std::string, std::map<std::string, std::string>> files_;
    std::map<std::string, std::shared_ptr<const Atlas>> atlases_;
};

// Turns every standard exception of the opening into a log entry and none, so neither way of
// opening has to catch anything.
std::shared_ptr<Archive> openArchive(const std::string& path) {
    try {
        return std::make_shared<Archive>(path);
    } catch (const std::exception& error) {
        log(LogLevel::Error, path + ": " + error.what());
        return nullptr;
    }
}

// Each key is an array of at least four numbers; a shorter one throws, which readAsset catches.
Curve readCurve(const std::string& text) {
    std::vector<Curve::Key> keys;
    const nlohmann::json file = nlohmann::json::parse(text);
    for (const nlohmann::json& key : file.at("keys")) keys.push_back({key.at(0), key.at(1), key.at(2), key.at(3)});
    return Curve(std::move(keys));
}

/// Reads an asset's file with `read`; a broken one is logged and absent.
template <class T, class Read>
std::shared_ptr<const T> readAsset(const Bundle& bundle, const std::string& type, const std::string& name, Read read) {
    // An absent file gives none without a log entry; only one that `read` rejects is logged.
    const std::shared_ptr<const std::string> bytes = bundle.bytes(type, name);
    if (!bytes) return nullptr;
    try {
        return read(*bytes);
    } catch (const std::exception& error) {
        log(LogLevel::Error, type + " " + name + ": " + error.what());
        return nullptr;
    }
}

}  // namespace

std::shared_ptr<Bundle> Bundle::openNow(const std::string& path) {
    const std::shared_ptr<Archive> archive = openArchive(path);
    if (archive) archive->shelve();
    return archive;
}

void Bundle::open(const std::string& path, std::function<void(std::shared_ptr<Bundle>)> done) {
    // Reading happens in the background function. Shelving and the answer wait for the function it
    // returns, so the shelf is already filled when `done` runs.
    inBackground([path, done = std::move(done)]() mutable -> std::function<void()> {
        return [archive = openArchive(path), done = std::move(done)] {
            if (archive) archive->shelve();
            done(archive);
        };
    });
}

template <>
std::shared_ptr<const std::string> Bundle::loadNow(const std::string& name) {
    return bytes("text", name);
}

template <>
std::shared_ptr<const Template> Bundle::loadNow(const std::string& name) {
    // A scene takes precedence over a template of the same name.
    return readAsset<Template>(*this, has("scene", name) ? "scene" : "template", name,
                               [&](const std::string& text) { return Template::read(name, text); });
}

template <>
std::shared_ptr<const Puppet> Bundle::loadNow(const std::string& name) {
    return readAsset<Puppet>(*this, "puppet", name, readPuppet);
}

template <>
std::shared_ptr<const Curve> Bundle::loadNow(const std::string& name) {
    return readAsset<Curve>(*this, "curve", name,
                            [](const std::string& text) { return std::make_shared<const Curve>(readCurve(text)); });
}

template <>
std::shared_ptr<const Material> Bundle::loadNow(const std::string& name) {
    return readAsset<Material>(*this, "material", name, [](const std::string& text) {
        return std::make_shared<const Material>(Material{.grey = nlohmann::json::parse(text).at("grey")});
    });
}

template <>
std::shared_ptr<const AudioClip> Bundle::loadNow(const std::string& name) {
    return readAsset<AudioClip>(*this, "clip", name,
                                [&](const std::string& sound) { return AudioClip::read(name, sound); });
}

template <>
std::shared_ptr<const Sprite> Bundle::loadNow(const std::string& name) {
    return sprite(name);
}

template <>
std::shared_ptr<const Atlas> Bundle::loadNow(const std::string& name) {
    return atlas(name);
}

// A font that cannot be read is skipped, and the others are still added.
void loadFonts(const Bundle& bundle) {
    for (const std::string& name : bundle.names("font"))
        if (auto file = bundle.bytes("font", name)) FontSet::instance().add(name, std::move(file));
}

}  // namespace engine
