/*
 * Fills one equipment place of a capo and answers taps on it. What differs between a weapon, a
 * perk, gear and a gift is gathered in SlotKind entries, so that drawing and tapping follow one
 * path for all of them. Refresh asks the entry for what the capo carries, decides between locked,
 * empty and filled, and sets the texts to match. A tap reads the locked state back from the scene
 * object, so it answers according to the latest Refresh.
 */
#include "game/family/panels/equipment_slot.h"

#include "engine/core/value_types.h"
#include "engine/ui/label.h"
#include "game/family/cases/briefcase_service.h"
#include "game/family/panels/pnl_capo_details.h"
#include "game/family/things/belongings.h"
#include "game/family/things/gear_service.h"
#include "game/family/things/gift_service.h"
#include "game/family/things/perk_service.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/services/service.h"
#include "game/records/audio_cues.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_base.h"
#include "game/ui/widgets/ui_icon_element.h"

namespace
{
struct Carried
{
    std::shared_ptr<const CraftableObject> item; // null: the place is free
    int level = 0;
};

// What differs between the places.
struct SlotKind
{
    // Serves both as a bit to test against the new kinds and as the key for asking the shop about
    // cases.
    EBriefcaseTypes briefcase;
    const char* name;
    void (*clicked)(const AnyValue& sender);
    bool (*ownsAny)();
    Carried (*carriedBy)(const Capo& capo);
    bool isEarned = false; // a mission pays the first one, long before cases of them are sold
};
} // namespace

// Item::kind.instances points to a member of the save data. The kind counts as owned as soon as
// that container has one entry, whoever carries it.
template <class Item>
static bool OwnsAny()
{
    return !(SaveGameService::SaveData().*Item::kind.instances).empty();
}

// For gear and gifts, whose level comes from the item itself and not from the capo. An empty key
// skips the lookup. A key that yields no item ends the same way, as a free place with level 0.
template <class Item>
static Carried AtPlayersLevel(const typename decltype(Item::kind)::Key& key)
{
    std::shared_ptr<const Item> item = key.empty() ? nullptr : ItemCatalogue<Item>::TryGet(key);
    return {item, item ? item->Level() : 0};
}

static Carried WeaponOf(const Capo& capo)
{
    // His default weapon counts as nothing carried, so the slot shows empty or locked although he
    // is armed.
    if (capo.HasDefaultWeapon())
        return {};
    return {WeaponService::TryGet(capo.EquippedWeapon->name), capo.EquippedWeapon->level};
}

static Carried PerkOf(const Capo& capo)
{
    // Just the first perk is shown; further ones don't reach this slot.
    const auto& perk = capo.EquippedPerks[0];
    return perk ? Carried{PerkService::TryGet(perk->perk), perk->level} : Carried{};
}

// The entries are local statics, built on the first call and kept, so callers may hold the
// reference. A type without a case of its own is treated as a weapon.
static const SlotKind& KindOf(CardRewardType type)
{
    static const SlotKind weapon{EBriefcaseTypes::Weapon, "Slot_Weapon", FireCue<Au_WeaponClicked>,
                                 OwnsAny<WeaponData>,     WeaponOf,      true};
    static const SlotKind perk{EBriefcaseTypes::Perk, "Slot_Perk", FireCue<Au_PerkClicked>,
                               OwnsAny<PerkData>,     PerkOf,      true};
    static const SlotKind gear{EBriefcaseTypes::Gear, "Slot_Gear", FireCue<Au_GearClicked>, OwnsAny<GearData>,
                               [](const Capo& capo) { return AtPlayersLevel<GearData>(capo.EquippedGearIdentifier); }};
    static const SlotKind gift{EBriefcaseTypes::Gift, "Slot_Gift", FireCue<Au_GiftClicked>, OwnsAny<GiftData>,
                               [](const Capo& capo) { return AtPlayersLevel<GiftData>(capo.EquippedGiftIdentifier); }};
    switch (type)
    {
    case CardRewardType::Perk:
        return perk;
    case CardRewardType::Gear:
        return gear;
    case CardRewardType::Gift:
        return gift;
    default:
        return weapon;
    }
}

DESCRIBE(EquipmentSlot)
{
    using T = EquipmentSlot;
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Capos");
    FIELDS(slotType, lockedObj, emptyObj, filledObj, newUnlockObj, icon, levelTxt, nameTxt, itemNameTxt, powerTxt);
    c.Operation("UI_SlotClicked", &T::UI_SlotClicked);
}

static LocSubstring CityThatSells(const SlotKind& kind)
{
    return ToText(BriefcaseService::CityThatSells(kind.briefcase));
}

void EquipmentSlot::Refresh(const Capo& capo)
{
    const SlotKind& kind = KindOf(slotType);
    const Carried carried = kind.carriedBy(capo);
    // Both conditions are needed: an item that he carries is shown even if the save lists none of
    // its kind.
    const bool isLocked = !kind.ownsAny() && !carried.item;
    lockedObj->SetActive(isLocked);
    emptyObj->SetActive(!isLocked && !carried.item);
    filledObj->SetActive(carried.item != nullptr);

    newUnlockObj->SetActive((Belongings::NewKinds() & kind.briefcase) != EBriefcaseTypes::None);

    // The kind's name gives way to the item's name where the slot has a label for that. A slot
    // without one keeps the kind's name beside the item.
    nameTxt->GetObject().SetActive(!carried.item || !itemNameTxt);
    if (!carried.item)
    {
        // The city is named for a locked kind whose cases aren't unlocked yet. Weapons and perks
        // are earned, so they keep their plain name even then.
        const bool comesLater =
            isLocked && !kind.isEarned && !BriefcaseService::AreUnlockRequirementsMet(kind.briefcase);
        nameTxt->Set(comesLater ? LocStruct("FromCity", {CityThatSells(kind)}) : LocStruct(kind.name));
        return;
    }
    icon->SetIconDirectly(carried.item->IconAddress(), carried.item->CardRarity());
    levelTxt->SetText(ToText(carried.level));
    nameTxt->Set(kind.name);
    if (itemNameTxt)
        itemNameTxt->Set(carried.item->NameLocId());
    // The cast gives null for a perk, gear or a gift, so power is written for weapons alone, and
    // there too just where the slot has the label.
    if (auto weapon = dynamic_cast<const WeaponData*>(carried.item.get()); weapon && powerTxt)
        powerTxt->SetText(ToText(weapon->PowerAtLevel(carried.level)));
}

void EquipmentSlot::UI_SlotClicked()
{
    const SlotKind& kind = KindOf(slotType);
    if (lockedObj->IsActive())
    {
        // The shop goes first: where it sells cases of this kind the tap leads there, and the
        // popup is left for the other kinds.
        if (ICaseStore::Sells(kind.briefcase))
            return ICaseStore::Active->NavigateToBriefcase(kind.briefcase);
        const LocStruct whereFrom =
            kind.isEarned ? LocStruct("Slot_Earned") : LocStruct("Slot_Locked", {CityThatSells(kind)});
        Service::Get<DunmarrowUIPanelService>().ShowDefaultPopup(kind.name, whereFrom, "Button_OK");
        return;
    }
    kind.clicked(this);
    // The slot has to sit somewhere beneath a PNL_CapoDetails, which opens the choice of items for
    // this type.
    GetObject().FindInParents<PNL_CapoDetails>()->ShowItemsFor(slotType);
}
