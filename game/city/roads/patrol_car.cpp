#include "game/city/roads/patrol_car.h"

#include "engine/core/value_types.h"
#include "engine/draw/camera.h"
#include "engine/draw/particle_effect.h"
#include "engine/loop/time.h"
#include "engine/sound/sound.h"
#include "game/city/city_events.h"
#include "game/framework/events/event_manager.h"

#include <algorithm>
#include <cmath>

static constexpr float brakingSeconds = 1.2f;

DESCRIBE(PatrolCar)
{
    c.Extends<CityCar>();
    c.Namespace("Dunmarrow.City");
    FIELDS(carStages, drivingCarAudio, stoppingCarAudio, carDeliveryPFX, patience);
}

void PatrolCar::Init(IPatrolBlock& newBlock, Polyline newDrive, glm::vec3 stop, int carStageIndex)
{
    SetDrive(std::move(newDrive));
    block = &newBlock;
    state = State::DriveIn;
    stopAt = Drive().Nearest(stop);
    carStage = size_t(std::max(carStageIndex, 0));
    for (size_t i = 0; i < carStages.size(); ++i)
        carStages[i]->SetActive(i == std::min(carStage, carStages.size() - 1));

    // It comes for the first payout that it can reach without haste.
    const float interval = block->PayoutInterval(), remaining = block->PayoutInterval_TimeRemaining();
    const float pathTime = stopAt / baseSpeed + brakingSeconds / 2;
    timeLeft = remaining + interval * std::max(0.0f, std::ceil((pathTime - remaining) / interval));
}

// Only those in the picture are heard: from above all are equally far away.
bool PatrolCar::IsHeard() const
{
    const Camera* camera = Camera::Main();
    return camera && Area{{0, 0}, {1, 1}}.Contains(glm::vec2(camera->WorldToViewport(GetObject().Position())));
}

void PatrolCar::PlayOfStage(const std::vector<std::string>& sounds)
{
    if (!sounds.empty())
        Sound::PlayAt(sounds[std::min(carStage, sounds.size() - 1)], &GetObject());
}

void PatrolCar::OnDisable()
{
    CityCar::OnDisable();
    block = nullptr;
}

void PatrolCar::TakeIncome()
{
    if (state != State::WaitForDelivery)
        return;
    if (carDeliveryPFX)
        carDeliveryPFX->Play();
    if (IsHeard())
    {
        EventManager::FireGuarded(Au_VehiclesPickUpPFX{}, this);
        PlayOfStage(drivingCarAudio);
    }
    SetState_DriveOut();
}

void PatrolCar::SetState_DriveOut()
{
    state = State::DriveOut;
    if (!IsOnTheRoad())
        SetDrive({}); // it has not come yet, and needn't
}

bool PatrolCar::IsAtKerb() const
{
    static constexpr float pullsIn = 15;
    const bool waitsToPullOut = state == State::DriveOut && Sideways() > 1 && Speed() == 0;
    return state == State::WaitForDelivery || waitsToPullOut ||
           (IsDrivingIn() && DistanceTravelled() > stopAt - pullsIn);
}

void PatrolCar::OnUpdate()
{
    const float seconds = Time::Delta();
    if (state == State::DriveIn)
        return DriveIn(seconds);
    if (state == State::DriveOut)
        return DriveOn(seconds);
    waitedAtDoor += seconds;
    if (waitedAtDoor >= patience)
        SetState_DriveOut();
}

void PatrolCar::DriveIn(float seconds)
{
    if (!block)
        return SetState_DriveOut();
    // The ring is right, whatever else has been planned: it may have been made faster in the meantime.
    const float interval = block->PayoutInterval();
    timeLeft -= seconds;
    timeLeft += std::remainder(block->PayoutInterval_TimeRemaining() - timeLeft, interval);
    if (timeLeft < -0.1f)
        timeLeft += interval; // too late: it comes for the next payout

    // How far from the stop it should be by now, with brakes that bring it to a gentle halt
    const float due = timeLeft >= brakingSeconds ? baseSpeed * (timeLeft - brakingSeconds / 2)
                                                 : baseSpeed * std::max(0.0f, timeLeft) * timeLeft / brakingSeconds / 2;
    const float wayLeft = stopAt - DistanceTravelled();
    if (!IsOnTheRoad() && (due >= wayLeft || !IsEntryFree()))
        return;
    if (IsOnTheRoad() && timeLeft - 2 * wayLeft / baseSpeed > patience)
        return SetState_DriveOut(); // far too early, even when it dawdles: another one will come in time
    const float late = wayLeft - due;
    isLate = late > baseSpeed * timeLeft * 0.3f;
    const float usual = baseSpeed * seconds;
    const float slowest = wayLeft > baseSpeed * brakingSeconds ? usual / 2 : 0;
    const float step = IsHeldUp(seconds) ? 0 : std::clamp(late, slowest, usual * 1.6f);
    MoveAlongPath(std::min(wayLeft, step));

    static constexpr float isThere = 0.2f;
    if (timeLeft > 0 || stopAt - DistanceTravelled() > isThere)
        return;
    MoveAlongPath(0);
    state = State::WaitForDelivery;
    waitedAtDoor = 0;
    if (IsHeard())
        PlayOfStage(stoppingCarAudio);
    block->DeliverIncome(*this);
}
