/*
 * Keeps the city's streets filled with cars. Each frame it takes back those that have left, then
 * sends ordinary traffic and cars with offers when their times have come; patrol cars are sent on
 * request. A drive is always found before a car is taken from its pool, and GetNewCar notes each
 * car with its kind and pool, by which it is counted and returned. When the road grid changes or
 * goes away, all cars go back, since their drives belong to the old streets.
 */
#include "game/city/roads/city_car_service.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_value_types.h"
#include "game/city/panels/pnl_watch_ad_rewarded_traffic.h"
#include "game/city/roads/patrol_car.h"
#include "game/city/roads/traffic_offer.h"
#include "game/framework/helpers/random_picks.h"
#include "game/framework/services/service.h"
#include "game/records/global_state.h"
#include "game/state/openings.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"

#include <algorithm>
#include <cmath>
#include <limits>

DESCRIBE(CityCarSettings)
{
    c.Extends<RemoteSettingsAsset>();
    c.Namespace("Dunmarrow.City");
    FIELDS(patrolCarTemplate, maxCyclesBetweenDeliveries, haveTraffic, spawnCarInterval, trafficCarTemplates,
           haveRewardedTraffic, levelToStartShowingRewardedTraffic, maxRewardedTrafficCars, spawnRewardedCarInterval,
           rewardedCarActiveDuration, rewardedTrafficCarTemplates);
}

DESCRIBE(CityCarService)
{
    c.Extends<Component, IServiceStandard>();
    c.Namespace("Dunmarrow.City");
    FIELDS(settings);
}

void CityCarService::OnUpdate()
{
    RoadGrid* loaded = CitySceneState::SceneActive ? RoadGrid::Current() : nullptr;
    // Has to compare before streets is overwritten, or a change of city would go unnoticed.
    ReturnCars(streets != loaded);
    streets = loaded;
    if (!streets)
        return;
    trafficSpawnTimer -= Time::Delta();
    if (settings->haveTraffic && trafficSpawnTimer <= 0)
    {
        // Starts anew even if the streets are full, so the next try comes after a whole interval
        // and not in the next frame.
        trafficSpawnTimer = settings->spawnCarInterval;
        if (CountCars(Kind::Traffic) < streets->maxTrafficCars)
            SpawnTrafficCar(Kind::Traffic, settings->trafficCarTemplates, 0);
    }
    UpdateRewardedTraffic();
}

// Keeping

CityCar& CityCarService::GetNewCar(Kind kind, const Ref<SceneObject>& source)
{
    // A pool is made only for a template not seen before. Map entries stay where they are when
    // others are added, so the pointer kept in activeCars remains valid.
    SceneObjectRecycler& pool = pools.try_emplace(source.Get(), source, GetObject()).first->second;
    auto& car = pool.GetNew()->Need<CityCar>();
    activeCars.push_back({kind, &car, &pool});
    return car;
}

void CityCarService::ReturnCars(bool all)
{
    // The test also releases the car; erase_if asks it once for each entry, so no car is released
    // twice.
    std::erase_if(activeCars,
                  [&](const ActiveCar& active)
                  {
                      const bool returns = all || active.car->HasLeftCity();
                      if (returns)
                          active.pool->Release(active.car->GetObject());
                      return returns;
                  });
}

int CityCarService::CountCars(Kind kind) const
{
    return int(std::ranges::count(activeCars, kind, &ActiveCar::kind));
}

// Patrols

// Past the door and out again, from wherever the way to it is short enough, or else the shortest.
static Polyline FindPatrolDrive(const RoadGrid& streets, const SceneObject& door, float longest)
{
    // Exits is a copy, shuffled apart from the entries, so the pairs come in random order.
    RoadGrid::Path entries = streets.EdgeRoadTiles(), exits = entries;
    UvUtils::Shuffle(exits);
    Polyline shortest;
    float least = std::numeric_limits<float>::max();
    for (RoadTile* entry : UvUtils::Shuffle(entries))
    {
        RoadGrid::Path path;
        for (size_t i = 0; i < exits.size() && path.empty(); ++i)
            if (exits[i] != entry)
                path = streets.FindPathPast(*entry, *exits[i], door);
        if (path.empty())
            continue;
        Polyline drive = RoadGrid::GetDrive(path);
        const float way = drive.Nearest(door.Position());
        // The first drive that is short enough wins, which varies the routes. With a longest way
        // of 100, ways of 180 and 140 are passed over with 140 kept, and a following 90 is
        // returned at once.
        if (way <= longest)
            return drive;
        if (way < least)
            shortest = std::move(drive);
        least = std::min(least, way);
    }
    // Still empty if no pair of edges leads past the door.
    return shortest;
}

