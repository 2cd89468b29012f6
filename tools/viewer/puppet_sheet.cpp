/*
 * Draws a sheet of a puppet's clips: one row per clip, with a title and eight still figures spread
 * over its length. One scale for all rows is worked out from the canvas size and the number of
 * clips, then the rows are placed downwards from the top left corner. The result is false, with
 * nothing added, when no puppet has the name.
 */
#include "tools/viewer/puppet_sheet.h"

#include <fmt/format.h>

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/elements/image.h"
#include "engine/elements/skeleton.h"
#include "engine/elements/text.h"

using namespace engine;

namespace viewer {
namespace {

constexpr int Frames = 8;
constexpr float TitleHeight = 30, Gap = 6;

Node& add(Node& parent, const char* name, Vec2 place, Vec2 size) {
    const Ref<Node> node = Node::make(name);
    node->setParent(&parent);
    node->setFrame({.anchorMin = {0, 1}, .anchorMax = {0, 1}, .pivot = {0, 1}, .offset = place, .sizeDelta = size});
    return *node;
}

}  // namespace

bool addPuppetSheet(Node& canvas, const Bundles& bundles, const std::string& name) {
    const PuppetPtr puppet = findPuppet(name);
    if (!puppet) return false;
    // The field around the origin, which lies at its bottom centre.
    const nlohmann::json field = nlohmann::json::parse(*findFile(bundles, "puppet", name)).at("size");
    const std::vector<std::string> clips = SkeletonGraphic(puppet).animations();
    const Vec2 screen = canvas.size(), size{field.at(0), field.at(1)};
    // Counts at least 1, so that a puppet without clips does not divide by zero.
    const float row = screen.y / static_cast<float>(std::max<std::size_t>(clips.size(), 1));
    // The tighter of width and height wins: on 750x1334 with 4 clips and a field of 200x400,
    // min(87.75 / 200, 297.5 / 400) gives about .44. The floor of 10 keeps the scale positive when
    // there are many clips.
    const float scale = std::min((screen.x / Frames - Gap) / size.x, std::max(row - TitleHeight - Gap, 10.f) / size.y);

    float y = 0;
    for (const std::string& clip : clips) {
        Text& title = add(canvas, "title", {Gap, -y}, {screen.x, TitleHeight}).add<Text>();
        title.setStyle({.font = 20, .align = Text::Align::Left});
        title.setColor(Color::hex(0x4A2756));
        for (int frame = 0; frame < Frames; ++frame) {
            const Vec2 place{Gap + static_cast<float>(frame) * (size.x * scale + Gap), -y - TitleHeight};
            Node& cell = add(canvas, "cell", place, size * scale);
            cell.add<Image>().setColor(Color::hex(0xFFFFFF, .5f));
            const Ref<Node> figure = Node::make(clip);
            figure->setParent(&cell);
            figure->setFrame({.anchorMin = {.5f, 0}, .anchorMax = {.5f, 0}});
            figure->setScale(scale);
            SkeletonGraphic& skeleton = figure->add<SkeletonGraphic>(puppet);
            skeleton.play(clip, false);
            // Divides by 7, so that the first figure shows the start and the eighth the end; in a
            // clip of 2 seconds, frame 1 stands at about .29.
            skeleton.advance(skeleton.length(clip) * static_cast<float>(frame) / (Frames - 1));
            // Keeps the pose when the world is stepped later.
            skeleton.speed = 0;
            title.setText(fmt::format("{}  {} s", clip, skeleton.length(clip)));
        }
        y += size.y * scale + TitleHeight + Gap;
    }
    return true;
}

}  // namespace viewer
