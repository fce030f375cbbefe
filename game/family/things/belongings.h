#pragma once

#include "game/family/things/craftable_object.h"
#include "game/framework/helpers/active_interface.h"
#include "game/ui/texts/loc_struct.h"

// Things of all four kinds, for screens that list, compare and hand them out. Whoever knows the class of a thing asks
// its catalogue.
using ThingRef = std::shared_ptr<const CraftableObject>;

namespace Belongings
{
std::vector<ThingRef> All(CardRewardType kind);
CardRewardType KindOf(const CraftableObject& thing);
EBriefcaseTypes CaseOf(CardRewardType kind); // that brings them

// Levels, counted from 1
bool IsOwned(const CraftableObject& thing);
int LevelOf(const CraftableObject& thing);           // 1 while he has none
int ReachableLevel(const CraftableObject& thing);    // by all its cards, or else the next one; its own at the highest
int CardsForNextLevel(const CraftableObject& thing); // 0 at the highest, and while he has none
int PowerOf(const CraftableObject& thing);           // of a gun as he has it; 0 of everything else
ThingRef InUse(const CraftableObject& thing, int level); // as it acts: fights ask for the level above
std::vector<LocSubstring> DescriptionValues(const CraftableObject& thing, int level);

// Each thing is with one of the player's people at most.
ThingRef CarriedBy(const Capo& capo, CardRewardType kind); // null: nothing. Everybody has at least the first gun.
std::shared_ptr<Capo> CarrierOf(const CraftableObject& thing);
// He has bought the first things of theirs, and has given nobody any yet.
EBriefcaseTypes NewKinds();
bool Equip(Capo& capo, const CraftableObject& thing); // whoever had it keeps all his other things
void Unequip(Capo& capo, CardRewardType kind);

// Whoever carries it has the better one at once. False when it stays as it was.
bool UpgradeWithCards(const CraftableObject& thing, const AnyValue& sender); // by as many levels as they pay for
bool BuyLevel(const CraftableObject& thing, CurrencyTypes currency, double price);
void ShowDetails(const CardRef& thing); // the sheet where its next level is sold
} // namespace Belongings

// Who improves some guns for cash, also where there are no components yet.
class IGunsmith : public ActiveInterface<IGunsmith>
{
public:
    virtual bool Improves(const CraftableObject& thing) = 0; // in the player's city
};

// Who sells cases of things, for whoever leads there.
class ICaseStore : public ActiveInterface<ICaseStore>
{
public:
    virtual bool SellsCase(EBriefcaseTypes type) const = 0;     // in the player's city
    virtual void NavigateToBriefcase(EBriefcaseTypes type) = 0; // opens over whatever he looks at, and scrolls to it

    static bool Sells(EBriefcaseTypes type) { return Active && Active->SellsCase(type); }
};
