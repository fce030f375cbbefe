#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/flags.h"
#include "game/records/bundle_reveal_data.h"
#include "game/records/capo.h"
#include "game/records/city_data.h"
#include "game/records/currency_types.h"
#include "game/records/mansion_records.h"
#include "game/records/owned_items.h"
#include "game/records/placement_id.h"

#include <functional>
#include <span>

// What is given once, and was taken (game/state/first_gifts.h).
ENUM(FTUEFlags, freeMansionOperationSkip = 1, freeFurnitureSkip = 2, freeHealing = 4,
     hasBeenWounded = 8); // badly: from then on the healing is given
FLAGS(FTUEFlags);

struct Boost;

// A product of the store that costs nothing from time to time.
struct TimedAdProduct
{
    std::int64_t time = 0; // ticks: when it does again
    std::string name;

    static void Describe(Class<TimedAdProduct>& c);
};

// A product in the store's changing offer.
struct TimedStoreItem
{
    std::string name;
    bool active = false;
    bool skipped = false;
    bool purchased = false;
    float normalizedDiscount = 1; // what is left of the price

    static void Describe(Class<TimedStoreItem>& c);
};

// The player's whole state. Everybody changes the live one in place (SaveGameService::SaveData) and then asks for a
// save. Times are ticks of the game's clock, and 0 is never.
struct UserCoreData
{
    // The save
    std::string version = "1.0.0"; // of the app that saved it last
    std::int64_t TotalPlayTimeTicks = 0;
    std::int64_t LastSavePlayTimeTicks = 0;
    std::int64_t LastUploadTimeTicks = 0;
    std::int64_t AppCloseTime_Ticks = 0;
    OrderedMap<std::string, int> Visits; // how often it was saved after something was done, in each time of playing
    std::string SaveSyncHashedState;     // goes along when the back end is asked for what was bought
    int TotalLogins = 0;

    // City
    UserCityData CityData;
    std::string cityArea;
    bool hudEnabled = false;
    bool IsUpgradingSingle = false; // one level at a time, instead of all up to the next milestone
    int buildingUpgradeSingleTotal = 0;
    int buildingUpgradeMaxTotal = 0;
    double HighestCurrencyPerMinute = 0;
    int LastContentCompletePopupShown = -1; // a city's index
    int lifetimeMissionsCompleted = 0;

    // Currencies
    OrderedMap<CurrencyTypes, double> Currency;
    OrderedMap<CurrencyTypes, double> CurrencyTotal; // earned so far

    // Capos
    std::vector<std::shared_ptr<Capo>> hiredCapos;
    std::vector<std::shared_ptr<Capo>> unhiredCapos;
    std::int64_t lastCapoArrivalTicks = 0;
    std::int64_t lastCapoArrivalCheckTicks = 0;
    std::optional<std::vector<float>> currentCapoRarityChances;
    OrderedMap<Rarity, int> characterShards; // tokens
    OrderedMap<std::string, int> CapoCards;
    std::vector<std::string> CapoRevealQueue;

    // The corrupt politician: percent more of a stat, while he is bribed
    std::optional<OrderedMap<Rarity, OrderedMap<Capo::Stats, float>>> StatIncreasePercent;
    std::int64_t PoliticianBribeStartTime_Ticks = 0;
    std::int64_t PoliticianBribeEndTime_Ticks = 0;

    // Fights
    int shootoutTotal = 0;
    int shootoutWinsTotal = 0;
    int debtCollectorTotal = 0;
    int debtCollectorWinsTotal = 0;
    std::vector<int> shootoutLineUp; // ids of capos
    std::vector<int> shootoutLineUp_DC;
    bool HasSeenDebtCollector = false;
    int DebtCollectorIndex = 0;
    int DebtCollectorInstantFightPremiumToday = 0;
    bool SendShootoutOpenAnalyticEvent = true;
    bool SendDebtCollectorOpenAnalyticEvent = true;

    // Mansion
    int mansionXp = 0;
    int lastClaimedLevelReward = -1;
    OrderedMap<MansionRoomType, MansionRoomData> mansionRooms;
    std::vector<MansionOperationData> mansionOperationProgress; // by the operation's index

    // Garage
    std::vector<std::shared_ptr<CarData>> collectedCars;
    int garageLevel = 1;
    double lastGarageCost = 0;

    // Items, with their cards and the reveals that are still to come
    std::vector<std::shared_ptr<WeaponInstance>> weapons;
    std::vector<std::shared_ptr<PerkInstance>> perks;
    std::vector<std::shared_ptr<GiftInstance>> gifts;
    std::vector<std::shared_ptr<GearInstance>> gear;
    OrderedMap<std::string, int> WeaponCards;
    OrderedMap<PerkId, int> PerkCardsById;
    OrderedMap<std::string, int> GearCards;
    OrderedMap<std::string, int> GiftCards;
    std::vector<std::string> WeaponRevealQueue;
    std::vector<PerkId> PerkRevealQueueById;
    OrderedMap<Rarity, int> weaponsTotal;
    OrderedMap<Rarity, int> perksTotal;
    OrderedMap<Rarity, int> gearTotal;
    OrderedMap<Rarity, int> giftsTotal;
    int lifetimeEquippedPerks = 0;
    int lifetimeEquippedWeapons = 0;
    int lifetimeEquippedGear = 0;
    int lifetimeEquippedGifts = 0;
    bool hasCardsPatchBeenApplied = false;

