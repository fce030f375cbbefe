/*
 * Fills two popups, one with a capo's figures and one with a city skill at a given rank. Each
 * static Show method opens its panel through the panel service and passes what it got to Refresh,
 * which writes the texts. Nothing of the capo or the skill is kept, so a later change shows when
 * the popup is opened again.
 */
#include "game/capos/panels/capo_popups.h"

#include "engine/ui/label.h"
#include "game/capos/capo_attributes.h"
#include "game/capos/idle_skills.h"
#include "game/framework/helpers/big_numbers.h"
#include "game/framework/services/service.h"
#include "game/shootout/weapon_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_base.h"
#include "game/ui/widgets/ui_icon_element.h"

#include <cmath>

DESCRIBE(PNL_PopupCapoInfo)
{
    using T = PNL_PopupCapoInfo;
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Capos");
    c.Field("incomeMultiplierText", &T::incomeMultiplierText);
    c.Field("healthText", &T::healthText);
    c.Field("attackText", &T::attackText);
    c.Field("fireRateText", &T::fireRateText);
    c.Field("defenceText", &T::defenceText);
    c.Field("dodgeRateText", &T::dodgeRateText);
    c.Field("critChanceText", &T::critChanceText);
    c.Field("critDamageText", &T::critDamageText);
}

void PNL_PopupCapoInfo::ShowCapoInfo(Capo& capo)
{
    // Cast as a pointer, a panel of another class gives null and is left unfilled; a cast of the
    // reference would throw.
    if (auto popup =
            dynamic_cast<PNL_PopupCapoInfo*>(&Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::CapoInfo)))
        popup->Refresh(capo);
}

void PNL_PopupCapoInfo::Refresh(Capo& capo)
{
    // The weapon adds the damage of a whole burst: an attack of 100 with 3 bullets of 12 each
    // shows 136. Without a weapon, or with one that WeaponService doesn't find, his own attack
    // stands alone.
    double attack = capo.Attack();
    if (auto weapon = capo.EquippedWeapon ? WeaponService::TryGet(capo.EquippedWeapon->name) : nullptr)
    {
        const int level = capo.EquippedWeapon->level;
        attack += weapon->DamagePerBulletAtLevel(level) * float(weapon->BulletsPerBurstAtLevel(level));
    }
    // The -1 asks for his present level. The set is computed once, so the figures taken from it
    // below belong together.
    const CapoAttributes figures = capo.Attributes(-1, true);
    incomeMultiplierText->SetText("x" + UvUtils::AbbreviatedString(capo.IncomeMultiplier(), "0.##"));
    healthText->SetText(UvUtils::AbbreviatedString(std::round(figures.MaxHP.GetModifiedValue())));
    attackText->SetText(UvUtils::AbbreviatedString(attack));
    fireRateText->SetText(UvUtils::AbbreviatedString(figures.FireRate.GetModifiedValue(), "0.##"));
    defenceText->SetText(UvUtils::AbbreviatedString(figures.Defence.GetModifiedValue()));
    dodgeRateText->SetText(UvUtils::AbbreviatedString(figures.Dodge.GetModifiedValue()));
    critChanceText->SetText(UvUtils::ToPercentString(float(figures.CrtRateNormalised.GetModifiedValue())));
    critDamageText->SetText("+" + UvUtils::AbbreviatedString(figures.CrtDmgFlat.GetModifiedValue(), "0.##"));
}

DESCRIBE(PNL_PopupCapoSkill)
{
    using T = PNL_PopupCapoSkill;
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Capos");
    c.Field("skillPopupName", &T::skillPopupName);
    c.Field("skillPopupDesc", &T::skillPopupDesc);
    c.Field("idleCitySkillPopupIcon", &T::idleCitySkillPopupIcon);
}

void PNL_PopupCapoSkill::ShowSkill(const IdlePassiveCitySkillDefinition& skill, int rankIndex)
{
    if (auto popup =
            dynamic_cast<PNL_PopupCapoSkill*>(&Service::Get<DunmarrowUIPanelService>().Show(UIPanelIds::CapoSkill)))
        popup->Refresh(skill, rankIndex);
}

void PNL_PopupCapoSkill::Refresh(const IdlePassiveCitySkillDefinition& skill, int rankIndex)
{
    // Ranks count from zero in the code and from one on the screen: rankIndex 2 is shown as 3. The
    // description gets the index as it is.
    skillPopupName->Set({skill.NameLocId, {ToText(rankIndex + 1)}});
    skillPopupDesc->Set({skill.DescriptionLocId, skill.GetDescriptionSubstrings(rankIndex)});
    // Nobody awaits the icon: the texts are set already, and it may come later.
    idleCitySkillPopupIcon->LoadIcon(skill.IconAddress, skill.Rarity, IconDisplayType::IdleCitySkill).Forget();
}
