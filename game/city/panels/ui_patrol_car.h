#pragma once

#include "engine/loop/task.h"
#include "engine/scene/scene_object.h"

class BlockPatrol;
class CityBuilding_Block;
class Label;

// Floats over the car at the door of a business and tells how many people have earned what it fetches. Once the car has
// got it, the amount flies up to the till.
class UI_PatrolCar : public Component
{
public:
    static void Describe(Class<UI_PatrolCar>& c);

    void Init(CityBuilding_Block& newBuilding);

protected:
    void OnLateUpdate() override;

private:
    void AssignCaposToVehicle(int totalCapos);
    void OnIncomeTaken();
    Task<> TextFlyout();

    Ref<SceneObject> assignedCaposContent;
    Ref<Label> assignedCaposText;
    Ref<SceneObject> intervalPayoutContent;
    Ref<Label> intervalPayoutText;
    float flyoutDelay = 0.7f; // seconds
    float flyoutDuration = 0.6f;

    Ref<CityBuilding_Block> building;
    Ref<BlockPatrol> patrol;
    Ref<SceneObject> place; // in the world, over which all this floats
    Task<> flyout;
};
