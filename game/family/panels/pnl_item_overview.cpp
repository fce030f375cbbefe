/*
 * Fills one panel class that works with two layouts, one with level content where the next level
 * can be bought and one without. The static Show stores the neighbours first and then hands over
 * the card, because the refresh that takes a card decides from both whether the arrows appear; it
 * ends in the plain refresh, which redraws from card and thing. RefreshLevel notes in levelForSale
 * the level that the button offers. OnUpdate redraws once that differs from what the player holds,
 * and a tap buys only while the two agree.
 */
#include "game/family/panels/pnl_item_overview.h"

#include "engine/core/value_types.h"
#include "engine/scene/settings_assets.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"
#include "game/family/cards/ui_inventory_item_hud.h"
#include "game/family/rewards/reward_cards.h"
#include "game/family/things/effect_attribute.h"
#include "game/family/things/perk_data.h"
#include "game/family/things/weapon_data.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/helpers/collections.h"
#include "game/state/currency_kind.h"
#include "game/state/currency_service.h"
#include "game/state/mansion_settings.h"
#include "game/state/openings.h"
#include "game/state/price_label.h"
#include "game/ui/motion/tween_animator.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_base.h"
#include "game/ui/widgets/ui_constant_settings.h"

DESCRIBE(PNL_ItemOverview)
{
    using T = PNL_ItemOverview;
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Inventory");
    FIELDS(panelRarityBackgroundImage, itemIcon, nameText, rarityText, capoDividerImage, capoDividerGlowImage,
           descriptionText, power, perkAttribute, levelContent, levelText, levelUpButton, forSaleContents, refusalText,
           currencyIcon, levelUpCostText, levelUpTween, upgradeFlash, cards, navigation);
    c.Operation("UI_NavigateItems", &T::UI_NavigateItems);
    c.Operation("UI_OnLevelUpClicked", &T::UI_OnLevelUpClicked);
}

// It may have been the store.
void PNL_ItemOverview::OnAboveClosed()
{
    // Until a card has been given there is nothing to redraw, and the plain Refresh dereferences
    // card.
    if (card)
        Refresh();
}

void PNL_ItemOverview::OnHidden()
{
    if (upgradeFlash)
        upgradeFlash->End();
}

PNL_ItemOverview& PNL_ItemOverview::Show(PanelID id, CardRef card, std::vector<ThingRef> others)
{
    // The cast to a reference throws std::bad_cast when the id belongs to a panel of another
    // class.
    auto& panel = dynamic_cast<PNL_ItemOverview&>(GetPanelService().Show(id));
    panel.others = std::move(others);
    panel.Refresh(std::move(card));
    return panel;
}

void PNL_ItemOverview::Refresh(CardRef newCard)
{
    card = std::move(newCard);
    // Gives null for a card that is no CraftableObject. From then on thing decides: without it the
    // level counts as 1, the description gets no values, and nothing is for sale.
    thing = std::dynamic_pointer_cast<const CraftableObject>(card);
    if (upgradeFlash)
        upgradeFlash->End(); // it was for another one
    // A list with one entry, or one that lacks the shown thing, has nowhere to lead, so both tests
    // must hold.
    if (navigation)
        navigation->SetActive(others.size() > 1 && UvUtils::Contains(others, thing));
    if (levelContent && thing)
        ShowCounters({{thing->UpgradeCurrency(), true}});
    Refresh();
}

void PNL_ItemOverview::UI_NavigateItems(int direction)
{
    // Neighbour answers null when there is nowhere to go, and then the panel stays as it is.
    // Otherwise only card and thing change; others keeps its order for the next tap.
    if (const ThingRef* next = UvUtils::Neighbour(others, thing, direction))
        Refresh(*next);
}

void Belongings::ShowDetails(const CardRef& thing)
{
    PNL_ItemOverview::Show(UIPanelIds::ItemOverview, thing);
}

