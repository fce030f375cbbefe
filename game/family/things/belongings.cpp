/*
 * Lets callers treat weapons, perks, gear and gifts alike, though each is a class of its own.
 * KindOf finds the kind of a thing by trying casts, WithClassOf turns a kind into a template
 * argument, and WithThing joins the two so that an action gets the thing as its real class. The
 * overloads of FindCarrier, Give, Take and ValuesOf then hold what differs. No state is kept here:
 * levels come from the player's holding, carriers from CapoService, counters and seen flags from
 * the save data, and a successful change ends by saving the game.
 */
#include "game/family/things/belongings.h"

#include "game/family/cases/briefcase_service.h"
#include "game/family/people/capo_service.h"
#include "game/family/things/gear_service.h"
#include "game/family/things/gift_service.h"
#include "game/family/things/inventory_service.h"
#include "game/family/things/item_upgrade.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/state/currency_service.h"

// How the kinds differ in the hands of somebody

static std::shared_ptr<Capo> FindCarrier(const WeaponData& weapon)
{
    return Service::Get<CapoService>().GetCapoThatOwnsWeapon(weapon.Name);
}
static std::shared_ptr<Capo> FindCarrier(const PerkData& perk)
{
    return Service::Get<CapoService>().GetCapoThatOwnsPerk(perk.PerkId);
}
static std::shared_ptr<Capo> FindCarrier(const GearData& gear)
{
    return Service::Get<CapoService>().GetCapoThatOwnsGear(gear.Id);
}
static std::shared_ptr<Capo> FindCarrier(const GiftData& gift)
{
    return Service::Get<CapoService>().GetCapoThatOwnsGift(gift.Id);
}

static void Give(Capo& capo, const WeaponData& weapon)
{
    capo.EquipWeapon(&weapon, weapon.Level(), true);
    // The event wants a shared pointer, which is won back from the plain reference. It would be
    // null for a capo that no shared pointer owns.
    EventManager::FireGuarded(Au_AddWeaponCard{}, capo.weak_from_this().lock());
    ++SaveGameService::SaveData().lifetimeEquippedWeapons;
}
static void Give(Capo& capo, const PerkData& perk)
{
    capo.EquipPerk(perk, perk.Level(), 0, true);
    EventManager::FireGuarded(Au_AddPerkCard{}, capo.weak_from_this().lock());
    ++SaveGameService::SaveData().lifetimeEquippedPerks;
}
static void Give(Capo& capo, const GearData& gear)
{
    capo.TryEquipGear(gear.Id);
    ++SaveGameService::SaveData().lifetimeEquippedGear;
}
static void Give(Capo& capo, const GiftData& gift)
{
    capo.TryEquipGift(gift.Id);
    ++SaveGameService::SaveData().lifetimeEquippedGifts;
}

// A weapon is replaced rather than removed: the capo is left with the default one at level 1.
static void Take(Capo& capo, const WeaponData&)
{
    capo.EquipWeapon(WeaponService::Default().get(), 1, false);
}
static void Take(Capo& capo, const PerkData& perk)
{
    // Clears just the slots with this perk. Empty slots are skipped, and his other perks stay
    // where they are.
    for (auto& slot : capo.EquippedPerks)
        if (slot && slot->perk == perk.PerkId)
            slot.reset();
}
static void Take(Capo& capo, const GearData&)
{
    capo.UnequipGear();
}
static void Take(Capo& capo, const GiftData&)
{
    capo.UnequipGift();
}

static std::vector<LocSubstring> ValuesOf(const WeaponData&)
{
    return {};
}
static std::vector<LocSubstring> ValuesOf(const PerkData& perk)
{
    const auto effect = perk.Effect();
    return effect ? effect->ParameterSubstrings() : std::vector<LocSubstring>();
}
static std::vector<LocSubstring> ValuesOf(const GearData& gear)
{
    std::vector<LocSubstring> values;
    // The values of all effects go into one flat list, those of the second effect right behind
    // those of the first.
    for (const auto& effect : gear.Effects())
        for (LocSubstring& value : effect->ParameterSubstrings())
            values.push_back(std::move(value));
    return values;
}
static std::vector<LocSubstring> ValuesOf(const GiftData& gift)
{
    return gift.GetDescriptionSubstrings();
}

