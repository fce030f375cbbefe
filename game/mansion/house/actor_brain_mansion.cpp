/*
 * Drives a capo about the mansion from one idle activity to the next. TakeActivity must come
 * before WalkFrom or BeThere, which follow currentActivity without a test; from then on
 * UpdateScript switches between walking, idling and looking for something else. currentActivity is
 * where he is or where he is headed, and isIdling tells the two apart. An activity that is given
 * up has its currentCapo cleared, so that it no longer counts as his.
 */
#include "game/mansion/house/actor_brain_mansion.h"

#include "engine/core/random.h"
#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/animator.h"
#include "engine/scene/navigation.h"
#include "engine/scene/turn.h"
#include "game/framework/helpers/math_utils.h"
#include "game/mansion/house/mansion_capo_actor_manager.h"
#include "game/shootout/actors/actor_animation.h"
#include "game/shootout/actors/actor_appearance.h"
#include "game/shootout/actors/actor_movement.h"

DESCRIBE(ActorBrain_Mansion)
{
    c.Extends<ActorBrain>();
    c.Namespace("Dunmarrow.Mansion");
}

void ActorBrain_Mansion::TakeActivity(MansionCapoActorManager& manager, MansionIdleActivity& activity)
{
    actorManager = &manager;
    currentActivity = &activity;
    BrainActivated = true;
}

// The warp comes first, so that the way starts at the new place. False means that no way was
// found.
bool ActorBrain_Mansion::WalkFrom(glm::vec3 place)
{
    actor->Movement().Warp(place);
    return Go(*currentActivity);
}

// He stands on the floor; his figure may sit on a chair beside it.
void ActorBrain_Mansion::BeThere()
{
    const glm::vec3 place = currentActivity->GetObject().Position();
    NavigationAgent& agent = actor->Movement().PathAgent();
    // A point on the floor is sought within 1 of the place; if there is none, the place itself is
    // used.
    agent.Warp(agent.FindPointNear(place, 1).value_or(place));
    GetObject().SetRotation(currentActivity->GetObject().Rotation());
    if (Animator* figure = actor->Appearance().Anim())
        figure->GetObject().SetPosition(place);
    StartIdleActivity();
}

void ActorBrain_Mansion::WelcomeToFamily()
{
    // This time is long past, so a capo who idles looks for something else at his next update. One
    // who still walks gets a new time when he arrives.
    idleExitTime = 0;
}

void ActorBrain_Mansion::LeaveActivity()
{
    if (currentActivity)
        currentActivity->currentCapo = nullptr;
    currentActivity = nullptr;
}

void ActorBrain_Mansion::FindWayAnew()
{
    if (currentActivity && !isIdling)
        Go(*currentActivity);
}

void ActorBrain_Mansion::UpdateScript()
{
    if (!BrainActivated)
        return;
    if (!currentActivity) // its room has new furniture
        FindSomethingElse();
    else if (!isIdling)
        UpdateWay();
    else if (Time::Now() >= idleExitTime)
        FindSomethingElse();
    else
        GetObject().SetRotation(
            TurnedToward(GetObject().Rotation(), currentActivity->GetObject().Forward(), 300 * Time::Delta()));
    // Any speed above 0.1 counts as moving, however fast he is.
    actor->Input().MoveSpeed = actor->Movement().Speed() > 0.1f;
}

// Walking

bool ActorBrain_Mansion::Go(MansionIdleActivity& activity)
{
    // StartIdleActivity may have turned the agent off, and he needs it to walk.
    actor->Movement().TogglePathAgent(true);
    if (!actor->Movement().MoveToPosition(activity.GetObject().Position()))
        return false;
    actor->Input().CanFidget = true;
    return true;
}

