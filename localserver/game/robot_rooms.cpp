/*
 * Opens one voice hall for each entry of a fixed table, owned by its first robot, gives it a map
 * and lets the other robots join before they are seated.
 */
#include "localserver/game/robot_rooms.h"

#include <nlohmann/json.hpp>

#include "localserver/game/halls.h"
#include "localserver/players/robots.h"

namespace localserver {
namespace {

/// Robots by their numbers, the owner first; the next ones sit in these seats, the rest listens.
struct RobotRoom {
    const char* title;
    std::vector<int> robots;
    std::vector<size_t> seats;
};
const RobotRoom rooms[] = {
    {"Tea, cats and yarn", {0, 5, 12, 17, 22}, {0, 2, 5}},
    {"Who plays a round?", {9, 3, 26}, {1, 4}},
    {"Night owls", {24, 14, 7, 19}, {3, 6}},
    {"Good morning!", {21, 10, 27}, {0, 6}},
    {"Beginners welcome", {6, 18}, {3}},
    {"Songs and stories", {28, 15, 11, 20}, {1, 5, 7}},
};

}  // namespace

void openRobotRooms(World& world) {
    const auto& maps = world.tables.rows("15_map");
    for (size_t i = 0; i < std::size(rooms); ++i) {
        const RobotRoom& room = rooms[i];
        Hall& hall =
            world.halls->open(first_robot + room.robots.front(), Common::GptChat, Common::GrmEightPlayers, room.title);
        hall.info.set_map_id(maps.at(i % maps.size()).at("ID"));
        for (size_t guest = 1; guest < room.robots.size(); ++guest) {
            const std::int64_t uid = first_robot + room.robots[guest];
            world.halls->join(hall, uid);
            // Guest 1 takes the first listed seat: in the first room robots 5, 12 and 17 sit in
            // seats 0, 2 and 5, and 22 finds no seat left.
            if (guest <= room.seats.size()) hall.speakers[room.seats[guest - 1]] = uid;
        }
    }
}

}  // namespace localserver
