/*
 * Follows one stranger at the door through the program as a player would see him: the row of those
 * who wait, the click on his place, the panels that follow and his disappearance. The capo goes
 * straight into the service's list, and from then on the test lets time run and reads what the
 * panels show.
 */
#include "engine/core/date_time.h"
#include "engine/sound/sound.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/family/people/capo_service.h"
#include "game/framework/services/service.h"
#include "game/state/currency_service.h"
#include "game/state/time_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "tests/program/game_test.h"

#include <algorithm>

using AvailableCaposTest = GameTest;

TEST_F(AvailableCaposTest, WhoWaitsAtTheDoorIsSeenUntilHeLeaves)
{
    RunUntil([&] { return IsInCity(); });
    auto capo = Service::Get<CapoService>().MakeCapo(Rarity::Common);
    capo->ArrivalTime = 1;
    // 26 hours and 3.05 minutes are 26:03:03. After half a second of running 26:03:02 is left, and
    // the label shows it without the full day, as 02:03:02.
    capo->LeavingTime = Service::Get<TimeService>().TimeUTC().ticks + TimeSpan::FromMinutes(26 * 60 + 3.05).ticks;
    CapoService::UnhiredCapos() = {capo};
    Service::Get<CurrencyService>().SetCurrency(CurrencyTypes::Hard, 1000);

    auto& panels = Service::Get<DunmarrowUIPanelService>();
    const SceneObject& row =
        *panels.Show(UIPanelIds::Mansion_AvailableCapos).GetObject().FindChild("Window/Content/Waiting");
    Run(0.5);
    const SceneObject& place = *row.Children()[0];
    EXPECT_EQ(row.Children().size(), 2u);
    EXPECT_FALSE(row.Children()[1]->IsActive());
    EXPECT_EQ(place.FindChild("Time")->Need<Label>().Text(), "02:03:02");
    EXPECT_FALSE(place.FindChild("Affordable")->IsActive()) << "nobody pays for a stranger";
    // Has to exist before the click, since the sounds of the file are counted from here on.
    Sound::Capture sounds;
    place.Need<Button>().Click();
    Run(0.1);
    EXPECT_TRUE(capo->IsRevealed);
    EXPECT_TRUE(panels.PanelIsActive(UIPanelIds::Mansion_Dossier));
    RunUntil([&] { return panels.PanelIsActive(UIPanelIds::Mansion_CapoHired); });
    for (const char* step : {"CAPO_File_Lands", "CAPO_File_Opens", "CAPO_File_Photograph", "CAPO_File_Stamped"})
        EXPECT_EQ(std::ranges::count(sounds.Played(), step), 1) << step;
    EXPECT_TRUE(place.FindChild("Affordable")->IsActive());
    CapoService::UnhiredCapos().clear();
    Run(0.1);
    EXPECT_FALSE(place.IsActive());
    EXPECT_EQ(log.Errors(), "");
}
