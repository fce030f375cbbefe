/*
 * Shows the chosen thing with its level, power or description, cards and carrier, and handles the
 * presses that equip or upgrade it. Show keeps the thing and the buyer, and Refresh draws
 * everything anew from them and from Belongings. A buyer who could be given the thing turns the
 * view from "what the next upgrade brings" into "how it compares with his own". After a successful
 * press the view is redrawn first, and then changed tells the listeners.
 */
#include "game/family/cards/ui_inventory_item_hud.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/family/cases/briefcase_service.h"
#include "game/family/rewards/reward_cards.h"
#include "game/family/things/effect_definition.h"
#include "game/family/things/weapon_data.h"
#include "game/ui/motion/tween_animator.h"
#include "game/ui/texts/ui_loc_label_base.h"
#include "game/ui/widgets/ui_constant_settings.h"
#include "game/ui/widgets/ui_icon_element.h"

// Now and then

LocStruct LevelText(int now, int next)
{
    // A next level below the present one is treated like an equal one: only the present level is
    // shown.
    return {"Level_TD4pbY", {next > now ? NowAndNext(ToText(now), ToText(next)) : ToText(now)}};
}

DESCRIBE(UI_ItemAttribute)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Inventory");
    FIELDS(nameText, currentValueText, nextValueText, comparisonArrow, upgradeTween, betterColor, sameColor,
           worseColor);
}

// An empty next value means that there is nothing to compare, so the arrow goes with it.
void UI_ItemAttribute::Show(const std::string& now, const std::string& next)
{
    currentValueText->SetText(now);
    nextValueText->SetText(next);
    nextValueText->GetObject().SetActive(!next.empty());
    comparisonArrow->SetActive(!next.empty());
}

void UI_ItemAttribute::Refresh(int now, std::optional<int> next)
{
    Show(ToText(now), next ? ToText(*next) : "");
    // From 53 to 67 is better, from 67 to 53 worse. A missing next compares as less than any
    // number and so gets worseColor, but Show has hidden that label by then.
    nextValueText->color = next > now ? betterColor : next < now ? worseColor : sameColor;
}

void UI_ItemAttribute::Refresh(LocID name, const std::string& now, const std::string& next)
{
    nameText->Set(name);
    Show(now, next == now ? "" : next);
    // Texts can't be ranked, so a next value that differs is shown as better.
    nextValueText->color = betterColor;
}

void UI_ItemAttribute::OnUpgrade()
{
    // The upgrade button calls this for all kinds of things, though the power object is switched
    // off for those that aren't weapons.
    if (IsRunning())
        upgradeTween->Play();
}

// Cards

DESCRIBE(UI_ThingCards)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Inventory");
    FIELDS(icon, fillBar, countText, enoughColor, notEnoughColor);
}

void UI_ThingCards::Show(const CraftableObject& thing)
{
    const int cards = thing.PlayersHolding().cards.value_or(0);
    // Once owned, the goal is the next level; before that, it is what making the thing costs.
    const int needed = Belongings::IsOwned(thing) ? Belongings::CardsForNextLevel(thing) : thing.InitialCraftCost();
    icon->SetPicture(Constants().rarities.at(size_t(thing.rarity)).GenericCard(Belongings::KindOf(thing)));
    countText->SetText(needed > 0 ? Format("{0} / {1}", cards, needed) : "");
    // 3 of 10 cards fill 0.3 of the bar, and 12 of 10 stop at 1. Where nothing more is needed the
    // bar is full, which also avoids a division by zero.
    fillBar->SetFill(needed > 0 ? std::min(1.0f, float(cards) / float(needed)) : 1);
    fillBar->color = cards >= needed ? enoughColor : notEnoughColor;
}

// The chosen thing

DESCRIBE(UI_InventoryItemHud)
{
    using T = UI_InventoryItemHud;
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Inventory");
    FIELDS(content, background, itemIcon, itemNameTxt, levelText, power, description, ownerCapo, ownerText, cards,
           upgradeButton, equipButton, smallUpgradeButton, equipNotifier);
    c.Operation("UI_EquipClicked", &T::UI_EquipClicked);
    c.Operation("UI_UpgradeBtnClicked", &T::UI_UpgradeBtnClicked);
}

void UI_InventoryItemHud::ShowNoItemSelectedOverlay()
{
    // Without a thing both click handlers return at once.
    thing = nullptr;
    content->SetActive(false);
}

void UI_InventoryItemHud::Show(ThingRef newThing, const std::shared_ptr<Capo>& newBuyer)
{
    thing = std::move(newThing);
    buyer = newBuyer;
    content->SetActive(true);
    Refresh();
}

