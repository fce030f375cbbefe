#pragma once

#include "game/family/things/belongings.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class Button;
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
    void UI_UpgradeWeaponClicked();

private:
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
class PNL_GunSmith : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_GunSmith>& c);

    void UI_CloseClicked();

protected:
    void OnShowCalled() override;
    void OnUpdate() override;

private:
    std::vector<Ref<UI_GunSmithElement>> elements;
};
