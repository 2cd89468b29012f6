/*
 * Shows an advert as a node above the game and counts its seconds down. At zero the `watched`
 * callback is called, but the film stays open; close() then destroys the node and tells `closed`
 * how it ended. The two callbacks are emptied as they are used, so each is called at most once.
 */
#include "desktop/film.h"

#include <cmath>
#include <string>
#include <utility>

#include "core/hub/input_manage.h"
#include "core/resources/resource_manager.h"
#include "engine/elements/controls.h"
#include "engine/elements/text.h"
#include "engine/scene/canvas.h"
#include "engine/scene/world.h"

namespace {

constexpr int AboveEverything = 1000;

}  // namespace

void Film::play(int seconds, std::function<void(Film&)> watched, std::function<void(bool)> closed) {
    Manager::ResourceManager::LoadUI("desktop/phone.ab", "PhoneFilm", [=](engine::Ref<engine::Node> node) {
        node->add<engine::Canvas>(AboveEverything);
        engine::World::instance().keepAlive(*node);
        Film& film = node->add<Film>();
        film.left_ = static_cast<float>(seconds);
        film.watched_ = watched;
        film.closed_ = closed;
    });
}

void Film::created() {
    node().at("close").need<engine::Button>().clicked.add([this] { close(); });
    const auto pressed = [this](int key) {
        if (key == InputManage::Escape) close();
    };
    keys_ = InputManage::Add(pressed, true);
}

void Film::update(float seconds) {
    left_ = std::max(left_ - seconds, 0.f);
    // Rounded up, so 0.2 seconds left still shows 1, and 0 appears only when the film is over.
    node().at("clock/seconds").need<engine::Text>().setText(std::to_string(static_cast<int>(std::ceil(left_))));
    if (left_ > 0) return;
    // Emptied before the call: later updates find nothing to call, and a close() from inside the
    // callback already counts as watched.
    if (const auto watched = std::exchange(watched_, nullptr)) watched(*this);
}

void Film::close() {
    // Everything needed after the node's destruction is taken into locals first, as the film's
    // members may be gone by then.
    const auto closed = std::exchange(closed_, nullptr);
    const bool watched = !watched_;
    node().destroy();
    if (closed) closed(watched);
}
