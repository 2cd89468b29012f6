#include "match_view/test_n_point.h"

engine::Vec2 test_nPoint::get_points_n(engine::Vec2 p1, engine::Vec2 p2, float n) {
    const engine::Vec2 way = p2 - p1, across{way.y, -way.x};
    return (p1 + p2) * .5f + across * (p1.y < p2.y ? n : -n);
}

void test_nPoint::update(float) {
    const auto place = [this](const char* point) { return node().at(point).localPosition(); };
    node().at("P3").setLocalPosition(get_points_n(place("p1"), place("p2"), nValue));
}
