/*
 * Keeps the loaded cases, sells and opens them, and tells which cases of equipment are open to the
 * player. InitEssentials fills the shared list from the tables, and until then each lookup gives
 * null. A purchase works out the price, takes it, and goes through OpenBriefcase, which draws
 * first and then moves the counters in the save. Those counters feed back into the level of a case
 * and into whether its first large pack is free. The questions about the store combine the city
 * reached, what was seen unlocked and what was drawn so far.
 */
#include "game/family/cases/briefcase_service.h"

#include "game/family/cases/briefcase_tables.h"
#include "game/family/cases/case_reveal.h"
#include "game/family/people/character_data_service.h"
#include "game/family/things/inventory_service.h"
#include "game/framework/helpers/collections.h"
#include "game/framework/services/service.h"
#include "game/records/game_events.h"
#include "game/state/currency_service.h"
#include "game/state/openings.h"
#include "game/ui/panels/doorman.h"

DESCRIBE(BriefcaseService)
{
    c.Extends<IServiceStandard>();
    c.DependsOn<InventoryService>();
    c.DependsOn<CharacterDataService>();
}

void BriefcaseService::InitEssentials()
{
    LoadBriefcases();
    EventManager::Listen<UserLoggedInEvent>(
        {this, [this] { LoadBriefcases(); }}); // whoever played before may have had others
}

void BriefcaseService::LoadBriefcases()
{
    // Emptied first, so that loading again after a login replaces the cases and doesn't double
    // them.
    briefcases.clear();
    using enum EBriefcaseTypes;
    // A type whose tables fail is simply left out, and TryGetBriefcase then gives null for it.
    for (EBriefcaseTypes type : {Weapon, Perk, Gift, Gear, Leather, Gold, Platinum})
        if (std::optional<Briefcase> briefcase = BriefcaseTables::Load(type))
            briefcases.push_back(std::make_shared<Briefcase>(std::move(*briefcase)));
}

// In the first city nobody knows of the store yet: there a case opens by itself.
void BriefcaseService::InitFinal()
{
    // What is opened is the front of the waiting list, so the list must not be empty when it is
    // shown; that is why this is part of the condition.
    auto isDue = [] { return !Openings::IsOpen(Feature::Tabs) && !CaseReveal::Waiting().empty(); };
    auto open = [] { CaseReveal::OpenBriefcases({CaseReveal::Waiting().front()}, true); };
    Doorman::Expect(Visitor::Case, {.isDue = isDue, .show = open});
}

BriefcaseRef BriefcaseService::TryGetBriefcase(EBriefcaseTypes type)
{
    // Compares for equality and not by bits: a mask of several types finds nothing.
    auto* found = UvUtils::Find(briefcases, [&](const auto& briefcase) { return briefcase->BriefcaseType == type; });
    return found ? *found : nullptr;
}

// Read in both directions, by MakeOf and GradeOf, so each value may stand only once on its side.
static constexpr std::pair<EBriefcaseType, EBriefcaseTypes> makes[] = {
    {EBriefcaseType::Silver, EBriefcaseTypes::Leather},
    {EBriefcaseType::Gold, EBriefcaseTypes::Gold},
    {EBriefcaseType::Diamond, EBriefcaseTypes::Platinum}};

EBriefcaseTypes BriefcaseService::MakeOf(EBriefcaseType grade)
{
    const auto* found = UvUtils::Find(makes, [&](const auto& make) { return make.first == grade; });
    return found ? found->second : EBriefcaseTypes::None;
}

EBriefcaseType BriefcaseService::GradeOf(EBriefcaseTypes type)
{
    // For equipment the two are no inverse of each other: GradeOf(Weapon) is Common, but
    // MakeOf(Common) is None.
    const auto* found = UvUtils::Find(makes, [&](const auto& make) { return make.second == type; });
    return found ? found->first : EBriefcaseType::Common;
}

// Opening

// Ten things come out of one case of equipment, but ten people out of ten cases.
static int CountCases(const Briefcase& briefcase, int things)
{
    return briefcase.HoldsEquipment() ? 1 : things;
}

