#include "game/devtools/panel/debug_row.h"
#include "game/devtools/panel/pnl_debug_city_settings.h"
#include "game/state/currency_service.h"
#include "tests/program/game_test.h"

// What developers do in their panel, over the city of a new game.
class DebugPanelTest : public GameTest
{
protected:
    DebugPanelTest()
    {
        RunUntil([this] { return IsInCity(); });
        Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::CityOverview_DebugSettings);
        Run(0.5);
    }

    PNL_DebugCitySettings& Panel() const
    {
        return Service::Get<DunmarrowUIPanelService>().GetPanel<PNL_DebugCitySettings>();
    }
    DebugRow& Row(const std::string& name) const
    {
        for (DebugRow* row : Panel().GetObject().FindAll<DebugRow>())
            if (row->GetObject().name == name)
                return *row;
        throw std::out_of_range(name);
    }
    void Press(const std::string& name, const std::vector<std::string>& values = {})
    {
        for (size_t i = 0; i < values.size(); ++i)
            Row(name).SetValue(i, values[i]);
        Row(name).UI_PressRow();
        Run(0.1);
    }
};

TEST_F(DebugPanelTest, Money)
{
    const double before = CurrencyService::GetCurrency(CurrencyTypes::Hard);
    Press("Give", {"Hard", "250"});
    EXPECT_EQ(CurrencyService::GetCurrency(CurrencyTypes::Hard), before + 250);
    Press("Give", {"Hard", "a lot"});
    Press("Give", {"Hard", "-5"});
    EXPECT_EQ(CurrencyService::GetCurrency(CurrencyTypes::Hard), before + 250);
    Press("Take", {"Hard", "1e12"});
    EXPECT_EQ(CurrencyService::GetCurrency(CurrencyTypes::Hard), 0);
}
