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

void Film::play(int seconds, Ended ended) {
    Manager::ResourceManager::LoadUI("desktop/phone.ab", "PhoneFilm", [=](engine::Ref<engine::Node> node) {
        node->add<engine::Canvas>(AboveEverything);
        engine::World::instance().keepAlive(*node);
        Film& film = node->add<Film>();
        film.left_ = static_cast<float>(seconds);
        film.ended_ = ended;
    });
}

void Film::created() {
    node().at("close").need<engine::Button>().clicked.add([this] { end(false); });
    const auto pressed = [this](int key) {
        if (key == InputManage::Escape) end(false);
    };
    keys_ = InputManage::Add(pressed, true);
}

void Film::update(float seconds) {
    left_ = std::max(left_ - seconds, 0.f);
    node().at("clock/seconds").need<engine::Text>().setText(std::to_string(static_cast<int>(std::ceil(left_))));
    if (left_ == 0) end(true);
}

void Film::end(bool watched) {
    if (const Ended ended = std::exchange(ended_, nullptr)) ended(*this, watched);
}

void Film::close() {
    node().destroy();
}
