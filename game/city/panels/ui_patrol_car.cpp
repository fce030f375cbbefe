/*
 * Shows the number of capos over a waiting patrol car, and the amount that flies to the roof once
 * the income is taken. Both texts follow one place in the world, which OnLateUpdate moves with the
 * car and TextFlyout moves during the flight. The active payout content tells which of the two is
 * in charge.
 */
#include "game/city/panels/ui_patrol_car.h"

#include "engine/core/text.h"
#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/ui/label.h"
#include "game/city/block_patrol.h"
#include "game/city/city_building.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/ui/widgets/world_space_to_screen_space.h"

DESCRIBE(UI_PatrolCar)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    FIELDS(assignedCaposContent, assignedCaposText, intervalPayoutContent, intervalPayoutText, flyoutDelay,
           flyoutDuration);
}

void UI_PatrolCar::Init(CityBuilding_Block& newBuilding)
{
    building = &newBuilding;
    patrol = &building->GetObject().Need<BlockPatrol>();
    patrol->onIncomeTaken = {this, &UI_PatrolCar::OnIncomeTaken};
    place = building->GetObject().FindChild("Takings");
    for (const Ref<SceneObject>& content : {assignedCaposContent, intervalPayoutContent})
        content->Need<WorldSpaceToScreenSpace>().parent = place;
}

void UI_PatrolCar::OnLateUpdate()
{
    const bool isFlying = intervalPayoutContent->IsActive();
    // No car is looked for during the flight, which hides the number and leaves the place to the
    // flyout.
    const PatrolCar* car = patrol && !isFlying ? patrol->WaitingCar() : nullptr;
    if (car)
        place->SetPosition(car->GetObject().Position());
    // Acts on a change only, so the number is the one from when the car appeared.
    if (assignedCaposContent->IsActive() != bool(car))
        AssignCaposToVehicle(car ? int(building->AssignedCapos().size()) : 0);
}

void UI_PatrolCar::AssignCaposToVehicle(int totalCapos)
{
    assignedCaposContent->SetActive(totalCapos > 0);
    assignedCaposText->SetText(ToText(totalCapos));
}

void UI_PatrolCar::OnIncomeTaken()
{
    intervalPayoutText->SetText("+" + UvUtils::AbbreviatedString(building->PayoutPerInterval()));
    // Replaces a flyout that is still under way.
    flyout = TextFlyout();
}

// The car drives off below it.
Task<> UI_PatrolCar::TextFlyout()
{
    intervalPayoutContent->SetActive(true);
    co_await Delay(flyoutDelay);
    const glm::vec3 from = place->Position();
    const glm::vec3 to = building->GetObject().FindChild("Roof")->Position();
    for (float passed = 0; passed < flyoutDuration; passed += Time::Delta())
    {
        // Squared for a slow start: after 0.3 of 0.6 seconds it has covered a quarter of the way.
        const float way = passed / flyoutDuration;
        place->SetPosition(glm::mix(from, to, way * way));
        co_await NextFrame();
    }
    // Gives the place back to OnLateUpdate.
    intervalPayoutContent->SetActive(false);
}
