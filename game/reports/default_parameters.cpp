/*
 * Adds to an event the parameters that describe the player, his current city, his account and the
 * device. AddDefaultParameters counts the capos by rarity and hands the counts to AddTotals and
 * AddCity; AddAccountAndDevice then ends the list. They append through a ParameterWriter, which
 * writes straight into the caller's list. When nobody is logged in, or something throws on the
 * way, isDev and buildVersion are added as a fallback.
 */
#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/device/device_info.h"
#include "game/backend/analytics_listener_service.h"
#include "game/backend/remote_config_service.h"
#include "game/backend/server_service.h"
#include "game/family/people/character_data.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/mansion/mansion_service.h"
#include "game/missions/mission_service.h"
#include "game/records/current_bundle_version.h"
#include "game/records/global_state.h"
#include "game/state/save_game_service.h"

// The state of the player, as most reports carry it: 82 parameters, and a few less while he has never had some money.

using UvUtils::GetOrDefault;
using Amounts = OrderedMap<CurrencyTypes, double>;
using Names = std::array<const char*, 4>;

// Keeps a reference to the caller's list, so it must not outlive that. It appends in the order of
// the calls and doesn't check whether a name is there already.
class ParameterWriter
{
public:
    explicit ParameterWriter(Json::Members& parameters) : parameters(parameters) {}

    void Add(const char* name, Json value) { parameters.emplace_back(name, std::move(value)); }

    // Sums run out of all bounds: "1.234560E+003". What he has never had is left out.
    void AddMoney(const char* name, const Amounts& amounts, CurrencyTypes type)
    {
        // Looking with find tells a missing entry from an amount of 0: the 0 is reported, the
        // missing one isn't.
        if (const auto found = amounts.find(type); found != amounts.end())
            Add(name, ToText(found->second, "E"));
    }

    // Pairs names with rarities by their place, so the names must come in the order Common, Rare,
    // Epic, Legendary. Unlike money, a rarity without an entry still gets its parameter.
    void AddByRarity(const Names& names, const OrderedMap<Rarity, int>& counts)
    {
        static constexpr Rarity rarities[] = {Rarity::Common, Rarity::Rare, Rarity::Epic, Rarity::Legendary};
        for (size_t i = 0; i < names.size(); ++i)
            Add(names[i], GetOrDefault(counts, rarities[i]));
    }

    // Works as AddByRarity does, in the order Common, Silver, Gold, Diamond. Names has four
    // places: with fewer names in the braces, the rest would be null pointers.
    void AddByCase(const Names& names, const OrderedMap<EBriefcaseType, int>& counts)
    {
        static constexpr EBriefcaseType cases[] = {EBriefcaseType::Common, EBriefcaseType::Silver, EBriefcaseType::Gold,
                                                   EBriefcaseType::Diamond};
        for (size_t i = 0; i < names.size(); ++i)
            Add(names[i], GetOrDefault(counts, cases[i]));
    }

private:
    Json::Members& parameters;
};

// Since his first day

static void AddTotals(ParameterWriter& to, const UserCoreData& core, const OrderedMap<Rarity, int>& capos)
{
    to.AddMoney("cashCurrencyTotal", core.CurrencyTotal, CurrencyTypes::Soft);
    to.AddMoney("capoCurrencyTotal", core.CurrencyTotal, CurrencyTypes::Capo);
    to.AddMoney("perkCurrencyTotal", core.CurrencyTotal, CurrencyTypes::Perk);
    to.AddMoney("weaponCurrencyTotal", core.CurrencyTotal, CurrencyTypes::Weapon);
    // Gold goes out as a whole number and not as text: the cast drops the fraction, so 12.9
    // becomes 12. Without an entry there is no parameter.
    if (const auto gold = core.CurrencyTotal.find(CurrencyTypes::Hard); gold != core.CurrencyTotal.end())
        to.Add("goldTotal", std::int64_t(gold->second));
    to.Add("mansionXP", core.mansionXp);
    // The cast keeps the whole part of the progress, and the report counts levels from 1: 2.7
    // gives 3.
    to.Add("mansionLevel", int(Service::Get<MansionService>().CurrentProgress()) + 1);
    to.AddByCase({"briefcaseCommonTotal", "briefcaseSilverTotal", "briefcaseGoldTotal", "briefcaseDiamondTotal"},
                 core.briefcasesTotal);
    // The caller has counted these from the list of capos, whereas weapons and perks come from
    // counters in the save.
    to.AddByRarity({"caposCommonTotal", "caposRareTotal", "caposEpicTotal", "caposLegendaryTotal"}, capos);
    to.AddByRarity({"weaponsCommonTotal", "weaponsRareTotal", "weaponsEpicTotal", "weaponsLegendaryTotal"},
                   core.weaponsTotal);
    to.AddByRarity({"perksCommonTotal", "perksRareTotal", "perksEpicTotal", "perksLegendaryTotal"}, core.perksTotal);
    to.Add("shootoutTotal", core.shootoutTotal);
    to.Add("shootoutWinTotal", core.shootoutWinsTotal);
    to.Add("debtCollectorTotal", core.debtCollectorTotal);
    to.Add("debtCollectorWinTotal", core.debtCollectorWinsTotal);
    to.Add("buildingUpgradeSingleTotal", core.buildingUpgradeSingleTotal);
    to.Add("buildingUpgradeMaxTotal", core.buildingUpgradeMaxTotal);
}

// In the city that he is in

