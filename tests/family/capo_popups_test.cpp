/*
 * Reads the labels and pictures that the capo and skill popups show, and the looks of two small
 * widgets. The fixture brings the game into the city; a test then changes a capo or builds a
 * skill, opens the popup, and looks up its parts by path. Popups are opened anew after each
 * change, and text is read after a short run of the game. Expected texts are compared to the
 * letter, including marks that cannot be seen.
 */
#include "engine/scene/templates.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/details/capo_popups.h"
#include "game/family/people/details/skill_widgets.h"
#include "game/family/people/details/standing.h"
#include "game/family/things/skill_service.h"
#include "game/family/things/weapon_service.h"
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
    // The path must lead to an existing child, as the result of FindChild is dereferenced at once.
    static SceneObject& Part(PanelID panel, std::string_view path)
    {
        return *Service::Get<DunmarrowUIPanelService>().GetPanel(panel).GetObject().FindChild(path);
    }
    std::string Text(PanelID panel, std::string_view path)
    {
        // Gives the panel time to open and fill its labels, so each reading also moves the game on
        // by 0.3 seconds.
        Run(0.3);
        return Part(panel, path).Need<Label>().Text();
    }
    std::string SkillText() { return Text(UIPanelIds::CapoSkill, "Window/Content/Text"); }
};

TEST_F(CapoPopupsTest, WhatHeWearsCounts)
{
    const std::shared_ptr<Capo> capo = Service::Get<CapoService>().MakeCapo(Rarity::Common, 10, "CapoData_001");
    auto figure = [&](const char* gear, const std::string& name)
    {
        // Gear is set by its id alone, without the player owning it; an empty id means that he
        // wears nothing.
        capo->EquippedGearIdentifier = gear;
        PNL_PopupCapoInfo::ShowCapoInfo(*capo);
        return Text(UIPanelIds::CapoInfo, "Window/Content/Figures/" + name + "/Value");
    };
    EXPECT_EQ(figure("", "Defence"), "0%");
    EXPECT_EQ(figure("Gear_PaddedVest", "Defence"), "8%");
    const int bare = std::stoi(figure("", "Attack"));
    // The label shows whole numbers, hence the tolerance of 1: with a bare figure of 100, anything
    // from 111 to 113 would pass.
    EXPECT_NEAR(std::stoi(figure("Gear_BrassKnuckles", "Attack")), bare * 1.12, 1);
}

// A slow gun with strong bursts is no better for that.
TEST_F(CapoPopupsTest, AGunAddsWhatItDoesInASecond)
{
    std::shared_ptr<Capo> capo = Service::Get<CapoService>().MakeCapo(Rarity::Common, 1, "CapoData_001");
    for (const auto& [gun, damage] : {std::pair("The Typewriter", "57"), {"Last Word", "87"}})
    {
        // The same capo takes both guns in turn, so the second one has to replace the first in the
        // figure and not add to it.
        capo->EquipWeapon(WeaponService::TryGet(gun).get(), 1, false);
        PNL_PopupCapoInfo::ShowCapoInfo(*capo);
        EXPECT_EQ(Text(UIPanelIds::CapoInfo, "Window/Content/Figures/Attack/Value"), damage) << gun;
    }
    // Still the popup of the last round, with the second gun in his hand.
    EXPECT_EQ(Text(UIPanelIds::CapoInfo, "Window/Content/Figures/Income/Value"), "+100%");
    EXPECT_EQ(Text(UIPanelIds::CapoInfo, "Window/Content/Figures/CritDamage/Value"), "×4");
}

