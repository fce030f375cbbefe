/*
 * Sells levels for a fixed set of guns and shows on the gunsmith's house when one can be bought.
 * While the panel is open it refreshes its elements every frame, and each of them works out its
 * price, its button and the reason for a refusal. CanUpgrade and Improves can also be asked while
 * the panel is closed, and the sign over the house polls the former. The private checks of an
 * element, other than IsKnown, read its weapon, so RefreshUI, CanUpgrade or Improves has to look
 * it up first.
 */
#include "game/city/panels/pnl_gunsmith.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/city/city_building.h"
#include "game/city/city_overview_service.h"
#include "game/family/cards/ui_inventory_item_hud.h"
#include "game/family/things/weapon_service.h"
#include "game/framework/services/service.h"
#include "game/state/currency_service.h"
#include "game/state/price_label.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_base.h"
#include "game/ui/widgets/ui_constant_settings.h"
#include "game/ui/widgets/world_space_to_screen_space.h"

#include <algorithm>

DESCRIBE(UI_GunSmithElement)
{
    using T = UI_GunSmithElement;
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    FIELDS(weaponName, cityUnlockIndex, baseUpgradeCost, incomeSecondsPerLevel, background, icon, weaponNameText,
           levelText, power, lock, refusalText, upgradeButton, weaponUpgradeCostText);
    c.Operation("UI_UpgradeWeaponClicked", &T::UI_UpgradeWeaponClicked);
}

bool UI_GunSmithElement::IsKnown() const
{
    return CityOverviewService::CityIndex() >= cityUnlockIndex;
}

// City indexes start at 0, so the limit is level 2 in the first city and 8 at index 3. A gun for
// whose next level CardsForNextLevel gives 0 is at its best as well, whatever the city.
bool UI_GunSmithElement::IsAtBest() const
{
    return Belongings::LevelOf(*weapon) >= 2 * (CityOverviewService::CityIndex() + 1) ||
           Belongings::CardsForNextLevel(*weapon) == 0;
}

// Holds back every gun as long as the cash is meant for the first business.
bool UI_GunSmithElement::IsForSale() const
{
    return IsKnown() && Belongings::IsOwned(*weapon) && !IsAtBest() && !CurrencyService::IsCashForFirstBusiness();
}

// Looks the weapon up itself, because the sign may ask before RefreshUI has ever run.
bool UI_GunSmithElement::CanUpgrade()
{
    weapon = WeaponService::TryGet(weaponName);
    return IsForSale() && CurrencyService::CanAfford(CurrencyTypes::Soft, UpgradeCost());
}

bool UI_GunSmithElement::Improves(const CraftableObject& thing)
{
    weapon = WeaponService::TryGet(weaponName);
    return weapon->Equals(&thing) && IsKnown() && !IsAtBest();
}

// The price of a level follows the income but never falls below the base, and is multiplied by the
// present level. With 600 a minute and 30 seconds, that is 300 per level, so 1200 at level 4; with
// 6 a minute it would be 3, so the base of 10 applies and the price is 40.
double UI_GunSmithElement::UpgradeCost() const
{
    const double perLevel = std::max(double(baseUpgradeCost),
                                     std::floor(CityIncome::CurrencyPerMinute_NonZero / 60 * incomeSecondsPerLevel));
    return perLevel * Belongings::LevelOf(*weapon);
}

