/*
 * Keeps a tester's server choice as a name, a gateway, tables and a typed address in the
 * preferences. Without a test build in the settings nothing is written, though the readers still
 * return what is stored.
 */
#include "net/server_choice.h"

#include <algorithm>

#include "core/settings/settings.h"
#include "engine/files/preferences.h"

using engine::Preferences;

namespace {

constexpr const char *Name = "SelectIPName", *Gateway = "SelectIP", *Tables = "SelectConfig", *OwnAddress = "zdyIP";
constexpr const char* First = "测试服";

}  // namespace

// Choosing the saved name again copies its gateway and tables afresh from the settings.
void ServerChoice::Init() {
    if (!Settings::current().testBuild) return;
    // The address that somebody has typed stands there already.
    if (name() != Own) choose(Preferences::has(Name) ? name() : First);
}

std::string ServerChoice::name() {
    return Preferences::text(Name);
}

std::string ServerChoice::ownAddress() {
    return Preferences::text(OwnAddress);
}

void ServerChoice::choose(const std::string& name) {
    const auto& build = Settings::current().testBuild;
    if (!build) return;
    // An unknown name changes nothing.
    const auto server = std::ranges::find(build->servers, name, &Settings::TestBuild::Server::name);
    if (server == build->servers.end()) return;
    Preferences::set(Name, name);
    Preferences::set(Gateway, server->gateway);
    Preferences::set(Tables, server->tables);
}

void ServerChoice::chooseOwn(const std::string& address) {
    if (!Settings::current().testBuild) return;
    Preferences::set(Name, Own);
    Preferences::set(Gateway, address);
    // Kept apart from the gateway, which the next listed choice overwrites.
    Preferences::set(OwnAddress, address);
}
