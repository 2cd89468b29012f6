#include <SDL.h>
#include <fcntl.h>
#include <malloc.h>
#include <sys/file.h>
#include <sys/utsname.h>
#include <unicode/locid.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <climits>
#include <clocale>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <random>
#include <stdexcept>
#include <system_error>

#include "engine/host/device.h"

// The only file that knows on which system the client runs.
namespace engine {
namespace {

namespace fs = std::filesystem;

std::string ownerName, commonFolder, dataRoot, assetRoot;

std::string readLine(const fs::path& path) {
    std::string line;
    std::ifstream file(path);
    std::getline(file, line);
    return line;
}

std::string environment(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

/// "en_US.UTF-8" or "de_DE@euro" without what follows the country.
std::string systemLocale() {
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const std::string value = environment(name); !value.empty())
            return value.substr(0, value.find_first_of(".@"));
    return "C";
}

/// A system's proxy leads out of the house; what runs on this very machine is asked directly.
void askThisMachineDirectly() {
    std::string direct = environment("no_proxy");
    if (direct.empty()) direct = environment("NO_PROXY");
    if (direct.find("127.0.0.1") == std::string::npos) setenv("no_proxy", ("127.0.0.1,localhost," + direct).c_str(), 1);
}

/// Pictures are decoded on many threads, and left to itself the library keeps for each what it has freed. But what a
/// frame frees the next one needs again: to give that back each time would take longer than to draw.
void giveFreedMemoryBack() {
    constexpr int Pools = 2, LargePiece = 128 * 1024, Kept = 4 * 1024 * 1024, Growth = 1024 * 1024;
    mallopt(M_ARENA_MAX, Pools);
    mallopt(M_MMAP_THRESHOLD, LargePiece);
    mallopt(M_TRIM_THRESHOLD, Kept);
    mallopt(M_TOP_PAD, Growth);
}

}  // namespace

void Device::setUp(const std::string& name, const std::string& dataFolder, const std::string& assetFolder) {
    ownerName = name;
    commonFolder = dataFolder;
    dataRoot = name.empty() ? dataFolder : dataFolder + "/" + name;
    assetRoot = assetFolder;
    askThisMachineDirectly();
    giveFreedMemoryBack();
    fs::create_directories(dataRoot);
}

int Device::place() {
    constexpr int Most = 8;
    static const int mine = [] {
        for (int place = 0; place < Most; ++place) {
            const std::string path = commonFolder + "/place-" + std::to_string(place);
            // Stays open, and with it locked, as long as the client runs.
            const int file = open(path.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
            if (file >= 0 && flock(file, LOCK_EX | LOCK_NB) == 0) return place;
            if (file >= 0) close(file);
        }
        return 0;
    }();
    return mine;
}

std::string Device::uniqueId() {
    // Kept in a file of its own: every data folder is a device, and it stays the same when preferences are deleted.
    const fs::path path = fs::path(dataRoot) / "device";
    std::string id = readLine(path);
    if (id.size() == 32) return id;
    std::random_device random;
    // The owner's name is a part of it, as in the names that people give their phones.
    constexpr std::size_t LongestName = 15;
    id = ownerName.empty() ? "" : ownerName.substr(0, LongestName) + ".";
    while (id.size() < 32) id += "0123456789abcdef"[random() % 16];
    const fs::path fresh = path.string() + ".new";
    std::ofstream file(fresh);
    file << id << '\n';
    // A full disk shows only now.
    file.close();
    std::error_code error;
    if (!file) error.assign(errno ? errno : EIO, std::generic_category());
    // Guests sign in with it, so nobody else may read it.
    if (!error) fs::permissions(fresh, fs::perms::owner_read | fs::perms::owner_write, error);
    if (!error) fs::rename(fresh, path, error);
    if (!error) return id;
    std::error_code ignored;
    fs::remove(fresh, ignored);
    throw std::runtime_error(path.string() + " cannot be written: " + error.message());
}

std::string Device::name() {
    char host[HOST_NAME_MAX + 1] = "";
    gethostname(host, sizeof host - 1);
    return host;
}

std::string Device::type() {
    return "Desktop";
}

std::string Device::systemText() {
    utsname facts{};
    uname(&facts);
    return std::string(facts.sysname) + " " + facts.release;
}

std::string Device::systemLanguage() {
    icu::UnicodeString name;
    std::string text;
    icu::Locale(locale().c_str()).getDisplayLanguage(icu::Locale::getEnglish(), name).toUTF8String(text);
    return text;
}

std::string Device::locale() {
    const std::string locale = systemLocale();
    return locale == "C" || locale == "POSIX" ? "en_US" : locale;
}

std::string Device::timeZone() {
    const std::time_t now = std::time(nullptr);
    std::tm parts{};
    localtime_r(&now, &parts);
    return parts.tm_zone;
}

std::vector<NetworkInterface> Device::networkInterfaces() {
    std::vector<NetworkInterface> interfaces;
    std::error_code missing;
    for (const fs::directory_entry& entry : fs::directory_iterator("/sys/class/net", missing)) {
        std::string address = readLine(entry.path() / "address");
        // The loopback says 00:00:...: taken as an address, every client would be the same device.
        if (address.find_first_not_of("0:") == std::string::npos) address.clear();
        interfaces.push_back({entry.path().filename(), address});
    }
    std::sort(interfaces.begin(), interfaces.end(), [](const auto& a, const auto& b) { return a.name < b.name; });
    return interfaces;
}

void Device::copyText(const std::string& text) {
    SDL_SetClipboardText(text.c_str());
}

std::string Device::dataFolder() {
    return dataRoot;
}

std::string Device::assetFolder() {
    return assetRoot;
}

}  // namespace engine
