/*
 * Runs the real game as far as the login and holds its panels to rules they share, from opening
 * and closing to the look of prices and the cost of idle text. Panels are taken from the running
 * service and not built by the tests, so a new one is checked without being listed wherever a test
 * walks through all of them. Opening and closing take time, so tests wait for a state or run the
 * game a little before they look. The last test goes on into the city and works the account form
 * by keys alone.
 */
#include "tests/program/game_test.h"

#include "engine/scene/templates.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "game/framework/services/service.h"
#include "game/state/price_label.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <fstream>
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
};

TEST_F(GamePanelsTest, EachOpensAndCloses)
{
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    for (const UIPanel* each : panels.GetPanels<UIPanel>())
    {
        const PanelID id = each->PanelId();
        UIPanel& panel = panels.Show(id);
        const std::string& layer = panel.GetObject().FindInParents<Canvas>()->GetObject().name;
        // Reads as "if a popup, then not on the layer Screens": "Popups/WhatsNew" must lie on
        // another layer, while "Missions/Missions" passes wherever it lies.
        EXPECT_TRUE(!ToText(id).starts_with("Popups/") || layer != "Screens") << ToText(id);
        RunUntil([&]
                 { return panel.CurrentState() == PanelState::On || panel.IsPanelClosed(); }); // one without content
        panels.Hide(id);
        RunUntil([&] { return panel.IsPanelClosed(); });
        // A failure counts for the rest of the test, so each panel after a bad one is reported
        // too; the first name told is the one to look into.
        EXPECT_FALSE(HasFailure()) << ToText(id);
    }
    panels.Show("Missions/Missions");
    // No time runs between showing, hiding and counting: HideAll must empty the list of active
    // panels at once, even while one is still opening.
    panels.HideAll();
    EXPECT_EQ(panels.ActivePanels().size(), 0u);
    EXPECT_EQ(log.Text(Severity::Warning), "");
}

// Brass with ink, on every screen: so he knows before he taps.
TEST_F(GamePanelsTest, WhatCostsGoldHasOneLook)
{
    int prices = 0;
    for (const UIPanel* panel : Service::Get<DunmarrowUIPanelService>().GetPanels<UIPanel>())
        for (const PriceLabel* price : panel->GetObject().FindAll<PriceLabel>())
        {
            const SceneObject* icon = price->GetObject().Parent()->FindChild("Icon");
            const Button* button = price->GetObject().FindInParents<Button>();
            // Only prices on a button, with the gold icon beside them, are held to the rule; other
            // currencies and plain labels are passed over.
            if (!button || !icon || icon->Need<Image>().PictureName() != "S_Icn_Currency_Hard")
                continue;
            ++prices;
            EXPECT_EQ(button->GetObject().Need<Image>().PictureName(), "button_brass") << price->GetObject().Path();
            EXPECT_LT(price->GetObject().Need<Label>().color.r, 0.2f) << price->GetObject().Path();
        }
    // Without a count the test would also pass if the search above found nothing.
    EXPECT_GT(prices, 10);

    SceneObject& button = Instantiate("widgets/coin_button", &World::Current().Find<Canvas>()->GetObject());
    // One button goes from 5 to 0 and back to 5, so the look for nothing to pay must also be
    // undone.
    for (auto [price, look] : {std::pair(5, "button_brass"), {0, "button_green"}, {5, "button_brass"}})
    {
        button.FindInChildren<PriceLabel>()->Show(CurrencyTypes::Hard, price);
        EXPECT_EQ(button.Need<Image>().PictureName(), look);
        EXPECT_EQ(button.FindChild("Row/Free")->IsActive(), price == 0);
        EXPECT_EQ(button.FindChild("Row/Price")->IsActive(), price > 0);
    }
}

TEST_F(GamePanelsTest, CodeNamesNoneThatIsMissing)
{
    // The constants cannot be listed by code, so the header is read as text. A line with =
    // "Popups/WhatsNew" in it yields Popups/WhatsNew, and a panel of that name must be found. If
    // the file cannot be opened no line is read, and the count at the end fails.
    std::ifstream header(SOURCE_FOLDER "/game/ui/panels/ui_panel_ids.h");
    int constants = 0;
    for (std::string line; std::getline(header, line);)
        if (std::smatch id; std::regex_search(line, id, std::regex(" = \"(.*)\"")))
        {
            ++constants;
            EXPECT_NO_THROW(Service::Get<UIPanelService>().GetPanel(PanelID(id.str(1)))) << line;
        }
    EXPECT_GT(constants, 0);
}

TEST_F(GamePanelsTest, OpenPanelsInWhichNothingChangesLayOutNoText)
{
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    std::vector<Label*> labels;
    for (PanelID id : {UIPanelIds::Missions, UIPanelIds::Store, UIPanelIds::Inventory, UIPanelIds::Account_Debug,
                       UIPanelIds::Account_Settings, UIPanelIds::CapoSelect, UIPanelIds::MissionInfo,
                       UIPanelIds::Survey, UIPanelIds::CapoInfo, UIPanelIds::YesNo})
        std::ranges::copy(panels.Show(id).GetObject().FindAll<Label>(false), std::back_inserter(labels));
    EXPECT_GE(labels.size(), 20u);
    // Opening may lay out text, so it gets a second to settle before the letters are marked.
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

TEST_F(GamePanelsTest, AnAccountIsAskedForWithoutAMouse)
{
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    auto press = [&](std::string_view key)
    {
        Input::KeyDown(key);
        Run(0.05);
        Input::KeyUp(key);
        Run(0.5); // what it opens or closes moves
    };
    RunUntil([&] { return IsInCity(); });
    panels.Show(UIPanelIds::WhatsNew); // to somebody new nobody shows them
    Run(0.5);
    press("Return"); // the news are read
    UIPanel& form = panels.Show(UIPanelIds::Account_Login);
    // Typing waits until the form has stopped moving. Nothing is tapped first, so the form itself
    // must have chosen the address field.
    RunUntil([&] { return !panels.PanelsAnimating(); });
    Input::Type("vera@example.com");
    press("Tab");
    Input::Type("wrong password");
    press("Return");
    RunUntil([&] { return panels.PanelIsActive(UIPanelIds::Account_Result); });
    Run(0.5);
    // This closes the result and must leave the form open beneath it, with the password field
    // ready to be overwritten.
    press("Return");
    EXPECT_FALSE(panels.PanelIsActive(UIPanelIds::Account_Result));
    EXPECT_TRUE(form.IsOpen());
    Input::Type("rosebud");
    Run(0.05);
    std::vector<InputField*> fields = form.GetObject().FindAll<InputField>();
    EXPECT_EQ(fields[0]->Text(), "vera@example.com");
    EXPECT_EQ(fields[1]->Text(), "rosebud") << "in place of the wrong one";
    // Something has been typed, so one Escape is not relied on to close the form; at the end of
    // the test, with nothing typed, one must do.
    press("Escape");
    press("Escape");
    EXPECT_FALSE(form.IsOpen());

    // Her address is still there.
    panels.Show(UIPanelIds::Account_Login);
    RunUntil([&] { return !panels.PanelsAnimating(); });
    // With the address kept, the password is the field to start in. The pointers from before still
    // serve, since showing the panel again brings back the same form.
    EXPECT_EQ(Pointer::Selected(), &fields[1]->GetObject());
    press("Escape");
    EXPECT_FALSE(form.IsOpen()) << "she has written nothing";
}
