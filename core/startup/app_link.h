#pragma once

#include <functional>

namespace engine {
class Node;
}

/// What the modules below ask of the app, which fills this in before the entrance opens. Until then nothing happens.
struct AppLink {
    static AppLink& instance() {
        static AppLink link;
        return link;
    }

    /// Start-up has come to its end once; never cleared.
    bool isInit = false;
    /// Its steps run, for the first time or for another account. Their end leads the player to where he is.
    bool starting = false;

    /// Opens or closes the loading panel. Whoever builds a panel puts it here.
    std::function<void(bool open)> loading = [](bool) {};

    /// Adds the layers' root to the entrance's object.
    std::function<void(engine::Node& entrance)> addUIRoot = [](engine::Node&) {};
    /// Begins the start-up: the entrance has chosen the bundles.
    std::function<void()> GameStart = [] {};
    /// Runs the start-up stages again from `stage` on; dropped while a run is under way.
    std::function<void(int stage, std::function<void()> callback)> GameInit = [](int, std::function<void()>) {};
    /// Asks the server where the user is and takes him there: into his match, or to the lobby.
    std::function<void()> onSignSuc = [] {};

    /// Opens the lobby's scene and builds the lobby; `again`: with the prop picker or the invitation room in front.
    std::function<void(bool again)> openLobby = [](bool) {};
};