// Calls the action with the class of such things.
template <class Action>
static auto WithClassOf(CardRewardType kind, Action action)
{
    // The return type is deduced, so the action must return the same type for all four classes.
    // Kinds without a case of their own, such as Capo, are treated as weapons.
    switch (kind)
    {
    case CardRewardType::Perk:
        return action.template operator()<PerkData>();
    case CardRewardType::Gear:
        return action.template operator()<GearData>();
    case CardRewardType::Gift:
        return action.template operator()<GiftData>();
    default:
        return action.template operator()<WeaponData>();
    }
}

// Tries the three other classes in turn and takes what is left for a weapon, without checking that
// it is one.
CardRewardType Belongings::KindOf(const CraftableObject& thing)
{
    for (CardRewardType kind : {CardRewardType::Perk, CardRewardType::Gear, CardRewardType::Gift})
        if (WithClassOf(kind, [&]<class Item>() { return dynamic_cast<const Item*>(&thing) != nullptr; }))
            return kind;
    return CardRewardType::Weapon;
}

template <class Action>
static auto WithThing(const CraftableObject& thing, Action action)
{
    // The cast is to a reference, so a thing that is none of the four classes ends in
    // std::bad_cast here, as KindOf calls it a weapon.
    return WithClassOf(Belongings::KindOf(thing),
                       [&]<class Item>() { return action(dynamic_cast<const Item&>(thing)); });
}

std::vector<ThingRef> Belongings::All(CardRewardType kind)
{
    return WithClassOf(kind,
                       []<class Item>()
                       {
                           // The catalogues hold pointers to different classes. Copying them into
                           // a new vector of ThingRef gives the one return type that WithClassOf
                           // needs.
                           const auto& all = ItemCatalogue<Item>::All();
                           return std::vector<ThingRef>(all.begin(), all.end());
                       });
}

EBriefcaseTypes Belongings::CaseOf(CardRewardType kind)
{
    switch (kind)
    {
    case CardRewardType::Weapon:
        return EBriefcaseTypes::Weapon;
    case CardRewardType::Perk:
        return EBriefcaseTypes::Perk;
    case CardRewardType::Gear:
        return EBriefcaseTypes::Gear;
    case CardRewardType::Gift:
        return EBriefcaseTypes::Gift;
    default:
        return EBriefcaseTypes::Capo;
    }
}

// Levels

bool Belongings::IsOwned(const CraftableObject& thing)
{
    return thing.PlayersHolding().instance != nullptr;
}

// Turns the stored index into a level: index 2 is level 3.
int Belongings::LevelOf(const CraftableObject& thing)
{
    const InventoryItemInstance* owned = thing.PlayersHolding().instance;
    return owned ? owned->levelIndex + 1 : 1;
}

int Belongings::CardsForNextLevel(const CraftableObject& thing)
{
    // A level counted from 1 is also the index of the level after it. At level 3 the cost is read
    // at index 3, which is the step to level 4.
    return IsOwned(thing) ? thing.LevelUpCostAtLevelIndex(LevelOf(thing)) : 0;
}

int Belongings::ReachableLevel(const CraftableObject& thing)
{
    const int level = LevelOf(thing);
    if (CardsForNextLevel(thing) == 0)
        return level;
    int next = level;
    int cards = thing.PlayersHolding().cards.value_or(0);
    // Pays for one level after another until the cards run out or a cost of 0 marks the end. At
    // level 2 with 35 cards and costs of 10, 20 and 40 from index 2 on, 10 and 20 are paid and
    // next ends at 4.
    for (int cost = 0; (cost = thing.LevelUpCostAtLevelIndex(next)) > 0 && cards >= cost; ++next)
        cards -= cost;
    // With too few cards for even one step next is still the present level, so the one after it is
    // given. It exists, since the highest level has returned above.
    return std::max(next, level + 1);
}

int Belongings::PowerOf(const CraftableObject& thing)
{
    const auto* weapon = dynamic_cast<const WeaponData*>(&thing);
    return weapon ? weapon->PowerAtLevel(LevelOf(thing)) : 0;
}