Task<> BriefcaseRewardData::RevealBriefcase() const
{
    // The panel shares ownership of its card, so it gets a new object made from the briefcase type
    // instead of a pointer to this one.
    return PNL_ItemOverview::Show(UIPanelIds::NewItem, std::make_shared<BriefcaseRewardData>(briefcaseType))
        .WaitClosed();
}

bool PNL_ItemOverview::IsNotMaxLevel() const
{
    // A need of 0 cards means that no further level exists. Without a thing the answer is false
    // too, so callers may dereference thing once this returns true.
    return thing && Belongings::CardsForNextLevel(*thing) > 0;
}

// A level costs as much money as it takes cards.
bool PNL_ItemOverview::CanAffordLevelUp() const
{
    // This test has to stay in front: it keeps the null thing away from the dereferences after it.
    return IsNotMaxLevel() &&
           CurrencyService::CanAfford(thing->UpgradeCurrency(), Belongings::CardsForNextLevel(*thing));
}

void PNL_ItemOverview::Refresh()
{
    // The rarity is used as an index, so the entries in the constants must follow the order of the
    // enum.
    const UI_ConstantSettings::RarityConstants& look = Constants().rarities.at(size_t(card->CardRarity()));
    panelRarityBackgroundImage->SetPicture(look.backgroundSprite);
    itemIcon->SetPicture(card->IconAddress());
    nameText->Set(card->NameLocId());
    rarityText->Set(look.locId);
    rarityText->GetObject().Need<Label>().color = look.pipColor;
    capoDividerImage->SetPicture(look.capoDividerSprite);
    capoDividerGlowImage->color = look.dividerGlowColor;

    // Ownership plays no part here, only the layout and whether a further level exists. At level 4
    // with one to come, next is 5 and the texts get the values of both; at the top next stays 4
    // and both sets are the same.
    const bool isForSale = levelContent && IsNotMaxLevel();
    const int level = thing ? Belongings::LevelOf(*thing) : 1;
    const int next = isForSale ? level + 1 : level;
    descriptionText->Set({card->DescriptionLocId(), thing ? ValuesWithNext(Belongings::DescriptionValues(*thing, level),
                                                                           Belongings::DescriptionValues(*thing, next))
                                                          : std::vector<LocSubstring>()});

    // Casting a null pointer yields null, so a card without a thing hides the power just as
    // anything but a weapon does.
    const auto* weapon = dynamic_cast<const WeaponData*>(thing.get());
    power->GetObject().SetActive(weapon);
    if (weapon)
        power->Refresh(weapon->PowerAtLevel(level),
                       isForSale ? std::optional(weapon->PowerAtLevel(level + 1)) : std::nullopt);
    RefreshAttribute(level, next);
    if (levelContent)
        RefreshLevel();
}

void PNL_ItemOverview::RefreshAttribute(int level, int next)
{
    // Goes from the thing to what is in use at that level, then to a perk and its effect. If a
    // step yields nothing, the result is empty.
    auto at = [this](int shownLevel)
    {
        const ThingRef inUse = thing ? Belongings::InUse(*thing, shownLevel) : nullptr;
        const auto* perk = dynamic_cast<const PerkData*>(inUse.get());
        const auto effect = perk ? perk->Effect() : nullptr;
        return effect ? AttributeValueStrings(*effect) : std::nullopt;
    };
    const auto now = at(level);
    // The current level alone decides whether the attribute is shown. The value for the next one
    // is looked up only if next is higher; otherwise its text stays empty.
    perkAttribute->GetObject().SetActive(now.has_value());
    if (now)
        perkAttribute->Refresh(now->name, now->value, next > level ? at(next)->value : "");
}

// Whoever can't pay yet learns who improves it until there is any of such money, or from which city on there is.
static std::optional<LocStruct> WhoHelpsUntilThen(const CraftableObject& thing)
{
    const int city = SettingsAssets::Get<MansionSettings>()->CityThatMakes(thing.UpgradeCurrency());
    // An empty result means no refusal: RefreshLevel then shows the price although the player
    // can't pay it, and a tap brings the message about too little money.
    if (Openings::HasReached(city))
        return {};
    if (IGunsmith::Active && IGunsmith::Active->Improves(thing))
        return "Building_TheGunsmith";
    return LocStruct("FromCity", {ToText(city)});
}

