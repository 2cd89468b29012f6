/*
 * Starts the tests, or, when asked by its first argument, a small client that other tests run as a
 * separate process. The client puts a counter, a click handler and an input field on one node, and
 * its commands read their state back as text while runSteps() takes lines from standard input and
 * answers on standard output.
 */
#include <gtest/gtest.h>

#include <iostream>
#include <string_view>

#include "engine/elements/controls.h"
#include "engine/elements/input_field.h"
#include "engine/elements/pointer.h"
#include "engine/host/step_door.h"
#include "engine/scene/canvas.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"

namespace engine {
namespace {

/// Counts what happens to it.
class Counter final : public Component {
  public:
    int frames = 0, presses = 0;
    float seconds = 0;

  private:
    void update(float frameTime) override {
        ++frames;
        seconds += frameTime;
    }
};

/// A small client for the tests that play one from outside.
int runClient() {
    Window window({.title = "client", .width = 300, .height = 600, .hidden = true});
    const Ref<Node> canvas = Node::make("Canvas"), node = Node::make("target");
    canvas->add<Canvas>();
    canvas->setParent(&World::instance().survivors());
    node->setParent(canvas.get());
    node->setSize({200, 200});
    Counter& counter = node->add<Counter>();
    node->add<PointerHandler>().listen(PointerHandler::Kind::Click, [&](const PointerEvent&) { ++counter.presses; });
    InputField& field = node->add<InputField>();
    addStepCommand("written", [&](const std::string&) { return field.text(); });
    addStepCommand("count", [&](const std::string&) {
        // The answer has two lines here, but the tests that ask for it receive them joined by a
        // space.
        return std::to_string(counter.frames) + " frames\n" + std::to_string(counter.presses) + " presses";
    });
    addStepCommand("seconds", [&](const std::string&) { return std::to_string(std::lround(counter.seconds)); });
    addStepCommand("say", [](const std::string& text) { return text; });
    // Stays here until the stepping ends. The commands refer to local variables of this function,
    // so they must not be called after it returns.
    runSteps(window, std::cin, std::cout);
    World::reset();
    return 0;
}

}  // namespace
}  // namespace engine

int main(int count, char** arguments) {
    // Checked before GoogleTest starts, so a client runs no tests of its own.
    if (count > 1 && std::string_view(arguments[1]) == "--steps-from-stdin") return engine::runClient();
    testing::InitGoogleTest(&count, arguments);
    return RUN_ALL_TESTS();
}