TEST_F(CapoPopupsTest, ASkillTellsWhatTheNextStarBrings)
{
    std::shared_ptr<Capo> capo = Service::Get<CapoService>().MakeCapo(Rarity::Common, 1, "CapoData_001");
    PNL_PopupCapoInfo::ShowCapoInfo(*capo);
    Part(UIPanelIds::CapoInfo, "Window/Content/Skills/Skill2").Need<Button>().Click();
    EXPECT_EQ(Text(UIPanelIds::CapoSkill, "Window/Title/Text"), "Second cup free");
    // The value of the present star comes first, then the next one in colour. The left-to-right
    // mark and the no-break spaces are part of the text and must match too.
    EXPECT_EQ(SkillText(),
              "The first one pays for both. Cafés: income \u200E×1.1\u00A0→\u00A0<color=#8BC945>×1.2</color>.");

    capo->rankIndex = 4; // there is no further star
    // Entry 1 is the skill behind the Skill2 button. On the last star its text has one value,
    // without arrow, mark or colour.
    PNL_PopupCapoSkill::ShowSkill(SkillsOf(*capo).at(1));
    EXPECT_EQ(SkillText(), "The first one pays for both. Cafés: income ×1.5.");
    EXPECT_EQ(log.Errors(), "");
}

// A skill of fights looks the same, whichever there are.
TEST_F(CapoPopupsTest, SkillsOfFightsAreExplainedToo)
{
    SkillDefinition skill;
    // Borrows the texts of an existing skill, since the test is about the values that are put into
    // them.
    skill.NameLocId = "IdleSkill_Cafe";
    skill.DescriptionLocId = "IdleSkill_CafeDescription";
    skill.IconAddress = "icon_heal";
    skill.Rarity = Rarity::Epic;
    skill.SkillTriggers.push_back(SkillTrigger::Construct(SkillTriggerType::On_Death, SkillTarget::Self, {}, "a test"));
    // One effect for each star: the shares 0.1 and 0.2 are to be shown as 10% now and 20% next.
    for (const char* share : {"0.1", "0.2"})
    {
        const SkillEffectDefinition heal{SkillEffectType::Heal_X_Percent, SkillTarget::Self};
        skill.SkillEffects.push_back(SkillEffect::Construct(heal, {share}, "a test"));
    }
    PNL_PopupCapoSkill::ShowSkill({skill, *CapoService::HiredCapos().front()});
    EXPECT_EQ(SkillText(),
              "The first one pays for both. Cafés: income \u200E10%\u00A0→\u00A0<color=#8BC945>20%</color>.");
    SceneObject& icon = Part(UIPanelIds::CapoSkill, "Window/Content/Skill");
    // The picture goes by the rarity and not by IconAddress.
    EXPECT_EQ(icon.Need<Image>().PictureName(), "skill_epic");
    EXPECT_FALSE(icon.FindChild("Effect")->IsActive());
}

TEST_F(CapoPopupsTest, StarsAndStepsOfLoyalty)
{
    auto look = [](const SceneObject& widget, std::initializer_list<const char*> parts)
    {
        // Names the parts that can be seen, each followed by a space. If the widget itself is
        // hidden, its parts do not count and the result is empty.
        std::string seen;
        for (const char* part : parts)
            if (widget.IsActive() && widget.FindChild(part)->IsActive())
                seen += std::string(part) + " ";
        return seen;
    };
    auto& star = Instantiate("widgets/rank_star").Need<UI_RankStar>();
    auto starLook = [&](bool available, bool on, bool animate)
    {
        star.Refresh(available, on, animate);
        return look(star.GetObject(), {"Off", "On"});
    };
    EXPECT_EQ(starLook(true, false, false), "Off ");
    EXPECT_EQ(starLook(true, true, false), "On ");
    EXPECT_EQ(starLook(true, true, true), "Off On ") << "it lands on its empty place";
    // A star that is not available shows nothing, even if it is said to be on.
    EXPECT_EQ(starLook(false, true, false), "");

    auto& pip = Instantiate("widgets/loyalty_pip").Need<UI_LoyaltyPip>();
    // The sign of the delta chooses exactly one part: below zero is past, zero is current, above
    // zero is ahead.
    for (auto [delta, seen] : {std::pair(-2, "Past "), {0, "Current "}, {1, "Ahead "}})
    {
        pip.Refresh(delta);
        EXPECT_EQ(look(pip.GetObject(), {"Past", "Current", "Ahead"}), seen);
    }
}
