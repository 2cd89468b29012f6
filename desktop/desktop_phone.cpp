/*
 * Receives the game's messages to the phone and passes each to a handler found by key and method.
 * The handlers lead to the store, adverts and social networks, or answer directly through
 * answerGame. Permissions bypass this table and go straight to Permissions. A message without a
 * handler is only logged.
 */
#include "desktop/desktop_phone.h"

#include <SDL.h>

#include "core/settings/settings.h"
#include "core/tools/loger.h"
#include "core/tools/util_json.h"
#include "desktop/adverts.h"
#include "desktop/answer.h"
#include "desktop/networks.h"
#include "desktop/permissions.h"
#include "engine/host/device.h"

namespace {

using Message = engine::HostBridge::Message;

void tellSystem(const Message& message) {
    answerGame({{"key", message.key},
                {"method", message.method},
                {"local", engine::Device::locale()},
                {"timeZone", engine::Device::timeZone()}});
}

// Both links are built here without asking a server: the short one ends in "i/" and the invite
// code, the long one adds the user as "?from=". A message without "invite" or "uid" makes at()
// throw.
void makeLink(const Message& message) {
    const std::string page = Settings::current().fileHostUrl() + "i/" + message.values.at("invite");
    answerGame({{"key", "firebase"},
                {"method", "oncreatelink"},
                {"link", page},
                {"link_long", page + "?from=" + message.values.at("uid")}});
}

/// The game names only pages; anything else would start programs.
void openPage(const Message& message) {
    // The address travels in the place of the method, which is why this service is registered
    // under an empty method.
    const std::string& address = message.method;
    if (address.starts_with("http://") || address.starts_with("https://")) SDL_OpenURL(address.c_str());
}

}  // namespace

// Keys are compared with their case: the store's init comes as "Coffer", its buy as "coffer". The
// handlers that use the store or the inviter hold `this`, so they are tied to this very object.
DesktopPhone::DesktopPhone(std::string inviter) : inviter_(std::move(inviter)) {
    services_ = {
        {{"sysInfo", ""}, tellSystem},
        {{"Coffer", "init"}, [this](const Message& message) { store_.init(message.values); }},
        {{"coffer", "buy"}, [this](const Message& message) { store_.buy(message.values); }},
        {{"applovin", "init"}, [](const Message&) { Adverts::init(); }},
        {{"applovin", "showad"}, [](const Message& message) { Adverts::show(message.values); }},
        {{"facebook", "login"}, [](const Message&) { Networks::logIn(Sso::LmtFacebook); }},
        {{"google", "login"}, [](const Message&) { Networks::logIn(Sso::LmtGoogle); }},
        {{"facebook", "sharelink"},
         [](const Message& message) { Networks::share("Facebook", message.values.at("url")); }},
        {{"whatsapp", "sharelink"},
         [](const Message& message) { Networks::share("WhatsApp", message.values.at("text")); }},
        {{"firebase", "createlink"}, makeLink},
        {{"firebase", "getlinkinfo"},
         [this](const Message&) {
             // Without an inviter the game gets no answer at all, not an empty one.
             if (!inviter_.empty()) answerGame({{"key", "firebase"}, {"method", "onlinkinfo"}, {"invite", inviter_}});
         }},
        {{"openurl", ""}, openPage},
    };
}

void DesktopPhone::send(const Message& message) {
    // The exact pair goes first, then the key alone: "openurl" with a page's address matches
    // nothing at first and is then found under "".
    for (const std::string& method : {message.method, std::string()})
        if (const auto service = services_.find({message.key, method}); service != services_.end())
            return service->second(message);
    // Events and keyboards: there is nobody here who would need them.
    Loger::Debug("[Phone] " + message.key + " " + message.method + " " + Util_Json::toJson(message.values));
}

bool DesktopPhone::isGranted(const std::string& permission) const {
    return Permissions::isGranted(permission);
}

void DesktopPhone::askFor(const std::string& permission, std::function<void(engine::Permission)> answered) {
    Permissions::ask(permission, std::move(answered));
}