// Until there is something else he stays where he is.
void ActorBrain_Mansion::FindSomethingElse()
{
    static constexpr double secondsToNextTry = 5;
    static constexpr int tries = 5; // a room may open while those around it are closed
    // Set before the search, so that an idle capo who finds nothing waits 5 seconds until he tries
    // again.
    idleExitTime = Time::Now() + secondsToNextTry;
    for (int i = 0; i < tries; ++i)
    {
        MansionIdleActivity* next = actorManager->GetActivityForCapo(actor->CapoData());
        if (!next)
            return;
        if (Go(*next))
        {
            // The old activity is given up only now that there is a way to the new one. This has
            // to come before currentActivity changes, or LeaveActivity would release the wrong
            // one.
            StopIdleActivity();
            LeaveActivity();
            currentActivity = next;
            return;
        }
        // He cannot get there, so it is released before the next try.
        next->currentCapo = nullptr;
    }
}

// Where somebody stands in his way for long, he goes elsewhere.
void ActorBrain_Mansion::UpdateWay()
{
    static constexpr float near = 1.3f, shortWait = 0.3f, longestWait = 4;
    const glm::vec3 way = currentActivity->GetObject().Position() - GetObject().Position();
    const bool stands =
        !actor->Movement().PathAgent().HasDestination() || actor->Movement().StationaryTime() > shortWait;
    // Standing close by counts as arrival, even if the exact spot is out of reach. After standing
    // for 0.5 he settles when 1.2 away; when 2 away he holds out until the time passes 4.
    if (stands && glm::length(UvUtils::XZ(way)) < near)
        StartIdleActivity();
    else if (actor->Movement().StationaryTime() > longestWait)
        FindSomethingElse();
    SqueezePast();
}

// Two who meet in a door draw in their elbows until they are past each other. So does whoever finds somebody standing
// in his way.
void ActorBrain_Mansion::SqueezePast()
{
    static constexpr float patience = 1;
    static constexpr double secondsToPass = 1.5;
    // Standing at second 10 keeps him narrow until 11.5, and each update in which he still stands
    // moves that end further on.
    if (actor->Movement().StationaryTime() > patience)
        squeezesUntil = Time::Now() + secondsToPass;
    actor->Movement().PathAgent().isSqueezing = Time::Now() < squeezesUntil;
}

// What he does there

void ActorBrain_Mansion::StartIdleActivity()
{
    isIdling = true;
    squeezesUntil = 0;
    idleExitTime = Time::Now() + currentActivity->GetDuration();
    actor->Movement().Stop(); // or whoever passes pushes him along
    actor->Movement().StopRotations();
    const glm::vec3 place = currentActivity->GetObject().Position();
    GetObject().Need<ActorAnimation>().AdjustArtToPosition(place);
    // Whoever sits leaves the floor before his chair to others.
    static constexpr float besideChair = 0.3f;
    // Height is left out, so a raised seat alone does not count. Go turns the agent on again when
    // he leaves.
    if (glm::distance(UvUtils::XZ(place), UvUtils::XZ(GetObject().Position())) > besideChair)
        actor->Movement().TogglePathAgent(false);
    VirtualInputController& input = actor->Input();
    input.IdleHash = AnimationHash(currentActivity->parameterName);
    input.IsIdle = true;
    input.CanFidget = currentActivity->canFidget;
    // Cleared first, or an activity without a blend would keep the one from before.
    input.BlendHash = 0;
    if (currentActivity->randomiseBlend)
    {
        input.BlendHash = AnimationHash(currentActivity->blendParameterName);
        input.BlendValue = float(SharedRandom().Int(0, currentActivity->numBlendStates));
    }
    if (const std::string& prop = actorManager->GetPropAddress(currentActivity->parameterName); !prop.empty())
        actor->Appearance().SpawnProp(prop);
}

void ActorBrain_Mansion::StopIdleActivity()
{
    // Nothing happens unless he was idling, so FindSomethingElse can call this for a walking capo
    // too.
    if (!std::exchange(isIdling, false))
        return;
    actor->Input().IsIdle = false;
    actor->Appearance().DestroyProp();
    GetObject().Need<ActorAnimation>().ReturnArtToInitialPosition();
}
