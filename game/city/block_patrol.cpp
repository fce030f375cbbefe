/*
 * Sends cars one after another to a business that is owned and has the capos it needs, and has its
 * courier bring the income out to them. OnUpdate decides whether cars should come, replaces a car
 * that no longer drives in, and announces one that nears the door. DeliverIncome then notes the
 * car that waits, and the courier's callback ends in OnDelivered, where that car takes the income.
 */
#include "game/city/block_patrol.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "game/city/building_effects.h"
#include "game/city/city_building.h"
#include "game/city/city_building_capos.h"
#include "game/city/roads/city_car_service.h"
#include "game/framework/services/service.h"

DESCRIBE(BlockPatrol)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    FIELDS(door, capos);
}

void BlockPatrol::OnCreate()
{
    block = &GetObject().Need<CityBuilding_Block>();
}

void BlockPatrol::OnUpdate()
{
    static constexpr double secondsBetweenLooks = 0.1;
    // nextLook begins at 0, so the first update assigns the capos at once, before their level is
    // checked below.
    if (Time::Now() >= nextLook)
    {
        nextLook = Time::Now() + secondsBetweenLooks;
        capos->AssignCapos(block->AssignedCapos());
    }
    const bool runsByItself = block->IsOwned() && block->IsCapoLevelRequirementMet();
    // isCarPatrolling still holds the answer of the last update here, so the cars are called back
    // once, when the business stops running by itself.
    if (isCarPatrolling && !runsByItself)
        Service::Get<CityCarService>().CallBackPatrolCars(*this);
    isCarPatrolling = runsByItself;
    if (!isCarPatrolling)
        patrolCar = nullptr;
    // The next car comes when the last one has reached the door.
    else if (!patrolCar || !patrolCar->IsDrivingIn() || patrolCar->Block() != this)
        StartCarPatrol();
    else if (patrolCar->IsNearDoor())
        ExpectCar();
}

void BlockPatrol::ExpectCar()
{
    // OnUpdate comes here again and again while the car is near the door; the exchange lets the
    // event through once for each car. The courier is looked up each time, so one who is assigned
    // late still picks up the income.
    if (!std::exchange(isCarExpected, true))
        GetObject().Need<BuildingEffects>().Tell("Car");
    if (capos->Courier())
        capos->Courier()->PickUpIncome();
}

void BlockPatrol::StartCarPatrol()
{
    isCarExpected = false;
    const int milestone = block->Metadata().LevelMilestone;
    // Without a milestone above 0 there is nothing to divide by, and 0 is passed.
    patrolCar =
        Service::Get<CityCarService>().SendPatrolCar(*this, *door, milestone > 0 ? block->Level() / milestone : 0);
}

float BlockPatrol::PayoutInterval() const
{
    return block->RingSeconds();
}

float BlockPatrol::PayoutInterval_TimeRemaining() const
{
    // With a ring of 8 seconds and 0.25 of it elapsed, 6 seconds remain.
    return block->RingSeconds() * (1 - block->PercentElapsed());
}

void BlockPatrol::DeliverIncome(PatrolCar& car)
{
    waitingCar = &car;
    if (Actor_City* courier = capos->Courier())
        courier->DeliverIncome({this, &BlockPatrol::OnDelivered});
}

const PatrolCar* BlockPatrol::WaitingCar() const
{
    const bool isWaiting =
        waitingCar && waitingCar->Block() == this && waitingCar->CurrentState() == PatrolCar::State::WaitForDelivery;
    return isWaiting ? waitingCar.Get() : nullptr;
}

void BlockPatrol::OnDelivered()
{
    // If the car has left its waiting state or belongs to another block by now, no income is taken
    // and nobody is told.
    if (!WaitingCar())
        return;
    waitingCar->TakeIncome();
    if (onIncomeTaken)
        onIncomeTaken();
}