static void AddCity(ParameterWriter& to, UserCoreData& core, const OrderedMap<Rarity, int>& caposAtWork)
{
    const CityData& city = core.CityData.CurrentCity();
    // CityIndex starts at 0, the report at 1.
    to.Add("cityNumber", core.CityData.CityIndex + 1);
    // Two sources alternate here: the Count figures are the player's balance from core, the Spent
    // ones come from the record of the current city.
    to.AddMoney("cashCurrencyCount", core.Currency, CurrencyTypes::Soft);
    to.AddMoney("cashCurrencySpent", city.CurrencySpent, CurrencyTypes::Soft);
    to.AddMoney("capoCurrencyCount", core.Currency, CurrencyTypes::Capo);
    to.AddMoney("capoCurrencySpent", city.CurrencySpent, CurrencyTypes::Capo);
    to.AddMoney("perkCurrencyCount", core.Currency, CurrencyTypes::Perk);
    to.AddMoney("perkCurrencySpent", city.CurrencySpent, CurrencyTypes::Perk);
    to.AddMoney("weaponCurrencyCount", core.Currency, CurrencyTypes::Weapon);
    to.AddMoney("weaponCurrencySpent", city.CurrencySpent, CurrencyTypes::Weapon);
    // Left out without an entry, as in AddTotals, but here the amount goes out without a cast to a
    // whole number.
    if (const auto gold = core.Currency.find(CurrencyTypes::Hard); gold != core.Currency.end())
        to.Add("goldCount", gold->second);
    if (const auto gold = city.CurrencySpent.find(CurrencyTypes::Hard); gold != city.CurrencySpent.end())
        to.Add("goldSpent", gold->second);
    to.AddByCase({"briefcaseCommonCount", "briefcaseSilverCount", "briefcaseGoldCount", "briefcaseDiamondCount"},
                 city.briefcasesObtained);
    to.AddByCase({"briefcaseCommonOpened", "briefcaseSilverOpened", "briefcaseGoldOpened", "briefcaseDiamondOpened"},
                 city.briefcasesOpened);
    to.Add("buildingTotal", city.PurchasedBuildingsCount());
    to.Add("missionCount", Service::Get<MissionService>().CompleteMissionCount());
    to.Add("missionTotal", Service::Get<MissionService>().TotalMissions());
    // These are the city's own counters. The assigned ones below were counted over
    // core.hiredCapos, so the two come from different records.
    to.AddByRarity({"caposCommonCount", "caposRareCount", "caposEpicCount", "caposLegendaryCount"}, city.hiredCapos);
    to.AddByRarity(
        {"caposCommonAssignedCount", "caposRareAssignedCount", "caposEpicAssignedCount", "caposLegendaryAssignedCount"},
        caposAtWork);
    to.AddByRarity({"weaponsCommonCount", "weaponsRareCount", "weaponsEpicCount", "weaponsLegendaryCount"},
                   city.weaponsObtained);
    to.AddByRarity({"perksCommonCount", "perksRareCount", "perksEpicCount", "perksLegendaryCount"}, city.perksObtained);
    to.Add("shootoutCount", city.shootoutCount);
    to.Add("shootoutWinCount", city.shootoutWinsCount);
    to.Add("debtCollectorCount", city.debtCollectorCount);
    to.Add("debtCollectorWinCount", city.debtCollectorWinsCount);
    to.Add("buildingUpgradeSingleCount", city.buildingUpgradeSingleCount);
    to.Add("buildingUpgradeMaxCount", city.buildingUpgradeMaxCount);
}

static void AddAccountAndDevice(ParameterWriter& to, const User& user)
{
    // Being static, it asks the device at the first call and keeps the answer until the program
    // ends; a later change of language doesn't show in the reports.
    static const std::string systemLanguage = DeviceLanguage();
    to.Add("splitTestName", RemoteConfigService::Text("split_test_name", "Unavailable"));
    to.Add("playerId", user.UserData.UserMasterId);
    to.Add("isDev", user.IsDevUser);
    to.Add("buildVersion", CurrentBundleVersion::Version);
    to.Add("systemLanguage", systemLanguage);
    // The DebugStats figures are 0 until they are first written, so early reports can carry zeros.
    to.Add("framerate", DebugStats::AverageFrameRate);
    to.Add("currentMemoryUsage", DebugStats::SystemUsedMemory);
    to.Add("systemMemory", DebugStats::TotalUsedMemory);
    to.Add("totalReservedMemory", DebugStats::TotalReservedMemory);
}

void AnalyticsListenerService::AddDefaultParameters(Json::Members& parameters)
{
    // Sets the capacity and not the length, which spares moving the parameters again and again as
    // the list grows.
    parameters.reserve(100); // with the event's own
    ParameterWriter to(parameters);
    try
    {
        // The save and the user are read only behind this check; without a login the code goes
        // straight to the fallback at the end.
        if (ServerService::UserLoggedIn())
        {
            UserCoreData& core = SaveGameService::SaveData();
            OrderedMap<Rarity, int> capos, caposAtWork;
            for (const std::shared_ptr<Capo>& capo : core.hiredCapos)
            {
                const Rarity rarity = capo->GetCharacterData().rarity;
                ++capos[rarity];
                // The comparison adds 1 or 0: of two rare capos with one on patrol, capos gets 2
                // and caposAtWork 1.
                caposAtWork[rarity] += capo->Job == Capo::JobType::Patrol;
            }
            AddTotals(to, core, capos);
            AddCity(to, core, caposAtWork);
            // Leaves the function here, so that a complete report doesn't get the fallback as
            // well.
            return AddAccountAndDevice(to, ServerService::User());
        }
    }
    catch (const std::exception& error)
    {
        // The error is logged and goes no further, so the caller can carry on with its event.
        Log::Error(Format("Failed to add user parameters to analytics event, setting default values instead: \n{0}",
                          error.what()));
    }
    // Reached without a login or after an exception. No user is asked here, so isDev is simply
    // false, while the version is known in either case.
    to.Add("isDev", false);
    to.Add("buildVersion", CurrentBundleVersion::Version);
}
