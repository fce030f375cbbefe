#pragma once

#include "engine/scene/live_component.h"
#include "engine/scene/polyline.h"

// A car in the streets of the city. Each kind decides how fast it moves on along its drive; what it does when it meets
// others is told here.
class CityCar : public LiveComponent<CityCar>
{
public:
    static void Describe(Class<CityCar>& c);

    float baseSpeed = 20; // a second

    // Forgets the last drive, and waits out of sight at the start of this one.
    void SetDrive(Polyline newDrive);
    bool IsOnTheRoad() const { return distanceTravelled > 0 && !HasLeftCity(); }
    bool HasLeftCity() const { return distanceTravelled >= drive.Length(); }

    const Polyline& Drive() const { return drive; }
    float DistanceTravelled() const { return distanceTravelled; }
    float Speed() const { return speed; }
    float Sideways() const { return sideways; } // to the right of its lane

protected:
    void DriveOn(float seconds); // as the streets allow: it lets others go first, though not for ever
    void MoveAlongPath(float by);
    // By one that drives ahead or crosses its way first, or passes the kerb that it leaves; for those seconds, too.
    bool IsHeldUp(float seconds, bool leavesKerb = false);
    bool IsEntryFree() const; // another one may be just where this one wants to appear

    virtual bool IsAtKerb() const { return false; } // the others drive round it
    virtual bool IsLate() const { return false; }   // the others let it go first

    Ref<SceneObject> carBody;

private:
    bool GivesWayTo(const CityCar& other) const;
    float SidewaysWanted() const;
    void SetIsDriving(bool driving);
    template <class Condition>
    bool IsAnyCar(float behind, float ahead, Condition condition) const;

    Polyline drive;
    float distanceTravelled = 0;
    float speed = 0;
    float waited = 0; // for others, in seconds
    float sideways = 0;
    glm::vec3 place{0};
    glm::vec3 forward{0, 0, 1};
    bool isDriving = false;
};

// Drives through the city for show.
class TrafficCar : public CityCar
{
public:
    static void Describe(Class<TrafficCar>& c);

protected:
    void OnUpdate() override;
};
