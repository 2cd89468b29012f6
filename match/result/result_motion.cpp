/*
 * Moves the result screen: bobbing friends, falling wool, rewards that pop up in turn and points
 * that count up. startParty reads the screen as it stands, so the winning or losing picture must
 * be active and the reward cells made before it is called. The endless motions are tied to their
 * nodes and stop with them.
 */
#include "match/result/result_motion.h"

#include <cmath>
#include <functional>
#include <numbers>
#include <string>
#include <utility>

#include "core/hub/frame_hub.h"
#include "engine/elements/text.h"
#include "engine/host/window.h"
#include "ui/look/tweens.h"

using nyFramework::ny_update;

namespace {

/// Goes round and round for as long as the node lives.
void loop(engine::Node& node, float seconds, std::function<void(engine::Node& node, float v)> move) {
    const auto tween = ny_update::Tweener(
        node,
        [node = engine::Ref(node), move = std::move(move)](float v) {
            if (node) move(*node, v);
        },
        seconds);
    if (!tween) return;
    tween->Play(nyFramework::ny_tweenType::LOOP);
    node.onDestroy([key = engine::Key(node)] { ny_update::ClearTweener(key); });
}

void bob(engine::Node& friendly, float late) {
    constexpr float Seconds = 1.6f, Height = 7;
    loop(friendly, Seconds, [late, rest = friendly.localPosition()](engine::Node& node, float v) {
        // late is a part of one round: startParty gives .19, .38 and so on, so neighbours are .19
        // * 1.6, about .3 seconds, apart.
        const float wave = std::sin((v + late) * 2 * std::numbers::pi_v<float>);
        node.setLocalPosition(rest + engine::Vec2{0, Height * wave});
    });
}

/// Two pictures follow each other down, so that the sky is never empty.
void fall(engine::Node& wool) {
    constexpr float Seconds = 14;
    const engine::Ref<engine::Node> second = wool.clone();
    second->setParent(wool.parent());
    second->setSiblingIndex(wool.siblingIndex());
    const float height = wool.size().y;
    for (const auto& [node, late] : {std::pair{engine::Ref(wool), 0.f}, {second, .5f}})
        loop(*node, Seconds, [late, height, x = node->localPosition().x](engine::Node& moved, float v) {
            // Each picture goes from +height to -height, and half a round between them keeps the
            // two exactly one height apart: at v = .25 they stand at .5 and -.5 of it.
            const float way = std::fmod(v + late, 1.f);
            moved.setLocalPosition({x, height * (1 - 2 * way)});
        });
}

void arriveOneByOne(engine::Node& list) {
    constexpr float AfterTheStars = .9f, Between = .18f, Seconds = .28f;
    // The third cell, for example, starts after .9 + 2 * .18 = 1.26 seconds.
    float delay = AfterTheStars;
    for (const auto& cell : list.children()) {
        const engine::Vec2 size = cell->scale();
        cell->setScale(0);
        const auto grow = tweenScale::MOVETO(*cell, size, Seconds, delay);
        // Overshoots to 1.08 of the size at v = .7 and settles back to 1 at the end.
        grow->Curve = [](float v) { return v < .7f ? 1.08f * v / .7f : 1.08f - .08f * (v - .7f) / .3f; };
        delay += Between;
    }
}

}  // namespace

void startParty(engine::Node& screen) {
    for (const char* side : {"win", "lose"}) {
        engine::Node& picture = screen.at(side);
        if (!picture.active()) continue;
        float late = 0;
        for (const auto& part : picture.children())
            if (part->name().starts_with("friend")) bob(*part, late += .19f);
        if (engine::Node* wool = picture.find("wool")) fall(*wool);
    }
    arriveOneByOne(screen.at("reward"));
}

void countUp(engine::Node& label, int points) {
    const auto count = [text = engine::Ref(label.need<engine::Text>()), points](float v) {
        // The product is taken in double, because a float would turn 16777217 into 16777216.
        if (text) text->setText(std::to_string(static_cast<int>(points * static_cast<double>(v))));
    };
    // Zero stands there until the count begins, so the final points aren't seen early.
    count(0);
    ny_update::doUpdate(label, [key = engine::Key(label), count](float) {
        // The picture before it may still stand.
        if (engine::keepsPicture()) return;
        ny_update::RemoveUpdate(key);
        ny_update::Tweener(key, count, 1);
    });
}
