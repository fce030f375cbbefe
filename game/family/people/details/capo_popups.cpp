/*
 * Fills two popups about a capo, one with his figures and one with a single skill. The static
 * methods are the way in: they ask the panel service to show a panel by its id and fill the very
 * panel it returns. The capo's popup takes its skills from SkillsOf and hands one to each button,
 * and a tap on such a button leads to ShowSkill here. Nothing is kept in between, so each opening
 * reads the capo afresh.
 */
#include "game/family/people/details/capo_popups.h"

#include "engine/ui/label.h"
#include "game/family/people/capo_attributes.h"
#include "game/family/people/details/skill_widgets.h"
#include "game/family/rewards/reward_cards.h"
#include "game/family/things/weapon_data.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/services/service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_base.h"

#include <cmath>

DESCRIBE(PNL_PopupCapoInfo)
{
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Capos");
    FIELDS(nameText, incomeMultiplierText, healthText, attackText, fireRateText, defenceText, dodgeRateText,
           critChanceText, critDamageText, skillButtons);
}

void PNL_PopupCapoInfo::ShowCapoInfo(Capo& capo)
{
    // The service returns a general panel, so the cast finds out whether it is this popup. If it
    // is another type, nothing is filled in.
    if (auto popup =
            dynamic_cast<PNL_PopupCapoInfo*>(&Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::CapoInfo)))
        popup->Refresh(capo);
}

void PNL_PopupCapoInfo::Refresh(Capo& capo)
{
    const CapoAttributes figures = capo.Attributes(-1, true);
    // The gun's damage joins the capo's own attack before the multiplier, so the multiplier raises
    // both: (20 + 30) * 1.2 gives 60.
    const double damage = (figures.Attack + capo.GetWeaponData()->DPS()) * figures.DamageMultiplier; // in a second
    nameText->Set(NameOf(capo));
    incomeMultiplierText->SetText(UvUtils::ToBonusString(capo.IncomeMultiplier()));
    healthText->SetText(UvUtils::AbbreviatedString(std::round(figures.MaxHP.GetModifiedValue())));
    attackText->SetText(UvUtils::AbbreviatedString(damage));
    fireRateText->SetText(UvUtils::AbbreviatedString(figures.FireRate.GetModifiedValue(), "0.##"));
    defenceText->SetText(UvUtils::ToPercentString(float(figures.Defence.GetModifiedValue())));
    dodgeRateText->SetText(UvUtils::AbbreviatedString(figures.Dodge.GetModifiedValue()));
    critChanceText->SetText(UvUtils::ToPercentString(float(figures.CrtRateNormalised.GetModifiedValue())));
    critDamageText->SetText("×" + UvUtils::AbbreviatedString(figures.CrtDmgMultiplier + figures.CrtDmgFlat, "0.##"));

    const std::vector<ShownSkill> skills = SkillsOf(capo);
    // With three buttons and two skills the third button hides. With more skills than buttons only
    // the first ones are shown.
    for (size_t i = 0; i < skillButtons.size(); ++i)
        i < skills.size() ? skillButtons[i]->Show(skills[i]) : skillButtons[i]->Hide();
}

DESCRIBE(PNL_PopupCapoSkill)
{
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Capos");
    FIELDS(skillInfo);
}

void PNL_PopupCapoSkill::ShowSkill(const ShownSkill& skill)
{
    if (auto popup =
            dynamic_cast<PNL_PopupCapoSkill*>(&Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::CapoSkill)))
        popup->skillInfo->Show(skill);
}
