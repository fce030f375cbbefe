/*
 * Lets developers add perks and weapons, set their levels, and open or reset cases. Options fills
 * a row's list with keys or enum names, and the operations turn the chosen text of field 0 back
 * into the same key. Numbers come from the fields after it, and where a needed one is missing
 * nothing happens. Things are changed through DeveloperGifts, while case progress is written
 * straight into the save data and followed by a StoreChangedEvent.
 */
#include "engine/core/value_types.h"
#include "game/devtools/panel/debug_tab.h"
#include "game/devtools/panel/developer_gifts.h"
#include "game/family/cases/briefcase_service.h"
#include "game/family/cases/case_reveal.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/services/service.h"
#include "game/ui/texts/loc_manager.h"

// Perks and guns.
class DebugThingsTab : public DebugTab
{
public:
    static void Describe(Class<DebugThingsTab>& c);

    void UI_AddPerk(const DebugValues& values);
    void UI_SetPerkLevel(const DebugValues& values);
    void UI_AddWeapon(const DebugValues& values);
    void UI_SetWeaponLevel(const DebugValues& values);

protected:
    std::vector<DebugOption> Options(const std::string& list) const override;
};

// The cases in which things and people come.
class DebugCasesTab : public DebugTab
{
public:
    static void Describe(Class<DebugCasesTab>& c);

    void UI_SetBriefcaseLevel(const DebugValues& values);
    void UI_OpenBriefcase(const DebugValues& values);
    void UI_ClearSeenCases();
    void UI_UnlockAllCases();

protected:
    std::vector<DebugOption> Options(const std::string& list) const override;
};

DESCRIBE(DebugThingsTab)
{
    c.Extends<DebugTab>();
    c.Operation("UI_AddPerk", &DebugThingsTab::UI_AddPerk);
    c.Operation("UI_SetPerkLevel", &DebugThingsTab::UI_SetPerkLevel);
    c.Operation("UI_AddWeapon", &DebugThingsTab::UI_AddWeapon);
    c.Operation("UI_SetWeaponLevel", &DebugThingsTab::UI_SetWeaponLevel);
}

DESCRIBE(DebugCasesTab)
{
    c.Extends<DebugTab>();
    c.Operation("UI_SetBriefcaseLevel", &DebugCasesTab::UI_SetBriefcaseLevel);
    c.Operation("UI_OpenBriefcase", &DebugCasesTab::UI_OpenBriefcase);
    c.Operation("UI_ClearSeenCases", &DebugCasesTab::UI_ClearSeenCases);
    c.Operation("UI_UnlockAllCases", &DebugCasesTab::UI_UnlockAllCases);
}

// Things

template <class Item>
static std::vector<DebugOption> Things(bool ownedOnly)
{
    std::vector<DebugOption> things;
    // With ownedOnly a thing is listed if an instance of it is found; without it the whole
    // catalogue is.
    for (const auto& thing : ItemCatalogue<Item>::All())
        if (!ownedOnly || FindInstance<Item>(thing->Key()))
            things.push_back({ToText(thing->Key()),
                              Format("{0} ({1})", LocManager::GetTextViaLocHashID(thing->locTitle), thing->rarity),
                              thing->iconAddress});
    return things;
}

std::vector<DebugOption> DebugThingsTab::Options(const std::string& list) const
{
    // The list's name is read from both ends: "OwnedPerks" gives the perks that are owned, "Perks"
    // all of them. A name that does not end in "Perks" gives weapons.
    const bool ownedOnly = list.starts_with("Owned");
    return list.ends_with("Perks") ? Things<PerkData>(ownedOnly) : Things<WeaponData>(ownedOnly);
}

// The cards may make it: then it has the level, if one is asked for.
template <class Item>
static void Add(const typename decltype(Item::kind)::Key& key, const DebugValues& values)
{
    if (!values.Whole(1))
        return;
    // Cards go first because DeveloperGifts::SetLevel returns without effect while the thing is
    // not owned.
    DeveloperGifts::AddCards<Item>(key, *values.Whole(1));
    if (values.Whole(2))
        DeveloperGifts::SetLevel<Item>(key, *values.Whole(2));
}

