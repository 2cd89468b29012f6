/*
 * Reads the command line and draws what it names. main chooses between the gallery, the wardrobe
 * and run. run opens a hidden window, loads bundles and texts, and builds a template, else a
 * scene, else a puppet sheet; then it steps the world and lists the nodes or saves a picture if
 * asked to. Errors travel as exceptions to main, which prints them and returns 1.
 */
#include <cstdio>
#include <map>
#include <nlohmann/json.hpp>
#include <pugixml.hpp>
#include <stdexcept>

#include "engine/elements/image.h"
#include "engine/files/template.h"
#include "engine/host/window.h"
#include "engine/scene/canvas.h"
#include "engine/scene/world.h"
#include "tools/viewer/gallery.h"
#include "tools/viewer/options.h"
#include "tools/viewer/packed.h"
#include "tools/viewer/puppet_sheet.h"
#include "tools/viewer/wardrobe.h"

using namespace engine;
using viewer::Bundles;
using viewer::findFile;

namespace {

void useLanguage(const Bundles& bundles, const std::string& language) {
    const auto file = findFile(bundles, "text", language);
    if (!file) throw std::runtime_error("no texts in " + language);
    std::map<int, std::string> texts;
    for (const nlohmann::json& text : nlohmann::json::parse(*file)) texts[text.at("id")] = text.at("name");
    setTextSource([texts = std::move(texts)](int id) {
        const auto text = texts.find(id);
        // An unknown id stays visible on the picture: 42 gives "?42".
        return text == texts.end() ? "?" + std::to_string(id) : text->second;
    });
}

/// What a screen is usually seen on.
void addBackground(Node& canvas, pugi::xml_node screen) {
    const SpritePtr picture = findSprite(screen.attribute("behind").value());
    if (!picture) return;
    const Ref<Node> behind = Node::make("behind");
    behind->setParent(&canvas);
    behind->add<Image>().setSprite(picture);
    behind->setSize({750, 1700});
}

/// Shows the cells of lists as often as the list would.
void repeatCells(Node& parent, pugi::xml_node source) {
    // index follows the nodes while the loop follows the XML. Comments and part elements are
    // passed over without moving it, or later elements would be paired with the wrong nodes.
    std::size_t index = 0;
    for (const pugi::xml_node element : source.children()) {
        if (element.type() != pugi::node_element || std::string_view(element.name()) == "part") continue;
        Node& node = *parent.children().at(index++);
        // Inner lists are repeated before the cell is cloned, so that the copies have them too.
        repeatCells(node, element);
        const auto isYes = [&](const char* name) { return std::string_view(element.attribute(name).value()) == "yes"; };
        if (!isYes("template") || isYes("hidden")) continue;
        node.setActive(true);
        const int columns = element.attribute("columns").as_int(1);
        Vec2 step;
        std::sscanf(element.attribute("step").value(), "%f %f", &step.x, &step.y);
        for (int i = 1; i < element.attribute("copies").as_int(1); ++i) {
            const Ref<Node> copy = node.clone();
            copy->setParent(&parent);
            // A copy goes right behind the ones before it and moves index along: with 3 copies of
            // node 0, the new ones become 1 and 2, and the next element finds node 3.
            copy->setSiblingIndex(index++);
            // The copy's number gives its column and row: with 3 columns, copy 4 stands one step
            // from the original along both axes. The row needs the whole-number division before
            // the cast.
            copy->setOffset(node.offset() +
                            Vec2{static_cast<float>(i % columns), static_cast<float>(i / columns)} * step);
        }
    }
}

void showAll(Node& node) {
    node.setActive(true);
    for (const auto& child : node.children()) showAll(*child);
}

void list(const Node& node, const std::string& above) {
    const std::string path = above.empty() ? node.name() : above + "/" + node.name();
    const Vec2 place = node.worldPosition(), size = node.size();
    std::printf("%7.1f %7.1f %7.1f %7.1f  %s%s\n", place.x, place.y, size.x, size.y, path.c_str(),
                node.active() ? "" : "  (hidden)");
    for (const auto& child : node.children()) list(*child, path);
}

/// With the states that the options ask for.
Ref<Node> addScreen(Node& canvas, const viewer::Options& options, const std::string& file) {
    pugi::xml_document source;
    source.load_buffer(file.data(), file.size());
    addBackground(canvas, source.document_element());

    Template::showsPoses = options.time <= 0;
    const Ref<Node> screen = Template::read(options.name, file)->make();
    screen->setParent(&canvas);
    repeatCells(*screen, source.document_element());
    // The order decides: a path given to both --show and --hide ends up hidden, and --hide also
    // works on top of --all.
    if (options.everything) showAll(*screen);
    for (const std::string& path : options.show) screen->at(path).setActive(true);
    for (const std::string& path : options.hide) screen->at(path).setActive(false);
    return screen;
}

void run(const viewer::Options& options) {
    Window window({.title = options.name, .width = options.width, .height = options.height, .hidden = true});
    const Bundles bundles = viewer::openAll(options.bundles);
    useLanguage(bundles, options.language);
    World& world = World::instance();
    const Ref<Node> canvas = Node::make("Canvas");
    canvas->setParent(&world.sceneRoot());
    canvas->setFrame({.anchorMin = {0, 0}, .anchorMax = {1, 1}});
    canvas->add<Canvas>();

    auto file = findFile(bundles, "template", options.name);
    if (!file) file = findFile(bundles, "scene", options.name);
    // Without a file the canvas stands in as the screen, so --paths can list a puppet sheet too.
    const Ref<Node> screen = file ? addScreen(*canvas, options, *file) : canvas;
    if (!file && !viewer::addPuppetSheet(*canvas, bundles, options.name))
        throw std::runtime_error("no screen, scene or puppet is called " + options.name);

    constexpr float frame = 1 / 60.f;
    // Runs even when the time is 0, so that the world has been stepped once before anything is
    // listed or drawn.
    world.step(0);
    for (float time = 0; time < options.time; time += frame) world.step(frame);
    if (options.paths)
        for (const auto& child : screen->children()) list(*child, "");
    if (!options.picture.empty()) {
        window.savePicture(options.picture);
        std::printf("%s: %d draw calls\n", options.picture.c_str(), window.drawCalls());
    }
    // Comes while the window and the bundles still exist; they go at the end of the function.
    World::reset();
}

}  // namespace

/// Graphics drivers keep memory until the end; a sanitized viewer need not complain about them.
extern "C" int __lsan_is_turned_off() {
    // LeakSanitizer finds this hook by its plain C name, and a result other than 0 turns its leak
    // check off.
    return 1;
}

int main(int count, char** words) {
    // puts returns a negative number on failure, so success gives exit code 0.
    if (count == 2 && std::string_view(words[1]) == "--help") return std::puts(viewer::help) < 0;
    try {
        const viewer::Options options = viewer::readOptions({words + 1, words + count});
        // When both are given, --gallery wins over --wardrobe.
        if (options.gallery)
            viewer::runGallery(options);
        else if (options.wardrobe)
            viewer::runWardrobe(options);
        else
            run(options);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
