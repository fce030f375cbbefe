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

static constexpr std::pair<const char*, CurrencyTypes> moneyWithoutGold[] = {{"cash", CurrencyTypes::Soft},
                                                                             {"capo", CurrencyTypes::Capo},
                                                                             {"perk", CurrencyTypes::Perk},
                                                                             {"weapon", CurrencyTypes::Weapon}};

class ParameterWriter
{
public:
    explicit ParameterWriter(Json::Members& parameters) : parameters(parameters) {}

    void Add(std::string name, Json value) { parameters.emplace_back(std::move(name), std::move(value)); }

    // Sums run out of all bounds: "1.234560E+003". What he has never had is left out.
    void AddMoney(std::string name, const Amounts& amounts, CurrencyTypes type)
    {
        if (const auto found = amounts.find(type); found != amounts.end())
            Add(std::move(name), ToText(found->second, "E"));
    }

    void AddByRarity(const std::string& what, const std::string& how, const OrderedMap<Rarity, int>& counts)
    {
        for (const Rarity rarity : {Rarity::Common, Rarity::Rare, Rarity::Epic, Rarity::Legendary})
            Add(what + ToText(rarity) + how, GetOrDefault(counts, rarity));
    }

    void AddByCase(const std::string& how, const OrderedMap<EBriefcaseType, int>& counts)
    {
        for (const auto type :
             {EBriefcaseType::Common, EBriefcaseType::Silver, EBriefcaseType::Gold, EBriefcaseType::Diamond})
            Add("briefcase" + ToText(type) + how, GetOrDefault(counts, type));
    }

private:
    Json::Members& parameters;
};

// Since his first day

static void AddTotals(ParameterWriter& to, const UserCoreData& core, const OrderedMap<Rarity, int>& capos)
{
    for (auto [name, type] : moneyWithoutGold)
        to.AddMoney(std::string(name) + "CurrencyTotal", core.CurrencyTotal, type);
    if (const auto gold = core.CurrencyTotal.find(CurrencyTypes::Hard); gold != core.CurrencyTotal.end())
        to.Add("goldTotal", std::int64_t(gold->second));
    to.Add("mansionXP", core.mansionXp);
    to.Add("mansionLevel", int(Service::Get<MansionService>().CurrentProgress()) + 1);
    to.AddByCase("Total", core.briefcasesTotal);
    to.AddByRarity("capos", "Total", capos);
    to.AddByRarity("weapons", "Total", core.weaponsTotal);
    to.AddByRarity("perks", "Total", core.perksTotal);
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
    to.Add("cityNumber", core.CityData.CityIndex + 1);
    for (auto [name, type] : moneyWithoutGold)
    {
        to.AddMoney(std::string(name) + "CurrencyCount", core.Currency, type);
        to.AddMoney(std::string(name) + "CurrencySpent", city.CurrencySpent, type);
    }
    if (const auto gold = core.Currency.find(CurrencyTypes::Hard); gold != core.Currency.end())
        to.Add("goldCount", gold->second);
    if (const auto gold = city.CurrencySpent.find(CurrencyTypes::Hard); gold != city.CurrencySpent.end())
        to.Add("goldSpent", gold->second);
    to.AddByCase("Count", city.briefcasesObtained);
    to.AddByCase("Opened", city.briefcasesOpened);
    to.Add("buildingTotal", city.PurchasedBuildingsCount());
    to.Add("missionCount", int(city.completeMissions.size()));
    to.Add("missionTotal", Service::Get<MissionService>().TotalMissions());
    to.AddByRarity("capos", "Count", city.hiredCapos);
    to.AddByRarity("capos", "AssignedCount", caposAtWork);
    to.AddByRarity("weapons", "Count", city.weaponsObtained);
    to.AddByRarity("perks", "Count", city.perksObtained);
    to.Add("shootoutCount", city.shootoutCount);
    to.Add("shootoutWinCount", city.shootoutWinsCount);
    to.Add("debtCollectorCount", city.debtCollectorCount);
    to.Add("debtCollectorWinCount", city.debtCollectorWinsCount);
    to.Add("buildingUpgradeSingleCount", city.buildingUpgradeSingleCount);
    to.Add("buildingUpgradeMaxCount", city.buildingUpgradeMaxCount);
}

static void AddAccountAndDevice(ParameterWriter& to, const User& user)
{
    static const std::string systemLanguage = DeviceLanguage();
    to.Add("splitTestName", RemoteConfigService::Text("split_test_name", "Unavailable"));
    to.Add("playerId", user.UserData.UserMasterId);
    to.Add("isDev", user.IsDevUser);
    to.Add("buildVersion", CurrentBundleVersion::Version);
    to.Add("systemLanguage", systemLanguage);
    to.Add("framerate", DebugStats::AverageFrameRate);
    to.Add("currentMemoryUsage", DebugStats::SystemUsedMemory);
    to.Add("systemMemory", DebugStats::TotalUsedMemory);
    to.Add("totalReservedMemory", DebugStats::TotalReservedMemory);
}

void AnalyticsListenerService::AddDefaultParameters(Json::Members& parameters)
{
    parameters.reserve(100); // with the event's own
    ParameterWriter to(parameters);
    try
    {
        if (ServerService::UserLoggedIn())
        {
            UserCoreData& core = SaveGameService::SaveData();
            OrderedMap<Rarity, int> capos, caposAtWork;
            for (const std::shared_ptr<Capo>& capo : core.hiredCapos)
            {
                const Rarity rarity = capo->GetCharacterData().rarity;
                ++capos[rarity];
                caposAtWork[rarity] += capo->Job == Capo::JobType::Patrol;
            }
            AddTotals(to, core, capos);
            AddCity(to, core, caposAtWork);
            return AddAccountAndDevice(to, ServerService::User());
        }
    }
    catch (const std::exception& error)
    {
        Log::Error(Format("Failed to add user parameters to analytics event, setting default values instead: \n{0}",
                          error.what()));
    }
    to.Add("isDev", false);
    to.Add("buildVersion", CurrentBundleVersion::Version);
}
