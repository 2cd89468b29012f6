#include "localserver/base/file_host.h"

#include <fstream>
#include <iterator>
#include <map>
#include <nlohmann/json.hpp>
#include <set>
#include <stdexcept>

namespace localserver {
namespace {

namespace fs = std::filesystem;

constexpr const char *version_list = "/Config/version.txt", *invitation = "/i/";
constexpr const char* store =
    "Wool Duel's page in the store. Newer versions are installed here, "
    "and players rate it here.\n";

/// The tables, each with a version made from its contents: whoever changes one need do nothing else.
std::string versionsIn(const std::string& folder) {
    const fs::directory_iterator files(folder);
    auto versions = nlohmann::json::array();
    for (const fs::path& path : std::set<fs::path>(begin(files), end(files))) {
        std::ifstream file(path, std::ios::binary);
        const std::string text{std::istreambuf_iterator<char>(file), {}};
        versions.push_back({{"name", path.filename()}, {"version", std::to_string(std::hash<std::string>()(text))}});
    }
    return nlohmann::json{{"files", versions}}.dump();
}

const char* typeOf(const fs::path& file) {
    static const std::map<fs::path, const char*> types{{".txt", "text/plain"}, {".png", "image/png"}};
    const auto type = types.find(file.extension());
    return type == types.end() ? "application/octet-stream" : type->second;
}

std::string existing(const std::string& folder) {
    if (!fs::is_directory(folder)) throw std::runtime_error(folder + " is no folder");
    return folder;
}

}  // namespace

FileHost::FileHost(const std::string& folder, int port)
    : folder_(existing(folder)), server_(port, [this](const std::string& path) { return find(path); }) {}

/// Beside the files there is what players see of the game in a browser.
Page FileHost::find(const std::string& path) {
    if (path == version_list) return {.type = "application/json", .text = versionsIn(folder_ + "/Config")};
    if (path == "/store") return {.text = store};
    if (path.starts_with(invitation)) {
        const std::string code = path.substr(std::string(invitation).size());
        if (!invites(code)) return {.status = 404};
        return {.text =
                    "A friend invites you to play Wool Duel. Start the game with\n\n"
                    "    ./play --as NAME --invited " +
                    code + "\n\nand both of you get wool.\n"};
    }
    const fs::path file = folder_ + path;
    // Nothing outside of the folder.
    const bool inside = path.starts_with('/') && path.find("..") == std::string::npos;
    if (!inside || !fs::is_regular_file(file)) return {.status = 404};
    return {.type = typeOf(file), .file = file};
}

bool FileHost::invites(const std::string& code) {
    std::unique_lock lock(mutex_);
    const auto known = invites_;
    lock.unlock();  // it waits for the lobby, which may just be telling this host something
    return known(code);
}

void FileHost::invite(std::function<bool(const std::string& code)> known) {
    const std::lock_guard lock(mutex_);
    invites_ = std::move(known);
}

}  // namespace localserver
