/*
 * Gets invitation links from the phone and keeps them per player. Init adds the listener and then
 * asks about the installation; the answer fills linkInfo, from which InviteCode reads. CreateLink
 * first loads the stored links of the signed-in player and asks the phone only when one is absent;
 * onCreateLink stores what comes back, and the share functions pass on the links held at that
 * moment.
 */
#include "economy/sdk/invitation_link.h"

#include <map>

#include "account/user_part.h"
#include "core/hub/native_bridge.h"
#include "core/tools/loger.h"
#include "core/tools/util_json.h"
#include "engine/files/preferences.h"

using engine::Preferences;
using nyFramework::nyNative;

namespace {

/// What the phone knows of the installation.
std::map<std::string, std::string> linkInfo;

// Built at each call because Uid changes with the sign-in: player 42 has "Firebase.shortLink42".
std::string shortKey() {
    return "Firebase.shortLink" + std::to_string(UserPart::Uid);
}
std::string longKey() {
    return "Firebase.longLink" + std::to_string(UserPart::Uid);
}

void onLinkInfo(const nlohmann::json& message) {
    for (const auto& [name, value] : message.items()) {
        // Names that a later message lacks keep their old value.
        linkInfo[name] = Util_Json::toText(value);
        Loger::Debug(name + ":" + linkInfo[name]);
    }
}

void onCreateLink(const nlohmann::json& message) {
    using namespace SDK::Firebase;
    // A field that the message lacks keeps its present value, and both are stored again below.
    if (message.contains("link")) shortLink = Util_Json::toText(message["link"]);
    if (message.contains("link_long")) longLink = Util_Json::toText(message["link_long"]);
    Loger::Debug(shortLink);
    Loger::Debug(longLink);
    Preferences::set(shortKey(), shortLink);
    Preferences::set(longKey(), longLink);
}

}  // namespace

namespace SDK {

void Firebase::Init() {
    nyNative::AddListener("firebase", [](const nlohmann::json& message) {
        const nlohmann::json& method = message.at("method");
        if (method == "onlinkinfo") onLinkInfo(message);
        if (method == "oncreatelink") onCreateLink(message);
    });
    nyNative::SendToNative("firebase", "getlinkinfo", {{"uid", ""}, {"invite", ""}});
}

void Firebase::CreateLink(const std::string& ownInviteCode) {
    // Somebody else may have played before on this device.
    shortLink = Preferences::text(shortKey());
    longLink = Preferences::text(longKey());
    // Both links are needed: with only one stored, a new pair is requested.
    if (!shortLink.empty() && !longLink.empty()) return Loger::Debug("============ Firebase Link:" + shortLink);
    if (ownInviteCode.empty()) return;
    nyNative::SendToNative("firebase", "createlink",
                           {{"uid", std::to_string(UserPart::Uid)}, {"invite", ownInviteCode}});
}

std::string Firebase::InviteCode() {
    const auto code = linkInfo.find("invite");
    return code == linkInfo.end() ? "" : code->second;
}

void ShareOnFaceBook() {
    nyNative::SendToNative("facebook", "sharelink", {{"url", Firebase::longLink}, {"quote", Firebase::shortLink}});
}

void ShareOnWhatsApp() {
    nyNative::SendToNative("whatsapp", "sharelink", {{"text", Firebase::shortLink}});
}

}  // namespace SDK
