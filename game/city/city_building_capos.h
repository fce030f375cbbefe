#pragma once

#include "engine/core/callback.h"
#include "engine/core/enum_names.h"
#include "engine/core/json.h"
#include "engine/scene/polyline.h"
#include "engine/scene/scene_object.h"

class Capo;

// The capo who carries the takings from the till to the car. He waits beside the door until then.
class Actor_City : public Component
{
public:
    static void Describe(Class<Actor_City>& c);

    MEMBER_ENUM(State, Idle, PickUpIncome, DeliverIncome, ThrowBriefcase);

    State CurrentState() const { return state; }
    void PickUpIncome();                              // he goes in, for a car is near
    void DeliverIncome(Callback<void()> onDelivered); // he comes out with the briefcase and throws it into the car
    void DeliveryMade();                              // or is called away

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    void WalkTo(float place, float seconds);
    void SetBriefcase(bool carried);

    std::vector<glm::vec3> deliveryPath; // from the till to the car
    float idleAt = 0;                    // how far along it he waits
    float walkSpeed = 1.8f;
    float throwBriefcaseDuration = 0.575f;

    Polyline path;
    float place = 0;
    State state = State::Idle;
    float throwing = 0;
    Callback<void()> onDeliveryComplete;
    Ref<SceneObject> briefcase;
};

// Somebody who stands there and does what one does meanwhile: a parameter of content/animations/person.json.
//     "CapoPose": { "pose": "Drinks", "holds": "mansion/props/glass" }
class CapoPose : public Component
{
public:
    static void Describe(Class<CapoPose>& c);

protected:
    void OnStart() override;

private:
    std::string pose;
    std::string holds; // in his right hand; most hold nothing
};

// The capos who work at a business, before its door: the first is the courier, the others stand about.
//     "CityBuildingCapos": { "spawnPoints": [
//         { "Actor_City": { "deliveryPath": [[3, 0, -3], [3, 0, -6]], "idleAt": 2 } },
//         { "position": [-4, 0, -5], "CapoPose": { "pose": "Watches" } }] }
class CityBuildingCapos : public Component
{
public:
    static void Describe(Class<CityBuildingCapos>& c);

    void AssignCapos(const std::vector<std::shared_ptr<Capo>>& capos);
    Actor_City* Courier() const; // null while nobody works here

private:
    std::vector<Json> spawnPoints;          // what is set for each figure
    std::vector<std::string> assignedCapos; // their figures' templates
    std::vector<Ref<SceneObject>> assignedActors;
};
