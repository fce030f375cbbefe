/*
 * Looks for one improvement to what the capos carry and turns it into a task of taps on the game's
 * own panels. Each query reads the state anew, so nothing is remembered between calls and a long
 * list is worked off one errand at a time. Equipping ranks people and things and compares the
 * pairs with what is carried now. Upgrading prefers cards and turns to bought levels only when no
 * owned thing can level up by cards.
 */
#include "game/devtools/balance_bot/errands.h"
#include "game/devtools/balance_bot/finger.h"
#include "game/devtools/balance_bot/fsm_balance_bot.h"
#include "game/family/people/capo_service.h"
#include "game/family/things/belongings.h"
#include "game/family/things/weapon_data.h"
#include "game/missions/mission_service.h"
#include "game/state/currency_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <algorithm>

// All four kinds are alike to him.

static std::vector<ThingRef> OwnThings(CardRewardType kind)
{
    std::vector<ThingRef> things = Belongings::All(kind);
    // The list is a local copy, so erasing from it takes nothing from Belongings.
    std::erase_if(things, [](const ThingRef& thing) { return !Belongings::IsOwned(*thing); });
    return things;
}

static std::vector<std::shared_ptr<Capo>> StrongestFirst()
{
    std::vector<std::shared_ptr<Capo>> capos = CapoService::HiredCapos();
    // Stable, so that capos of equal power keep the order in which they were hired out by the
    // service. Otherwise two equals could trade places between calls and be handed each other's
    // things again and again.
    std::ranges::stable_sort(capos, std::greater(), [](const auto& capo) { return capo->Power(); });
    return capos;
}

// Handing them out: the best to the strongest

static std::pair<int, int> Worth(const ThingRef& thing)
{
    const int level = Belongings::LevelOf(*thing);
    // Pairs compare by their first number and then by the second. A weapon counts by power alone.
    // For other things rarity goes before level, so {2, 1} beats {1, 9}.
    if (const auto* weapon = dynamic_cast<const WeaponData*>(thing.get()))
        return {weapon->PowerAtLevel(level), 0};
    return {int(thing->CardRarity()), level};
}

// A capo and the thing he should carry but does not. It shares ownership of the capo, who
// therefore outlives the list he was taken from.
struct Handover
{
    std::shared_ptr<Capo> capo;
    ThingRef thing;
};

static std::vector<Handover> MissingHandovers(CardRewardType kind)
{
    std::vector<std::shared_ptr<Capo>> capos = StrongestFirst();
    // Whoever cannot be met is dropped before the pairing. If he stayed in, the front handover
    // could be one that cannot be carried out, and the others would wait behind it.
    std::erase_if(capos, [](const auto& capo) { return !Errands::CanBeMet(*capo); });
    std::vector<ThingRef> things = OwnThings(kind);
    std::ranges::stable_sort(things, std::greater(), &Worth);
    std::vector<Handover> missing;
    // Place i in one list belongs to place i in the other, up to the end of the shorter. With five
    // capos and three things, the three strongest are looked at and the others keep what they
    // have.
    for (size_t i = 0; i < std::min(capos.size(), things.size()); ++i)
        if (const ThingRef his = Belongings::CarriedBy(*capos[i], kind); !his || !things[i]->Equals(his.get()))
            missing.push_back({capos[i], things[i]});
    return missing;
}

// Takes its handover by value, because the list in HandOut is gone while the task is still
// running.
static Task<> Async_Equip(Handover next, CardRewardType kind)
{
    const PanelID dossier = co_await Errands::OpenCapoDetails(next.capo);
    // The slot is found by the written name of the kind, so the children under Carries must be
    // named after the CardRewardType values.
    co_await Finger::Tap(Finger::ObjectOf(dossier).FindChild(Format("Window/Content/Carries/{0}", kind)));
    co_await Errands::WaitFor(UIPanelIds::ItemSelectWithUpgrade);
    co_await Errands::TapCard(UIPanelIds::ItemSelectWithUpgrade, next.thing);
    co_await Finger::Tap(UIPanelIds::ItemSelectWithUpgrade, "UI_EquipClicked");
    co_await Errands::GoBack();
}

static bool HandOut(CardRewardType kind)
{
    const std::vector<Handover> missing = MissingHandovers(kind);
    // Only the front pair is handled. The test for an empty list must come first, since front()
    // needs an element.
    return !missing.empty() &&
           FSM_BalanceBot::RunAsyncTask(Async_Equip(missing.front(), kind),
                                        Format("Equip {0}: {1}", kind, missing.front().capo->Name()));
}

bool FSM_BalanceBot::Query_City_EquipPerk()
{
    return HandOut(CardRewardType::Perk);
}

