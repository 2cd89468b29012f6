/*
 * Asks the device once for its identity and folders and keeps the answers in the static `known`,
 * which the getters hand out by reference. Until `InitPath` has run they return empty strings.
 */
#include "core/resources/app_const.h"

#include "core/tools/loger.h"
#include "core/tools/strings.h"
#include "engine/host/device.h"

void AppConst::InitPath() {
    using engine::Device;
    const std::string data = Device::dataFolder(), assets = Device::assetFolder();
    Loger::Debug(data);
    Loger::Debug(assets);
    Loger::Error("----------------------- 路径未真机测试 ---------------------");

    // Replaces the whole record, so a second call builds every path afresh. A data folder "/d"
    // gives "/d/vorn/" and, for bundles, "/d/vorn/ab/".
    known = {.deviceId = Device::uniqueId(),
             .deviceName = Device::name(),
             .deviceType = Device::type(),
             .os = Device::systemText(),
             .lang = Device::systemLanguage(),
             .appVersion = APP_VERSION,
             .platform = split(Device::systemText(), ' ').front(),
             .persistent = data + "/" + APP_NAME + "/",
             .packaged = assets + "/ANDROID/",
             .insidePackage = assets + "!assets/ANDROID/",
             .persistentBundles = data + "/" + APP_NAME + "/" + AB_PATH,
             .packagedBundles = assets + "/ANDROID/" + AB_PATH};
    Loger::Error("-------------------- _PersistentDataPath : " + known.persistent);
    Loger::Error("-------------------- _StreamingAssetsPath : " + known.packaged);
    Loger::Error("-------------------- _StreamingLoadFormFilePath : " + known.insidePackage);
    // Added only after the log line above, which therefore shows the folder without "ab/".
    known.insidePackage += AB_PATH;
}
