#include "tests/program/game_test.h"

#include "engine/device/files.h"
#include "game/framework/service.h"
#include "game/ui/dunmarrow_ui_panel_service.h"

#include <regex>

// All panels of the running game.
class GamePanelsTest : public GameTest
{
protected:
    GamePanelsTest()
    {
        RunUntil([&] { return StatePath() == "Login.Login_LoggingIn"; });
        Run(1);
    }

    // As the table of ids has them.
    static std::vector<PanelID> AllIds()
    {
        std::string table = *Files::Read(SOURCE_FOLDER "/game/ui/ui_panel_ids.h");
        const std::regex id("= \"([^\"]+)\";");
        std::vector<PanelID> ids;
        for (std::sregex_iterator found(table.begin(), table.end(), id), end; found != end; ++found)
            ids.emplace_back((*found)[1].str());
        return ids;
    }
};

TEST_F(GamePanelsTest, EachIdHasAPanelThatOpensAndCloses)
{
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    const std::vector<PanelID> ids = AllIds();
    EXPECT_EQ(ids.size(), 116u);
    for (PanelID id : ids)
    {
        UIPanel& panel = panels.Show(id);
        RunUntil([&] { return panel.CurrentState() == PanelState::On; });
        panels.Hide(id);
        RunUntil([&] { return panel.IsPanelClosed(); });
        EXPECT_FALSE(HasFailure()) << ToText(id);
    }
    panels.Show("Missions/Missions");
    panels.HideAll();
    EXPECT_EQ(panels.ActivePanels().size(), 0u);
    for (const LogLine& line : log.Lines())
        if (line.severity != Severity::Info)
            ADD_FAILURE() << line.text;
}
