#pragma once

#include "game/city/roads/city_car.h"

// Drives through the city for show.
class TrafficCar : public CityCar
{
public:
    static void Describe(Class<TrafficCar>& c);

protected:
    void OnUpdate() override;

private:
    float patience = 2.5f; // seconds that it lets others go first
    float waited = 0;
};
