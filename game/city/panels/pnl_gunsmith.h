#pragma once

#include "game/family/things/belongings.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class Button;
class CityBuilding_GunSmith;
class Image;
class PriceLabel;
class UI_ItemAttribute;
class UILocLabelBase;

// A gun that the gunsmith knows from some city on: he makes the player's own better for cash, up to twice the number of
// the city.
class UI_GunSmithElement : public Component
{
public:
    static void Describe(Class<UI_GunSmithElement>& c);

    void RefreshUI();
    bool CanUpgrade();                           // he could press the button now
    bool Improves(const CraftableObject& thing); // for whoever owns it and has the cash
    void UI_UpgradeWeaponClicked();

private:
    bool IsKnown() const; // in this city
    bool IsAtBest() const;
    bool IsForSale() const;
    double UpgradeCost() const;

    std::string weaponName;
    int cityUnlockIndex = 0;
    int baseUpgradeCost = 10; // a level, at least
    float incomeSecondsPerLevel = 30;

    Ref<Image> background;
    Ref<Image> icon;
    Ref<UILocLabelBase> weaponNameText;
    Ref<UILocLabelBase> levelText;
    Ref<UI_ItemAttribute> power;
    Ref<SceneObject> lock;
    Ref<UILocLabelBase> refusalText; // why there is no button
    Ref<Button> upgradeButton;
    Ref<PriceLabel> weaponUpgradeCostText;

    ThingRef weapon;
    int levelForSale = 0; // what the button promises; 0: there is none
};

// "City/Gunsmith"
class PNL_GunSmith : public DunmarrowUIPanel, public IGunsmith
{
public:
    static void Describe(Class<PNL_GunSmith>& c);

    bool CanUpgrade() const; // one of his buttons can be pressed, or could if he was here
    bool Improves(const CraftableObject& thing) override;
    void UI_CloseClicked();

protected:
    void OnInit() override { IGunsmith::Active = this; }
    void OnShowCalled() override;
    void OnUpdate() override;

private:
    std::vector<Ref<UI_GunSmithElement>> elements;
};

// Floats over the gunsmith's house. A tap opens his window; an arrow tells that there is something to upgrade.
class UI_GunSmithSign : public Component
{
public:
    static void Describe(Class<UI_GunSmithSign>& c);

    void Init(CityBuilding_GunSmith& gunSmith);

protected:
    void OnLateUpdate() override;

private:
    Ref<SceneObject> upgradeArrow;
    float secondsToRefresh = 0;
};