bool FSM_BalanceBot::Query_City_EquipWeapon()
{
    // A later kind gets its turn only when the one before it answered false.
    return HandOut(CardRewardType::Weapon) || HandOut(CardRewardType::Gear) || HandOut(CardRewardType::Gift);
}

// Making them better

// By all its cards at once
static Task<> Async_UpgradeWithCards(ThingRef thing, CardRewardType kind)
{
    co_await Errands::OpenInventory(kind);
    co_await Errands::TapCard(UIPanelIds::Inventory, thing);
    co_await Finger::Tap(UIPanelIds::Inventory, "UI_UpgradeBtnClicked");
    co_await Errands::GoBack();
}

static bool CanBuyLevel(const CraftableObject& thing)
{
    // A price of zero or less means that there is no level to buy. This also ends the loop in
    // Async_BuyLevels.
    const int price = Belongings::CardsForNextLevel(thing);
    return price > 0 && CurrencyService::CanAfford(thing.UpgradeCurrency(), price);
}

// For components or coffee
static Task<> Async_BuyLevels(ThingRef thing, CardRewardType kind)
{
    co_await Errands::OpenInventory(kind);
    co_await Errands::TapCard(UIPanelIds::Inventory, thing);
    co_await Finger::Tap(UIPanelIds::Inventory, "UI_ShowOverview");
    co_await Errands::WaitFor(UIPanelIds::ItemOverview);
    // Price and purse are read again before each tap. With 100 in the purse and prices of 30, 40
    // and 50, it taps twice and stops with 30 left.
    while (CanBuyLevel(*thing))
        co_await Finger::Tap(UIPanelIds::ItemOverview, "UI_OnLevelUpClicked");
    co_await Errands::GoBack();
}

// That of his best four which is least good. He saves for it.
static ThingRef NextToBuyLevelsFor(CardRewardType kind)
{
    std::vector<std::shared_ptr<Capo>> capos = StrongestFirst();
    // Taking the smaller number keeps resize from adding empty pointers when fewer than four are
    // hired.
    capos.resize(std::min<size_t>(capos.size(), 4));
    ThingRef next;
    // The comparison is strict, so at equal levels the stronger capo's thing wins: levels 5, 3, 3,
    // 7 give the second. Whether the price can be paid is left to UpgradeThing, which then buys
    // nothing rather than something cheaper for another.
    for (const auto& capo : capos)
        if (const ThingRef his = Belongings::CarriedBy(*capo, kind);
            his && Belongings::CardsForNextLevel(*his) > 0 &&
            (!next || Belongings::LevelOf(*his) < Belongings::LevelOf(*next)))
            next = his;
    return next;
}

// One that a mission waits for, the lowest of them, or else the best.
static bool UpgradeThing(CardRewardType kind, std::optional<MissionCondition> asksForLevel = {})
{
    if (!Errands::AreTabsOpen())
        return false;
    std::vector<ThingRef> things = OwnThings(kind);
    std::erase_if(things, [](const ThingRef& thing) { return !thing->CanLevelUp(); });
    if (things.empty())
    {
        const ThingRef next = NextToBuyLevelsFor(kind);
        return next && CanBuyLevel(*next) &&
               FSM_BalanceBot::RunAsyncTask(Async_BuyLevels(next, kind),
                                            Format("Buy {0} Level: {1}", kind, next->csvId));
    }
    // From here on the highest level is at the front and the lowest at the back.
    std::ranges::stable_sort(things, std::greater(), [](const ThingRef& thing) { return thing->LevelIndex(); });
    ThingRef chosen = things.front();
    // With levels 9 and 4, a mission for level 5 picks the 4, while one for level 4 leaves the 9
    // chosen. Without asksForLevel no condition matches, so gear and gifts go by the highest
    // level.
    for (const MissionRef& mission : Errands::UnmetMissions())
        if (mission->ConditionType == asksForLevel && things.back()->LevelIndex() < mission->level)
            chosen = things.back();
    return FSM_BalanceBot::RunAsyncTask(Async_UpgradeWithCards(chosen, kind),
                                        Format("Upgrade {0} Level: {1}", kind, chosen->csvId));
}

bool FSM_BalanceBot::Query_City_PerkUpgrade_Level()
{
    return UpgradeThing(CardRewardType::Perk, MissionCondition::Total_X_Level_Y_Perk);
}

bool FSM_BalanceBot::Query_City_WeaponUpgrade_Level()
{
    return UpgradeThing(CardRewardType::Weapon, MissionCondition::Total_X_Level_Y_Weapon) ||
           UpgradeThing(CardRewardType::Gear) || UpgradeThing(CardRewardType::Gift);
}
