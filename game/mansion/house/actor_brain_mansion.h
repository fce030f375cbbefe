#pragma once

#include "game/shootout/actors/actor.h"

class MansionCapoActorManager;
class MansionIdleActivity;

// Whoever is at home has something to do: he goes there, stays for a while, and finds something else.
class ActorBrain_Mansion : public ActorBrain
{
public:
    static void Describe(Class<ActorBrain_Mansion>& c);

    void Init(Actor_Base& newActor) override { actor = &newActor; }
    void UpdateScript() override;

    void TakeActivity(MansionCapoActorManager& manager, MansionIdleActivity& activity); // his first
    bool WalkFrom(glm::vec3 place);                                                     // false when there is no way
    void BeThere();                                                                     // at once
    void WelcomeToFamily(); // he doesn't wait in the foyer any more
    void LeaveActivity();   // others may have his place
    void FindWayAnew();     // rooms have changed
    MansionIdleActivity* CurrentActivity() const { return currentActivity.Get(); }
    bool IsIdling() const { return isIdling; }

private:
    bool Go(MansionIdleActivity& activity); // false when there is no way
    void FindSomethingElse();
    void UpdateWay();
    void SqueezePast();
    void StartIdleActivity();
    void StopIdleActivity();

    Actor_Base* actor = nullptr;
    Ref<MansionCapoActorManager> actorManager;
    Ref<MansionIdleActivity> currentActivity;
    bool isIdling = false;
    double idleExitTime = 0; // in game time
    double squeezesUntil = 0;
};
