#pragma once

#include <string>

/// The device and the storage places, as they were when the entrance started. Folders end in a slash.
class AppConst {
  public:
    static constexpr const char* APP_NAME = "vorn";
    static constexpr const char* AB_DIRECTORY = "ab";
    static constexpr const char* AB_PATH = "ab/";
    static constexpr const char* CODE_PATH = AB_PATH;
    static constexpr const char* AB_EXT_NAME = ".ab";
    static constexpr const char* APP_VERSION = "1.0";

    /// Whether screens may be changed by a download; they come with the client.
    static constexpr bool CAN_UI_TRICK_UPDATE = false;

    static void InitPath();

    static const std::string& deviceID() { return known.deviceId; }
    static const std::string& deviceName() { return known.deviceName; }
    static const std::string& deviceType() { return known.deviceType; }
    static const std::string& OS() { return known.os; }
    /// The system's language as an English word.
    static const std::string& lang() { return known.lang; }
    static const std::string& appVersion() { return known.appVersion; }
    /// The system's name.
    static const std::string& platform() { return known.platform; }
    /// Root of what the client downloads and keeps.
    static const std::string& PersistentDataPath() { return known.persistent; }
    /// Root of what comes with the client.
    static const std::string& StreamingAssetsPath() { return known.packaged; }
    /// The bundles inside the application's package.
    static const std::string& StreamingLoadFormFilePath() { return known.insidePackage; }
    /// The bundles and their list "files.txt".
    static const std::string& PersistentDataABPath() { return known.persistentBundles; }
    static const std::string& StreamingAssetsABPath() { return known.packagedBundles; }
    // Code comes in bundles like everything else.
    static const std::string& PersistentDataCodePath() { return known.persistentBundles; }
    static const std::string& StreamingAssetsCodePath() { return known.packagedBundles; }

  private:
    struct Known {
        std::string deviceId, deviceName, deviceType, os, lang, appVersion, platform;
        std::string persistent, packaged, insidePackage, persistentBundles, packagedBundles;
    };
    static inline Known known;
};
