#pragma once

#include <optional>
#include <string>

/// What `./play` may ask of the client.
struct ClientOptions {
    /// A player of his own, with his own data folder; "" for the usual one.
    std::string as;
    /// No window: a picture of the screen is written here.
    std::string shot;
    /// The picture is taken as soon as this scene stands; when it does not in time, that is a failure.
    std::string until;
    /// After so many seconds at the latest; with a scene to wait for, usually as long as the slowest machine needs.
    std::optional<float> shotAfter;
    /// The code of the friend by whose link the game was installed.
    std::string invited;
    /// Seats of a match that is asked for as soon as the lobby stands; 0 for none.
    int match = 0;
    /// By which devices he speaks and hears; "" for the usual ones.
    std::string microphone, speaker;
    /// The class of a panel that opens as soon as the lobby stands.
    std::string open;
    /// Frames come when somebody asks for them on the standard input.
    bool steps = false;
    /// Where the log goes, so that only errors show; "" for the terminal.
    std::string log;
    /// Where the servers are.
    std::string settings = "settings.json";
    std::string size = "750x1334";

    /// Throws with a readable text.
    static ClientOptions read(int count, char** words);
};