void PNL_ItemOverview::RefreshLevel()
{
    const bool isOwned = thing && Belongings::IsOwned(*thing);
    levelContent->SetActive(isOwned);
    // Follows thing and not ownership, unlike the level content above.
    cards->GetObject().SetActive(thing != nullptr);
    if (thing)
        cards->Show(*thing);
    // Set before the early return below, because OnUpdate compares it for things that aren't owned
    // as well and would otherwise redraw them in every frame. Level 4 with one to come gives 5,
    // the top level gives 0.
    levelForSale = IsNotMaxLevel() ? Belongings::LevelOf(*thing) + 1 : 0;
    if (!isOwned)
        return;
    levelText->Set({"Level_TD4pbY", {Format("{0} / {1}", Belongings::LevelOf(*thing), thing->GetMaxLevel())}});
    // The order counts: the top level is refused first, an affordable level is never refused, and
    // only then is it asked who could help, which may also yield nothing. Price and refusal text
    // are shown in turn, never together.
    const std::optional<LocStruct> refusal = levelForSale == 0    ? "MaxLevel"
                                             : CanAffordLevelUp() ? std::nullopt
                                                                  : WhoHelpsUntilThen(*thing);
    for (const Ref<SceneObject>& content : forSaleContents)
        content->SetActive(!refusal);
    refusalText->GetObject().SetActive(refusal.has_value());
    if (refusal)
    {
        refusalText->Set(*refusal);
        return levelUpButton->SetGrey(true);
    }
    currencyIcon->SetPicture(CurrencyKind::Of(thing->UpgradeCurrency()).picture);
    levelUpCostText->Show(thing->UpgradeCurrency(), Belongings::CardsForNextLevel(*thing));
}

void PNL_ItemOverview::UI_OnLevelUpClicked()
{
    const bool isPerk = thing && Belongings::KindOf(*thing) == CardRewardType::Perk;
    const bool paysCoffee = thing && thing->UpgradeCurrency() == CurrencyTypes::Perk;
    // Catches a null thing as well, so the code below can dereference it.
    if (!IsNotMaxLevel())
        return EventManager::FireGuarded(
            TextNotificationData{.locId = isPerk ? "PerkUpgrade_AtBest_GBjNer" : "ItemUpgrade_AtBest_VrlXFC"}, this);
    if (!CanAffordLevelUp())
    {
        if (WhoHelpsUntilThen(*thing)) // the button says so
            return Pointer::Refuse(levelUpButton->GetObject());
        return EventManager::FireGuarded(TextNotificationData{.locId = paysCoffee ? "PerkUpgrade_NotEnough_0y4WBrl"
                                                                                  : "ItemUpgrade_NotEnough_n6Hay5"},
                                         this);
    }
    // A second tap in the same frame would buy a level that nobody has shown him.
    if (levelForSale == Belongings::LevelOf(*thing) + 1 &&
        Belongings::BuyLevel(*thing, thing->UpgradeCurrency(), Belongings::CardsForNextLevel(*thing)))
    {
        // levelForSale stays as it is here. With level 4 and 5 for sale, the purchase makes the
        // level 5, and a further tap compares 5 with 6 and buys nothing until OnUpdate has redrawn
        // the panel.
        levelUpTween->Play();
        upgradeFlash->Play(thing->rarity);
    }
}

void PNL_ItemOverview::OnUpdate()
{
    // Uses the same formula as RefreshLevel, and the two must stay alike or the panel would redraw
    // in every frame. It notices a level however it was gained, so the purchase itself needs no
    // refresh.
    if (levelContent && IsOpen() && thing && levelForSale != (IsNotMaxLevel() ? Belongings::LevelOf(*thing) + 1 : 0))
        Refresh();
}
