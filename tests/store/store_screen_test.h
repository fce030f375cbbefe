/*
 * Plays the store through its panels: a press finds a control by panel and path, taps it and lets
 * the game run on, and the reading helpers then take texts and active objects from the same tree.
 * Balances go past the screen, straight to the currency service. Panels are looked up again at
 * each call, so no reference is kept here from one step to the next. A path that Part can't find
 * throws and names the panel and path.
 */
#pragma once

#include "engine/ui/label.h"
#include "game/city/city_overview_service.h"
#include "game/hud/pnl_hud.h"
#include "game/state/currency_service.h"
#include "game/store/panels/pnl_store.h"
#include "tests/store/store_test.h"

// Somebody who goes shopping, by buttons alone.
class StoreScreenTest : public StoreTest
{
protected:
    static UserCoreData& Save() { return SaveGameService::SaveData(); }
    static DunmarrowUIPanelService& Panels() { return Service::Get<DunmarrowUIPanelService>(); }
    static PNL_Store& Store() { return Panels().GetPanel<PNL_Store>(UIPanelIds::Store); }
    static bool IsOpen(PanelID panel) { return Panels().PanelIsActive(panel); }
    static SceneObject& Part(PanelID panel, std::string_view path)
    {
        SceneObject* part = Panels().GetPanel(panel).GetObject().FindChild(path);
        return part ? *part : throw InvalidOperationError(Format("{0} has no {1}", panel, path));
    }
    static std::string Text(PanelID panel, const std::string& path) { return Part(panel, path).Need<Label>().Text(); }

    void Press(PanelID panel, const std::string& path)
    {
        TapControl(Part(panel, path));
        Run(0.4);
    }
    void GoToCity(int number)
    {
        // Cities count from 1 here and from 0 in the service: GoToCity(3) sets city 2.
        Service::Get<CityOverviewService>().SetCity(number - 1);
        RunUntil([&] { return IsInCity(); });
        Run(1);
        GoPastGreeting();
        Run(0.5);
        Panels().GoBackFromAll();
        Run(0.5);
    }

    static double Balance(CurrencyTypes type) { return CurrencyService::GetCurrency(type); }
    static void Set(CurrencyTypes type, double amount) { Service::Get<CurrencyService>().SetCurrency(type, amount); }

    static std::string Counters(const char* part = "") // those that are seen, or that show such a part
    {
        std::string names;
        // With a part named, that child decides whether the counter is listed; with the empty
        // default the counter itself does.
        for (const Ref<SceneObject>& counter : Part(UIPanelIds::HUD, "Currencies").Children())
            if ((*part ? *counter->FindChild(part) : *counter).IsActiveInTree())
                names += counter->name + " ";
        return names;
    }
    static std::string Plus() { return Counters("Plus"); } // those that offer more
    static std::string SelectedTab()
    {
        for (const Ref<SceneObject>& tab : Part(UIPanelIds::HUD, "Navigation").Children())
            if (auto* button = tab->Find<UI_NavButton>(); button && button->IsSelected())
                return tab->name;
        return "";
    }
    static std::string Title() { return Text(UIPanelIds::Store, "Window/Title/Text"); }
    void Answer(const char* button) { Press(UIPanelIds::YesNo, Format("Window/Content/Buttons/{0}", button)); }
};
