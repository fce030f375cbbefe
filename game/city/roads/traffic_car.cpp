/*
 * Sends a car through the city that stops when its way is blocked, but not for ever.
 */
#include "game/city/roads/traffic_car.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"

DESCRIBE(TrafficCar)
{
    c.Extends<CityCar>();
    c.Namespace("Dunmarrow.City");
    c.Field("patience", &TrafficCar::patience);
}

void TrafficCar::OnUpdate()
{
    if (!IsOnTheRoad() && !IsEntryFree())
        return;
    const float seconds = Time::Delta();
    // Once patience is used up it drives on though still blocked; a free way sets the count back
    // to 0.
    waited = IsWayBlocked() ? waited + seconds : 0;
    SpeedUp(waited > 0 && waited < patience ? 0 : baseSpeed, seconds);
}
