/*
 * Turns the words of the command line into Options. A table maps the options that take a value to
 * small functions that store it, while flags and the name are handled in the loop itself. Words
 * that do not fit are answered with an exception whose text main prints.
 */
#include "tools/viewer/options.h"

#include <cstdio>
#include <functional>
#include <map>
#include <sstream>
#include <stdexcept>

namespace viewer {
namespace {

std::vector<std::string> split(const std::string& list) {
    std::vector<std::string> parts;
    std::istringstream stream(list);
    // Empty parts are dropped: "a,,b," gives a and b.
    for (std::string part; std::getline(stream, part, ',');)
        if (!part.empty()) parts.push_back(part);
    return parts;
}

}  // namespace

// Printed for --help, and also thrown as the error text when there is nothing to draw.
const char* const help =
    R"(viewer NAME [-o PICTURE.png]     draws a screen, a scene or a puppet's clips, without a display
  --size 750x1334   of the window        --lang English   or Arabic, Chinese, Indonesia, Thai
  --show PATH,...   --hide PATH,...      other states of the screen    --all   hidden nodes too
  --time SECONDS    lets it run first    --paths   lists the nodes: place from the centre, size, path
  --bundles FOLDER  (build/bundles/ANDROID/ab)
viewer --gallery [-o PICTURE.png]  shows every widget in every state, without -o in a window to play with
viewer --wardrobe [-o PICTURE.png]  tries all clothes on a doll; the local server must run
  --settings FILE   tells where it is (settings.json))";

Options readOptions(const std::vector<std::string>& words) {
    Options options;
    // The functions write into the local options by reference, so the map must not leave this
    // call. An option given twice keeps its last value.
    const std::map<std::string, std::function<void(const std::string&)>> withValue{
        {"-o", [&](const std::string& value) { options.picture = value; }},
        {"--settings", [&](const std::string& value) { options.settings = value; }},
        {"--bundles", [&](const std::string& value) { options.bundles = value; }},
        {"--lang", [&](const std::string& value) { options.language = value; }},
        {"--show", [&](const std::string& value) { options.show = split(value); }},
        {"--hide", [&](const std::string& value) { options.hide = split(value); }},
        {"--time", [&](const std::string& value) { options.time = std::stof(value); }},
        {"--size", [&](const std::string& value) {
             // Both numbers must be read and be positive: 750x has only one and 0x100 starts with
             // a zero, so both throw.
             if (std::sscanf(value.c_str(), "%dx%d", &options.width, &options.height) != 2 || options.width <= 0 ||
                 options.height <= 0)
                 throw std::runtime_error("--size wants WIDTHxHEIGHT");
         }}};
    for (std::size_t i = 0; i < words.size(); ++i) {
        const std::string& word = words[i];
        if (const auto option = withValue.find(word); option != withValue.end()) {
            // Takes the next word as the value, even one that starts with a dash, and moves i past
            // it.
            if (++i == words.size()) throw std::runtime_error(word + " wants a value");
            option->second(words[i]);
        } else if (word == "--all") {
            options.everything = true;
        } else if (word == "--gallery") {
            options.gallery = true;
        } else if (word == "--wardrobe") {
            options.wardrobe = true;
        } else if (word == "--paths") {
            options.paths = true;
        } else if (word.starts_with("-") || !options.name.empty()) {
            // Reached by an unknown option and by a second name.
            throw std::runtime_error("what is " + word + "?\n" + help);
        } else {
            options.name = word;
        }
    }
    // The gallery and the wardrobe do without a name.
    if (options.name.empty() && !options.gallery && !options.wardrobe) throw std::runtime_error(help);
    return options;
}

}  // namespace viewer
