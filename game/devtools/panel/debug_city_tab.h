#pragma once

#include "game/devtools/panel/debug_tab.h"

// Where the player is, and what he owns there.
class DebugCityTab : public DebugTab
{
public:
    static void Describe(Class<DebugCityTab>& c);

    void UI_JumpToCity(const DebugValues& values);
    void UI_LoadTestCity(); // this one, as it was when he came
    void UI_PurchaseNextCity();
    void UI_UnlockAllBuildings();
    void UI_SetBuildingLevel(const DebugValues& values);

protected:
    std::vector<DebugOption> Options(const std::string& list) const override;
    void OnRefresh() override;

private:
    void BeginIn(int city);
};