void UI_GunSmithElement::RefreshUI()
{
    weapon = WeaponService::TryGet(weaponName);
    const int level = Belongings::LevelOf(*weapon);
    const bool isKnown = IsKnown(), isOwned = Belongings::IsOwned(*weapon), isForSale = IsForSale();
    // Remembers what the button promises until the next refresh; the click compares it with the
    // real level.
    levelForSale = isForSale ? level + 1 : 0;

    background->SetPicture(Constants().rarities.at(size_t(weapon->rarity)).backgroundSprite);
    icon->SetPicture(weapon->IconAddress());
    icon->color.a = isKnown && isOwned ? 1 : 0.35f;
    // Where there is no button, name and level are as wide as the words below them: in Arabic they begin on the right.
    const float width = Rect::Of(isForSale ? power->GetObject() : refusalText->GetObject())->Size().x;
    // Only the width changes; each text keeps its own height.
    for (const Ref<UILocLabelBase>& text : {weaponNameText, levelText})
    {
        Rect& place = *Rect::Of(text->GetObject());
        place.SetSize({width, place.Size().y});
    }
    weaponNameText->Set(weapon->NameLocId());
    levelText->Set(LevelText(level, isForSale ? level + 1 : level));
    levelText->GetObject().SetActive(isKnown && isOwned);
    // The cast is unchecked: weaponName has to name something that is a WeaponData.
    const auto& gun = static_cast<const WeaponData&>(*weapon);
    power->GetObject().SetActive(isForSale);
    power->Refresh(gun.PowerAtLevel(level), gun.PowerAtLevel(level + 1));

    lock->SetActive(!isKnown);
    refusalText->GetObject().SetActive(!isForSale);
    // The first reason that applies is told, in the order city, ownership, limit. When none of
    // these holds, only the cash reserved for the first business is left as the reason. The index
    // is counted from 0, so 2 is shown as city 3.
    refusalText->Set(!isKnown ? LocStruct("Navigation_Locked_HZZ1Gt", {ToText(cityUnlockIndex + 1)})
                              : LocStruct(!isOwned     ? "GunSmith_NotOwned"
                                          : IsAtBest() ? "GunSmith_AtBest"
                                                       : "Business_First"));
    upgradeButton->GetObject().SetActive(isForSale);
    // Show stands on the left of the && so that the price is written even when the gun is not for
    // sale.
    upgradeButton->SetInteractable(weaponUpgradeCostText->Show(CurrencyTypes::Soft, UpgradeCost()) && isForSale);
}

// A second tap in the same frame would buy a level that nobody has shown him.
void UI_GunSmithElement::UI_UpgradeWeaponClicked()
{
    // At level 4 the promise is 5. Once that is bought, the next level would be 6, which no longer
    // matches until RefreshUI has run.
    if (levelForSale == Belongings::LevelOf(*weapon) + 1)
        Belongings::BuyLevel(*weapon, CurrencyTypes::Soft, UpgradeCost());
}

DESCRIBE(PNL_GunSmith)
{
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.City");
    FIELDS(elements);
    c.Operation("UI_CloseClicked", &PNL_GunSmith::UI_CloseClicked);
}

// Fills the elements at once instead of a frame later. The base goes first, as OnUpdate does
// nothing unless the panel is open.
void PNL_GunSmith::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    OnUpdate();
}

bool PNL_GunSmith::CanUpgrade() const
{
    return std::ranges::any_of(elements, [](const auto& element) { return element->CanUpgrade(); });
}

bool PNL_GunSmith::Improves(const CraftableObject& thing)
{
    return std::ranges::any_of(elements, [&](const auto& element) { return element->Improves(thing); });
}

// Each frame: a level is bought, and money comes in.
void PNL_GunSmith::OnUpdate()
{
    if (!IsOpen())
        return;
    for (const Ref<UI_GunSmithElement>& element : elements)
        element->RefreshUI();
}

// Which leaves his house, and with it this panel.
void PNL_GunSmith::UI_CloseClicked()
{
    Service::Get<CityOverviewService>().ClearCameraFocus();
    SaveGameService::SaveGame();
}

DESCRIBE(UI_GunSmithSign)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    FIELDS(upgradeArrow);
}

// The sign follows the "Roof" child of the house, and a tap on it selects the building. Its object
// needs both a WorldSpaceToScreenSpace and a Button.
void UI_GunSmithSign::Init(CityBuilding_GunSmith& gunSmith)
{
    GetObject().Need<WorldSpaceToScreenSpace>().parent = gunSmith.GetObject().FindChild("Roof");
    GetObject().Need<Button>().clicked.Add(&gunSmith, &CityBuilding_GunSmith::UI_SelectBuilding);
}

// Asks all guns about five times a second, not every frame. Unscaled time keeps the arrow current
// when the game's time is slowed or stopped, and the start value of 0 makes the first call
// refresh.
void UI_GunSmithSign::OnLateUpdate()
{
    secondsToRefresh -= Time::UnscaledDelta();
    if (secondsToRefresh > 0)
        return;
    secondsToRefresh = 0.2f;
    upgradeArrow->SetActive(Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_GunSmith>().CanUpgrade());
}