PatrolCar* CityCarService::SendPatrolCar(IPatrolBlock& block, const SceneObject& door, int carStage)
{
    if (!streets)
        return nullptr;
    const float speed = settings->patrolCarTemplate->Need<PatrolCar>().baseSpeed;
    // At a speed of 20, a payout every 10 seconds and 3 cycles, the door may be 600 along the
    // drive. Waiting for other cars isn't counted.
    const float longest = speed * block.PayoutInterval() * float(settings->maxCyclesBetweenDeliveries);
    Polyline drive = FindPatrolDrive(*streets, door, longest);
    if (drive.Length() <= 0)
        return nullptr;
    auto& car = dynamic_cast<PatrolCar&>(GetNewCar(Kind::Patrol, settings->patrolCarTemplate));
    car.Init(block, std::move(drive), door.Position(), carStage);
    return &car;
}

void CityCarService::CallBackPatrolCars(const IPatrolBlock& block)
{
    // The cast gives null for other kinds of cars, and the block is matched by its address.
    for (const ActiveCar& active : activeCars)
        if (auto* car = dynamic_cast<PatrolCar*>(active.car.Get()); car && car->Block() == &block)
            car->SetState_DriveOut();
}

// Traffic

// From one end of the city to another; whoever has time drives about for so long.
static Polyline FindTrafficDrive(const RoadGrid& streets, float length)
{
    RoadGrid::Path edges = streets.EdgeRoadTiles();
    if (edges.size() < 2)
        return {};
    UvUtils::Shuffle(edges);
    RoadGrid::Path path{edges[0]};
    // Adds a leg to the path. Its first tile is the one the path already ends with, so it is
    // skipped; a leg that isn't found leaves the path as it was.
    auto driveTo = [&](RoadTile& tile)
    {
        const RoadGrid::Path leg =
            RoadGrid::FindPath(*path.back(), tile, path.size() > 1 ? path[path.size() - 2] : nullptr);
        if (!leg.empty())
            path.insert(path.end(), leg.begin() + 1, leg.end());
        return !leg.empty();
    };
    // Random stops are added until the path is long enough. A stop that can't be reached adds
    // nothing, so the tries are limited to 100. Ordinary traffic asks for length 0 and skips this.
    for (int i = 0; float(path.size()) * RoadTile::size < length && i < 100; ++i)
        driveTo(*UvUtils::GetRandom(streets.RoadTiles()));
    // Without a way to the second edge the car could not leave the city, so there is no drive at
    // all.
    return driveTo(*edges[1]) ? RoadGrid::GetDrive(path) : Polyline();
}

CityCar* CityCarService::SpawnTrafficCar(Kind kind, const std::vector<Ref<SceneObject>>& templates, float seconds)
{
    const Ref<SceneObject>& source = UvUtils::GetRandom(templates);
    Polyline drive = FindTrafficDrive(*streets, seconds * source->Need<CityCar>().baseSpeed);
    if (drive.Length() <= 0)
        return nullptr;
    CityCar& car = GetNewCar(kind, source);
    car.SetDrive(std::move(drive));
    return &car;
}

// Needs streets, which OnUpdate checks before it calls this.
void CityCarService::UpdateRewardedTraffic()
{
    if (!settings->haveRewardedTraffic || !Openings::HasReached(settings->levelToStartShowingRewardedTraffic))
        return;
    UserCoreData& save = SaveGameService::SaveData();
    const DateTime now = Service::Get<TimeService>().TimeUTC();
    const TimeSpan longestWait = TimeSpan::FromSeconds(settings->spawnRewardedCarInterval.y);
    // With waits of up to 120 seconds, a saved time that lies an hour ahead is pulled back to two
    // minutes from now.
    save.nextRewardedTrafficCarTime = // the clock may have been set back
        std::min(save.nextRewardedTrafficCarTime, (now + longestWait).ticks);
    if (now.ticks < save.nextRewardedTrafficCarTime)
        return;
    auto draw = [](glm::vec2 range) { return SharedRandom().Float(range.x, range.y); };
    const TimeSpan wait = TimeSpan::FromSeconds(std::floor(draw(settings->spawnRewardedCarInterval)));
    // Saved before it is known whether a car can come. Too many cars, a closed offer or a missing
    // way cost a whole wait, instead of a new try in each frame.
    save.nextRewardedTrafficCarTime = (now + wait).ticks;
    const std::shared_ptr<TrafficOffer> offer = TrafficOffer::Draw();
    if (CountCars(Kind::Rewarded) >= settings->maxRewardedTrafficCars || !offer->IsOpen())
        return;
    // The offer is shown only on a car that really set out.
    if (CityCar* car = SpawnTrafficCar(Kind::Rewarded, settings->rewardedTrafficCarTemplates,
                                       draw(settings->rewardedCarActiveDuration)))
        UI_RewardedTrafficCar::Show(*car, offer);
}
