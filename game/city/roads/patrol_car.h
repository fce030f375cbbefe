#pragma once

#include "engine/core/enum_names.h"
#include "game/city/roads/city_car.h"

class ParticleEffect;
class PatrolCar;

// A business whose takings are fetched.
class IPatrolBlock
{
public:
    virtual ~IPatrolBlock() = default;
    virtual float PayoutInterval() const = 0;               // seconds
    virtual float PayoutInterval_TimeRemaining() const = 0; // until its ring is full
    virtual void DeliverIncome(PatrolCar& car) = 0;         // somebody brings them, then calls TakeIncome
};

// Fetches the takings of one business: it drives in so that it stops at the door just when a payout is due, waits for
// the briefcase, and drives out of the city.
class PatrolCar : public CityCar
{
public:
    static void Describe(Class<PatrolCar>& c);

    MEMBER_ENUM(State, DriveIn, WaitForDelivery, DriveOut);

    // The stop is a place beside the drive. Looks get better by stages, from 0.
    void Init(IPatrolBlock& newBlock, Polyline newDrive, glm::vec3 stop, int carStageIndex);
    void TakeIncome();        // it has got the briefcase
    void SetState_DriveOut(); // with or without: past its stop, wherever it is

    State CurrentState() const { return state; }
    bool IsDrivingIn() const { return state == State::DriveIn; }
    bool IsNearDoor() const { return IsDrivingIn() && timeLeft < 2; }
    const IPatrolBlock* Block() const { return block.Get(); }

protected:
    void OnUpdate() override;
    void OnDisable() override; // forgets its block, which may go before it is sent again
    bool IsAtKerb() const override;
    bool IsLate() const override { return IsDrivingIn() && isLate; }

private:
    void DriveIn(float seconds);
    bool IsHeard() const;
    void PlayOfStage(const std::vector<std::string>& sounds);

    std::vector<Ref<SceneObject>> carStages;
    std::vector<std::string> drivingCarAudio; // of each stage; the last one of all that follow, too
    std::vector<std::string> stoppingCarAudio;
    Ref<ParticleEffect> carDeliveryPFX;
    float patience = 5; // seconds that it waits at the door

    Ref<IPatrolBlock> block;
    size_t carStage = 0;
    State state = State::DriveOut;
    float stopAt = 0;   // distance along its drive
    float timeLeft = 0; // until the payout for which it comes
    bool isLate = false;
    float waitedAtDoor = 0;
};
