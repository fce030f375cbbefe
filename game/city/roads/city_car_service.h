#pragma once

#include "game/backend/remote_settings_asset.h"
#include "game/city/roads/road_grid.h"
#include "game/framework/helpers/scene_object_recycler.h"
#include "game/framework/services/service_kinds.h"

#include <glm/vec2.hpp>
#include <map>

class CityCar;
class IPatrolBlock;
class PatrolCar;

class CityCarSettings : public RemoteSettingsAsset
{
public:
    static void Describe(Class<CityCarSettings>& c);

    Ref<SceneObject> patrolCarTemplate;
    int maxCyclesBetweenDeliveries = 3; // payouts that a patrol car may miss on its way in

    bool haveTraffic = true;
    float spawnCarInterval = 30; // seconds
    std::vector<Ref<SceneObject>> trafficCarTemplates;

    // Cars that bring an offer
    bool haveRewardedTraffic = true;
    int levelToStartShowingRewardedTraffic = 2; // the number of a city
    int maxRewardedTrafficCars = 3;
    glm::vec2 spawnRewardedCarInterval{60, 120}; // seconds, from and to
    glm::vec2 rewardedCarActiveDuration{10, 30}; // that they drive about
    std::vector<Ref<SceneObject>> rewardedTrafficCarTemplates;
};

// Owns all cars in the streets. Those that leave the city are kept and come back as others.
class CityCarService : public Component, public IServiceStandard
{
public:
    static void Describe(Class<CityCarService>& c);

    // Sends a car past a door, which looks to its street. Null when no way leads there.
    PatrolCar* SendPatrolCar(IPatrolBlock& block, const SceneObject& door, int carStage);
    void CallBackPatrolCars(const IPatrolBlock& block); // they drive on, out of the city

    void InitEssentials() override {}
    void InitFinal() override {}

protected:
    void OnUpdate() override;

private:
    enum class Kind
    {
        Patrol,
        Traffic,
        Rewarded
    };
    struct ActiveCar
    {
        Kind kind;
        Ref<CityCar> car;
        SceneObjectRecycler* pool;
    };

    void ReturnCars(bool all); // or only those that have left the city
    int CountCars(Kind kind) const;
    CityCar& GetNewCar(Kind kind, const Ref<SceneObject>& source);
    // Null when no way leads through the city.
    CityCar* SpawnTrafficCar(Kind kind, const std::vector<Ref<SceneObject>>& templates, float seconds);
    void UpdateRewardedTraffic();

    Ref<CityCarSettings> settings;
    Ref<RoadGrid> streets; // on which the cars are
    std::vector<ActiveCar> activeCars;
    std::map<const SceneObject*, SceneObjectRecycler> pools; // by template
    float trafficSpawnTimer = 0;
};
