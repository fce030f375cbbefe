/*
 * Puts figures before a business for the capos who work there and moves the one who carries the
 * money. The courier walks to and fro on a path, one state after another in OnUpdate, and reports
 * a delivery through a callback; the others take a pose and may hold something. CityBuildingCapos
 * matches figures to spawn points by their order and replaces only those whose place has changed
 * hands.
 */
#include "game/city/city_building_capos.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_value_types.h"
#include "engine/scene/templates.h"
#include "game/family/people/character_art.h"
#include "game/family/people/character_data.h"

#include <algorithm>

// The courier

DESCRIBE(Actor_City)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    FIELDS(deliveryPath, idleAt, walkSpeed, throwBriefcaseDuration);
}

void Actor_City::OnCreate()
{
    // A place is a distance along this path: 0 is the till and the path's length is the car.
    path = Polyline(deliveryPath);
    place = idleAt;
    GetObject().SetLocalPosition(path.PointAt(place));
}

void Actor_City::PickUpIncome()
{
    // Only an idle courier sets out, so a repeated call doesn't disturb a round that has begun.
    if (state == State::Idle)
        state = State::PickUpIncome;
}

void Actor_City::DeliverIncome(Callback<void()> onDelivered)
{
    // Works whether he is still outside or already waits at the till: there, OnUpdate sends him
    // out as soon as it finds this callback.
    onDeliveryComplete = std::move(onDelivered);
    PickUpIncome();
}

void Actor_City::OnUpdate()
{
    const float seconds = Time::Delta();
    switch (state)
    {
    case State::Idle:
        return WalkTo(idleAt, seconds);
    case State::PickUpIncome:
        WalkTo(0, seconds);
        // Sent in by PickUpIncome alone, he stays at the till until DeliverIncome gives him
        // somebody to report to.
        if (place > 0 || !onDeliveryComplete)
            return;
        SetBriefcase(true);
        state = State::DeliverIncome;
        return;
    case State::DeliverIncome:
        WalkTo(path.Length(), seconds);
        if (place < path.Length())
            return;
        GetObject().Need<Animator>().SetTrigger("IsThrowing");
        throwing = 0;
        state = State::ThrowBriefcase;
        return;
    case State::ThrowBriefcase:
        throwing += seconds;
        if (throwing < throwBriefcaseDuration)
            return;
        SetBriefcase(false);
        // Set before the callback runs, so that a new delivery ordered from within it finds him
        // idle and can begin.
        state = State::Idle;
        DeliveryMade();
    }
}

void Actor_City::DeliveryMade()
{
    // Taken out before it is called: a second call reports nothing, and a callback that orders the
    // next delivery doesn't have its own order wiped out.
    if (Callback<void()> onDelivered = std::exchange(onDeliveryComplete, {}))
        onDelivered();
}

void Actor_City::WalkTo(float goal, float seconds)
{
    const float way = goal - place;
    // Limits the step in both directions so that he never passes the goal. At a speed of 1.8 half
    // a second allows 0.9; with 0.4 to go he moves 0.4.
    place += std::clamp(way, -walkSpeed * seconds, walkSpeed * seconds);
    GetObject().SetLocalPosition(path.PointAt(place));
    GetObject().Need<Animator>().SetFloat("Speed", way != 0 ? walkSpeed : 0);
    // True only where he idles, not while he stands at the till.
    GetObject().Need<Animator>().SetBool("Waits", way == 0 && state == State::Idle);
    // He looks where he goes, and out of the door when he stands.
    const glm::vec3 ahead = path.DirectionAt(place) * (way < 0 ? -1.0f : 1.0f);
    GetObject().SetLocalRotation(glm::quatLookAtLH(ahead, glm::vec3(0, 1, 0)));
}

void Actor_City::SetBriefcase(bool carried)
{
    // Made when first needed, then only shown and hidden.
    if (!briefcase)
        briefcase = &Instantiate("people/briefcase", GetObject().Need<CharacterArt>().briefcaseBone.Get());
    briefcase->SetActive(carried);
}

// The others

DESCRIBE(CapoPose)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    FIELDS(pose, holds);
}

void CapoPose::OnStart()
{
    GetObject().Need<Animator>().SetBool(AnimationName(pose), true);
    if (!holds.empty())
        Instantiate(holds, GetObject().Need<CharacterArt>().gunBone.Get());
}

// All of them

DESCRIBE(CityBuildingCapos)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    FIELDS(spawnPoints);
}

Actor_City* CityBuildingCapos::Courier() const
{
    return assignedActors.empty() ? nullptr : assignedActors.front()->Find<Actor_City>();
}

void CityBuildingCapos::AssignCapos(const std::vector<std::shared_ptr<Capo>>& capos)
{
    std::vector<std::string> figures;
    for (const std::shared_ptr<Capo>& capo : capos)
        figures.push_back(capo->GetCharacterData().address);
    // Compares figures, not capos: one who is replaced by another with the same figure changes
    // nothing here.
    if (figures == assignedCapos)
        return;
    // A courier is there only if figures were placed before, so assignedCapos has a first entry to
    // compare with. He has to report before he is destroyed, or whoever waits for the delivery
    // would never hear of it.
    if (Actor_City* courier = Courier(); courier && (figures.empty() || figures[0] != assignedCapos[0]))
        courier->DeliveryMade(); // nobody waits for one who has left
    // Whoever keeps his place goes on with what he does.
    std::vector<Ref<SceneObject>> before = std::exchange(assignedActors, {});
    // Capos beyond the last spawn point get no figure. One who is kept leaves a null behind in the
    // old list, which spares him in the loop below.
    for (size_t i = 0; i < std::min(figures.size(), spawnPoints.size()); ++i)
        if (i < before.size() && figures[i] == assignedCapos[i])
            assignedActors.push_back(std::exchange(before[i], nullptr));
        else
            assignedActors.push_back(&Instantiate(figures[i], spawnPoints[i].All(), &GetObject()));
    for (const Ref<SceneObject>& actor : before)
        if (actor)
            actor->Destroy();
    // Replaced last, since the comparisons above need the old figures.
    assignedCapos = std::move(figures);
}
