/*
 * Ties three lesson events to the part of a building's widget that the arrow should point at. Each
 * handler only names a getter of the widget; PointAtFirst tries that getter on one widget after
 * another, brings the camera to the house of the first that yields an object, and answers the
 * lessons with that object.
 */
#include "game/city/camera/camera_controller.h"
#include "game/city/city_overview_scene.h"
#include "game/city/panels/ui_city_overview_income_generator.h"
#include "game/framework/events/event_manager.h"
#include "game/ui/lessons.h"
#include "game/ui/panels/doorman.h"

// What the city answers to a lesson that asks what to tap next. Where a screen lies over it, that one answers.

void CityOverviewScene::ListenToLessons()
{
    EventManager::Listen("ftue_next_building", {this, &CityOverviewScene::PointAtNextBuilding});
    EventManager::Listen("ftue_free_slot", {this, &CityOverviewScene::PointAtFreeSlot});
    EventManager::Listen("ftue_worker", {this, &CityOverviewScene::PointAtTino});
}

void CityOverviewScene::PointAtNextBuilding()
{
    PointAtFirst(&UICityOverviewIncomeGenerator::Offer);
}

void CityOverviewScene::PointAtFreeSlot()
{
    PointAtFirst(&UICityOverviewIncomeGenerator::FreeCapoSlot);
}

void CityOverviewScene::PointAtTino()
{
    PointAtFirst(&UICityOverviewIncomeGenerator::IconOfTino);
}

void CityOverviewScene::PointAtFirst(SceneObject* (UICityOverviewIncomeGenerator::*part)() const)
{
    if (selectedBuilding || Doorman::IsAnythingOpen())
        return;
    // The first widget in the order of FindAll that yields something wins, and the rest aren't
    // asked. If none does, the camera stays put and the lesson gets no answer.
    for (const UICityOverviewIncomeGenerator* widget : widgets->FindAll<UICityOverviewIncomeGenerator>())
        if (SceneObject* wanted = (widget->*part)())
        {
            static constexpr float roomForArrow = 0.12f;
            const SceneObject& house = widget->Building().GetObject();
            if (ILessons::Active && ILessons::Active->HasPointed())
                cityCamera->BringNearer(house, roomForArrow);
            else
                cityCamera->BringIntoSight({&house}, roomForArrow);
            return ILessons::Answer(wanted);
        }
}