BriefcaseService::Rewards BriefcaseService::OpenBriefcase(EBriefcaseTypes type, int amount)
{
    const BriefcaseRef briefcase = TryGetBriefcase(type);
    Rewards rewards = briefcase ? briefcase->RollItems(amount) : Rewards();
    // Leaves before the counters, so an opening that gave nothing brings no progress and doesn't
    // use up the free pack.
    if (rewards.empty())
        return rewards;
    UserCoreData& save = SaveGameService::SaveData();
    // Ten things from Weapon count as one case here and as ten items below; ten draws from Gold
    // count as ten in both. It is the number of draws asked for that counts, even if fewer rewards
    // came out.
    save.TotalCasesOpened[type] += CountCases(*briefcase, amount);
    // CurrentLevel reads this one. It is raised after the draw, so the things that complete a
    // level are still drawn at the old odds.
    save.EquipmentCaseOpenedItems[type] += amount;
    save.TotalEquipmentCaseItemsObtainedOverLifetime[type] += amount;
    return rewards;
}

double BriefcaseService::PriceOf(EBriefcaseTypes type, const BriefcasePurchaseData& pack)
{
    const BriefcaseRef briefcase = TryGetBriefcase(type);
    // The pack is known by its address, so pass the case's own LargeBundlePurchaseData by
    // reference. A copy, or a pack of a case from before a reload, costs the full price.
    const bool isFree = briefcase && &pack == &briefcase->LargeBundlePurchaseData && IsFirstPurchase(type);
    return isFree ? 0 : pack.PurchaseCost;
}

BriefcaseService::Rewards BriefcaseService::PurchaseBriefcase(EBriefcaseTypes type, const BriefcasePurchaseData& pack)
{
    const BriefcaseRef briefcase = TryGetBriefcase(type);
    if (!briefcase || pack.TotalBriefcaseRolls == 0)
        return {};
    const CurrencyTypes currency = briefcase->HoldsEquipment() ? CurrencyTypes::Mansion : CurrencyTypes::Hard;
    // Price and level are both taken before the opening, because the opening moves the counters
    // they depend on. Asked afterwards, a pack that was free could show a price, and the report
    // could name the next level.
    const double price = PriceOf(type, pack);
    const int level = briefcase->Level();
    // A free pack never reaches RemoveCurrency.
    if (price > 0 && !Service::Get<CurrencyService>().RemoveCurrency(currency, price))
        return {};
    Rewards rewards = OpenBriefcase(type, pack.TotalBriefcaseRolls);
    // Gives back the same amount in the same currency; after a free pack that is 0.
    if (rewards.empty())
        Service::Get<CurrencyService>().AddCurrencyQuick(currency, price);
    else
    {
        // Reports what was really paid, so 0 for the free pack, and the level at which the things
        // were drawn.
        EventManager::FireGuarded(
            HardCurrencyEvent{ToText(currency), "Sink", int(price), "Purchase", Format("{0}|{1}", type, level)}, this);
        EventManager::FireGuarded(BriefcaseOpenEvent{type, CountCases(*briefcase, pack.TotalBriefcaseRolls)}, this);
    }
    // Comes after payment, grant and counters, or after the refund, so that no half of a purchase
    // is saved by itself. The early returns above changed nothing and save nothing.
    SaveGameService::SaveGame();
    return rewards;
}

// Where they are sold

int BriefcaseService::CityThatSells(EBriefcaseTypes type)
{
    // Numbers count from 1, and CityIndexUnlock takes one off: Weapon is sold from city 3, which
    // is index 2.
    switch (type)
    {
    case EBriefcaseTypes::Weapon:
        return 3;
    case EBriefcaseTypes::Perk:
        return 5;
    case EBriefcaseTypes::Gear:
        return 6;
    case EBriefcaseTypes::Gift:
        return 8;
    default:
        return 1;
    }
}

