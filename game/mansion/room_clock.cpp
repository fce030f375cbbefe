/*
 * Keeps two time stamps of a room, the last claim and the end of work, so that time spent on work
 * does not count as time since the claim. While work goes on, its end stands in for the present,
 * and StartWork moves the claim ahead by the same length. The minutes since the claim thus stand
 * still and grow again after the end. A stamp of -1 means that there is no claim to count from, or
 * no work.
 */
#include "game/mansion/room_clock.h"

#include "game/framework/helpers/time_units.h"

#include <algorithm>

namespace RoomClock
{
static std::int64_t Now(const MansionRoomData& room, DateTime now)
{
    return std::max(now.ticks, room.upgradeEndTicks);
}

static void MoveLastClaim(MansionRoomData& room, std::int64_t ticks)
{
    if (room.lastClaimTicks != -1)
        room.lastClaimTicks += ticks;
}

double MinutesSinceClaim(const MansionRoomData& room, DateTime now)
{
    return room.lastClaimTicks == -1 ? 0 : std::max(0.0, UvUtils::TicksToMinutes(Now(room, now) - room.lastClaimTicks));
}

void SetMinutesSinceClaim(MansionRoomData& room, DateTime now, double minutes)
{
    room.lastClaimTicks = Now(room, now) - UvUtils::MinutesToTicks(minutes);
}

void StartWork(MansionRoomData& room, DateTime now, double minutes)
{
    const std::int64_t length = UvUtils::MinutesToTicks(minutes);
    room.upgradeEndTicks = now.ticks + length;
    // With 10 minutes since the claim and 30 of work, claim and reckoned present both move by 30,
    // so 10 remain.
    MoveLastClaim(room, length);
}

void EndWork(MansionRoomData& room, DateTime now)
{
    // Ended 20 minutes early, the claim moves back by 20, just as the present does. Ended late,
    // the shift is 0, and the time past the end counts.
    MoveLastClaim(room, std::min(std::int64_t(0), now.ticks - room.upgradeEndTicks));
    room.upgradeEndTicks = -1;
}

double WorkMinutesLeft(const MansionRoomData& room, DateTime now)
{
    return std::max(0.0, UvUtils::TicksToMinutes(room.upgradeEndTicks - now.ticks));
}

void Mend(MansionRoomData& room, DateTime now, double fullWorkMinutes)
{
    // If 50 minutes are left of work that takes 30 in full, tooLong is 20. End and claim both move
    // back by 20, which keeps the minutes since the claim.
    const std::int64_t tooLong = room.upgradeEndTicks - now.ticks - UvUtils::MinutesToTicks(fullWorkMinutes);
    if (room.IsUpgrading() && tooLong > 0)
    {
        room.upgradeEndTicks -= tooLong;
        MoveLastClaim(room, -tooLong);
    }
    // No claim may lie ahead of the reckoned present. A stamp of -1 is the smaller one and stays.
    room.lastClaimTicks = std::min(room.lastClaimTicks, Now(room, now));
}
} // namespace RoomClock
