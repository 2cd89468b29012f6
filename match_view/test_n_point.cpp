/*
 * Works out a point beside the middle of two others and, as a component, moves a marker there on
 * each update.
 */
#include "match_view/test_n_point.h"

#include <fmt/format.h>

#include <cmath>

#include "core/tools/loger.h"

engine::Vec2 test_nPoint::get_points_n(engine::Vec2 p1, engine::Vec2 p2, float n) {
    const engine::Vec2 way = p2 - p1, half = way * .5f;
    const float length = way.length(), beside = n * length;
    const float angle = std::atan2(way.y, way.x), sine = std::sin(angle), cosine = std::cos(angle);
    // From (0, 0) to (0, 100) with n = .5, off is (50, 0) and the result (50, 50); unless both
    // ends lie at one height, the flipped sign gives the way back the same point.
    const engine::Vec2 off = engine::Vec2{sine, -cosine} * (p1.y < p2.y ? beside : -beside), result = p1 + half + off;
    Loger::Debug(fmt::format(
        "lx:{} ly:{} pLen:{} nLen:{} aLen:{} bLen:{} st:{} st1:{} st2:{} cLen:{} dLen:{} result:({}, {})", way.x, way.y,
        length, beside, half.x, half.y, angle, sine, cosine, off.x, off.y, result.x, result.y));
    return result;
}

void test_nPoint::update(float) {
    Loger::isDebug = true;
    const auto place = [this](const char* point) { return node().at(point).localPosition(); };
    node().at("P3").setLocalPosition(get_points_n(place("p1"), place("p2"), nValue));
}