BriefcaseService::Sponsor BriefcaseService::SponsorOf(EBriefcaseTypes type)
{
    switch (type)
    {
    case EBriefcaseTypes::Weapon:
        return {"EquipmentCase_Weapons", PlacementId::EQUIPMENT_CASE_WEAPONS};
    case EBriefcaseTypes::Perk:
        return {"EquipmentCase_Perks", PlacementId::EQUIPMENT_CASE_PERKS};
    case EBriefcaseTypes::Gear:
        return {"EquipmentCase_Gear", PlacementId::EQUIPMENT_CASE_GEAR};
    case EBriefcaseTypes::Gift:
        return {"EquipmentCase_Gifts", PlacementId::EQUIPMENT_CASE_GIFTS};
    default:
        return {"", PlacementId::NONE};
    }
}

bool BriefcaseService::AreUnlockRequirementsMet(EBriefcaseTypes type)
{
    return Openings::HasReached(CityThatSells(type));
}

bool BriefcaseService::IsUnlocked(EBriefcaseTypes type)
{
    // Being seen is apart from being due: a city can be reached before the store has shown the
    // case opening up.
    return (SaveGameService::SaveData().EquipmentCasesSeenUnlocked & type) != EBriefcaseTypes::None;
}

static bool HasAnyOf(EBriefcaseTypes type)
{
    const UserCoreData& save = SaveGameService::SaveData();
    // Whatever isn't a weapon, perk or gear is answered from the gifts, so this must be asked
    // about equipment only. IsFirstPurchase tests that before it calls.
    return !(type == EBriefcaseTypes::Weapon ? save.weapons.empty()
             : type == EBriefcaseTypes::Perk ? save.perks.empty()
             : type == EBriefcaseTypes::Gear ? save.gear.empty()
                                             : save.gifts.empty());
}

bool BriefcaseService::IsFirstPurchase(EBriefcaseTypes type)
{
    // Stays true until he both owns something of the kind and has drawn from the case. Who got a
    // gun elsewhere but never opened Weapon still has his first purchase.
    return (type & EBriefcaseTypes::Equipment) != EBriefcaseTypes::None &&
           (AreUnlockRequirementsMet(type) || IsUnlocked(type)) &&
           (!HasAnyOf(type) || UvUtils::GetOrDefault(SaveGameService::SaveData().EquipmentCaseOpenedItems, type) == 0);
}

EBriefcaseTypes BriefcaseService::NewestFreePack()
{
    // Searches from the back, where the latest city stands: if Weapon and Perk both wait, the
    // answer is Perk.
    const auto newest = std::ranges::find_if(EquipmentCases.rbegin(), EquipmentCases.rend(), &IsFirstPurchase);
    return newest == EquipmentCases.rend() ? EBriefcaseTypes::None : *newest;
}

// Those of equipment that are so
template <class Condition>
static EBriefcaseTypes EquipmentCasesWhich(Condition condition)
{
    EBriefcaseTypes mask = EBriefcaseTypes::None;
    // A case whose tables didn't load never gets into a mask, whatever the condition says.
    for (EBriefcaseTypes type : BriefcaseService::EquipmentCases)
        if (BriefcaseService::TryGetBriefcase(type) && condition(type))
            mask = mask | type;
    return mask;
}

EBriefcaseTypes BriefcaseService::GetUnlockedBriefcases()
{
    return EquipmentCasesWhich(IsUnlocked);
}

EBriefcaseTypes BriefcaseService::GetBriefcasesUnlockedAtCityIndex(int cityIndex)
{
    return EquipmentCasesWhich([&](EBriefcaseTypes type) { return CityIndexUnlock(type) == cityIndex; });
}

EBriefcaseTypes BriefcaseService::GetBriefcasesAwaitingUnlockAnimation()
{
    return EquipmentCasesWhich([](EBriefcaseTypes type)
                               { return AreUnlockRequirementsMet(type) && !IsUnlocked(type); });
}

EBriefcaseTypes BriefcaseService::GetBriefcasesAwaitingFirstPurchase()
{
    // Stricter than IsFirstPurchase alone, which is content with either the city or the unlocking;
    // here both are needed.
    return EquipmentCasesWhich([](EBriefcaseTypes type)
                               { return AreUnlockRequirementsMet(type) && IsUnlocked(type) && IsFirstPurchase(type); });
}

bool BriefcaseService::AreEquipmentCasesUnlocked()
{
    return EquipmentCasesWhich(AreUnlockRequirementsMet) != EBriefcaseTypes::None;
}
