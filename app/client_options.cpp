/*
 * Turns the command line into ClientOptions. A table maps each word that takes a value to a small
 * function storing it, so the loop only pairs words with values. Checks that concern the meaning
 * of a value follow after the loop.
 */
#include "app/client_options.h"

#include <functional>
#include <map>
#include <stdexcept>

ClientOptions ClientOptions::read(int count, char** words) {
    ClientOptions options;
    // The functions hold a reference to the local options, so the table must not outlive this
    // call.
    const std::map<std::string, std::function<void(const std::string&)>> known{
        {"--as", [&](const std::string& value) { options.as = value; }},
        {"--invited", [&](const std::string& value) { options.invited = value; }},
        {"--shot", [&](const std::string& value) { options.shot = value; }},
        {"--after", [&](const std::string& value) { options.shotAfter = std::stof(value); }},
        {"--until", [&](const std::string& value) { options.until = value; }},
        {"--match", [&](const std::string& value) { options.match = std::stoi(value); }},
        {"--microphone", [&](const std::string& value) { options.microphone = value; }},
        {"--speaker", [&](const std::string& value) { options.speaker = value; }},
        {"--open", [&](const std::string& value) { options.open = value; }},
        {"--log", [&](const std::string& value) { options.log = value; }},
        {"--settings", [&](const std::string& value) { options.settings = value; }},
        {"--size", [&](const std::string& value) { options.size = value; }},
    };
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i];
        // The one word without a value; it is handled before the lookup so that the next word is
        // not swallowed.
        if (word == "--steps-from-stdin") {
            options.steps = true;
            continue;
        }
        const auto option = known.find(word);
        // An unknown word and a known one at the very end, with no value behind it, get the same
        // answer.
        if (option == known.end() || i + 1 == count)
            throw std::runtime_error("what is " + word + "? ./play --help tells");
        const std::string value = words[++i];
        // std::stoi and std::stof throw invalid_argument or out_of_range, both of which are
        // logic_errors.
        try {
            option->second(value);
        } catch (const std::logic_error&) {
            throw std::runtime_error(word + " needs a number, not " + value);
        }
    }
    // The name becomes a folder.
    if (options.as.find_first_not_of("abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789-_") !=
        std::string::npos)
        throw std::runtime_error("a player's name has letters, digits, - and _ only");
    // The default 0 passes, so a match need not be asked for; 3 throws.
    if (options.match != 0 && options.match != 2 && options.match != 4)
        throw std::runtime_error("a match has 2 or 4 players");
    return options;
}