template <class Item>
static void SetLevel(const typename decltype(Item::kind)::Key& key, const DebugValues& values)
{
    if (values.Whole(1))
        DeveloperGifts::SetLevel<Item>(key, *values.Whole(1));
}

void DebugThingsTab::UI_AddPerk(const DebugValues& values)
{
    // A text that names no perk becomes None, and AddCards then does nothing unless a card is
    // found for that key.
    Add<PerkData>(values.Member<PerkId>(0).value_or(PerkId::None), values);
}

void DebugThingsTab::UI_SetPerkLevel(const DebugValues& values)
{
    SetLevel<PerkData>(values.Member<PerkId>(0).value_or(PerkId::None), values);
}

void DebugThingsTab::UI_AddWeapon(const DebugValues& values)
{
    // A weapon's key is the text itself, so it needs no conversion; AddCards looks it up before
    // adding.
    Add<WeaponData>(values.Text(0), values);
}

void DebugThingsTab::UI_SetWeaponLevel(const DebugValues& values)
{
    SetLevel<WeaponData>(values.Text(0), values);
}

// Cases

std::vector<DebugOption> DebugCasesTab::Options(const std::string& list) const
{
    std::vector<DebugOption> cases;
    for (const DebugOption& name : NamesOf<EBriefcaseTypes>())
    {
        // The name comes from the enum's own table, so it converts back and may be dereferenced.
        // Members without a case are skipped below, and a list not called "Cases" keeps just those
        // that hold equipment.
        const BriefcaseRef briefcase = BriefcaseService::TryGetBriefcase(*EnumFromText<EBriefcaseTypes>(name.value));
        if (briefcase && (list == "Cases" || briefcase->HoldsEquipment()))
            cases.push_back({name.value, "", briefcase->IconAddress});
    }
    return cases;
}

static BriefcaseRef ChosenCase(const DebugValues& values)
{
    return BriefcaseService::TryGetBriefcase(values.Member<EBriefcaseTypes>(0).value_or(EBriefcaseTypes::None));
}

// What came out of the levels before
void DebugCasesTab::UI_SetBriefcaseLevel(const DebugValues& values)
{
    const BriefcaseRef briefcase = ChosenCase(values);
    const std::optional<int> level = values.Whole(1);
    if (!briefcase || !level)
        return;
    // Adds up the unlock amounts of the lower levels. With pools of 10, 20 and 30 at levels 1, 2
    // and 3, level 3 gives 10 + 20 = 30, and level 1 gives 0.
    int opened = 0;
    for (const BriefcasePool& pool : briefcase->PoolData)
        if (pool.Level < *level)
            opened += pool.UnlockAmount;
    // The sum replaces the old count, so a level can be lowered as well as raised.
    SaveGameService::SaveData().EquipmentCaseOpenedItems[briefcase->BriefcaseType] = opened;
    EventManager::FireGuarded(StoreChangedEvent{}, this);
}

void DebugCasesTab::UI_OpenBriefcase(const DebugValues& values)
{
    static constexpr int most = 1000; // at a time: each is drawn for itself
    const BriefcaseRef briefcase = ChosenCase(values);
    // 5000 is cut to 1000. A missing number becomes 0, which the test below rejects along with
    // negative ones.
    const int count = std::min(values.Whole(1).value_or(0), most);
    if (briefcase && count > 0)
        Service::Get<BriefcaseService>().OpenBriefcase(briefcase->BriefcaseType, count);
}

static void SetSeenCases(EBriefcaseTypes seen)
{
    UserCoreData& save = SaveGameService::SaveData();
    save.EquipmentCasesSeenUnlocked = seen;
    // The counts of opened items go too, so both callers leave the cases without progress.
    save.EquipmentCaseOpenedItems.clear();
    EventManager::FireGuarded(StoreChangedEvent{}, std::string("Developer"));
}

void DebugCasesTab::UI_ClearSeenCases()
{
    SetSeenCases(EBriefcaseTypes::None);
}

void DebugCasesTab::UI_UnlockAllCases()
{
    // Written before SetSeenCases, which fires the event: listeners then find both marks in place.
    SaveGameService::SaveData().EquipmentCasesSeenEquipped = EBriefcaseTypes::Equipment;
    SetSeenCases(EBriefcaseTypes::Equipment);
}
