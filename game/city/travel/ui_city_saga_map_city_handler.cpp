/*
 * Lays the road of one map and moves the car along it. Every position is a distance along the
 * road, from 0 at its start to its full length, and ShowTravelled turns such a distance into the
 * red line and the car. The cities are added first, then the road is laid, and only then can
 * Refresh or the journey measure on it. A journey is LeaveFor on the map he is on, then ArriveIn
 * on the map that has the new city.
 */
#include "game/city/travel/ui_city_saga_map_city_handler.h"

#include "engine/draw/line.h"
#include "engine/draw/model.h"
#include "engine/loop/waits.h"
#include "engine/scene/animator.h"
#include "engine/scene/scene_value_types.h"
#include "engine/scene/tween.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/collections.h"
#include "game/records/audio_cues.h"

#include <algorithm>
#include <limits>

static constexpr float townRadius = 7; // the car stops before it, and isn't seen between the houses
// The car's position is its middle, so half of this counts wherever its front matters.
static constexpr float carLength = 5;

DESCRIBE(UI_CitySagaMapCityHandler)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    FIELDS(entrance, exit, waypointLine, traversedLineRenderer, car);
}

// Add them in the order of their districts: the first and last added give the map's range, and the
// road passes them in this order.
void UI_CitySagaMapCityHandler::AddCity(UI_CitySagaMapNode& node)
{
    nodes.emplace_back(&node);
}

UI_CitySagaMapNode* UI_CitySagaMapCityHandler::GetMapNode(int districtIndex) const
{
    auto* found = UvUtils::Find(nodes, [&](const auto& node) { return node->LevelIndex() == districtIndex; });
    return found ? found->Get() : nullptr;
}

void UI_CitySagaMapCityHandler::SetVisible(bool visible)
{
    GetObject().SetActive(visible);
    for (const Ref<UI_CitySagaMapNode>& node : nodes)
        node->GetObject().SetActive(visible);
}

// Also right for a map he isn't on. With districts 4 to 7 and 9 active, all are Completed and the
// whole road is red; with 2 active, all are Upcoming and none of it is.
void UI_CitySagaMapCityHandler::Refresh(int activeDistrict)
{
    for (const Ref<UI_CitySagaMapNode>& node : nodes)
        node->SetNodeStatus(node->LevelIndex() < activeDistrict    ? NodeStatuses::Completed
                            : node->LevelIndex() == activeDistrict ? NodeStatuses::Active
                                                                   : NodeStatuses::Upcoming);
    ShowTravelled(RoadTo(activeDistrict));
}

// The road

void UI_CitySagaMapCityHandler::LayRoad(bool comesFromOtherMap, bool leadsToOtherMap)
{
    // The cities must have been set up by now, since Place() reads the region that Setup creates.
    std::vector<glm::vec3> points;
    if (comesFromOtherMap)
        points.push_back(entrance);
    for (const Ref<UI_CitySagaMapNode>& node : nodes)
        points.push_back(node->Place());
    if (leadsToOtherMap)
        points.push_back(exit);
    // Made from the same points as the dashes, so distances measured on it fit the road that is
    // seen.
    road = Polyline(points);
    auto dashes = std::make_shared<Mesh>();
    AddBand(*dashes, points, {.width = 0.26f, .dash = 0.8f, .gap = 0.7f});
    waypointLine->SetMesh(dashes);
}

float UI_CitySagaMapCityHandler::RoadTo(int district) const
{
    if (district < StartDistrictIndex())
        return 0;
    const UI_CitySagaMapNode* node = GetMapNode(district);
    // A town at 40 gives 40 - 7 - 2.5 = 30.5, which puts the car's front at the edge of the town.
    // Where the road begins in the first town, the result would be negative and becomes 0. A
    // district past this map's start without a node counts as lying on a later map, so the whole
    // road is behind him.
    return node ? std::max(0.0f, road.Nearest(node->Place()) - townRadius - carLength / 2) : road.Length();
}

void UI_CitySagaMapCityHandler::ShowTravelled(float way)
{
    travelled = way;
    std::vector<glm::vec3> points{road.PointAt(0)};
    // Keeps the bends: with corners at 10 and 25 and a way of 30, the line runs through 0, 10, 25
    // and 30.
    for (float corner = road.NextPoint(0); corner < way; corner = road.NextPoint(corner))
        points.push_back(road.PointAt(corner));
    points.push_back(road.PointAt(way));
    traversedLineRenderer->points = points;

    float toNextTown = std::numeric_limits<float>::max();
    // The nearest town on either side, so the car also shrinks and grows again around the one it
    // leaves.
    for (const Ref<UI_CitySagaMapNode>& node : nodes)
        toNextTown = std::min(toNextTown, std::abs(road.Nearest(node->Place()) - way));
    // Full size from 7 away, half at 5.75, gone at 4.5: there (4.5 - 7 + 2.5) / 5 * 2 = 0.
    const float seen = std::clamp((toNextTown - townRadius + carLength / 2) / carLength * 2, 0.0f, 1.0f);
    // At either end of the road he is on another map or hasn't set out, so no car is shown.
    car->SetActive(seen > 0 && way > 0 && way < road.Length());
    car->SetLocalScale(glm::vec3(seen));
    car->SetLocalPosition(road.PointAt(way));
    car->LookAt(car->Position() + road.DirectionAt(way));
    if (Animator* wheels = car->FindInChildren<Animator>())
        wheels->SetFloat("Speed", isDriving); // again and again: behind the houses it forgets
}

// The journey

Task<> UI_CitySagaMapCityHandler::DriveTo(float way, float seconds)
{
    static constexpr int strokes = 4; // of his pencil, as far as it is heard
    isDriving = true;
    // The tween sets the way through ShowTravelled, so line, car and wheels follow at each step.
    Tweens::To(*this, &UI_CitySagaMapCityHandler::Travelled, &UI_CitySagaMapCityHandler::ShowTravelled, way, seconds)
        .SetEase(Easing::InOutSine)
        .Start();
    for (int i = 0; i < strokes; ++i)
    {
        EventManager::FireGuarded(Au_MapNode_Loop_Play{}, this);
        // The strokes together last as long as the tween: 1.6 seconds make four of 0.4.
        co_await Delay(seconds / strokes);
    }
    isDriving = false;
    // Needed once more after isDriving is cleared, as the wheels learn of it only in there.
    ShowTravelled(way);
    EventManager::FireGuarded(Au_MapNode_Loop_Stop{}, this);
}

Task<> UI_CitySagaMapCityHandler::LeaveFor(int nextDistrict)
{
    co_await Delay(0.3); // to see where he is
    // With districts 4 to 7, LeaveFor(6) strikes out 5 and stays, as ArriveIn does the driving;
    // LeaveFor(8) strikes out 7 and drives off the map.
    if (UI_CitySagaMapNode* left = GetMapNode(nextDistrict - 1))
    {
        Task<> beaten = left->ShowBeaten();
        co_await beaten;
    }
    if (GetMapNode(nextDistrict))
        co_return;
    Task<> drive = DriveTo(road.Length(), 0.6f);
    co_await drive;
}

Task<> UI_CitySagaMapCityHandler::ArriveIn(int district)
{
    const bool isFirstHere = district == StartDistrictIndex(); // he is on his way already
    Task<> drive = DriveTo(RoadTo(district), isFirstHere ? 1.0f : 1.6f);
    co_await drive;
    // The district must lie on this map, since GetMapNode gives null for others. It unfolds only
    // once the car has stopped before it.
    Task<> unfold = GetMapNode(district)->ShowReached();
    co_await unfold;
    co_await Delay(0.25); // to be seen
}