    // Cases
    std::vector<BriefcaseDataRef> briefcases;
    std::vector<BriefcaseDataRef> pendingBriefcasesToOpen;
    OrderedMap<EBriefcaseType, int> briefcasesTotal;
    OrderedMap<EBriefcaseTypes, int> EquipmentCaseOpenedItems;
    OrderedMap<EBriefcaseTypes, int> EquipmentCaseDailyAdWatches;
    OrderedMap<EBriefcaseTypes, int> TotalEquipmentCaseItemsObtainedOverLifetime;
    OrderedMap<EBriefcaseTypes, int> TotalCasesOpened;
    EBriefcaseTypes EquipmentCasesSeenUnlocked = EBriefcaseTypes::None;
    EBriefcaseTypes EquipmentCasesSeenEquipped = EBriefcaseTypes::None;

    // Boosts
    std::vector<std::shared_ptr<Boost>> boosts;
    int boostExtraRewardCounter = 0;

    // Store
    std::vector<TimedAdProduct> timedAdProducts;
    std::vector<TimedStoreItem> TimedStoreItems;
    std::int64_t TimedStoreItems_RefreshTime = 0;
    int TimedStoreItems_TotalRefreshesToday = 0;
    int TimedStoreItems_ManualRefreshesToday = 0;
    OrderedMap<std::string, std::string> TimedStoreItems_RandomToSpecifics;
    std::vector<std::string> purchasedStarterPacks;
    std::int64_t starterPackOfferEndTime_Ticks = 0;
    std::int64_t starterPackHUDOfferLastShowTime_Ticks = 0;
    bool hasSeenStarterPackOffer = false;
    bool hasSeenStarterPackContents = false;
    std::vector<std::string> IAP_PurchasedCityPacks;
    bool IAP_NoInterstitials = false;
    bool IAP_FreeRewardedAds = false;
    bool HasRestoredPurchases = false;
    std::int64_t lastIAPPurchaseTime_Ticks = 0;
    std::vector<std::string> ReceivedOrders; // of what was bought for play money: their things are in this save
    std::vector<std::string> FirstPurchaseGoldBonus;
    std::vector<std::string> FirstPurchaseSilverBonus;

    // Login rewards
    std::optional<std::vector<int>> loginRewards;
    std::vector<int> loginRewards_Claimed;
    std::int64_t loginRewards_LastTimeClaimed = 0;
    std::vector<int> loginRewards_FirstWeekClaimed;
    std::int64_t loginRewards_FirstWeekLastTimeClaimed = 0;

    // Ads and offers
    std::int64_t nextFreeCashAdTime = 0;
    std::int64_t nextIncomeBoostAdTime = 0;
    std::int64_t nextRewardedTrafficCarTime = 0;
    std::int64_t lastRewardedAdTimeStamp = 0;
    OrderedMap<PlacementId, int> RewardedVideoDailyWatchCounts;
    std::string adOfferWallRewardId;
    int Offerwall_Total_Collected = 0;
    int Offerwall_Rewards_Queue = 0;
    OrderedMap<std::string, std::int64_t> PopupLastShownTimes; // by the panel's id
    std::vector<std::string> WhatsNewSeenVersions;
    bool surveyDone = false;
    bool surveyDone_1_4_0 = false;
    bool surveyDone_1_5_0 = false;
    std::string DEV_ABGroup;

    // Tutorials and stories
    std::vector<std::string> CompletedFtueGuids;
    OrderedMap<std::string, int> RunningFtueGuids; // with the step to go on from
    OrderedMap<std::string, int> FtueProgress;
    FTUEFlags ftueFlags{};
    std::int64_t LastLessonTime_Ticks = 0; // when one ended that comes a second time
    int DeedsBeforeLastLesson = 0;         // what he had bought and fought by then
    std::vector<int> viewedNarrativeHashList;
    OrderedMap<std::string, int> IntSaveData;
    OrderedMap<std::string, bool> BoolSaveData;
    OrderedMap<std::string, std::string> StringSaveData;

    // Of old saves, and read once
    std::optional<std::vector<int>> CompletedFTUEs;
    std::optional<std::vector<int>> CompletedDynamicFTUEs;
    OrderedMap<PerkType, int> PerkCards;
    std::vector<PerkType> PerkRevealQueue;

    // There is one live model; nobody takes a copy by mistake.
    UserCoreData() = default;
    UserCoreData(UserCoreData&&) = default;
    UserCoreData& operator=(UserCoreData&&) = default;

    // A starter pack may be offered: one of these products is not bought yet and begins with a bundle to be had now.
    bool StarterPackAvailable(std::span<const std::string> productIds,
                              const std::function<bool(const std::string&)>& beginsWithAvailableBundle) const;
    bool CityPackAvailable() const; // the pack of the current city is not bought yet
    bool HasPoliticianModifierApplied(DateTime now) const;
    void SetPopupLastShownTime(const std::string& panelId, DateTime now);

    // Whatever was done in the other save was done in this one, too: it went on from there. Saves of old versions and
    // those in which nobody did anything don't know.
    bool Continues(const UserCoreData& other) const;
    void NoteVisit(const std::string& visit, int saves);
    void NoteVisitsOf(const UserCoreData& other); // from now on this one continues it
    static std::string NewVisit();                // its name

    // Orders saves by progress, the most advanced one last: above 0 when a is further. One that continues the other is,
    // whatever its figures say. A missing save is the least.
    static int CompareProgress(const UserCoreData* a, const UserCoreData* b);
    // Orders the names of remote copies by the version at their end.
    static int CompareFileNameVersions(std::string_view a, std::string_view b);

    std::string ToSaveText() const;
    // Throws when the text holds no save at all. What is wrong inside is logged and keeps its default.
    static UserCoreData FromSaveText(std::string_view text);
    static UserCoreData FromSave(const Json& json);

    static void Describe(Class<UserCoreData>& c);
};
