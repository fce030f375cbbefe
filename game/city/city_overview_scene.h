#pragma once

#include "engine/scene/scene_object.h"
#include "engine/ui/world_tap.h"
#include "game/city/city_building.h"

class AnimationController;
class CameraController;
class RoadGrid;
class UICityOverviewIncomeGenerator;

// As long as anybody has one of these, nothing floats over the houses of the city.
class HiddenCityWidgets
{
public:
    HiddenCityWidgets() { ++count; }
    ~HiddenCityWidgets() { --count; }
    HiddenCityWidgets(const HiddenCityWidgets&) = delete;
    HiddenCityWidgets& operator=(const HiddenCityWidgets&) = delete;

    static bool AreWished() { return count > 0; }

private:
    static inline int count = 0;
};

// The city that is loaded. Its businesses stand in the order of the city's table; its page says where.
// What it shows stands in city_visuals.cpp, what the player selects in city_selection.cpp, and what it answers to
// lessons in city_answers.cpp.
class CityOverviewScene : public Component
{
public:
    static void Describe(Class<CityOverviewScene>& c);

    // A finger on the city, and not on what lies over it
    struct TapOverNothingEvent
    {
    };
    struct ReleaseTapEvent
    {
    };

    void Init(const CitySettings& city, bool isNew);
    void TellProgress(const CitySettings& city, const std::string& status) const; // for the reports
    void UpdateScene(double seconds);

    CameraController& CityCamera() const { return *cityCamera; }
    int CityWidth() const { return cityWidth; } // in blocks
    int CityLength() const { return cityLength; }

    const std::vector<Ref<CityBuilding>>& Buildings() const { return buildings; }
    const std::vector<Ref<CityBuilding_Block>>& PurchasableBuildings() const { return purchasableBuildings; }
    CityBuilding_Block* GetBuildingByGUID(int buildingGUID) const; // null when there is none
    CityBuilding_Block* GetNextBuilding() const;                   // the first that isn't the player's; null: all are
    CityBuilding_Block* GetLastOwned() const;                      // null: he has none yet
    // Brings the next one into the free part of the picture, together with one that is his.
    void ShowNextOffer(const CityBuilding* owned = nullptr);
    void ShowBlockWon(CityBuilding_Block& block); // he comes back from the fight for it; then the city is at rest
    bool IsRivalBlockRemaining() const;
    bool IsAnyBuildingOwned() const;

    void CollectBuildingIncome_All(); // into the player's pocket at once; the coins fly one after the other

    // Selection. The camera glides to the building, and its panel opens.
    CityBuilding* SelectedBuilding() const { return selectedBuilding.Get(); }
    bool SelectBuilding(CityBuilding& building); // false for one whose turn has not come: he reads what comes first
    bool ClearSelection(bool isClosed = true);   // false when there was none; a purchase has a sound of its own
    // To the one side (below 0) or to the other; null when there is no other that could be selected.
    CityBuilding_Block* GetNextAvailableBuildingFromCurrent(int direction) const;

protected:
    void OnLateUpdate() override;

private:
    void InitCityVisuals(const CitySettings& city); // what makes it another world than the next one
    void InitRoadVignette();
    Task<> ShowVictoryAt(Ref<CityBuilding_Block> block);
    static void ScatterPaper(const RoadGrid& roads, float share);
    static Task<> ShowCollected(std::vector<Ref<UICityOverviewIncomeGenerator>> tills);
    void InitCamera(const CitySettings& city, bool isNew);
    void WatchNextOffer();
    void CheckForSelection();
    void TellWhatComesFirst();
    CityBuilding* RaycastForBuilding(const Touch& touch) const;

    // Lessons ask what to tap next.
    void ListenToLessons();
    void PointAtNextBuilding();
    void PointAtFreeSlot();
    void PointAtTino();
    void PointAtFirst(SceneObject* (UICityOverviewIncomeGenerator::*part)() const); // of what floats over the houses

    std::vector<Ref<CityBuilding>> buildings; // also those that can't be bought
    int cityWidth = 3;
    int cityLength = 3;
    float paperIntensity = 0.5f; // the share of the crossings where litter flies
    std::shared_ptr<const AnimationController> introCameraAnimatorController; // the flight into a new city

    std::vector<Ref<CityBuilding_Block>> purchasableBuildings;
    Ref<SceneObject> widgets; // their canvas
    Ref<CameraController> cityCamera;
    Ref<CityBuilding> selectedBuilding;
    Ref<CityBuilding_Block> offered; // that he was shown when he could have it
    bool wasBusy = false;            // with a window
    float untouched = 0;             // seconds since the last touch
    WorldTap tap;
    int framesSeen = 0;
};
