#include "tests/program/game_test.h"

#include "engine/device/files.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "game/framework/services/service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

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
        std::string table = *Files::Read(SOURCE_FOLDER "/game/ui/panels/ui_panel_ids.h");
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
        const std::string& layer = panel.GetObject().FindInParents<Canvas>()->GetObject().name;
        EXPECT_TRUE(!ToText(id).starts_with("Popups/") || layer != "Screens") << ToText(id);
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

TEST_F(GamePanelsTest, OpenPanelsInWhichNothingChangesLayOutNoText)
{
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    std::vector<Label*> labels;
    for (PanelID id : {UIPanelIds::Missions, UIPanelIds::Store, UIPanelIds::Inventory, UIPanelIds::Account_Link,
                       UIPanelIds::Mansion_Level, UIPanelIds::CapoSelect, UIPanelIds::MissionInfo, UIPanelIds::Survey,
                       UIPanelIds::CapoInfo, UIPanelIds::YesNo})
        std::ranges::copy(panels.Show(id).GetObject().FindAll<Label>(false), std::back_inserter(labels));
    EXPECT_GE(labels.size(), 20u);
    Run(1);

    // A mark in the letters goes when they are laid out anew.
    const glm::u8vec4 mark(1, 2, 3, 4);
    for (Label* label : labels)
        for (TextMesh& mesh : label->Meshes())
            std::ranges::fill(mesh.colors, mark);
    Run(0.5);
    for (Label* label : labels)
        for (TextMesh& mesh : label->Meshes())
            EXPECT_EQ(std::ranges::count(mesh.colors, mark), std::ssize(mesh.colors)) << label->GetObject().Path();
}
