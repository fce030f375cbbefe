#pragma once

#include "game/city/city_building.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class UILocLabelTextMesh;

// What plays the part of the fights, cases and missions. Once they exist, this file goes.
namespace CityStandIns
{
// A case brings another one, those at work gain a level, and in a garage a car is left.
void OnBusinessGained(const CityBuilding_Purchasable& building);
void OnCityCompleted(const CitySettings& city);
} // namespace CityStandIns

// "City/PreShootout": the player says how the fight ends.
class PNL_PreShootout : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_PreShootout>& c);

    void UI_Win() { End(true); }
    void UI_Lose() { End(false); }
    void UI_Close();

protected:
    void OnShowCalled() override;

private:
    void End(bool won);
    Ref<UILocLabelTextMesh> buildingNameText;
};

// Leads to the next city, once everything here is the player's.
class NextAreaButton : public Component
{
public:
    static void Describe(Class<NextAreaButton>& c);

    void UI_ShowNextArea();

protected:
    void OnUpdate() override;

private:
    Ref<SceneObject> button;
};
