/*
 * Brings invited robots into rooms and keeps them playing there. invite only notes the robot and
 * when it comes; tick lets it join once that time is reached, makes it ready again after a match,
 * and drops it when either step returns false.
 */
#include "localserver/game/robot_guests.h"

#include <algorithm>

#include "localserver/game/halls.h"
#include "localserver/game/matches.h"

namespace localserver {

RetCode RobotGuests::invite(const Hall& hall, std::int64_t robot) {
    constexpr int on_the_way = 1500;
    if (hall.find(robot)) return CommonRsp::Success;
    if (world_.halls->duels(robot) || world_.matches->sessionOf(robot)) return CommonRsp::CommonErrorUserIsExistInRoom;
    // A newer invitation replaces the older one, so a robot is on the list only once.
    std::erase_if(guests_, [&](const Guest& guest) { return guest.uid == robot; });
    guests_.push_back({robot, hall.info.room_id(), world_.clock() + on_the_way});
    return CommonRsp::Success;
}

void RobotGuests::tick() {
    std::erase_if(guests_, [&](Guest& guest) { return !(guest.inside ? playOn(guest) : comeIn(guest)); });
}

bool RobotGuests::comeIn(Guest& guest) {
    if (world_.clock() < guest.comes) return true;
    Hall* hall = world_.halls->find(guest.room);
    // The room may have closed or filled up since the invitation, which then lapses.
    if (!hall || hall->isFull() || world_.halls->duels(guest.uid)) return false;
    guest.inside = true;
    world_.halls->join(*hall, guest.uid);
    return true;
}

bool RobotGuests::playOn(const Guest& guest) {
    Hall* hall = world_.halls->find(guest.room);
    const HallMember* member = hall ? hall->find(guest.uid) : nullptr;
    if (!member) return false;
    // startMatches clears ready; once the match is over the robot sets it again, or no further
    // countdown would begin.
    if (!member->ready && !world_.matches->sessionOf(guest.uid)) world_.halls->makeReady(*hall, guest.uid);
    return true;
}

}  // namespace localserver
