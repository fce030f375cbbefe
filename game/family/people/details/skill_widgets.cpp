/*
 * Turns a capo's skills into texts and icons and shows them on buttons. SkillsOf looks up the ids
 * in his character data and makes a ShownSkill of each, with the texts already chosen for his
 * rank. A button keeps a copy of what it shows, and a tap passes that copy to the skill popup,
 * whose UI_SkillInfo shows it with the texts added.
 */
#include "game/family/people/details/skill_widgets.h"

#include "engine/core/value_types.h"
#include "engine/scene/settings_assets.h"
#include "game/family/people/capo_settings.h"
#include "game/family/people/character_data.h"
#include "game/family/people/details/capo_popups.h"
#include "game/family/people/idle_skills.h"
#include "game/family/things/skill_service.h"
#include "game/ui/texts/ui_loc_label_base.h"

// Does the work that both constructors share, for any skill type with these fields. It leaves
// effectIconAddress and iconType alone, which the constructor for businesses sets beforehand.
template <class Skill>
void ShownSkill::Read(const Skill& skill, const Capo& capo)
{
    // Rank indices count from 0 while the name shows them from 1: index 2 puts 3 in the name and
    // compares index 2 with 3. Once the last upgrade is reached, -1 says that no rank follows.
    const bool hasAllStars =
        capo.rankIndex >= SettingsAssets::Get<CapoSettings>()->GetMaxRankUpgrades(capo.CardRarity());
    name = {skill.NameLocId, {ToText(capo.rankIndex + 1)}};
    description = {skill.DescriptionLocId,
                   skill.GetDescriptionSubstrings(capo.rankIndex, hasAllStars ? -1 : capo.rankIndex + 1)};
    summary = {skill.Id + "Short", skill.GetDescriptionSubstrings(capo.rankIndex)};
    iconAddress = skill.IconAddress;
    rarity = skill.Rarity;
}

ShownSkill::ShownSkill(const SkillDefinition& skill, const Capo& capo)
{
    Read(skill, capo);
}

ShownSkill::ShownSkill(const IdlePassiveCitySkillDefinition& skill, const Capo& capo)
    : effectIconAddress(skill.EffectIconAddress), iconType(IconDisplayType::IdleCitySkill)
{
    Read(skill, capo);
}

std::vector<ShownSkill> SkillsOf(const Capo& capo)
{
    std::vector<ShownSkill> skills;
    // An id that the service does not know is left out, so the list can be shorter than the ids.
    for (const std::string& id : capo.GetCharacterData().skillIds)
        if (const SkillDefinition* skill = SkillService::TryGetSkill(id))
            skills.emplace_back(*skill, capo);
    for (const std::string& id : capo.GetCharacterData().idleCitySkillIds)
        if (const IdlePassiveCitySkillDefinition* skill = IdlePassiveCitySkillsService::TryGetSkill(id))
            skills.emplace_back(*skill, capo);
    return skills;
}

DESCRIBE(UI_SkillButton)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Capos");
    FIELDS(icon, effectIcon);
    c.Operation("UI_SkillInfoButtonClicked", &UI_SkillButton::UI_SkillInfoButtonClicked);
}

void UI_SkillButton::Show(const ShownSkill& skill)
{
    shown = skill;
    GetObject().SetActive(true);
    icon->SetIconDirectly(skill.iconAddress, skill.rarity, skill.iconType);
    // Skills of fights have no effect icon address, so the second icon is hidden for them.
    if (!effectIcon)
        return;
    effectIcon->GetObject().SetActive(!skill.effectIconAddress.empty());
    effectIcon->SetIconDirectly(skill.effectIconAddress);
}

void UI_SkillButton::Hide()
{
    GetObject().SetActive(false);
}

void UI_SkillButton::UI_SkillInfoButtonClicked()
{
    PNL_PopupCapoSkill::ShowSkill(shown);
}

DESCRIBE(UI_SkillInfo)
{
    c.Extends<UI_SkillButton>();
    c.Namespace("Dunmarrow.Capos");
    FIELDS(skillPopupName, skillPopupDesc, summaryText);
}

void UI_SkillInfo::Show(const ShownSkill& skill)
{
    // The base keeps the skill and sets the icons. Each label may be missing from a layout.
    UI_SkillButton::Show(skill);
    if (skillPopupName)
        skillPopupName->Set(skill.name);
    if (skillPopupDesc)
        skillPopupDesc->Set(skill.description);
    if (summaryText)
        summaryText->Set(skill.summary);
}
