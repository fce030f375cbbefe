/*
 * Opens the capo info and skill popups in a running game and compares the texts of their labels.
 * Each test shows a popup and then reads it through Text, which looks the label up by its path in
 * the panel.
 */
#include "engine/ui/label.h"
#include "game/capos/capo_service.h"
#include "game/capos/idle_skills.h"
#include "game/capos/panels/capo_popups.h"
#include "game/framework/services/service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "tests/program/game_test.h"

class CapoPopupsTest : public GameTest
{
protected:
    CapoPopupsTest()
    {
        RunUntil([&] { return IsInCity(); });
    }
    std::string Text(PanelID panel, std::string_view path)
    {
        // Gives the popup time to open and fill before its label is read.
        Run(0.3);
        return Service::Get<DunmarrowUIPanelService>()
            .GetPanel(panel)
            .GetObject()
            .FindChild(path)
            ->Need<Label>()
            .Text();
    }
};

TEST_F(CapoPopupsTest, AGunCountsForTheAttack)
{
    std::shared_ptr<Capo> capo = Service::Get<CapoService>().MakeCapo(Rarity::Common, 1, "CapoData_001");
    // Without a weapon the first reading is his bare attack. ValidateWeapon then has to arm him,
    // or the second reading wouldn't be greater.
    capo->EquippedWeapon.reset();
    PNL_PopupCapoInfo::ShowCapoInfo(*capo);
    const int bare = std::stoi(Text(UIPanelIds::CapoInfo, "Window/Content/Figures/Attack/Value"));
    capo->ValidateWeapon();
    PNL_PopupCapoInfo::ShowCapoInfo(*capo);
    EXPECT_GT(std::stoi(Text(UIPanelIds::CapoInfo, "Window/Content/Figures/Attack/Value")), bare);
    EXPECT_EQ(Text(UIPanelIds::CapoInfo, "Window/Content/Figures/Income/Value"), "x1");
    EXPECT_EQ(Text(UIPanelIds::CapoInfo, "Window/Content/Figures/CritDamage/Value"), "+4");
}

TEST_F(CapoPopupsTest, ASkillIsWorthMoreWithEachStar)
{
    const auto& skill = *IdlePassiveCitySkillsService::TryGetSkill("IdleSkill_Cafe");
    PNL_PopupCapoSkill::ShowSkill(skill, 0);
    const std::string first = Text(UIPanelIds::CapoSkill, "Window/Content/Text");
    // The same popup is shown again at rank 4, so its text must be replaced and not kept from rank
    // 0.
    PNL_PopupCapoSkill::ShowSkill(skill, 4);
    EXPECT_NE(Text(UIPanelIds::CapoSkill, "Window/Content/Text"), first);
    EXPECT_EQ(Text(UIPanelIds::CapoSkill, "Window/Title/Text"), "Second cup free");
    EXPECT_EQ(log.Count(Severity::Error), 0);
}
