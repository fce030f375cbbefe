#pragma once

#include "game/records/mansion_records.h"

// When a room was collected and is worked in. What it makes counts from its last collection on, but not while somebody
// works there: its clock then stands still at the end of the work. So what has been waiting goes on waiting.
namespace RoomClock
{
double MinutesSinceClaim(const MansionRoomData& room, DateTime now); // 0 when it was never collected
void SetMinutesSinceClaim(MansionRoomData& room, DateTime now, double minutes);

void StartWork(MansionRoomData& room, DateTime now, double minutes);
void EndWork(MansionRoomData& room, DateTime now); // also before its time
double WorkMinutesLeft(const MansionRoomData& room, DateTime now);

// A clock that was ahead may have been set back: no collection lies in the future, and no work has more than its full
// time left.
void Mend(MansionRoomData& room, DateTime now, double fullWorkMinutes);
} // namespace RoomClock
