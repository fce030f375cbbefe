#pragma once

#include "engine/core/callback.h"
#include "game/city/roads/patrol_car.h"

class CityBuilding_Block;
class CityBuildingCapos;

// Keeps cars coming to a business that runs by itself, and sends its courier out to them.
class BlockPatrol : public Component, public IPatrolBlock
{
public:
    static void Describe(Class<BlockPatrol>& c);

    PatrolCar* Car() const { return patrolCar.Get(); } // the last one that was sent
    const PatrolCar* WaitingCar() const;               // at the door; null when there is none
    Callback<void()> onIncomeTaken;

    float PayoutInterval() const override;
    float PayoutInterval_TimeRemaining() const override;
    void DeliverIncome(PatrolCar& car) override;

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    void StartCarPatrol();
    void ExpectCar(); // the last one that was sent is about to stop
    void OnDelivered();

    Ref<SceneObject> door; // at the kerb, looking to the street
    Ref<CityBuildingCapos> capos;

    Ref<CityBuilding_Block> block;
    Ref<PatrolCar> patrolCar;
    Ref<PatrolCar> waitingCar; // for the courier
    bool isCarPatrolling = false;
    bool isCarExpected = false;
    double nextLook = 0; // at who works here
};
