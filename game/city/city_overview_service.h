#pragma once

#include "engine/loop/task.h"
#include "game/city/city_economy.h"
#include "game/framework/services/service_kinds.h"
#include "game/records/city_data.h"
#include "game/records/global_state.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class CityBuilding_Purchasable;
class CityOverviewScene;

// What the skills of the people at a business do to it.
struct BuildingSkillEffects
{
    double income = 1;
    double interval = 1;
    double price = 1;
};

// The cities with their businesses: what they earn and cost, whose they are, and the way from one city to the next.
// The income is in city_income.cpp.
class CityOverviewService : public Object, public IServiceStandard, public ICameraInput
{
public:
    static void Describe(Class<CityOverviewService>& c);

    struct Au_UserLoggedIn // is heard
    {
    };
    using CapoList = std::vector<std::shared_ptr<Capo>>;

    // Cities. The player's one always exists, whatever his save says.
    const std::vector<CitySettings>& AllCitySettings() const { return cities; }
    const CitySettings& CurrentCitySettings() const { return cities.at(size_t(CityIndex())); }
    const CitySettings& NextCityData() const; // the last one again, when there is none after it
    bool IsOnFinalCity() const { return CityIndex() + 1 >= int(cities.size()); }
    static int CityIndex();
    static CityData& cityData(); // what the player has done in this city

    // Businesses of this city, by identity.
    const BuildingMetadata& GetBuildingMetadata(int buildingGUID) const; // throws when there is none

    // What capos do for their business: their levels, skills and gifts, and the boosts that run. Each price and each
    // payout that the player reads comes from here, and is what he pays and gets.
    double GetPayoutPerInterval(const BuildingMetadata& building, int level) const;
    double GetUnboostedPayout(const BuildingMetadata& building, int level, bool isFavoured = IsFavoured()) const;
    // Of so many intervals that ended between two moments
    double GetPayouts(const BuildingMetadata& building, int level, double count, DateTime from, DateTime to) const;
    float GetPayoutInterval(const BuildingMetadata& building) const; // seconds
    double GetUnlockCost(const BuildingMetadata& building) const;
    double GetStartingCash(const CitySettings& city) const; // enough for its first business
    double GetUpgradeCost(const BuildingMetadata& building, int level) const;
    // As many levels as the cash pays for, up to the wanted number.
    CityEconomy::Upgrade GetAffordableUpgrade(const BuildingMetadata& building, int level, int wanted) const;
    static double GetCapoStatMultiplier(const BuildingMetadata& building, bool isFavoured = IsFavoured());
    static double GetVehicleMultiplier(const BuildingMetadata& building); // of the car that fetches its takings
    static BuildingSkillEffects GetSkillEffects(const BuildingMetadata& building);
    static int GetPayoutStacks(); // what the running boosts multiply all income by
    static bool IsFavoured();     // by a politician, at the moment

    // Of the whole city; CityIncome explains the two.
    static double CurrencyPerMinute() { return CityIncome::CurrencyPerMinute; }
    static double CurrencyPerMinute_NonZero() { return CityIncome::CurrencyPerMinute_NonZero; }

    // What the player buys. False when he can't pay.
    bool BuyBuilding(CityBuilding_Purchasable& building);
    bool BuyUpgrade(CityBuilding_Purchasable& building, int levels); // or as many of them as his cash pays for

    // What happens then, free of charge
    void PurchaseBuilding(CityBuilding_Purchasable& building);
    int UpgradeBuilding(CityBuilding_Purchasable& building, int level);
    void AssignCapos(CityBuilding_Purchasable& building, const CapoList& capos);
    void AssignVehicle(CityBuilding_Purchasable& building, const std::shared_ptr<CarData>& car); // none: without one

    // The loaded city
    static CityOverviewScene* CityScene();
    Task<> CleanUpCity();   // the curtain falls, long enough to be read
    Task<> LoadCityScene(); // into the scene that all cities share
    void UpdateScene();     // once a frame: the businesses earn for the time since the last one
    void LeaveCity();
    void WinBlock(int buildingGUID); // in a fight: it is his, with all that comes with it
    bool ClearCameraFocus();         // false when nothing was selected
    void SetCameraInputsActive(bool active) override;
    void PurchaseNextCity(); // over the map; nothing from the last one, or while he is on his way
    bool IsTravelling() const { return IsLoading || !journey.IsDone(); } // or the next city is being loaded
    void SetCity(int index); // leaves money, people and cars of this one behind, and loads the other
    void SetPreviousCity() { SetCity(CityIndex() - 1); }

    void InitEssentials() override;
    void InitFinal() override {}

private:
    Task<> TravelToNextCity();
    void MoveTo(int index);
    void LoadCities();
    void PayForFirstBusiness();
    void FreeWhoeverHasNoHouse();
    double GetPayoutPerMinute(const BuildingMetadata& building, int level, bool isFavoured) const;
    double GetCityIncome(int cityIndex, bool isFavoured = false) const; // a minute, without boosts
    void RefreshIncome();
    void OnUserLoggedIn();
    void OnNavBack();

    std::vector<CitySettings> cities;
    double incomeTimer = 0; // until it is counted anew: boosts end, capos get better
    double saveTimer = 0;
    bool IsLoading = false;
    Task<> journey; // until he has arrived
    static inline Ref<CityOverviewScene> cityScene;
};