void UI_InventoryItemHud::Refresh()
{
    const UI_ConstantSettings::RarityConstants& look = Constants().rarities.at(size_t(thing->rarity));
    background->SetPicture(look.backgroundSprite);
    itemIcon->SetPicture(thing->IconAddress());
    itemNameTxt->Set(thing->NameLocId());

    const int level = Belongings::LevelOf(*thing);
    const bool isOwned = Belongings::IsOwned(*thing);
    const bool canEquip = buyer && isOwned && Belongings::CarrierOf(*thing) != buyer;
    // While it can be given to the buyer, next equals level, so the level text shows one number
    // and the comparison is left to the power.
    const int next = canEquip ? level : Belongings::ReachableLevel(*thing);
    levelText->Set(LevelText(level, next));
    levelText->GetObject().Need<Label>().color = look.pipColor;

    const auto* weapon = dynamic_cast<const WeaponData*>(thing.get());
    power->GetObject().SetActive(weapon);
    description->GetObject().SetActive(!weapon);
    if (!weapon)
        description->Set({thing->DescriptionLocId(), ValuesWithNext(Belongings::DescriptionValues(*thing, level),
                                                                    Belongings::DescriptionValues(*thing, next))});
    else if (canEquip)
    {
        // His present weapon stands on the left and the chosen one on the right, so a stronger
        // choice gets the better colour. A default weapon counts at level 1.
        const auto his = buyer->GetWeaponData();
        power->Refresh(his->PowerAtLevel(his->isDefault ? 1 : his->Level()), weapon->PowerAtLevel(level));
    }
    else
        power->Refresh(weapon->PowerAtLevel(level),
                       next > level ? std::optional(weapon->PowerAtLevel(next)) : std::nullopt);
    RefreshOwner();
    cards->Show(*thing);

    // Either the equip button appears with the small upgrade button, or the large upgrade button
    // alone. What isn't owned has none of them.
    equipButton->GetObject().SetActive(canEquip);
    smallUpgradeButton->GetObject().SetActive(canEquip);
    upgradeButton->GetObject().SetActive(isOwned && !canEquip);
    // Without the cards he is shown what else the level costs.
    const bool isAtBest = Belongings::CardsForNextLevel(*thing) == 0;
    for (const Ref<Button>& button : {upgradeButton, smallUpgradeButton})
    {
        button->SetInteractable(!isAtBest);
        // Grey alone doesn't block the press: it still reaches UI_UpgradeBtnClicked, which can
        // then signal lacksCards. Only the best level blocks it.
        button->SetGrey(!thing->CanLevelUp());
        button->GetObject().FindInChildren<UILocLabelBase>()->Set(isAtBest ? "MaxLevel" : "Upgrade");
    }
    const EBriefcaseTypes kind = Belongings::CaseOf(Belongings::KindOf(*thing));
    equipNotifier->SetActive((Belongings::NewKinds() & kind) != EBriefcaseTypes::None);
}

// Who carries it, or else what it would take the place of. What he lacks comes out of a case.
void UI_InventoryItemHud::RefreshOwner()
{
    // The first case that fits wins: the carrier, then the buyer with the thing he would give up,
    // then the case it comes from if it isn't owned. Otherwise portrait and text are both hidden.
    std::shared_ptr<Capo> shown = Belongings::CarrierOf(*thing);
    LocStruct words;
    if (shown)
        words = {"Thing_CarriedBy", {NameOf(*shown)}};
    else if (ThingRef his = buyer ? Belongings::CarriedBy(*buyer, Belongings::KindOf(*thing)) : nullptr)
    {
        shown = buyer;
        words = {"Thing_InPlaceOf", {his->NameLocId()}};
    }
    else if (const auto source = BriefcaseService::TryGetBriefcase(Belongings::CaseOf(Belongings::KindOf(*thing)));
             source && !Belongings::IsOwned(*thing))
        words = {"Mission_Reward_Money", {source->NameLocId, LocID("Case_Cards")}};
    ownerCapo->GetObject().SetActive(shown != nullptr);
    ownerText->GetObject().SetActive(words.locId != LocID());
    ownerText->Set(words);
    if (shown)
        ownerCapo->LoadIcon(shown->IconAddress(), shown->CardRarity()).Forget();
}

void UI_InventoryItemHud::UI_EquipClicked()
{
    // If Equip refuses, nothing has changed, so there is no redraw and no signal.
    if (!thing || !buyer || !Belongings::Equip(*buyer, *thing))
        return;
    Refresh();
    changed();
}

void UI_InventoryItemHud::UI_UpgradeBtnClicked()
{
    static constexpr double doubleClick = 0.4; // seconds: its second press asks for nothing more
    if (!thing)
        return;
    // After an upgrade at 10.0 a failing press at 10.3 is ignored, while one at 10.5 signals
    // lacksCards. A second press that can be paid upgrades again, however quick it is. As
    // upgradedAt starts at -1, a failing first press is not swallowed even at time 0.
    if (Belongings::UpgradeWithCards(*thing, this))
    {
        upgradedAt = Time::Unscaled();
        Refresh();
        // Follows Refresh, so the tween plays on the new values.
        power->OnUpgrade();
        changed();
    }
    else if (Time::Unscaled() - upgradedAt > doubleClick)
        lacksCards();
}