ThingRef Belongings::InUse(const CraftableObject& thing, int level)
{
    // Perks and gear are looked up one index higher than weapons and gifts. For level 3 a perk is
    // asked for at index 3, but a weapon at index 2. Descriptions go through here too, so that
    // they tell the values that count in fights.
    const CardRewardType kind = KindOf(thing);
    const bool isForFights = kind == CardRewardType::Perk || kind == CardRewardType::Gear;
    return WithThing(thing,
                     [&]<class Item>(const Item& item) -> ThingRef
                     { return ItemCatalogue<Item>::TryGetAtLevel(item.Key(), isForFights ? level : level - 1); });
}

std::vector<LocSubstring> Belongings::DescriptionValues(const CraftableObject& thing, int level)
{
    return WithThing(*InUse(thing, level), [](const auto& item) { return ValuesOf(item); });
}

// Who has what

ThingRef Belongings::CarriedBy(const Capo& capo, CardRewardType kind)
{
    switch (kind)
    {
    case CardRewardType::Weapon:
        return WeaponService::TryGet(capo.EquippedWeapon ? capo.EquippedWeapon->name : "");
    case CardRewardType::Perk:
        return capo.EquippedPerks[0] ? PerkService::TryGet(capo.EquippedPerks[0]->perk) : nullptr;
    case CardRewardType::Gear:
        return GearService::TryGet(capo.EquippedGearIdentifier);
    default:
        return GiftService::TryGet(capo.EquippedGiftIdentifier);
    }
}

std::shared_ptr<Capo> Belongings::CarrierOf(const CraftableObject& thing)
{
    if (thing.isDefault)
        return nullptr; // everybody could have it
    return WithThing(thing, [](const auto& item) { return FindCarrier(item); });
}

// Takes from the unlocked kinds those already equipped once and those still awaiting a first
// purchase. With weapon, perk and gear unlocked, weapon seen and gear awaiting, perk remains.
EBriefcaseTypes Belongings::NewKinds()
{
    return BriefcaseService::GetUnlockedBriefcases() & ~(SaveGameService::SaveData().EquipmentCasesSeenEquipped |
                                                         BriefcaseService::GetBriefcasesAwaitingFirstPurchase());
}

bool Belongings::Equip(Capo& capo, const CraftableObject& thing)
{
    if (!IsOwned(thing))
        return false;
    // The carrier must be found before anything changes hands, as the lookup goes by who has the
    // thing now.
    const std::shared_ptr<Capo> carrier = CarrierOf(thing);
    WithThing(thing,
              [&](const auto& item)
              {
                  // Taking comes before giving. The carrier may be this very capo, and the other
                  // order would take away what he has just been given.
                  if (carrier)
                      Take(*carrier, item);
                  Give(capo, item);
              });
    // The flag is set for the whole kind and not cleared here, so NewKinds leaves this kind out
    // from now on.
    EBriefcaseTypes& seen = SaveGameService::SaveData().EquipmentCasesSeenEquipped;
    seen = seen | CaseOf(KindOf(thing));
    SaveGameService::SaveGame();
    return true;
}

void Belongings::Unequip(Capo& capo, CardRewardType kind)
{
    // For perks this is the one in the first slot; without one there nothing is taken, whatever
    // the other slots hold.
    const ThingRef thing = CarriedBy(capo, kind);
    if (!thing)
        return;
    WithThing(*thing, [&](const auto& item) { Take(capo, item); });
    SaveGameService::SaveGame();
}

// Getting better

bool Belongings::UpgradeWithCards(const CraftableObject& thing, const AnyValue& sender)
{
    const bool isBetter =
        WithThing(thing, [&]<class Item>(const Item& item) { return UpgradeItemAndCarrier<Item>(item.Key(), sender); });
    if (isBetter)
        SaveGameService::SaveGame();
    return isBetter;
}

bool Belongings::BuyLevel(const CraftableObject& thing, CurrencyTypes currency, double price)
{
    // The order matters: at the highest level, or for a thing he does not own, the check fails
    // before Spend is called, so he pays nothing. The level is raised only once the payment has
    // gone through.
    if (CardsForNextLevel(thing) == 0 || !Service::Get<CurrencyService>().Spend(currency, price, "thing_upgrade"))
        return false;
    WithThing(thing, []<class Item>(const Item& item) { Service::Get<InventoryService>().LevelUp<Item>(item.Key()); });
    SaveGameService::SaveGame();
    return true;
}
